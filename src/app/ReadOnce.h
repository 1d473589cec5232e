#pragma once

#include <any>
#include <type_traits>

// What several readers need of one file: the first one reads it for all.
class ReadOnce {
public:
    template <typename Read>
    const std::invoke_result_t<Read>& Get(const Read& read) {
        using Content = std::invoke_result_t<Read>;
        if (!std::any_cast<Content>(&content)) content = read();
        return *std::any_cast<Content>(&content);
    }

private:
    std::any content;
};
