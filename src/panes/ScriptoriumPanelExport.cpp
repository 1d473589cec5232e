/*
 * Exports all scripts of a game or those of one species to a text file, and builds the context
 * menu of the tree's species and script rows. Both exports ask for a path, gather a
 * ScriptCollection, join its entries into one text and end in WriteExport, which tells the result.
 * Events go on while a dialog is open, so both copy the engine's record before they ask and use
 * that copy afterwards. RevealInBootstrap searches the COS files on disk instead of the tree.
 */
#include <wx/choicdlg.h>
#include <wx/frame.h>
#include <wx/msgdlg.h>
#include <wx/utils.h>

#include "app/AsciiText.h"
#include "app/CommandIds.h"
#include "app/CreaturesText.h"
#include "caos/ClassifierNames.h"
#include "caos/ScriptDefinitions.h"
#include "connection/GameConnection.h"
#include "panes/BootstrapFile.h"
#include "panes/ScriptBlocks.h"
#include "panes/ScriptCollection.h"
#include "panes/ScriptoriumPanel.h"
#include "platform/FileDialogs.h"
#include "platform/FileManager.h"
#include "window/IAppFrame.h"
#include "window/MenuItems.h"
#include "window/OwnFile.h"

namespace {

void Tell(IAppFrame& frame, const wxString& caption, const wxString& message, long icon) {
    wxMessageBox(message, caption, wxOK | icon, frame.GetFrameWindow());
}

void WriteExport(IAppFrame& frame, const wxString& caption, const wxString& path, const wxString& text,
                 std::size_t count, int missing) {
    wxString error;
    // Handed to OwnFile as a function, with the error shared by both, so that the message below
    // can give the reason from either.
    const auto write = [&] { return WriteCreaturesTextFile(path, text, error); };
    if (!OwnFile().Write(frame, path, write, error))
        return Tell(frame, caption, "Failed to write " + path + ":\n" + error, wxICON_ERROR);
    wxString message = wxString::Format("Exported %zu scripts to:\n%s", count, path);
    // Scripts without a text do not make the export fail. The file is written with the others, and
    // the message turns into a warning.
    if (missing > 0)
        message += wxString::Format("\n\n%d scripts are missing: the game gave no text for them.", missing);
    Tell(frame, caption, message, missing > 0 ? wxICON_WARNING : wxICON_INFORMATION);
}

// Whether a file holds the script, or with the event -1 any script of the species.
bool HoldsScript(const wxString& file, const ScriptTuple& wanted) {
    std::string text;
    // A file that cannot be read counts as one without the script, so the search goes on with the
    // next.
    if (!TryReadTextFile(file, text)) return false;
    for (const std::string_view line : SplitLines(text)) {
        auto script = ReadScrpLine(line);
        // Giving the line's script the same -1 leaves only family, genus and species to compare.
        // If 2 13 1 -1 is wanted, a line for 2 13 1 9 becomes 2 13 1 -1 and matches.
        if (script && wanted.event < 0) script->event = wanted.event;
        // A line that is no script header gives an empty optional, which equals no tuple.
        if (script == wanted) return true;
    }
    return false;
}

} // namespace

void ScriptoriumPanel::WriteToFile() {
    const char caption[] = "Write to File";
    const char types[] = "Text Files (*.txt)|*.txt|COS Files (*.cos)|*.cos|All Files (*.*)|*.*";
    // A file that opens meanwhile can turn the window to another game.
    const EngineRecord engine = appFrame->GetEngine();
    const wxString path = ChooseFileToSave(appFrame->GetFrameWindow(),
                                           {"Write Scriptorium to File", types, "", "Scriptorium.txt"});
    if (path.empty()) return;
    ScriptCollection collection;
    wxString error;
    if (!CollectScripts(appFrame->GetFrameWindow(), caption, engine, {}, collection, error)) {
        // An empty error means that there is nothing to tell, and the export ends without a
        // message or a file.
        if (!error.empty()) Tell(*appFrame, caption, error, wxICON_ERROR);
        return;
    }
    wxString text;
    // Each entry ends with a line break, and each but the first also starts with one, which sets
    // an empty line between two scripts. The layout follows the version in the copied record, not
    // that of a game the window may have turned to.
    for (const ScriptEntry& entry : collection.entries)
        text += (text.empty() ? "" : "\n") + LayOut(entry, engine.version) + "\n";
    WriteExport(*appFrame, caption, path, text, collection.entries.size(), collection.missing);
}

void ScriptoriumPanel::ExportSpeciesScripts(const ScriptTuple& species) {
    const char caption[] = "Export Species";
    const char types[] = "COS Files (*.cos)|*.cos|Text Files (*.txt)|*.txt|All Files (*.*)|*.*";
    const ScriptoriumSource source = store.source;
    const EngineRecord engine = shownEngine; // whose species it is
    // Read before the dialog like the source and the engine, so that the text is laid out for the
    // game whose species was chosen.
    const GameVersion game = appFrame->GetGameVersion();
    const std::string name =
        appFrame->GetClassifierNames().SpeciesName(species.family, species.genus, species.species);
    // A species without a name is called by its key. Blanks and slashes become underscores, as a
    // slash would be read as a folder: "Bees / Wasps" gives "Bees___Wasps.cos".
    wxString fileName = wxString::FromUTF8(name.empty() ? DefinitionKey(species) : name);
    fileName.Replace(" ", "_");
    fileName.Replace("/", "_");
    const wxString path = ChooseFileToSave(appFrame->GetFrameWindow(),
                                           {"Export Species Scripts", types, "", fileName + ".cos"});
    if (path.empty()) return;
    if (store.source != source) // a file that has opened meanwhile has turned the window to another game
        return Tell(*appFrame, caption, "The Scriptorium shows other scripts now. Nothing was exported.",
                    wxICON_ERROR);
    ScriptCollection collection;
    wxString error;
    if (!CollectSpeciesScripts(species, caption, engine, collection, error)) {
        if (!error.empty()) Tell(*appFrame, caption, error, wxICON_ERROR);
        return;
    }
    WriteExport(*appFrame, caption, path, BuildSpeciesText(collection.entries, game),
                collection.entries.size(), collection.missing);
}

std::unique_ptr<wxMenu> ScriptoriumPanel::BuildContextMenu(const wxTreeItemId& item) {
    const NodeKey node = KeyOf(item);
    // The levels rise from the root to the event, so this leaves out the root, families and
    // genera.
    if (node.level < NodeKey::Species) return nullptr;
    const bool isScript = node.level == NodeKey::Event;
    const ScriptTuple script = node.script;
    // On a script's row, too, the search for references names and covers the whole species.
    ScriptTuple species = script;
    species.event = classifierEvent;

    auto menu = std::make_unique<wxMenu>();
    // Puts a separator before each entry but the first, so the menu never starts with one,
    // whichever entries are left out. The actions copy what they need, because they run after this
    // method has returned and its locals are gone.
    const auto append = [&](int id, const wxString& label, const std::function<void()>& action) {
        if (menu->GetMenuItemCount() > 0) menu->AppendSeparator();
        AppendItem(*menu, id, label, action);
    };
    append(CommandId::ScriptoriumFindAllReferences, "Find All References to " + DefinitionKey(species),
           [=, this] {
               appFrame->ShowFindReferencesWindow(script.family, script.genus, script.species,
                                                  FindReferencesTab::References);
           });
    if (!isScript)
        append(CommandId::ScriptoriumExportSpecies, wxString::FromUTF8("Export Scripts to COS File…"),
               [=, this] { ExportSpeciesScripts(species); });
    // The path is copied into the action. The entry appears only for a script whose file the store
    // knows.
    if (const wxString file = store.FindBootstrapFile(script); isScript && !file.empty())
        append(CommandId::ScriptoriumShowInFileManager, "Show COS File in File Manager",
               [file] { RevealFile(file); });
    // On a species' row the event in the key is -1, which RevealInBootstrap takes as any script of
    // the species.
    if (store.source == ScriptoriumSource::Engine && IsC3Era(appFrame->GetGameVersion()))
        append(CommandId::ScriptoriumRevealInBootstrap, wxString::FromUTF8("Reveal in Bootstrap…"),
               [=, this] { RevealInBootstrap(script); });
    // Left out for a script file, for which DeleteSelectedScript does nothing. The action works on
    // the tree's selection, so the row of the menu has to be the selected one.
    if (isScript && store.source != ScriptoriumSource::File)
        append(CommandId::ScriptoriumDelete, "Delete Script", [this] { DeleteSelectedScript(); });
    return menu;
}

void ScriptoriumPanel::RevealInBootstrap(const ScriptTuple& script) {
    const char caption[] = "Reveal in Bootstrap";
    wxArrayString found;
    {
        // The block ends the busy cursor before a message or the choice of files appears.
        const wxBusyCursor busy;
        for (const std::string& folder : appFrame->GetGameConnection().BootstrapDirectories())
            for (const wxString& file : CollectCosFiles(wxString::FromUTF8(folder)))
                if (found.Index(file) == wxNOT_FOUND && HoldsScript(file, script)) found.push_back(file);
    }
    if (found.empty())
        return Tell(*appFrame, caption, "No matching COS file found in the bootstrap directories.",
                    wxICON_INFORMATION);
    if (found.size() == 1) return RevealFile(found.front());
    wxSingleChoiceDialog dialog(
        appFrame->GetFrameWindow(),
        "Multiple COS files contain this script.\nSelect the file to reveal:", caption, found);
    // The dialog's entries are the paths themselves, so the chosen text can be revealed as it is.
    // Cancel reveals nothing.
    if (dialog.ShowModal() == wxID_OK) RevealFile(dialog.GetStringSelection());
}
