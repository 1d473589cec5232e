/*
 * Opens and steers the reference window, the decode tables, two helper dialogs, the guides and the
 * About box. The windows are held by weak references, which become null when a window is
 * destroyed, so they are tested before use and made anew on demand. followedGame is the game last
 * taken from the typed text or from SetGame, and new reference and decode table windows start from
 * it unless a caller names another.
 */
#include "frame/ReferenceCommands.h"

#include <wx/msgdlg.h>
#include <wx/utils.h>

#include "app/AsciiText.h"
#include "app/FileBytes.h"
#include "app/LogCollector.h"
#include "app/ProductInfo.h"
#include "commandline/CommandLinePanel.h"
#include "connection/GameConnection.h"
#include "frame/AppController.h"
#include "frame/CurrentGame.h"
#include "platform/FileManager.h"
#include "platform/TemporaryFolder.h"
#include "reference/CAOSGuideGenerator.h"
#include "window/IAppFrame.h"

namespace {

// Makes the dialog at first use or after it was destroyed, and otherwise brings the existing one
// to the front. Tracking is set up once for each new dialog.
template <typename Dialog>
void OpenDialog(wxWeakRef<Dialog>& dialog, IAppFrame& appFrame, AppController& controller) {
    if (!dialog) {
        dialog = new Dialog(appFrame);
        controller.TrackPopupActivation(dialog);
    }
    dialog->Show();
    dialog->Raise();
}

void OpenCaosGuide(IAppFrame& frame, const std::string& html) {
    // Has to exist before the folder and the file are tried, because its reason goes into the
    // report when they fail.
    const LogCollector log;
    const wxString folder = TemporaryFolder();
    const wxString path = folder + "/caos_guide.html";
    // This text stands when the folder is empty, as the write is then not tried. Otherwise the
    // write gets the variable for its own error.
    wxString error = "There is no temporary folder.";
    if (folder.empty() || !AtomicWriteFile(path, html, error)) {
        const wxString reason = log.reason.empty() ? wxString() : log.reason + ". ";
        return frame.ReportError("The guide could not be written. " + reason + error); // the path is long
    }
    const wxBusyCursor busy;
    OpenWebPage("file://" + path);
}

} // namespace

// What differs between the two guides. The order is for the error message, the question goes to
// engines of the C3 era, and generate builds the page here for the other games.
struct ReferenceCommands::Guide {
    const char* order;
    const char* question; // that makes an engine write its own guide
    decltype(&CAOSGuideGenerator::GenerateAlphabetical) generate;
};

// The command line speaks to the window's game, whatever document is in front.
GameVersion ReferenceCommands::GameOfTypedText() const {
    const bool isInPrompt = CommandLinePanel::WithPrompt(wxWindow::FindFocus());
    return isInPrompt ? appFrame.GetGameVersion() : appFrame.GetGameInFront().version;
}

void ReferenceCommands::FollowTypedText() {
    // Acts only when the game differs from the one followed last, so that opening a window again
    // does not undo the user's own choice of game in it.
    if (const GameVersion game = GameOfTypedText(); game != followedGame) TurnTo(game);
}

void ReferenceCommands::TurnTo(GameVersion version) {
    // Set even when neither window is open, since one that is opened later starts from it.
    followedGame = version;
    if (reference) reference->SetGame(version);
    if (decodeTables) decodeTables->SetGame(version);
}

ReferenceFrame& ReferenceCommands::ShowReferenceWindow(const std::string& command, GameVersion game) {
    // Comes first because it can change followedGame, which stands in for None on the next line.
    // Without a command, game only serves to make a new window.
    FollowTypedText();
    if (game == GameVersion::None) game = followedGame;
    ReferenceFrame& window =
        controller.OpenPopup(reference, [&] { return new ReferenceFrame(appFrame.GetFrameWindow(), game); });
    if (!command.empty()) window.ShowCommand(game, command);
    window.FocusSearch();
    return window;
}

void ReferenceCommands::ReloadReferenceWindow() {
    if (reference) reference->Reload();
}

DecodeTablesFrame& ReferenceCommands::OpenDecodeTables() {
    FollowTypedText();
    return controller.OpenPopup(decodeTables,
                                [this] { return new DecodeTablesFrame(appFrame, followedGame); });
}

void ReferenceCommands::ShowDecodeTable(const DecodeTableRef& table, std::optional<int> value,
                                        GameVersion game) {
    DecodeTablesFrame& window = OpenDecodeTables();
    // OpenDecodeTables has just followed the typed text, so followedGame is up to date here.
    window.ShowTable(game == GameVersion::None ? followedGame : game, table, value);
}

void ReferenceCommands::SearchDecodeTables() {
    OpenDecodeTables().FocusSearch();
}

void ReferenceCommands::OpenBitfieldCalculator() {
    OpenDialog(bitfieldCalculator, appFrame, controller);
}

void ReferenceCommands::OpenAnimStringGenerator() {
    OpenDialog(animStringGenerator, appFrame, controller);
}

void ReferenceCommands::ShowAlphabeticalGuide() {
    ShowGuide({"alphabetical", "dbg: html 0", &CAOSGuideGenerator::GenerateAlphabetical});
}

void ReferenceCommands::ShowCategoricalGuide() {
    ShowGuide({"categorical", "dbg: html 1", &CAOSGuideGenerator::GenerateCategorical});
}

void ReferenceCommands::ShowGuide(const Guide& guide) {
    const GameVersion game = GameOfTypedText();
    // The guide for these games is built from the program's own data and needs no running engine.
    if (!IsC3Era(game))
        return OpenCaosGuide(appFrame, guide.generate(appFrame.GetReference(game), appFrame.GetSyntax(game),
                                                      appFrame.GetDecodeInfo(game), game));

    const wxBusyCursor busy;
    GameConnection connection; // the window can be at another game, and stays there
    // The window's own game is asked through the engine that the window knows. For another game,
    // the record names only the game.
    const bool isWindowsGame = game == appFrame.GetGameVersion();
    if (!connection.Connect(isWindowsGame ? appFrame.GetEngine() : EngineRecord{game}))
        return controller.Game().ReportSilence(connection.FailureReason());
    appFrame.TakeEngine(connection.GetEngine());
    std::string reply;
    int resultCode = 0;
    const bool answered = connection.Execute(guide.question, reply, resultCode);
    // Some connections bring an engine's error as a reply like any other.
    if (answered && resultCode == 0 && TrimAscii(reply).starts_with('<'))
        return OpenCaosGuide(appFrame, reply);
    // Reached when no answer came, when the result code is not 0, or when the trimmed reply does
    // not begin with '<', as with a plain error text.
    appFrame.ReportError(wxString::Format("Failed to retrieve %s guide from game.", guide.order));
}

void ReferenceCommands::ShowAbout() {
    wxString text = wxString::Format("%s\n\nVersion %s", ProductInfo::title, ProductInfo::version);
    // Tests the first character, so an empty text adds no blank lines.
    if (*ProductInfo::downloadPage) text << "\n\n" << ProductInfo::downloadPage;
    wxMessageBox(text, wxString("About ") + ProductInfo::title, wxOK | wxICON_INFORMATION,
                 appFrame.GetFrameWindow());
}

void ReferenceCommands::SetGame(GameVersion version) {
    // Turns the windows without comparing games, so one that the user had turned elsewhere comes
    // back as well. The two dialogs below are turned only here and do not follow the typed text.
    TurnTo(version);
    if (bitfieldCalculator) bitfieldCalculator->SetGame(version);
    if (animStringGenerator) animStringGenerator->SetGame(version);
}

void ReferenceCommands::OnGameDataLoaded(GameVersion version) {
    // Asks the window for its game instead of using followedGame, because the user can have turned
    // it to another. Windows at other games are left as they are.
    if (reference && reference->Game() == version) reference->Reload();
    if (decodeTables && decodeTables->Game() == version) decodeTables->ShowPage();
}

void ReferenceCommands::ApplyTheme(const ThemeColors& colours) {
    if (bitfieldCalculator) bitfieldCalculator->ApplyTheme(colours);
    if (animStringGenerator) animStringGenerator->ApplyTheme(colours);
}
