#pragma once

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>
#include <string_view>

#include <unistd.h>

#include <wx/string.h>

// A new folder for the files of one test; it goes with the object. It lies in memory, because the program
// waits for the disk with each file that it saves.
class TestFolder {
public:
    TestFolder() {
        const std::filesystem::path memory = "/dev/shm";
        const bool hasMemory = access(memory.c_str(), W_OK) == 0;
        const auto root = hasMemory ? memory : std::filesystem::temp_directory_path();
        std::string pattern = (root / "dovodiro-test-XXXXXX").string();
        path = mkdtemp(pattern.data());
    }
    ~TestFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    TestFolder(const TestFolder&) = delete;
    TestFolder& operator=(const TestFolder&) = delete;

    // Makes the folders on the way, too. Returns the file's full path.
    wxString Write(const std::string& name, std::string_view content) const {
        std::filesystem::create_directories((path / name).parent_path());
        // A new file costs no wait for the disk; one that is cut off and written again does.
        std::filesystem::remove(path / name);
        std::ofstream(path / name, std::ios::binary) << content;
        return Path(name);
    }
    std::string Read(const std::string& name) const {
        std::ifstream file(path / name, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    std::size_t EntryCount() const {
        return static_cast<std::size_t>(std::distance(std::filesystem::directory_iterator(path), {}));
    }
    wxString Path(const std::string& name = "") const { return wxString::FromUTF8((path / name).string()); }

    std::filesystem::path path;
};
