/*
 * Passes addresses and paths to the desktop's own programs. Pages and files go straight to
 * xdg-open, whereas RevealFile asks the file manager over the session bus in two asynchronous
 * steps, OnBusFound and then OnShown, which need a running event loop. Either step falls back to
 * opening the parent folder. The path travels between them as an owned heap string, which each
 * callback takes over.
 */
#include "platform/FileManager.h"

#include <gio/gio.h>

#include <wx/filename.h>

namespace {

constexpr int answerTimeout = 5000; // milliseconds

// True means only that the program has started, not that it could open the target. No shell reads
// the argument, so spaces need no quotes.
bool StartDesktopProgram(const std::string& target) {
    std::string program = "xdg-open", argument = target;
    char* arguments[] = {program.data(), argument.data(), nullptr};
    constexpr auto flags = static_cast<GSpawnFlags>(G_SPAWN_SEARCH_PATH | G_SPAWN_STDOUT_TO_DEV_NULL |
                                                    G_SPAWN_STDERR_TO_DEV_NULL);
    return g_spawn_async(nullptr, arguments, nullptr, flags, nullptr, nullptr, nullptr, nullptr);
}

std::string AbsolutePath(const wxString& path) {
    wxFileName name(path);
    // A file URI can be made only from an absolute path.
    name.MakeAbsolute();
    return name.GetFullPath().utf8_string();
}

// The file whose folder is opened when the file manager does not answer.
using Request = std::unique_ptr<std::string>;

void OnShown(GObject* bus, GAsyncResult* result, gpointer data) {
    const Request path(static_cast<std::string*>(data));
    GVariant* answer = g_dbus_connection_call_finish(G_DBUS_CONNECTION(bus), result, nullptr);
    if (answer)
        g_variant_unref(answer);
    else
        StartDesktopProgram(std::filesystem::path(*path).parent_path());
}

void OnBusFound(GObject*, GAsyncResult* result, gpointer data) {
    Request path(static_cast<std::string*>(data));
    GDBusConnection* bus = g_bus_get_finish(result, nullptr);
    if (!bus) {
        StartDesktopProgram(std::filesystem::path(*path).parent_path());
        return;
    }
    char* address = g_filename_to_uri(path->c_str(), nullptr, nullptr);
    const char* const addresses[] = {address, nullptr};
    // The strings are copied into the message, so the URI can be freed right after the call.
    g_dbus_connection_call(bus, "org.freedesktop.FileManager1", "/org/freedesktop/FileManager1",
                           "org.freedesktop.FileManager1", "ShowItems",
                           g_variant_new("(^ass)", addresses, ""), nullptr, G_DBUS_CALL_FLAGS_NONE,
                           answerTimeout, nullptr, OnShown, path.release());
    g_free(address);
    g_object_unref(bus);
}

} // namespace

bool OpenWebPage(const wxString& address) {
    return StartDesktopProgram(address.utf8_string());
}

bool OpenFileOrFolder(const wxString& path) {
    return StartDesktopProgram(AbsolutePath(path));
}

void RevealFile(const wxString& path) {
    g_bus_get(G_BUS_TYPE_SESSION, nullptr, OnBusFound,
              Request(new std::string(AbsolutePath(path))).release());
}
