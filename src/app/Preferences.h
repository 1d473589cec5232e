#pragma once

#include <map>
#include <vector>

#include <wx/colour.h>
#include <wx/gdicmn.h>
#include <wx/string.h>

#include "GameVersion.h"
#include "app/WatchSet.h"

class wxFileConfig;

// The game that last gave or took scripts of a file.
struct ScriptFileGame {
    wxString path;
    NamedGame game;
};

// Every user setting of the program. The application object owns the one record of the process.
class Preferences {
public:
    Preferences();

    static wxString GetConfigPath();
    void Load();
    void Save() const;
    // Leaves the watch sets, which are the user's own work. Later saves of this process write nothing.
    void ResetToDefaults();

    void AddRecentFile(const wxString& path);
    NamedGame GetGameOfScript(const wxString& path) const; // None: not known
    void SetGameOfScript(const wxString& path, const NamedGame& game);
    bool UseGameFolder(const wxString& folder); // false: it was used last, too
    void SetWatchSet(const WatchSet& set);
    void RemoveWatchSet(const wxString& name);

    int layoutMode = 1; // 1 docked, 0 child windows; takes effect at the next start
    wxPoint windowPosition{-1, -1};
    int windowWidth = 900;
    int windowHeight = 650;
    bool windowSizeStored = false;
    bool windowMaximized = false;
    bool toolBarShown = true;
    bool statusBarShown = true;
    wxString auiPerspective;
    wxString dialogFolder; // where file dialogs begin at the next start
    int theme = 2;         // 0 light, 1 dark, 2 automatic
    int zoomLevel = 0;
    wxString fontName = "Consolas";
    int fontSize = 10;
    int tabWidth = 4;
    bool indentUseTabs = false;
    wxString wikiUrlTemplate;
    bool decodeOnHover = true;
    bool referenceOnHover = true;
    bool variableDescriptionsOnHover = true;
    bool collapseMetadataOnOpen = true;
    bool preserveNewlinesOnReformat = true;
    bool reformatOnPaste = true;
    bool indentComments = false;
    bool autoIndentWhileTyping = true;
    bool tabCompletion = true;
    int overlayHeight = 260;
    bool rememberOverlayPosition = false;
    int overlayOpacity = 90;
    bool attachToGame = false;
    bool assumeHots = true;
    bool globalHotkeyEnabled = false;
    wxString globalHotkey;
    bool commandLineUseEditorFont = true;
    wxString commandLineFontName = "Consolas";
    int commandLineFontSize = 10;
    bool errorBeep = false;
    bool errorPopup = false;
    bool autoRecoveryEnabled = true;
    bool watchFilesForChanges = true;
    bool showTickBoundaries = false;
    bool confirmReplaceScript = true;
    bool scriptoriumAutoLoad = true;
    GameVersion defaultGameVersion = GameVersion::C3;
    std::vector<wxString> recentFiles;       // most recent first
    std::vector<ScriptFileGame> scriptGames; // most recent first
    std::vector<wxString> gameFolders;       // of the games that were used, the last one first
    std::map<wxString, wxColour> lightColourOverrides;
    std::map<wxString, wxColour> darkColourOverrides;
    std::vector<WatchSet> watchSets;
    std::map<wxString, wxString> shortcuts; // shortcut text by command key
    bool resetPending = false;

private:
    void ReadSettings(const wxFileConfig& config);
    void WriteSettings(wxFileConfig& config) const;
    void ReadLists(wxFileConfig& config);
    void WriteLists(wxFileConfig& config) const;
};

// The record of the process: the application's own, the one that a test has set, or one with the defaults.
Preferences& CurrentPreferences();
// Whoever owns the record says so here, and passes null before it goes.
void SetCurrentPreferences(Preferences* preferences);
