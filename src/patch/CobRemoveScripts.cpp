/*
 * Finds the Objects folder of the installed game through the registry, and reads the remove
 * scripts from the COB files of a folder. ReadCobRemoveScripts goes through the files, ReadAgents
 * through the blocks of one file and ReadAgent through the fields of one agent block. A failure in
 * the inner two comes up as false and puts the whole file among the unreadable ones, while the
 * reading goes on with the next.
 */
#include "patch/CobRemoveScripts.h"

#include <wx/filename.h>
#include <wx/log.h>

#include "app/Fail.h"
#include "app/FileBytes.h"
#include "formats/CobBytes.h"
#include "formats/PrayFile.h"
#include "patch/PatchFolder.h"
#include "platform/FileLookup.h"
#include "platform/Registry.h"

namespace {

// Name, description, install and remove script, then the event scripts.
bool ReadAgent(ByteReader reader, CobRemoveScript& agent) {
    constexpr std::size_t fixedHeaderSize = 26;
    std::string skipped;
    std::uint16_t eventScripts = 0;
    // The fields are read in file order, and the chain stops at the first that fails. Texts that
    // nobody needs must still be read to get to the next field.
    if (!reader.Skip(fixedHeaderSize) || !reader.ReadNulText(agent.agentName) ||
        !reader.ReadNulText(skipped) || !reader.ReadNulText(skipped) ||
        !reader.ReadNulText(agent.removeScript) || !reader.ReadU16(eventScripts))
        return false;
    // Nothing is kept of the event scripts; reading them shows whether the block is cut short.
    for (; eventScripts > 0; --eventScripts)
        if (!reader.ReadNulText(skipped)) return false;
    return true;
}

// False for a damaged file. One of another kind has no agents.
bool ReadAgents(const std::vector<std::uint8_t>& bytes, std::vector<CobRemoveScript>& agents) {
    ByteReader reader(bytes);
    std::uint32_t magic = 0;
    // A file too short for the magic number also counts as another kind, not as damaged.
    if (!reader.ReadU32(magic) || magic != PackChunkType("cob2")) return true;
    while (reader.Remaining() > 0) {
        Cob2Block block;
        if (!reader.Has(cob2BlockHeaderSize) || !ReadCob2Block(reader, block)) return false;
        // The entry is added before it is read, and only for an agent block. After a failure it
        // stays half filled, so the caller must drop the whole vector.
        if (block.type == PackChunkType("agnt") &&
            !ReadAgent(ByteReader(block.payload), agents.emplace_back()))
            return false;
    }
    return true;
}

} // namespace

wxString FindCreatures2Objects(wxString& error) {
    using namespace platform;
    for (const std::string publisher : {"Gameware Development", "CyberLife Technology"}) {
        const std::string key = "SOFTWARE\\" + publisher + "\\Creatures 2\\1.0";
        // The first key that exists decides: if its folder is missing, the search ends with an
        // error and doesn't try the other publisher.
        if (!HasRegistryKey(RegistryRoot::LocalMachine, key)) continue;
        const auto folder = ReadRegistryString(RegistryRoot::LocalMachine, key, "Main Directory");
        if (!folder || folder->empty()) {
            error = "Creatures 2's install key has no Main Directory.";
            return {};
        }
        const wxString game =
            wxFileName::DirName(wxString::FromUTF8(LocalPathFromWindows(*folder))).GetPath();
        const wxString objects = FindPathIgnoringCase(game, "Objects");
        if (wxDirExists(objects)) return objects;
        error = game + "/Objects doesn't exist.";
        return {};
    }
    error = "Creatures 2's install key isn't in the registry.";
    return {};
}

bool ReadCobRemoveScripts(const wxString& folder, std::vector<CobRemoveScript>& records,
                          std::vector<wxString>& unreadable, wxString& error) {
    const wxLogNull quiet; // the names in `unreadable` tell enough
    records.clear();
    unreadable.clear();
    const auto names = ListFileNames(folder);
    if (!names) return Fail(error, "Couldn't open " + folder + ".");
    for (const wxString& name : *names) {
        // Compared in lower case, so "A.COB" counts too.
        if (wxFileName(name).GetExt().Lower() != "cob") continue;
        std::vector<std::uint8_t> bytes;
        // Collected per file, so that agents read before the damage in a file don't get into
        // `records`.
        std::vector<CobRemoveScript> agents;
        wxString reason;
        if (!ReadFileBytes(folder + "/" + name, bytes, reason) || !ReadAgents(bytes, agents)) {
            unreadable.push_back(name);
            continue;
        }
        for (CobRemoveScript& agent : agents) {
            agent.fileName = name.utf8_string();
            records.push_back(std::move(agent));
        }
    }
    return true;
}
