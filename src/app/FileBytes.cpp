#include "app/FileBytes.h"

#include <algorithm>
#include <cerrno>
#include <climits>
#include <filesystem>
#include <limits>
#include <tuple>

#include <linux/limits.h>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>

#include <wx/file.h>
#include <wx/filename.h>
#include <wx/intl.h>
#include <wx/log.h>

#include "app/Fail.h"

namespace fs = std::filesystem;

namespace {

constexpr int longestLinkChain = 40;
constexpr std::int32_t largestFile = std::numeric_limits<std::int32_t>::max(); // one read delivers no more
constexpr char accessList[] = "system.posix_acl_access";
constexpr std::string_view temporaryExtension = ".naro-tmp"; // no name that a user gives to a file

fs::path ToPath(const wxString& path) {
    return fs::path(static_cast<const char*>(path.fn_str()));
}

wxString FromPath(const fs::path& path) {
    return wxString(path.c_str(), *wxConvFileName);
}

// Beside the target. The end of a long name gives way to the extension.
wxString TemporaryFor(const fs::path& target) {
    const std::string name = target.filename().string();
    std::size_t length = std::min(name.size(), NAME_MAX - temporaryExtension.size());
    while (length < name.size() && (name[length] & 0xC0) == 0x80) // inside a character
        --length;
    return FromPath(target.parent_path() / name.substr(0, length).append(temporaryExtension));
}

bool FindLinkEnd(const wxString& path, fs::path& end, wxString& error) {
    end = ToPath(path);
    for (int link = 0; link < longestLinkChain; ++link) {
        std::error_code failure;
        const fs::file_type type = fs::symlink_status(end, failure).type();
        if (type == fs::file_type::none)
            return Fail(error, wxString::Format("Failed to inspect symbolic link: %s", path));
        if (type != fs::file_type::symlink) return true;

        const fs::path target = fs::read_symlink(end, failure);
        if (failure) return Fail(error, wxString::Format("Failed to resolve symbolic link: %s", path));
        end = end.parent_path() / target;
    }
    return Fail(error, wxString::Format("Too many symbolic links while saving: %s", path));
}

// A disk that becomes full takes a part without a reason; only the next attempt yields one.
bool WriteAll(wxFile& file, std::string_view bytes) {
    while (!bytes.empty()) {
        const std::size_t written = file.Write(bytes.data(), bytes.size());
        if (written == 0) return false;
        bytes.remove_prefix(written);
    }
    return true;
}

bool WriteWhole(wxFile& file, std::string_view bytes, FileFlush flush) {
    const bool written = WriteAll(file, bytes) && (flush == FileFlush::Later || file.Flush());
    return file.Close() && written;
}

struct stat StatusOf(const fs::path& path) {
    struct stat status {};
    stat(path.c_str(), &status);
    return status;
}

std::vector<char> ReadAccessList(const fs::path& path) {
    std::vector<char> list(XATTR_SIZE_MAX);
    const ssize_t length = getxattr(path.c_str(), accessList, list.data(), list.size());
    list.resize(static_cast<std::size_t>(std::max<ssize_t>(length, 0)));
    return list;
}

// The group and the access list go first: they change what the rights mean. What the system refuses stays as
// a new file has it.
void TakeOverAccess(const fs::path& old, const fs::path& copy, fs::perms rights) {
    std::ignore = chown(copy.c_str(), static_cast<uid_t>(-1), StatusOf(old).st_gid);
    const std::vector<char> list = ReadAccessList(old);
    if (list.empty())
        removexattr(copy.c_str(), accessList); // the folder can have given it one
    else
        setxattr(copy.c_str(), accessList, list.data(), list.size(), 0);
    std::error_code ignored;
    fs::permissions(copy, rights, ignored);
}

// No access list names the owner: whoever lent the file would be locked out once it belongs to this user.
bool MustKeepItsOwner(const fs::path& target, const fs::path& copy) {
    return StatusOf(target).st_uid != StatusOf(copy).st_uid && !ReadAccessList(target).empty();
}

// For a target that must not or cannot be renamed over, such as a mounted file.
bool CopyOver(const wxString& target, std::string_view bytes, const wxString& temporary, FileFlush flush) {
    wxFile file;
    if (!file.Open(target, wxFile::write)) {
        wxRemoveFile(temporary);
        return false;
    }
    // The target is cut off from here on: the temporary file holds the only whole copy until all is written.
    if (!WriteWhole(file, bytes, flush)) return false;
    wxRemoveFile(temporary);
    return true;
}

} // namespace

bool ReadFileBytes(const wxString& path, std::vector<std::uint8_t>& bytes, wxString& error) {
    std::error_code ignored;
    const fs::file_status status = fs::status(ToPath(path), ignored);
    wxFile file;
    if ((fs::exists(status) && !fs::is_regular_file(status)) || !file.Open(path))
        return Fail(error, wxString::Format("Failed to open file: %s", path));

    const wxFileOffset length = file.Length();
    if (length < 0) return Fail(error, wxString::Format("Failed to determine file size: %s", path));
    if (length > largestFile) return Fail(error, "Failed to read file data");

    bytes.assign(static_cast<std::size_t>(length), 0);
    if (length > 0 && file.Read(bytes.data(), bytes.size()) != length)
        return Fail(error, "Failed to read file data");
    return true;
}

bool MayReplace(const wxString& path) {
    std::error_code ignored;
    const fs::file_status target = fs::status(ToPath(path), ignored);
    if (!fs::exists(target)) return true;
    constexpr fs::perms anyWriter = fs::perms::owner_write | fs::perms::group_write | fs::perms::others_write;
    const bool isProtected = (target.permissions() & anyWriter) == fs::perms::none;
    return fs::is_regular_file(target) && !isProtected && wxFileName::IsFileWritable(path);
}

bool AtomicWriteFile(const wxString& path, std::string_view bytes, wxString& error, FileFlush flush) {
    if (bytes.size() > largestFile)
        return Fail(error, wxString::Format("Files of more than %s can't be opened again: %s",
                                            FormatByteSize(largestFile), path));
    fs::path end;
    if (!FindLinkEnd(path, end, error)) return false;

    const wxString target = FromPath(end);
    const wxString temporary = TemporaryFor(end);
    const wxString renameError = wxString::Format("Failed to rename temp file to: %s", target);
    std::error_code ignored;
    const fs::file_status status = fs::status(end, ignored);
    if (!MayReplace(target)) {
        wxLogSysError(EACCES, _("can't open file '%s'"), target);
        return Fail(error, renameError);
    }

    // One that a crash left behind may have other rights, and a link in its place would lead elsewhere.
    fs::remove(ToPath(temporary), ignored);
    wxFile file;
    // Not for a moment may others read what they could not read before.
    const int rights =
        fs::exists(status) ? static_cast<int>(status.permissions() & fs::perms::owner_all) : wxS_DEFAULT;
    if (!file.Create(temporary, false, rights))
        return Fail(error, wxString::Format("Failed to create temp file: %s", temporary));
    if (fs::exists(status)) TakeOverAccess(end, ToPath(temporary), status.permissions());
    if (!WriteWhole(file, bytes, flush)) {
        wxRemoveFile(temporary);
        return Fail(error, wxString::Format("Failed to write data to temp file: %s", temporary));
    }

    const auto replace = [&] {
        std::error_code failure;
        fs::rename(ToPath(temporary), end, failure);
        return !failure;
    };
    return (!MustKeepItsOwner(end, ToPath(temporary)) && replace()) ||
           CopyOver(target, bytes, temporary, flush) || Fail(error, renameError);
}

bool AtomicWriteFile(const wxString& path, const std::vector<std::uint8_t>& bytes, wxString& error,
                     FileFlush flush) {
    return AtomicWriteFile(path, std::string_view(reinterpret_cast<const char*>(bytes.data()), bytes.size()),
                           error, flush);
}

wxString FormatByteSize(std::uint64_t size) {
    if (size < 1024)
        return wxString::Format("%llu %s", static_cast<unsigned long long>(size),
                                size == 1 ? "byte" : "bytes");

    static const char* const units[] = {"KB", "MB", "GB", "TB"};
    double value = static_cast<double>(size) / 1024;
    const char* const* unit = units;
    for (; value >= 1024 && unit + 1 != std::end(units); ++unit)
        value /= 1024;

    wxString number = wxString::FromCDouble(value, 1);
    number.EndsWith(".0", &number);
    return number + " " + *unit;
}
