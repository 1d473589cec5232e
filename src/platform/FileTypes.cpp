/*
 * Registers file types and the program for them in the user's own data folder. DefineFileType
 * writes a description of the type and has update-mime-database rebuild the index; DefineProgram
 * writes a desktop entry; OpenTypeWithProgram then makes that entry the default, and so needs it
 * to exist. They block until done and return false as soon as a step fails.
 */
#include "platform/FileTypes.h"

#include <chrono>
#include <csignal>
#include <filesystem>
#include <memory>
#include <thread>

#include <gio/gdesktopappinfo.h>
#include <sys/wait.h>

namespace {

using namespace std::chrono_literals;

constexpr auto longestUpdate = 15s;

using Text = std::unique_ptr<char, decltype(&g_free)>;
using Program = std::unique_ptr<GDesktopAppInfo, decltype(&g_object_unref)>;

std::filesystem::path DesktopFolder(const char* name) {
    return std::filesystem::path(g_get_user_data_dir()) / name;
}

bool WriteDesktopFile(const std::filesystem::path& path, const char* content) {
    std::error_code error;
    // An error here is not looked at, because writing the file then fails too.
    std::filesystem::create_directories(path.parent_path(), error);
    return g_file_set_contents(path.c_str(), content, -1, nullptr);
}

// False when it fails or takes too long.
bool HasSucceeded(GPid process) {
    const auto end = std::chrono::steady_clock::now() + longestUpdate;
    // The first look comes at once and the next ones 10 ms apart. waitpid gives 0 while the
    // process runs; an end by a signal counts as failure.
    for (int status = 0; std::chrono::steady_clock::now() < end; std::this_thread::sleep_for(10ms))
        if (waitpid(process, &status, WNOHANG) != 0) return WIFEXITED(status) && WEXITSTATUS(status) == 0;
    kill(process, SIGKILL);
    // Collects the killed process, which would otherwise stay as a zombie.
    waitpid(process, nullptr, 0);
    return false;
}

bool UpdateTypes() {
    std::string program = "update-mime-database", folder = DesktopFolder("mime");
    char* arguments[] = {program.data(), folder.data(), nullptr};
    // GLib must leave the process uncollected, or HasSucceeded could not read its exit status.
    constexpr auto flags = static_cast<GSpawnFlags>(G_SPAWN_SEARCH_PATH | G_SPAWN_DO_NOT_REAP_CHILD |
                                                    G_SPAWN_STDOUT_TO_DEV_NULL | G_SPAWN_STDERR_TO_DEV_NULL);
    GPid process = 0;
    return g_spawn_async(nullptr, arguments, nullptr, flags, nullptr, nullptr, &process, nullptr) &&
           HasSucceeded(process);
}

// The path as a command of a desktop entry.
std::string Quoted(const std::string& path) {
    std::string quoted = "\"";
    // The path /opt/a$b becomes "/opt/a\$b", quotes included. The key file later doubles the
    // backslash, as its own escaping demands.
    for (const char character : path) {
        if (std::string_view("\"\\$`").find(character) != std::string_view::npos) quoted += '\\';
        quoted += character;
    }
    return quoted + "\"";
}

std::filesystem::path EntryPath(const std::string& programId) {
    return DesktopFolder("applications") / (programId + ".desktop");
}

// Null when the entry is missing or cannot be used; the deleter is not called then.
Program LoadEntry(const std::string& programId) {
    return {g_desktop_app_info_new_from_filename(EntryPath(programId).c_str()), g_object_unref};
}

} // namespace

bool DefineFileType(const FileType& type) {
    // The values are escaped, so an & in a description cannot break the XML.
    const Text content(g_markup_printf_escaped(
                           "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n"
                           "<mime-info xmlns=\"http://www.freedesktop.org/standards/shared-mime-info\">\n"
                           "  <mime-type type=\"%s\">\n"
                           "    <comment>%s</comment>\n"
                           "    <sub-class-of type=\"%s\"/>\n"
                           "    <glob pattern=\"*.%s\"/>\n"
                           "  </mime-type>\n"
                           "</mime-info>\n",
                           type.id.c_str(), type.description.c_str(),
                           type.isText ? "text/plain" : "application/octet-stream", type.extension.c_str()),
                       g_free);
    // The id application/x-toy gives x-toy.xml, so two types that differ only before the slash
    // would share a file.
    const std::string name = std::filesystem::path(type.id).filename().string() + ".xml";
    return WriteDesktopFile(DesktopFolder("mime") / "packages" / name, content.get()) && UpdateTypes();
}

bool DefineProgram(const std::string& id, const std::string& name, const std::string& path) {
    const std::unique_ptr<GKeyFile, decltype(&g_key_file_unref)> entry(g_key_file_new(), g_key_file_unref);
    // %F stands for all chosen files as separate arguments, so it must stay outside the quotes.
    const std::pair<const char*, std::string> values[] = {
        {G_KEY_FILE_DESKTOP_KEY_TYPE, "Application"},
        {G_KEY_FILE_DESKTOP_KEY_NAME, name},
        {G_KEY_FILE_DESKTOP_KEY_EXEC, Quoted(path) + " %F"},
        {G_KEY_FILE_DESKTOP_KEY_NO_DISPLAY, "true"}, // it is there for files, not for the menu of programs
    };
    for (const auto& [key, value] : values)
        g_key_file_set_string(entry.get(), G_KEY_FILE_DESKTOP_GROUP, key, value.c_str());
    const Text content(g_key_file_to_data(entry.get(), nullptr, nullptr), g_free);
    // Some paths cannot stand in an entry.
    return WriteDesktopFile(EntryPath(id), content.get()) && LoadEntry(id);
}

bool OpenTypeWithProgram(const std::string& typeId, const std::string& programId) {
    const Program program = LoadEntry(programId);
    return program && g_app_info_set_as_default_for_type(G_APP_INFO(program.get()), typeId.c_str(), nullptr);
}
