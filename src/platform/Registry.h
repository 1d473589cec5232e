#pragma once

#include <optional>
#include <string>

// The settings that Windows games leave on this machine: the registry of the user's Wine prefix.
namespace platform {

enum class RegistryRoot { CurrentUser, LocalMachine };

// Keys are separated by '\' and, like value names, compared without regard to case. Texts are UTF-8.
std::optional<std::string> ReadRegistryString(RegistryRoot root, const std::string& key,
                                              const std::string& valueName);
bool HasRegistryKey(RegistryRoot root, const std::string& key);

// Where a path that a Windows program wrote ("C:\Games\Albia") lies on this machine: separators become '/',
// and a drive letter is looked up in the Wine prefix. Any other path only gets its separators changed.
std::string LocalPathFromWindows(const std::string& path);

} // namespace platform
