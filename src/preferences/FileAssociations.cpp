/*
 * Ties a file extension to the running executable in steps that build on each other: a file type,
 * a program entry with the open command, then the link between the two. Each step has its own
 * failure message, and the first that fails ends the run.
 */
#include "preferences/FileAssociations.h"

#include <algorithm>

#include <wx/filename.h>
#include <wx/stdpaths.h>

#include "app/Fail.h"
#include "app/ProductInfo.h"
#include "platform/FileTypes.h"

namespace {

constexpr const char* descriptions[][2] = {
    {"cos", "CAOS Script"},
    {"cob", "Creatures Object Bootstrap"},
    {"agent", "Creatures Agent"},
    {"seamonkeys", "Sea-Monkeys Agent"},
};

// The comparison is exact, so the extension has to come in lower case. One without a row still
// gets a text: "xyz" becomes "XYZ File".
wxString DescriptionOf(const wxString& extension) {
    const auto* found =
        std::ranges::find_if(descriptions, [&](const auto& row) { return extension == row[0]; });
    return found == std::end(descriptions) ? extension.Upper() + " File" : wxString((*found)[1]);
}

} // namespace

bool RegisterFileAssociation(const wxString& givenExtension, wxString& message) {
    // The table, the test for "cos" and the type id all depend on this: "COS" and "cos" lead to
    // the same file type.
    const wxString extension = givenExtension.Lower();
    const wxString program = wxStandardPaths::Get().GetExecutablePath();
    if (program.empty() || !wxFileExists(program))
        return Fail(message, "Could not determine the application path.");

    const std::string id = wxString(ProductInfo::name).Lower().utf8_string();
    const FileType type{"application/x-" + id + "-" + extension.utf8_string(),
                        DescriptionOf(extension).utf8_string(), extension.utf8_string(), extension == "cos"};
    if (!DefineFileType(type)) return Fail(message, "Could not write to the registry.");
    const std::string entry = id + "-files"; // a menu entry of the user's own may have the plain name
    if (!DefineProgram(entry, ProductInfo::title, program.utf8_string()))
        return Fail(message, "Could not write the open command to the registry.");
    // Comes last because it refers to both the type and the entry by the names under which they
    // were defined above.
    if (!OpenTypeWithProgram(type.id, entry)) return Fail(message, "Could not write to the registry.");

    message = wxString::Format("Registered %s as a handler for .%s files.", ProductInfo::name, extension);
    return true;
}
