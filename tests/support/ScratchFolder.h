/*
 * Gives a test a directory under the system's temporary folder that lives as long as the object.
 * Names passed to its methods are relative to that directory, and copying is ruled out because two
 * owners would remove the same folder.
 */
#pragma once

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>

#include <wx/string.h>

// A new folder for one test, removed with all its content.
class ScratchFolder {
public:
    ScratchFolder() {
        // mkdtemp writes the chosen name over the six X, so the string must be modifiable.
        std::string pattern = (std::filesystem::temp_directory_path() / "dovodiro-scratch-XXXXXX").string();
        path = mkdtemp(pattern.data());
    }
    ~ScratchFolder() {
        // Taking an error code keeps remove_all from throwing out of the destructor.
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    ScratchFolder(const ScratchFolder&) = delete;
    ScratchFolder& operator=(const ScratchFolder&) = delete;

    wxString operator/(const std::string& name) const { return wxString::FromUTF8((path / name).string()); }

    // Makes the folders above it too.
    void Write(const std::string& name, const std::string& bytes) const {
        std::filesystem::create_directories((path / name).parent_path());
        std::ofstream(path / name, std::ios::binary) << bytes;
    }
    std::string Read(const std::string& name) const {
        // A file that can't be opened reads as empty.
        std::ifstream file(path / name, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    std::size_t EntryCount() const {
        return static_cast<std::size_t>(std::distance(std::filesystem::directory_iterator(path), {}));
    }

    std::filesystem::path path;
};
