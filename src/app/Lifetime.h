#pragma once

#include <memory>
#include <utility>

// A member of whoever hands out functions that can be called after its end: what Guard makes of them does
// nothing then. They are made and called on the user-interface thread, but may travel through others.
class Lifetime {
public:
    Lifetime() = default;
    Lifetime(const Lifetime&) = delete;
    Lifetime& operator=(const Lifetime&) = delete;

    template <typename Function>
    auto Guard(Function function) const {
        return [owner = std::weak_ptr(token), function = std::move(function)](auto&&... arguments) {
            if (!owner.expired()) function(std::forward<decltype(arguments)>(arguments)...);
        };
    }

    // For an owner whose destructor still runs other code: what is called from there on does nothing.
    void End() { token.reset(); }

private:
    std::shared_ptr<const bool> token = std::make_shared<const bool>(true);
};
