/*
 * Reads machine.cfg into a map of keys and values and works out the folders that its entries name.
 * The text is brought to UTF-8 first, then parsed line by line; the folder functions work on the
 * finished map. Windows paths become local ones on the way, and relative ones start at the base
 * folder.
 */
#include "app/MachineConfigFile.h"

#include <wx/log.h>

#include "app/AsciiText.h"
#include "app/CreaturesText.h"
#include "app/FileBytes.h"
#include "platform/FileLookup.h"
#include "platform/Registry.h"

namespace {

constexpr int auxiliaryFolders = 10;

// A line holds a quoted key and then a value, quoted or to the end of the line. Anything else is no entry.
void ReadLine(std::string_view line, MachineConfigValues& values) {
    const auto keyStart = line.find('"');
    if (keyStart == line.npos) return;
    const auto keyEnd = line.find('"', keyStart + 1);
    if (keyEnd == line.npos) return;
    const auto valueStart = line.find_first_not_of(" \t\r", keyEnd + 1);
    if (valueStart == line.npos) return;

    std::string_view value = line.substr(valueStart);
    // The value "Docking Station" has its closing quote at index 16, so 15 characters are taken
    // from index 1. Without a closing quote, npos - 1 is still larger than any line and the rest
    // is taken.
    if (value.front() == '"') value = value.substr(1, value.find('"', 1) - 1);
    if (const auto last = value.find_last_not_of(" \t\r"); last != value.npos)
        value = value.substr(0, last + 1);
    // A key that comes twice keeps its last value.
    values[std::string(line.substr(keyStart + 1, keyEnd - keyStart - 1))] = value;
}

} // namespace

MachineConfigValues ParseMachineConfig(std::string_view text) {
    MachineConfigValues values;
    for (const std::string_view line : SplitLines(text))
        ReadLine(line, values);
    return values;
}

bool ReadMachineConfigFile(const std::string& path, MachineConfigValues& values) {
    const wxLogNull silent;
    std::vector<std::uint8_t> bytes;
    wxString error;
    if (!ReadFileBytes(wxString::FromUTF8(path), bytes, error)) return false;
    // Games for Windows write their own code page, native ones UTF-8.
    const wxString text = DecodeGameText({bytes.begin(), bytes.end()});
    values = ParseMachineConfig(text.utf8_string());
    return true;
}

std::string MachineConfigFolder(const std::string& value, const std::string& baseFolder) {
    if (value.empty()) return {};
    std::filesystem::path folder = platform::LocalPathFromWindows(value);
    // A path with a drive letter that is still relative after the conversion is not placed under
    // the base folder.
    const bool hasDrive = value.size() > 1 && value[1] == ':';
    if (folder.is_relative() && !hasDrive) {
        const wxString existing =
            FindPathIgnoringCase(wxString::FromUTF8(baseFolder), wxString::FromUTF8(folder.string()));
        folder = existing.empty() ? baseFolder / folder : std::filesystem::path(existing.utf8_string());
    }
    return folder.lexically_normal().string();
}

std::vector<std::string> MachineConfigFolders(const MachineConfigValues& values, const std::string& key,
                                              const std::string& baseFolder) {
    std::vector<std::string> folders;
    const auto addFolder = [&](const std::string& name) {
        const auto entry = values.find(name);
        if (entry == values.end()) return false;
        const std::string folder = MachineConfigFolder(entry->second, baseFolder);
        std::error_code error;
        if (std::filesystem::is_directory(folder, error)) folders.push_back(folder);
        // True means that the entry exists, even if its folder does not: a missing folder must not
        // end the numbering.
        return true;
    };
    addFolder(key);
    // Stops at the first number without an entry. With 1, 2 and 4 present, 4 is not looked up.
    for (int number = 1; number <= auxiliaryFolders; ++number)
        if (!addFolder("Auxiliary " + std::to_string(number) + " " + key)) break;
    return folders;
}
