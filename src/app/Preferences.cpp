/*
 * Keeps the user's settings in one record and moves them to and from an ini file. A table ties
 * simple settings to their keys, and both reading and writing walk it; the lists and the window
 * position are handled apart. Loading parses the file, fills the record and forces numbers into
 * range. Saving parses the file anew and writes the record over it, so entries outside the table
 * and the lists survive. A reset leaves the record in memory as it is and blocks later saves.
 * Other code reaches the record through a pointer that its owner sets and clears.
 */
#include "app/Preferences.h"

#include <algorithm>
#include <functional>
#include <limits>
#include <variant>

#include <wx/fileconf.h>
#include <wx/log.h>
#include <wx/sstream.h>
#include <wx/tokenzr.h>

#include "DataDirectoryManager.h"
#include "app/CommandIds.h"
#include "app/FileBytes.h"
#include "app/LogCollector.h"
#include "app/MenuCommands.h"
#include "app/ProductInfo.h"
#include "app/Utf8Text.h"

namespace {

using Field = std::variant<int Preferences::*, bool Preferences::*, wxString Preferences::*,
                           GameVersion Preferences::*>;

// One row serves both directions: std::visit hands the pointer to member to a lambda, and the
// member's type picks the ReadValue or WriteValue overload.
struct Setting {
    const char* key;
    Field field;
};

// A row here is enough for a setting to be loaded, defaulted and saved. A renamed key makes the
// value in existing files count as missing.
const Setting settings[] = {
    {"/General/LayoutMode", &Preferences::layoutMode},
    {"/Window/Width", &Preferences::windowWidth},
    {"/Window/Height", &Preferences::windowHeight},
    {"/Window/Maximized", &Preferences::windowMaximized},
    {"/Window/ToolBar", &Preferences::toolBarShown},
    {"/Window/StatusBar", &Preferences::statusBarShown},
    {"/AUI/Perspective", &Preferences::auiPerspective},
    {"/Window/DialogFolder", &Preferences::dialogFolder},
    {"/General/Theme", &Preferences::theme},
    {"/Editor/ZoomLevel", &Preferences::zoomLevel},
    {"/Editor/FontName", &Preferences::fontName},
    {"/Editor/FontSize", &Preferences::fontSize},
    {"/Editor/TabWidth", &Preferences::tabWidth},
    {"/Editor/IndentUseTabs", &Preferences::indentUseTabs},
    {"/General/WikiUrlTemplate", &Preferences::wikiUrlTemplate},
    {"/Editor/DecodeOnHover", &Preferences::decodeOnHover},
    {"/Editor/ReferenceOnHover", &Preferences::referenceOnHover},
    {"/Editor/VariableDescriptionsOnHover", &Preferences::variableDescriptionsOnHover},
    {"/Editor/CollapseMetadataOnOpen", &Preferences::collapseMetadataOnOpen},
    {"/Editor/PreserveNewlinesOnReformat", &Preferences::preserveNewlinesOnReformat},
    {"/Editor/ReformatOnPaste", &Preferences::reformatOnPaste},
    {"/Editor/IndentComments", &Preferences::indentComments},
    {"/Editor/AutoIndentWhileTyping", &Preferences::autoIndentWhileTyping},
    {"/Editor/TabCompletion", &Preferences::tabCompletion},
    {"/CommandLine/OverlayHeight", &Preferences::overlayHeight},
    {"/CommandLine/Opacity", &Preferences::overlayOpacity},
    {"/CommandLine/AttachToGame", &Preferences::attachToGame},
    {"/CommandLine/AssumeHots", &Preferences::assumeHots},
    {"/CommandLine/GlobalHotkeyEnabled", &Preferences::globalHotkeyEnabled},
    {"/CommandLine/GlobalHotkey", &Preferences::globalHotkey},
    {"/CommandLine/UseEditorFont", &Preferences::commandLineUseEditorFont},
    {"/CommandLine/FontName", &Preferences::commandLineFontName},
    {"/CommandLine/FontSize", &Preferences::commandLineFontSize},
    {"/Notifications/ErrorBeep", &Preferences::errorBeep},
    {"/Notifications/ErrorPopup", &Preferences::errorPopup},
    {"/AutoRecovery/Enabled", &Preferences::autoRecoveryEnabled},
    {"/Editor/WatchFilesForChanges", &Preferences::watchFilesForChanges},
    {"/Editor/ShowTickBoundaries", &Preferences::showTickBoundaries},
    {"/Editor/ConfirmReplaceScript", &Preferences::confirmReplaceScript},
    {"/Scriptorium/AutoLoad", &Preferences::scriptoriumAutoLoad},
    {"/General/DefaultGameVersion", &Preferences::defaultGameVersion},
};

// A value that is no number of the right size counts as missing.
bool ReadInt(const wxConfigBase& config, const wxString& key, int& value) {
    // Reading text first lets ToLong refuse a value such as "12px". Where long is wider than int,
    // 3000000000 fails the range test instead of being cut by the cast. On failure `value` stays
    // as it was.
    wxString text;
    long number = 0;
    if (!config.Read(key, &text) || !text.ToLong(&number)) return false;
    if (number < std::numeric_limits<int>::min() || number > std::numeric_limits<int>::max()) return false;
    value = static_cast<int>(number);
    return true;
}

bool ReadValue(const wxConfigBase& config, const wxString& key, int& value) {
    return ReadInt(config, key, value);
}

// A number other than 0 is true. The word "true" is no number and so counts as missing.
bool ReadValue(const wxConfigBase& config, const wxString& key, bool& value) {
    int number = 0;
    if (!ReadInt(config, key, number)) return false;
    value = number != 0;
    return true;
}

// An entry that is present but empty counts as stored, so an emptied text does not fall back to
// its default.
bool ReadValue(const wxConfigBase& config, const wxString& key, wxString& value) {
    return config.Read(key, &value);
}

// The cast takes whatever number is stored; BringIntoRange later puts C3 in place of one outside
// C1 to SM.
bool ReadValue(const wxConfigBase& config, const wxString& key, GameVersion& value) {
    int number = 0;
    if (!ReadInt(config, key, number)) return false;
    value = static_cast<GameVersion>(number);
    return true;
}

void WriteValue(wxConfigBase& config, const wxString& key, const wxString& value) {
    config.Write(key, value);
}

// Takes int, bool and GameVersion. They go out as numbers, true as 1, which is the form that
// ReadInt expects.
template <class Number>
void WriteValue(wxConfigBase& config, const wxString& key, Number value) {
    config.Write(key, static_cast<long>(value));
}

// The toolkit's parser ends at a NUL character and stumbles over a line without a name.
wxString WithoutNonsense(wxString text) {
    text.Replace(wxString(wxUniChar(0)), "");
    wxString lines;
    // Either line ending works, and blank lines drop out because the tokenizer skips empty tokens
    // when its delimiters are white space. A line such as "  =5" is left out as nameless.
    for (wxStringTokenizer each(text, "\r\n"); each.HasMoreTokens();) {
        const wxString line = each.GetNextToken();
        if (!line.Strip(wxString::leading).StartsWith("=")) lines += line + "\n";
    }
    return lines;
}

// The configuration is built from a stream and tied to no file, so destroying it writes nothing to
// disk. ResetToDefaults passes no bytes to begin with a blank one.
std::unique_ptr<wxFileConfig> ParseSettings(const std::vector<std::uint8_t>& bytes) {
    wxStringInputStream stream(WithoutNonsense(DecodeMarkedText(bytes)));
    auto config = std::make_unique<wxFileConfig>(stream, wxConvUTF8);
    // Expansion is on by default: a stored text that contains $HOME would come back with the
    // variable's value, and the next save would make that permanent.
    config->SetExpandEnvVars(false);
    return config;
}

std::string FileText(wxFileConfig& config) {
    wxStringOutputStream text;
    config.Save(text, wxConvUTF8);
    return text.GetString().utf8_string();
}

// A text or a window outside of these ranges could not be seen or used.
void BringIntoRange(Preferences& preferences) {
    const Preferences defaults;
    // A side out of range gets the default, not the nearest bound: a width of 40000 becomes 900,
    // whereas a font size of 200 is clamped to 72.
    const auto isWindowSide = [](int pixels) { return pixels >= 100 && pixels <= 32767; };
    if (preferences.layoutMode != 1) preferences.layoutMode = 0;
    if (preferences.theme != 0 && preferences.theme != 1) preferences.theme = 2;
    if (preferences.defaultGameVersion < GameVersion::C1 || preferences.defaultGameVersion > GameVersion::SM)
        preferences.defaultGameVersion = GameVersion::C3;
    if (!isWindowSide(preferences.windowWidth)) preferences.windowWidth = defaults.windowWidth;
    if (!isWindowSide(preferences.windowHeight)) preferences.windowHeight = defaults.windowHeight;
    // One negative coordinate discards both. If X is stored as 50 and Y is missing, y is still -1
    // and the pair becomes the mark for "no position".
    if (preferences.windowPosition.x < 0 || preferences.windowPosition.y < 0)
        preferences.windowPosition = {-1, -1};
    preferences.zoomLevel = std::clamp(preferences.zoomLevel, -100, 100);
    preferences.fontSize = std::clamp(preferences.fontSize, 6, 72);
    preferences.commandLineFontSize = std::clamp(preferences.commandLineFontSize, 6, 72);
    preferences.tabWidth = std::clamp(preferences.tabWidth, 1, 8);
    preferences.overlayOpacity = std::clamp(preferences.overlayOpacity, 20, 100);
}

// Settings are saved with every opened file and zoom step: a failure is told once, until a save succeeds
// again.
void TellFailureOnce(const std::function<bool(wxString& error)>& save) {
    // Shared by Save and ResetToDefaults for the whole process, so a failure of one also silences
    // the next failure of the other.
    static bool hasFailed = false;
    wxString error;
    {
        // The block ends the collector's life before the report is logged, so the report itself is
        // not collected.
        const LogCollector log;
        // The exchange stores this outcome and yields the previous one. Of failure, failure,
        // success, failure, the first and the fourth are reported.
        const bool failedBefore = std::exchange(hasFailed, !save(error));
        if (!hasFailed || failedBefore) return;
        error += log.messages;
    }
    wxLogError("Your settings could not be saved.\n%s", error);
}

// Borrowed, not owned. While it is null, CurrentPreferences hands out a record of its own.
Preferences* current = nullptr;

} // namespace

// ReadSettings and BringIntoRange construct a record to get the defaults, so what is set here also
// counts for missing keys. Without a matching command the hotkey stays empty.
Preferences::Preferences() : wikiUrlTemplate(ProductInfo::wikiUrlTemplate) {
    if (const MenuCommand* command = FindMenuCommand(CommandId::ViewCommandLineOverlay))
        globalHotkey = command->defaultShortcut;
}

wxString Preferences::GetConfigPath() {
    return GetUserConfigDir() + "/dovodiro.ini";
}

void Preferences::Load() {
    // Lines that make no sense are passed over. Of a file that cannot be read, the first save tells.
    const wxLogNull silent;
    const wxString path = GetConfigPath();
    std::vector<std::uint8_t> bytes;
    wxString error;
    // Leaving here keeps the fields as they are, which in a new record means the defaults.
    if (!wxFileExists(path) || !ReadFileBytes(path, bytes, error)) return;

    // Without the test below, an empty file would pass for an old one, and ReadSettings would set
    // layoutMode to 0 instead of leaving 1.
    const std::unique_ptr<wxFileConfig> config = ParseSettings(bytes);
    // An empty or damaged file says no more than a missing one.
    if (std::ranges::any_of(settings, [&](const Setting& each) { return config->HasEntry(each.key); }))
        ReadSettings(*config);
    // Read even when no table key was found: after ResetToDefaults the file may hold nothing but
    // lists.
    ReadLists(*config);
}

void Preferences::ReadSettings(const wxFileConfig& config) {
    // The values of missing keys.
    Preferences missing;
    missing.layoutMode = 0; // child windows: files from before there was a choice
    // For these four a missing key keeps the value that the record has now, so one set before Load
    // stays.
    missing.fontName = fontName;
    missing.fontSize = fontSize;
    missing.tabWidth = tabWidth;
    missing.wikiUrlTemplate = wikiUrlTemplate;
    for (const Setting& setting : settings) {
        const auto read = [&](auto field) {
            if (!ReadValue(config, setting.key, this->*field)) this->*field = missing.*field;
        };
        std::visit(read, setting.field);
    }

    // Must follow the loop, which has read the editor's font. With an editor size of 14 and no
    // usable command line size, the latter becomes 14, not the default 10.
    int stored = 0;
    if (!config.HasEntry("/CommandLine/FontName")) commandLineFontName = fontName;
    if (!ReadValue(config, "/CommandLine/FontSize", stored)) commandLineFontSize = fontSize;

    windowSizeStored =
        ReadValue(config, "/Window/Width", stored) && ReadValue(config, "/Window/Height", stored);
    // ReadValue leaves a coordinate alone when its key is missing; without this, one from an
    // earlier load would remain.
    windowPosition = {-1, -1};
    ReadValue(config, "/Window/X", windowPosition.x);
    ReadValue(config, "/Window/Y", windowPosition.y);
    BringIntoRange(*this);
}

void Preferences::Save() const {
    // After a reset the record still holds the old settings, and writing them would undo it.
    if (resetPending) return;
    TellFailureOnce([this](wxString& error) {
        // What other versions of the program have stored stays, so a file that cannot be read is left alone.
        const wxString path = GetConfigPath();
        std::vector<std::uint8_t> bytes;
        if (wxFileExists(path) && !ReadFileBytes(path, bytes, error)) return false;

        std::string text;
        {
            // Silences the parser alone. The write stands outside this block so that its log
            // messages can still reach the collector in TellFailureOnce.
            const wxLogNull silent;
            const std::unique_ptr<wxFileConfig> config = ParseSettings(bytes);
            WriteSettings(*config);
            WriteLists(*config);
            text = FileText(*config);
        }
        return AtomicWriteFile(path, text, error);
    });
}

void Preferences::WriteSettings(wxFileConfig& config) const {
    for (const Setting& setting : settings)
        std::visit([&](auto field) { WriteValue(config, setting.key, this->*field); }, setting.field);
    // Without a known position, the X and Y already in the file stay. Anything that must be
    // written in every case belongs above this line.
    if (windowPosition == wxPoint(-1, -1)) return;
    WriteValue(config, "/Window/X", windowPosition.x);
    WriteValue(config, "/Window/Y", windowPosition.y);
}

void Preferences::ResetToDefaults() {
    resetPending = true;
    const wxString path = GetConfigPath();
    // With nothing to keep, removing the file is enough: Load treats a missing file as the
    // defaults.
    if (watchSets.empty() && scriptGames.empty() && gameFolders.empty()) {
        if (wxFileExists(path)) wxRemoveFile(path);
        return;
    }
    // The fresh record carries three lists over; recent files, colours and shortcuts go.
    // WriteLists alone is called, so no table key is stored and the next Load keeps the
    // constructor's values.
    Preferences kept;
    kept.watchSets = watchSets;
    kept.scriptGames = scriptGames;
    kept.gameFolders = gameFolders;
    TellFailureOnce([&](wxString& error) {
        const std::unique_ptr<wxFileConfig> config = ParseSettings({});
        kept.WriteLists(*config);
        return AtomicWriteFile(path, FileText(*config), error);
    });
}

// The fallback lives until the process ends. Changes made to it do not pass to a record that is
// set later.
Preferences& CurrentPreferences() {
    static Preferences defaults;
    return current ? *current : defaults;
}

void SetCurrentPreferences(Preferences* preferences) {
    current = preferences;
}
