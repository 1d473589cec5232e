#include "caos/DataFile.h"

#include <fstream>
#include <iterator>

bool ReadDataFile(const wxString& path, std::string& content) {
    std::ifstream file(path.fn_str(), std::ios::binary);
    content.assign(std::istreambuf_iterator<char>(file), {});
    return file.is_open() && !file.bad();
}
