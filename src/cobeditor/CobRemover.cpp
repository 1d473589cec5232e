/*
 * Writes the remove script of a Creatures 2 agent to a Creatures 1 file of its own, and reads it
 * back from one. The script travels as the install script of the file's only agent. Both functions
 * return false with a reason in error.
 */
#include "cobeditor/CobRemover.h"

#include <wx/log.h>

#include "app/Fail.h"
#include "formats/CobReader.h"
#include "formats/CobWriter.h"
#include "window/DocumentNode.h"

bool ExportRemover(const wxString& path, const CobDocument& document, int agent, wxString& error) {
    if (document.game != CobGame::Creatures2)
        return Fail(error, "Only Creatures 2 COBs support exporting a remove script as an RCB.");
    const CobAgent* source = ItemAt(document.agents, agent);
    if (!source) return Fail(error, "COB has no agents to export a remover from");
    if (source->removeScript.empty()) return Fail(error, "This COB has no remove script to export");

    CobAgent remover;
    remover.quantity = 255;
    // Cuts the zeros that pad the name: for "Ball" and two zeros the last other character is at 3,
    // so 4 are kept. With only zeros, npos + 1 wraps to 0 and nothing is kept.
    remover.name = source->name.substr(0, source->name.find_last_not_of('\0') + 1) + " Remover";
    remover.installScripts = {source->removeScript};
    CobDocument file;
    file.game = CobGame::Creatures1;
    file.agents = {remover};
    return SaveCob(path, file, error);
}

bool ReadRemover(const wxString& path, std::string& script, wxString& error) {
    const wxLogNull silent;
    CobDocument file;
    // The caller's script is left alone until all checks have passed.
    if (!ReadCob(path, file, error)) return false;
    if (file.game != CobGame::Creatures1) return Fail(error, "Selected file is not a C1 RCB / COB");
    if (file.agents.empty() || file.agents[0].installScripts.empty())
        return Fail(error, "Selected RCB has no install script to import");
    script = file.agents[0].installScripts[0];
    std::erase(script, '\0'); // Creatures 2 files end a script there
    return true;
}
