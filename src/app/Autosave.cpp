/*
 * Keeps recovery copies of documents in a folder of the user's cache. A copy is a pair of files
 * with one base path: the content, and a description with lines for path, title, time and kind,
 * then the details and the origin. The PathFor functions make the base path, Write and WriteBinary
 * write the pair, and the Find functions read the descriptions and leave out copies whose writer
 * still runs. Remove and SetAside end a copy's life under its usual name.
 */
#include "app/Autosave.h"

#include <algorithm>
#include <cinttypes>
#include <cstdio>
#include <functional>

#include <unistd.h>

#include <wx/arrstr.h>
#include <wx/datetime.h>
#include <wx/dir.h>
#include <wx/file.h>
#include <wx/log.h>
#include <wx/stdpaths.h>
#include <wx/textbuf.h>

#include "app/FileBytes.h"
#include "app/ProductInfo.h"
#include "app/SameFile.h"
#include "app/Sha256.h"
#include "app/Utf8Text.h"
#include "platform/ProcessInfo.h"
#include "platform/TemporaryFolder.h"

namespace {

constexpr char contentExtension[] = ".autosave";
constexpr char infoExtension[] = ".autosave.meta";

// Longer names would not fit into a file name with the extensions.
constexpr std::size_t longestPathName = 210;
// With 16 digits of the digest and a "_" before them, a shortened name has at most 167 bytes.
constexpr std::size_t keptOfLongPath = 150;

// In UTF-8 each byte of a character after its first has the bits 10 at the top: 0xA9 is inside a
// character, 0x61 is not.
bool IsInsideCharacter(char byte) {
    return (byte & 0xC0) == 0x80;
}

// With "_" for each character that a file name cannot hold everywhere.
wxString SanitizeFileName(const wxString& name) {
    wxString result = name;
    for (wxUniCharRef character : result)
        if (wxString("/\\:*?\"<>|").Contains(character)) character = '_';
    return result;
}

// The end of a long path and a digest of the whole, so that each path has a name of its own.
wxString PathName(const wxString& path) {
    const std::string name = SanitizeFileName(path).utf8_string();
    if (name.size() <= longestPathName) return wxString::FromUTF8(name);
    // Counted in bytes, so the cut can fall inside a character. It then moves on to the next one,
    // and a few bytes less are kept: a name of 300 bytes is cut at 150 or just behind.
    std::size_t start = name.size() - keptOfLongPath;
    while (IsInsideCharacter(name[start]))
        ++start;
    // The digest is made from the path before its characters were replaced, so long paths that
    // differ only in those still get different names.
    const std::string whole = path.utf8_string();
    return Sha256Hex(whole.data(), whole.size()).substr(0, 16) + "_" + wxString::FromUTF8(name.substr(start));
}

wxString BasePath(RecoveryKind kind, const wxString& name) {
    return Autosave::Folder() + "/" + ProductInfo::name + "_" +
           Autosave::KindNames[static_cast<std::size_t>(kind)] + name;
}

// A script's has no beginning of its own.
RecoveryKind KindOf(const wxString& name) {
    // The distance from the first entry becomes the kind, so KindNames must have the order of
    // RecoveryKind.
    const auto* const first = std::begin(Autosave::KindNames);
    const auto* const kind = std::find_if(first + 1, std::end(Autosave::KindNames),
                                          [&](const char* each) { return name.StartsWith(each); });
    return kind == std::end(Autosave::KindNames) ? RecoveryKind::Script
                                                 : static_cast<RecoveryKind>(kind - first);
}

// ReadInfo knows the first entries by their line number. A line feed in a title would shift all
// that follow.
wxString InfoLine(wxString text) {
    text.Replace("\n", " ");
    text.Replace("\r", " ");
    return text + "\n";
}

// Details can have several lines.
wxString EscapeLines(wxString text) {
    // Backslashes go first. Later, the ones just written for line ends would be doubled, too.
    text.Replace("\\", "\\\\");
    text.Replace("\n", "\\n");
    text.Replace("\r", "\\r");
    return text;
}

wxString UnescapeLines(const wxString& text) {
    wxString result;
    for (auto character = text.begin(); character != text.end(); ++character) {
        if (*character != '\\' || character + 1 == text.end()) {
            result += *character;
            continue;
        }
        // Takes the pair as a whole, so that an escaped backslash before an "n" gives back a
        // backslash and an "n" and not a line feed. A lone backslash at the end of the text was
        // kept above.
        ++character;
        result += *character == 'n' ? wxUniChar('\n') : *character == 'r' ? wxUniChar('\r') : *character;
    }
    return result;
}

// The last line. No detail looks like it, because each backslash there is followed by another character. It
// tells who wrote the copy, and the state of the document's file. Copies of earlier versions have no such
// line.
constexpr char originFormat[] = "\\origin %d %" SCNd64 " %d %" SCNu64 " %" SCNd64;

// Writing and reading share one format, so the two cannot drift apart.
wxString OriginLine(const FileState& file) {
    const int writer = getpid();
    return wxString::Format(originFormat, writer, platform::StartTime(writer), int(file.exists), file.size,
                            file.digest) +
           "\n";
}

bool ReadOriginLine(const wxString& line, AutosaveInfo& info) {
    int writer = 0, exists = 0;
    std::int64_t start = 0;
    FileState& file = info.fileState;
    if (std::sscanf(line.utf8_str(), originFormat, &writer, &start, &exists, &file.size, &file.digest) != 5)
        return false;
    file.exists = exists != 0;
    // A process number can be given out again after its process has ended, so the start time must
    // match as well. A copy written by this process does not count as in use.
    info.isInUse =
        writer != getpid() && platform::IsProcessRunning(writer) && platform::StartTime(writer) == start;
    return true;
}

bool WriteCopy(const wxString& basePath, std::string_view content, const wxString& info) {
    const wxLogNull silent;
    wxString error;
    // The content goes first, so that a failure here leaves no new description without its
    // content.
    if (!AtomicWriteFile(basePath + contentExtension, content, error, FileFlush::Later)) return false;
    const wxString infoPath = basePath + infoExtension;
    // An earlier description leads to the new content as well. Without one nothing would ever offer it.
    if (AtomicWriteFile(infoPath, info.utf8_string(), error, FileFlush::Later) || wxFileExists(infoPath))
        return true;
    wxRemoveFile(basePath + contentExtension);
    return false;
}

wxString InfoText(const wxString& documentPath, const wxString& title, const wxString& kind,
                  const std::vector<wxString>& details, const std::optional<FileState>& fileState) {
    wxString info =
        InfoLine(documentPath) + InfoLine(title) + InfoLine(wxDateTime::Now().Format("%c")) + InfoLine(kind);
    for (const wxString& detail : details)
        info += InfoLine(EscapeLines(detail));
    // Written even without a known file state, because the line also tells which process made the
    // copy.
    return info + OriginLine(fileState.value_or(FileState()));
}

std::vector<AutosaveInfo> FindCopies(RecoveryKind kind,
                                     const std::function<bool(const AutosaveInfo&)>& isWanted) {
    const wxLogNull silent;
    const wxString start = Autosave::Folder() + "/" + ProductInfo::name + "_";
    wxArrayString paths;
    wxDir::GetAllFiles(Autosave::Folder(), &paths, "*" + wxString(infoExtension), wxDIR_FILES);
    // Natural order puts "~2" before "~10", which plain order would not.
    paths.Sort(wxCmpNatural);

    std::vector<AutosaveInfo> copies;
    for (wxString& path : paths) {
        path.EndsWith(infoExtension, &path);
        wxString name;
        if (!path.StartsWith(start, &name)) continue;
        AutosaveInfo copy;
        // ReadInfo has to run before the two tests behind it, because it fills the copy that they
        // look at.
        if (KindOf(name) == kind && Autosave::ReadInfo(path, copy) && !copy.isInUse && isWanted(copy))
            copies.push_back(copy);
    }
    return copies;
}

// Editors mark the title of a modified document with a star before or behind it.
wxString WithoutModifiedMark(wxString title) {
    // "a.cos *" and "*a.cos" both become "a.cos". The front is looked at only when there is no
    // star at the end.
    if (!title.EndsWith(" *", &title)) title.StartsWith("*", &title);
    return title.Trim(false);
}

} // namespace

namespace Autosave {

wxString Folder() {
    const wxString cache = wxStandardPaths::Get().GetUserDir(wxStandardPaths::Dir_Cache);
    const wxString folder = cache + "/" + ProductInfo::name;
    MakePrivateFolder(folder);
    return folder;
}

wxString PathForDocument(const wxString& path, RecoveryKind kind) {
    return BasePath(kind, PathName(path));
}

wxString PathForUntitled(int number, RecoveryKind kind) {
    // The process tag keeps the first untitled document of one running program from overwriting
    // that of another.
    return BasePath(kind, wxString::Format("untitled_%s%d", ProcessTag(), number));
}

wxString PathFor(RecoveryKind kind, const wxString& path, int untitledNumber) {
    return path.empty() ? PathForUntitled(untitledNumber, kind) : PathForDocument(path, kind);
}

wxString FreePath(const wxString& basePath) {
    wxString path = basePath;
    // One file of a pair is enough to make the name taken. The names tried are "x", "x~2", "x~3"
    // and so on.
    for (int number = 2; wxFileExists(path + contentExtension) || wxFileExists(path + infoExtension);
         ++number)
        path = basePath + wxString::Format("~%d", number);
    return path;
}

bool Write(const wxString& basePath, const wxString& text, const wxString& documentPath,
           const wxString& title, const std::vector<wxString>& details,
           const std::optional<FileState>& fileState) {
    return WriteCopy(basePath, text.utf8_string(), InfoText(documentPath, title, "", details, fileState));
}

bool WriteBinary(const wxString& basePath, const std::vector<std::uint8_t>& bytes,
                 const wxString& documentPath, const wxString& title, const wxString& kind,
                 const std::vector<wxString>& details, const std::optional<FileState>& fileState) {
    return WriteCopy(basePath, {reinterpret_cast<const char*>(bytes.data()), bytes.size()},
                     InfoText(documentPath, WithoutModifiedMark(title), kind, details, fileState));
}

bool ReadInfo(const wxString& basePath, AutosaveInfo& info) {
    const wxLogNull silent;
    std::vector<std::uint8_t> bytes;
    wxString error;
    // A description whose content is gone is no copy, since there would be nothing to recover.
    if (!wxFileExists(basePath + contentExtension) || !ReadFileBytes(basePath + infoExtension, bytes, error))
        return false;

    wxString text = wxTextBuffer::Translate(DecodeMarkedText(bytes), wxTextFileType_Unix);
    // The last line feed would otherwise give one more, empty line, which would be read as a
    // detail.
    text.EndsWith("\n", &text);
    // The 0 turns off the escape character of wxSplit, a backslash by default. Otherwise a detail
    // that ends in a backslash would be joined with the next line.
    const wxArrayString lines = wxSplit(text, '\n', 0);
    if (lines.size() < 3) return false;
    // Clears what an earlier call left, above all its details and isInUse, which the lines below
    // set only in part.
    info = {};
    info.basePath = basePath;
    info.documentPath = lines[0];
    info.title = lines[1];
    info.time = lines[2];
    if (lines.size() > 3) info.kind = lines[3];
    // Each line from the fifth on is tried as the origin first, and what does not match in full is
    // a detail.
    for (std::size_t i = 4; i < lines.size(); ++i)
        if (!ReadOriginLine(lines[i], info)) info.details.push_back(UnescapeLines(lines[i]));
    return true;
}

wxString ContentPath(const wxString& basePath) {
    return basePath + contentExtension;
}

std::vector<AutosaveInfo> FindForFile(RecoveryKind kind, const wxString& path) {
    return FindCopies(kind, [&](const AutosaveInfo& copy) { return IsSameFile(copy.documentPath, path); });
}

std::vector<AutosaveInfo> FindUntitled(RecoveryKind kind) {
    // The copy of a document whose file has since been deleted or moved is found here, too, and
    // not only one that never had a path.
    return FindCopies(kind, [](const AutosaveInfo& copy) { return !wxFileExists(copy.documentPath); });
}

void Flush(const wxString& basePath) {
    const wxLogNull silent;
    // Opened for reading, which is enough to have the system write out what it still holds of the
    // file. One that cannot be opened is passed over without a message.
    for (const char* extension : {contentExtension, infoExtension})
        wxFile(basePath + extension).Flush();
}

void Remove(const wxString& basePath) {
    const wxLogNull silent;
    for (const char* extension : {contentExtension, infoExtension})
        if (wxFileExists(basePath + extension)) wxRemoveFile(basePath + extension);
}

wxString SetAside(const wxString& basePath) {
    const wxLogNull silent;
    // With this ending the pair no longer matches what FindCopies looks for, so it is not offered
    // again but stays on the disk.
    const wxString usual = basePath + ".unrecovered";
    wxString path = usual;
    for (int number = 2; wxFileExists(path) || wxFileExists(path + ".meta"); ++number)
        path = usual + wxString::Format("%d", number);
    // The false forbids overwriting. If the content cannot be renamed, the description keeps its
    // name as well, and the caller learns where the content still is.
    if (!wxRenameFile(basePath + contentExtension, path, false)) return basePath + contentExtension;
    wxRenameFile(basePath + infoExtension, path + ".meta", false); // the details can be work, too
    return path;
}

wxString ProcessTag() {
    // Made once and then kept, so that an untitled document has the same path at each save of this
    // run. The time tells apart two runs that got the same process number.
    static const wxString tag = wxString::Format("%lu-%lld_", static_cast<unsigned long>(getpid()),
                                                 static_cast<long long>(wxGetUTCTimeMillis().GetValue()));
    return tag;
}

} // namespace Autosave
