#pragma once

#include <string>

// What the user's desktop knows about types of files and the programs that open them. Each step needs the
// ones before it, and is false when something could not be written.

struct FileType {
    std::string id; // "application/x-..."
    std::string description;
    std::string extension;
    bool isText; // text editors are offered for it, too
};

bool DefineFileType(const FileType& type);
// The entry is known by its id, which names its file.
bool DefineProgram(const std::string& id, const std::string& name, const std::string& path);
bool OpenTypeWithProgram(const std::string& typeId, const std::string& programId);
