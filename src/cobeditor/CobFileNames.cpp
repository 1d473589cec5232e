/*
 * Checks the name of a new required or embedded file and fills in the entry's name and type. Both
 * kinds share the template NameFile and differ in the list searched for duplicates and in the
 * wording of the messages. The checks run in order: extension, length, characters, duplicates; the
 * first that fails gives the message.
 */
#include "cobeditor/CobFileNames.h"

#include <algorithm>

#include "app/CreaturesText.h"

namespace {

// The messages for one kind of file; `duplicate` must contain one %s, which takes the name.
struct Words {
    const char* typeTitle;
    const char* wrongType;
    const char* nameTitle;
    const char* wrongLength;
    const char* duplicateTitle;
    const char* duplicate; // with the name
};

constexpr Words requiredWords{
    "Invalid filename",
    "Required files must end in .s16 (sprite) or .wav (sound).",
    "Invalid filename",
    "The part of the filename before the extension must be exactly 4 characters (e.g. cmac.s16).",
    "Duplicate filename",
    "A required file called '%s' already exists for this agent."};

constexpr Words embeddedWords{
    "Unsupported File Type",
    "Embedded files must be .s16 (sprite) or .wav (sound). The C2 COB format only supports these two file "
    "types.",
    "Invalid Filename",
    "The part of the filename before the extension must be exactly 4 characters (e.g. cmac.s16). The C2 "
    "engine indexes Images and Sounds by the 4-character prefix.",
    "Duplicate Filename",
    "An embedded file called '%s' already exists in this COB."};

// Returns nothing on success. The name may already be in `file` when the duplicate check fails, so
// callers should use the entry only if no problem came back.
template <typename File>
std::optional<FileNameProblem> NameFile(const wxString& name, const std::vector<File>& others, File& file,
                                        const Words& words) {
    const wxFileName parts(name, wxPATH_WIN);
    // The extension counts in either case. "cmac.S16" passes as a sprite with the four characters
    // "cmac", while "gate2.wav" is a sound but fails below with five.
    const bool isSound = parts.GetExt().IsSameAs("wav", false);
    if (!isSound && !parts.GetExt().IsSameAs("s16", false))
        return FileNameProblem{words.typeTitle, words.wrongType};
    if (parts.GetName().length() != 4) return FileNameProblem{words.nameTitle, words.wrongLength};
    wxString unsupported;
    if (!EncodeCreaturesText(name, file.name, &unsupported))
        return FileNameProblem{words.nameTitle, FormatUnsupportedCharsMessage(unsupported)};
    // Stored names are decoded before the comparison, which ignores case: "CMAC.S16" is taken if
    // "cmac.s16" is there.
    const bool isTaken = std::ranges::any_of(
        others, [&](const File& other) { return DecodeCreaturesText(other.name).IsSameAs(name, false); });
    if (isTaken) return FileNameProblem{words.duplicateTitle, wxString::Format(words.duplicate, name)};
    file.type = isSound ? CobSound : CobSprite;
    return std::nullopt;
}

} // namespace

std::optional<FileNameProblem> NameRequiredFile(const wxString& name, const CobAgent& agent,
                                                CobRequiredFile& file) {
    return NameFile(name, agent.requiredFiles, file, requiredWords);
}

std::optional<FileNameProblem> NameEmbeddedFile(const wxString& name, const CobDocument& document,
                                                CobEmbeddedFile& file) {
    return NameFile(name, document.embeddedFiles, file, embeddedWords);
}
