/*
 * Lists a patch folder in the launcher's order, proposes numbers and names for new files, and
 * warns when a patch would run at the wrong place. PatchNameLess defines that order for both the
 * listing and CheckOrder. CheckOrder compares a patch with each file that sorts after it:
 * LaterFile finds out which scripts that file changes, and StartsFrom plays both patches through
 * on the game's script to see whether one builds on the other. Nothing is kept between calls.
 */
#include "patch/PatchFolder.h"

#include <algorithm>
#include <filesystem>
#include <set>

#include <wx/dir.h>
#include <wx/filename.h>
#include <wx/log.h>

#include "app/AsciiText.h"
#include "app/FileBytes.h"
#include "patch/CosStatements.h"
#include "patch/OperationMatcher.h"
#include "patch/PatchLines.h"
#include "patch/PatchParser.h"

namespace {

// UTF-16 units sort differently from UTF-8 bytes: U+1F600 begins with the unit D83D and so
// precedes U+FF21, though its first UTF-8 byte is the higher one.
std::u16string Utf16(const std::string& name) {
    return std::filesystem::path(name).u16string();
}

} // namespace

std::optional<std::vector<wxString>> ListFileNames(const wxString& folder) {
    // Keeps wxWidgets from reporting a folder that can't be opened; the caller learns it from the
    // empty optional, which differs from an empty list.
    const wxLogNull quiet;
    const wxDir listing(folder);
    if (!listing.IsOpened()) return {};
    std::vector<wxString> names;
    wxString name;
    for (bool more = listing.GetFirst(&name, "", wxDIR_FILES | wxDIR_HIDDEN); more;
         more = listing.GetNext(&name))
        names.push_back(name);
    std::ranges::sort(names, {}, [](const wxString& file) { return Utf16(file.utf8_string()); });
    return names;
}

namespace WorldPatch {

namespace {

bool HasExtension(const std::string& name, std::string_view extension) {
    // Only the last dot counts, so "a.cos.patch" is a patch and no CAOS file. The extension passed
    // in must be in lower case, dot included.
    const std::size_t dot = name.rfind('.');
    return dot != name.npos && ToLowerCopy(name.substr(dot)) == extension;
}

bool HasPatchExtension(const std::string& name) {
    return HasExtension(name, ".patch");
}

bool HasCosExtension(const std::string& name) {
    return HasExtension(name, ".cos");
}

template <typename Text>
Text LeadingDigits(const Text& name) {
    // Works on UTF-8 and UTF-16 alike, as digits are single units in both. "08 doors" gives "08";
    // a name that starts otherwise gives an empty text.
    const auto end = std::ranges::find_if(name, [](auto c) { return c < '0' || c > '9'; });
    return Text(name.begin(), end);
}

// Without leading zeros; one digit stays.
template <typename Text>
Text SignificantDigits(Text digits) {
    // "007" becomes "7" and "000" becomes "0"; an empty text stays empty.
    while (digits.size() > 1 && digits[0] == '0')
        digits.erase(0, 1);
    return digits;
}

} // namespace

bool IsWorldPatchesFolder(const wxString& folder) {
    // DirName takes the whole path as a folder, so its last part counts even without a separator
    // at the end. Case is ignored.
    const wxArrayString parts = wxFileName::DirName(folder).GetDirs();
    return !parts.empty() && parts.Last().IsSameAs("World Patches", false);
}

std::vector<FolderFile> ListPatchFolder(const wxString& folder) {
    const wxLogNull quiet;
    std::vector<FolderFile> files;
    // A missing folder counts as an empty one here.
    for (const wxString& file : ListFileNames(folder).value_or(std::vector<wxString>())) {
        const std::string name = file.utf8_string();
        std::vector<std::uint8_t> bytes;
        wxString error;
        if ((HasPatchExtension(name) || HasCosExtension(name)) &&
            ReadFileBytes(folder + "/" + file, bytes, error))
            files.push_back({name, std::string(bytes.begin(), bytes.end())});
    }
    // ListFileNames sorts by plain text, which would put "10" before "2"; this puts the numbers in
    // their order.
    std::ranges::sort(files, PatchNameLess, &FolderFile::name);
    return files;
}

bool PatchNameLess(const std::string& a, const std::string& b) {
    const std::u16string nameA = Utf16(a), nameB = Utf16(b);
    const std::u16string digitsA = LeadingDigits(nameA), digitsB = LeadingDigits(nameB);
    // When just one name is numbered, that one comes first.
    if (digitsA.empty() != digitsB.empty()) return digitsB.empty();
    const std::u16string numberA = SignificantDigits(digitsA), numberB = SignificantDigits(digitsB);
    // The numbers are compared as text, so no length can overflow: without leading zeros the
    // shorter one is smaller, and equal lengths compare digit by digit. "2 b" precedes "10 a". "08
    // b" and "8 a" have the same number, so their full names decide, and "08 b" comes first.
    if (numberA.size() != numberB.size()) return numberA.size() < numberB.size();
    return numberA != numberB ? numberA < numberB : nameA < nameB;
}

std::string NextPatchNumber(const std::vector<FolderFile>& files) {
    // Any number of 18 digits fits into 64 bits, even with 1 added. Names with longer numbers are
    // passed over, since std::stoull could throw on them.
    constexpr std::size_t mostDigits = 18;
    unsigned long long highest = 0;
    std::size_t width = 2;
    for (const FolderFile& file : files) {
        const std::string digits = LeadingDigits(file.name);
        if (digits.empty() || digits.size() > mostDigits) continue;
        highest = std::max(highest, std::stoull(digits));
        width = std::max(width, digits.size());
    }
    const std::string number = std::to_string(highest + 1);
    // Pads to the widest number found, at least two digits: "007" and "12" lead to "013", an empty
    // folder to "01". The std::min keeps the unsigned difference from wrapping when the number
    // outgrows the width, as 100 does after "99".
    return std::string(width - std::min(width, number.size()), '0') + number;
}

wxString PatchFileNameBase(const wxString& text) {
    constexpr std::size_t longest = 40;
    std::string name;
    for (const wxUniChar c : text) {
        if (name.size() == longest) break;
        // A character outside ASCII separates words just as a space does. Separators in a row give
        // one underscore, and none stands at the start: "Norn's Door (v2)" becomes
        // "norn_s_door_v2".
        const char letter = c.IsAscii() ? ToLowerAscii(static_cast<char>(c.GetValue())) : '_';
        if (IsAsciiLetter(letter) || IsAsciiDigit(letter))
            name += letter;
        else if (!name.empty() && name.back() != '_')
            name += '_';
    }
    // Comes after the cut at 40 characters, which can leave an underscore at the end.
    while (name.ends_with('_'))
        name.pop_back();
    return name;
}

} // namespace WorldPatch

namespace PatchStatus {

using namespace WorldPatch;

namespace {

// Another file of the folder and what it does to scripts.
class LaterFile {
public:
    // A CAOS file leaves `patch` empty and fills `changed` through ReadCos; a patch fills it from
    // its operations.
    explicit LaterFile(const FolderFile& file) {
        if (HasCosExtension(file.name))
            ReadCos(ScanCosStatements(file.contents));
        else
            patch = Parse(file.contents);
        for (const PatchOperation& operation : patch.operations)
            changed.insert(operation.classifier);
    }

    bool Changes(const ScriptTuple& script) const { return changed.contains(script); }

    const PatchFile& Patch() const { return patch; }

    // Whether the game's script looks as if the file had been applied.
    bool IsApplied(const ScriptTuple& classifier, const std::string& script) const {
        // A CAOS file replaces the whole script, so only an identical text counts as applied. For
        // a patch it is enough that one of its operations on this script is found applied.
        const auto installed = scripts.find(classifier);
        if (installed != scripts.end()) return installed->second == script;
        return std::ranges::any_of(patch.operations, [&](const PatchOperation& operation) {
            return operation.classifier == classifier &&
                   MatchOperation(operation, script).state == MatchState::AlreadyApplied;
        });
    }

private:
    void ReadCos(const std::vector<std::string>& statements) {
        for (const std::string& statement : statements) {
            const std::string word = FirstWordLower(statement);
            const auto classifier = ParseClassifier(statement);
            if (!classifier || (word != "scrp" && word != "scrx")) continue;
            changed.insert(*classifier);
            const std::size_t comma = statement.find(',');
            // The script is all that follows the first comma. A scrx has no text to compare and is
            // only noted as a change.
            if (word == "scrp" && comma != statement.npos) scripts[*classifier] = statement.substr(comma + 1);
        }
    }

    PatchFile patch;
    std::set<ScriptTuple> changed;
    GameScripts scripts; // that a CAOS file installs
};

// What the launcher would do to a single script.
OperationStatus CheckScript(PatchFile patch, const ScriptTuple& classifier, const std::string& script) {
    // Needs are filtered along with the operations, as only one script is handed to Check and the
    // others would be missing from it. The patch comes by value because it is cut down here.
    const auto isOther = [&](const auto& line) { return line.classifier != classifier; };
    std::erase_if(patch.operations, isOther);
    std::erase_if(patch.needs, isOther);
    for (OperationStatus& status : Check(patch, {{classifier, script}}))
        if (status.kind == StatusKind::WouldApply || status.kind == StatusKind::Applied) return status;
    return {};
}

// The script before the patch changed it. None when that can't be told.
std::optional<std::string> TakeBack(const PatchFile& patch, const ScriptTuple& classifier,
                                    const std::string& script) {
    const OperationStatus status = CheckScript(patch, classifier, script);
    // A patch that isn't applied has nothing to take back, so the script itself is the answer.
    if (status.kind != StatusKind::Applied) return script;
    return status.hasPreview ? std::optional(status.before) : std::nullopt;
}

// Whether the patch needs the change of a later one, which the game has already. It doesn't if the launcher
// can apply both in their order.
bool StartsFrom(const PatchFile& later, const PatchFile& patch, const ScriptTuple& classifier,
                const std::string& script) {
    if (CheckScript(patch, classifier, script).kind == StatusKind::CannotApply) return false;
    // Takes both changes back in the given order, then tries the patch and after it the later
    // file. If the later one turned "p" into "q" and the patch edits "q x", taking back gives "p
    // x", where the patch finds no "q x": the order fails.
    const auto fitsInOrder = [&](const PatchFile& undoneFirst, const PatchFile& undoneNext) {
        const auto between = TakeBack(undoneFirst, classifier, script);
        const auto before = between ? TakeBack(undoneNext, classifier, *between) : std::nullopt;
        if (!before) return false;
        const OperationStatus status = CheckScript(patch, classifier, *before);
        return status.kind == StatusKind::WouldApply &&
               CheckScript(later, classifier, status.after).kind != StatusKind::CannotApply;
    };
    // Both orders of taking back are tried, since one change can hide the text that the other has
    // to find. A single success shows that the patch doesn't depend on the later file.
    return !fitsInOrder(later, patch) && !fitsInOrder(patch, later);
}

std::string NameOrCount(const std::vector<ScriptTuple>& scripts) {
    return scripts.size() == 1 ? "script " + ClassifierText(scripts[0])
                               : std::to_string(scripts.size()) + " scripts";
}

} // namespace

std::vector<std::string> CheckOrder(const std::string& name, const PatchFile& patch,
                                    const std::vector<FolderFile>& files, const GameScripts& scripts) {
    std::set<ScriptTuple> touched;
    for (const PatchOperation& operation : patch.operations)
        touched.insert(operation.classifier);
    const std::string digits = LeadingDigits(name);

    std::vector<std::string> messages;
    for (const FolderFile& file : files) {
        // For the launcher, names that differ only in their case are one file.
        if (ToLowerCopy(file.name) == ToLowerCopy(name)) continue;
        // "8 a" clashes with "08 b", as leading zeros don't count. Without the test for empty
        // digits, all names without a number would clash with each other. This stands before the
        // order test because a file with the same number can sort on either side.
        if (!digits.empty() && SignificantDigits(LeadingDigits(file.name)) == SignificantDigits(digits))
            messages.push_back(file.name + " already starts with " + digits + ".");
        if (!PatchNameLess(name, file.name)) continue;

        const LaterFile later(file);
        std::vector<ScriptTuple> changed, applied;
        for (const ScriptTuple& script : touched) {
            if (later.Changes(script)) changed.push_back(script);
            // A script that is missing or empty in the game can't show any change. For a CAOS file
            // the identical text is proof enough; a patch must also pass StartsFrom, or it would
            // be reported although both can run in their order.
            const auto current = scripts.find(script);
            if (current != scripts.end() && !current->second.empty() &&
                later.IsApplied(script, current->second) &&
                (HasCosExtension(file.name) || StartsFrom(later.Patch(), patch, script, current->second)))
                applied.push_back(script);
        }
        if (!changed.empty())
            messages.push_back(file.name + " runs after this patch and also changes " + NameOrCount(changed) +
                               ". The launcher checks it against the " +
                               (changed.size() == 1 ? "script" : "scripts") + " produced by this patch.");
        if (!applied.empty())
            messages.push_back(
                "The game's " + NameOrCount(applied) + " already " +
                (applied.size() == 1 ? "has the change" : "have the changes") + " from " + file.name +
                ", so this file starts from that version. Name it so it comes after " + file.name + ".");
    }
    return messages;
}

} // namespace PatchStatus
