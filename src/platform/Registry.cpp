/*
 * Reads Wine's registry straight from the text files in the prefix, so Wine need not run. A lookup
 * chooses the file by its root, goes through it line by line to the header of the key and collects
 * the texts below it, undoing the escapes on the way. Nothing is cached: each question reads the
 * file again. The same prefix also holds the links that turn drive letters into folders, which
 * LocalPathFromWindows follows.
 */
#include "platform/Registry.h"

#include <charconv>
#include <cstdlib>
#include <fstream>

#include <strings.h>

#include "platform/FileLookup.h"

namespace platform {

namespace {

using Values = std::map<std::string, std::string>;

const std::string softwareKey = "Software\\";

std::filesystem::path PrefixFolder() {
    // An empty WINEPREFIX counts as not set.
    if (const char* prefix = std::getenv("WINEPREFIX"); prefix && *prefix) return prefix;
    const char* home = std::getenv("HOME");
    return std::filesystem::path(home ? home : "") / ".wine";
}

bool EqualIgnoringCase(const std::string& a, const std::string& b) {
    return strcasecmp(a.c_str(), b.c_str()) == 0;
}

char16_t ReadNumber(const std::string& line, std::size_t& at, std::size_t mostDigits, int base) {
    unsigned value = 0;
    const char* first = line.data() + at;
    const char* last = line.data() + std::min(at + mostDigits, line.size());
    // Moves on by the digits really used: "41" moves by 2 and gives 0x41. Without a digit, `at`
    // stays and the value is 0.
    at += std::from_chars(first, last, value, base).ptr - first;
    return static_cast<char16_t>(value);
}

// The character behind a backslash; `at` moves past it.
char16_t ReadEscape(const std::string& line, std::size_t& at) {
    static constexpr std::string_view letters = "abtnvfre", meanings = "\a\b\t\n\v\f\r\x1b";
    if (at >= line.size()) return '\\';
    if (line[at] >= '0' && line[at] <= '7') return ReadNumber(line, at, 3, 8);
    const char letter = line[at++];
    if (letter == 'x') return ReadNumber(line, at, 4, 16);
    // Both strings go by position: 't' is third in the first, and the tab is third in the second.
    // An unlisted character, such as a quote or a backslash, stands for itself.
    const auto known = letters.find(letter);
    return static_cast<unsigned char>(known == std::string_view::npos ? letter : meanings[known]);
}

// The text from `at` to the closing character, behind which `at` is left. Wine writes ASCII with C escapes,
// where \x stands for a unit of UTF-16.
std::string ReadText(const std::string& line, std::size_t& at, char closing) {
    std::u16string text;
    while (at < line.size() && line[at] != closing) {
        const char c = line[at++];
        // The escape is consumed whole, so an escaped quote does not end the text. The cast keeps
        // bytes above 127 from turning into negative numbers, which would become wrong UTF-16
        // units.
        text += c == '\\' ? ReadEscape(line, at) : static_cast<unsigned char>(c);
    }
    ++at;
    const auto* bytes = reinterpret_cast<const char*>(text.data());
    // Converting the units together joins surrogate pairs, which Wine writes as two escapes.
    return wxString(bytes, wxMBConvUTF16(), text.size() * sizeof(char16_t)).utf8_string();
}

// A line such as "Main Directory"="C:\\Games"; values that are no texts are left out.
void ReadValue(const std::string& line, Values& values) {
    if (line.empty() || line[0] != '"') return;
    std::size_t at = 1;
    const std::string name = ReadText(line, at, '"');
    // Looks for the quote that opens the value. A line such as "Count"=dword:0000000a has none and
    // is left out.
    at = line.find('"', at);
    if (at != std::string::npos) values[name] = ReadText(line, ++at, '"');
}

std::optional<Values> ReadExactKey(RegistryRoot root, const std::string& key) {
    std::ifstream file(PrefixFolder() / (root == RegistryRoot::CurrentUser ? "user.reg" : "system.reg"));
    std::optional<Values> values;
    for (std::string line; std::getline(file, line);) {
        if (!line.empty() && line[0] == '[') {
            // The next header ends the key.
            if (values) break;
            std::size_t at = 1;
            // The file doubles the separators: [Software\\Albia] is read as Software\Albia. An
            // empty map marks a key that exists without texts, which HasRegistryKey needs to tell
            // from a missing one.
            if (EqualIgnoringCase(ReadText(line, at, ']'), key)) values.emplace();
        } else if (values) {
            ReadValue(line, *values);
        }
    }
    return values;
}

// The games are 32-bit programs, whose machine-wide settings a 64-bit system keeps apart.
std::optional<Values> ReadKey(RegistryRoot root, const std::string& key) {
    if (root == RegistryRoot::LocalMachine &&
        EqualIgnoringCase(key.substr(0, softwareKey.size()), softwareKey)) {
        // Software\Albia is first sought as Software\Wow6432Node\Albia. If that key exists, it
        // alone answers, even when it lacks the wanted value; the plain key is read only if it
        // does not.
        auto values = ReadExactKey(root, softwareKey + "Wow6432Node\\" + key.substr(softwareKey.size()));
        if (values) return values;
    }
    return ReadExactKey(root, key);
}

} // namespace

std::optional<std::string> ReadRegistryString(RegistryRoot root, const std::string& key,
                                              const std::string& valueName) {
    if (const auto values = ReadKey(root, key)) {
        // The map is sorted by exact spelling, so a search without regard to case has to go
        // through it.
        for (const auto& [name, text] : *values)
            if (EqualIgnoringCase(name, valueName)) return text;
    }
    return std::nullopt;
}

bool HasRegistryKey(RegistryRoot root, const std::string& key) {
    return ReadKey(root, key).has_value();
}

std::string LocalPathFromWindows(const std::string& path) {
    std::string local = path;
    std::replace(local.begin(), local.end(), '\\', '/');
    if (local.size() < 2 || local[1] != ':') return local;

    // Wine names its drive links in lower case, such as "c:".
    const std::string drive{static_cast<char>(std::tolower(static_cast<unsigned char>(local[0]))), ':'};
    std::error_code error;
    const auto root = std::filesystem::canonical(PrefixFolder() / "dosdevices" / drive, error);
    if (error) return local;
    // Slashes after the colon must go, since joining a folder with an absolute path drops the
    // folder. For "C:\" nothing is left, and the size as the upper bound keeps substr in range.
    const std::string below = local.substr(std::min(local.find_first_not_of('/', 2), local.size()));
    const wxString existing =
        FindPathIgnoringCase(wxString::FromUTF8(root.string()), wxString::FromUTF8(below));
    // A path that does not exist yet keeps the spelling it was given.
    return existing.empty() ? (root / below).string() : existing.utf8_string();
}

} // namespace platform
