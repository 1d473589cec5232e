#include "DOVODiroApp.h"

#include <clocale>
#include <cstdlib>
#include <cstring>
#include <cwctype>
#include <filesystem>
#include <string_view>

#include <langinfo.h>
#include <unistd.h>

#include <wx/clipbrd.h>
#include <wx/cmdline.h>
#include <wx/frame.h>
#include <wx/log.h>
#include <wx/msgdlg.h>
#include <wx/stc/stc.h>
#include <wx/stdpaths.h>
#include <wx/utils.h>

#include "DataDirectoryManager.h"
#include "app/CrashReport.h"
#include "app/MenuCommands.h"
#include "app/ProductInfo.h"
#include "app/StandaloneMessage.h"
#include "formats/PictureFile.h"
#include "platform/Appearance.h"
#include "platform/DefaultButton.h"
#include "platform/DisplayServer.h"
#include "platform/EndSignals.h"
#include "platform/WaitingAccent.h"
#include "platform/WindowPlace.h"
#include "preferences/PreferencesDialog.h"
#include "window/IAppFrame.h"

namespace {

// A window that is destroyed while it holds the mouse would keep it for ever.
void ReleaseCaptureInside(wxWindow* destroyed) {
    for (wxWindow* holder = wxWindow::GetCapture(); holder;) {
        if (!destroyed->IsDescendant(holder)) return;
        holder->ReleaseMouse();
        wxWindow* next = wxWindow::GetCapture();
        if (next == holder) return;
        holder = next;
    }
}

// Code views take Ctrl+Alt for the key that types third letters. A shortcut without a command would leave a
// control character in the text.
bool IsUnknownShortcut(const wxEvent& event) {
    if (event.GetEventType() != wxEVT_CHAR || !dynamic_cast<wxStyledTextCtrl*>(event.GetEventObject()))
        return false;
    const auto& key = static_cast<const wxKeyEvent&>(event);
    return key.ControlDown() && key.AltDown() && key.GetUnicodeKey() < WXK_SPACE;
}

// What a crashed program tells about its report.
void ShowCrashMessage(const wxString& reportPath) {
    wxString text = "Crash report saved to:\n\n" + reportPath;
    if (ProductInfo::supportAddress[0])
        text += wxString::Format(
            "\n\nPlease email the report to %s and describe what you were doing when %s crashed.",
            ProductInfo::supportAddress, ProductInfo::name);
    ShowStandaloneMessage(text, wxString::Format("%s Crash", ProductInfo::title), wxOK | wxICON_ERROR);
}

// Outlives the application object.
bool filesHandedOver = false;

// Without a language setting, names that are not ASCII would be read wrong. In Turkish "i" is not the small
// letter of "I": commands, shortcuts and file names would not be found. The toolkit has chosen its encoding
// before main: the program begins anew.
void ChooseCharacterRules(char** argv) {
    constexpr char neutral[] = "C.UTF-8";
    std::setlocale(LC_CTYPE, "");
    const std::string_view encoding = nl_langinfo(CODESET);
    const bool isAscii = encoding == "ANSI_X3.4-1968";
    const bool hasOtherLetters = encoding == "UTF-8" && std::towlower(L'I') != L'i';
    if ((!isAscii && !hasOtherLetters) || !std::setlocale(LC_CTYPE, neutral)) return;
    if (const char* language = std::getenv("LC_ALL"); language && *language) setenv("LANG", language, 1);
    unsetenv("LC_ALL"); // it would go before the next one
    setenv("LC_CTYPE", neutral, 1);
    constexpr char self[] = "/proc/self/exe";
    std::error_code error;
    execv(std::filesystem::read_symlink(self, error).c_str(), argv); // lists of processes show this name
    execv(self, argv);                                               // the file was replaced since the start
}

// The toolkit drops arguments that are no UTF-8, such as files of old disks, unless they are in the form in
// which it knows such names itself.
void KeepOldFileNames(int argc, char** argv) {
    const wxMBConvUTF8 keepsBytes(wxMBConvUTF8::MAP_INVALID_UTF8_TO_PUA);
    for (int i = 1; i < argc; ++i)
        if (wxString::FromUTF8(argv[i]).empty()) argv[i] = strdup(wxString(argv[i], keepsBytes).utf8_str());
}

wxAppConsole* CreateDOVODiroApp() {
    return new DOVODiroApp;
}

} // namespace

int RunDOVODiro(int argc, char** argv) {
    if (argc == 3 && std::strcmp(argv[1], crashMessageOption) == 0) {
        ShowCrashMessage(wxString::FromUTF8(argv[2]));
        return 0;
    }
    ChooseCharacterRules(argv);
    KeepOldFileNames(argc, argv);
    PreferX11();
    // What the toolkit has to say to programmers is not for users.
    wxDisableAsserts();
    wxLog::SetLogLevel(wxLOG_Info);
    wxApp::SetInitializerFunction(CreateDOVODiroApp);
    const int status = wxEntry(argc, argv);
    // For the toolkit, a program without a main loop has failed.
    return filesHandedOver ? 0 : status;
}

std::function<IAppFrame*(Preferences&)> DOVODiroApp::createMainWindow;
std::vector<std::function<void(IAppFrame&)>> DOVODiroApp::recoverySteps;

DOVODiroApp* DOVODiroApp::Get() {
    return dynamic_cast<DOVODiroApp*>(wxTheApp);
}

bool DOVODiroApp::OnInit() {
    InstallCrashHandler(ProductInfo::title, ProductInfo::version);
    if (!wxApp::OnInit()) return false;
    SetAppName(ProductInfo::name);
    SetVendorName(ProductInfo::vendor);
    if (!BecomeRunningInstance()) return false;

    AddPictureFormats();
    preferences.Load();
    SetCurrentPreferences(&preferences);
    ActiveShortcutOverrides() = preferences.shortcuts;
    DataDirectoryManager::Initialize();
    SetApplicationAppearance(preferences.theme);
    PressDefaultButtonsAtOnce();
    Bind(EVT_RESTART_WITH_DEFAULTS, [this](wxCommandEvent&) { RestartWithDefaults(); });
    if (!OpenMainWindow()) return false;

    if (ipcServer) ipcServer->Start();
    return true;
}

bool DOVODiroApp::BecomeRunningInstance() {
    constexpr int attempts = 100;
    constexpr int millisecondsBetween = 100;
    const wxString lock = GetUserConfigDir() + "/lock";
    for (int i = 0; i < attempts && !instanceLock.Take(lock); ++i) {
        const Handover result = HandFilesOver(filesToOpen);
        filesHandedOver = result == Handover::Taken;
        if (filesHandedOver) return false;
        if (result == Handover::Unanswered) return true; // later starts still go to it, should it wake up
        wxMilliSleep(millisecondsBetween);
    }
    ipcServer = std::make_unique<IPCServer>(); // whoever holds the lock: the files must open
    return true;
}

void DOVODiroApp::StopBeingRunningInstance() {
    appFrame = nullptr;
    ipcServer.reset();
    instanceLock.Release();
}

bool DOVODiroApp::OpenMainWindow() {
    if (!createMainWindow) return false;
    appFrame = createMainWindow(preferences);
    wxFrame* window = appFrame->GetFrameWindow();
    mainWindow = window;
    // Questions about documents stand in front of the window.
    CallWhenOnDisplay(*window, [this] { OpenFirstDocuments(); });
    window->Show();
    SetTopWindow(mainWindow);
    SaveWhenToldToEnd([this] {
        if (appFrame) appFrame->KeepForNextStart();
    });
    return true;
}

void DOVODiroApp::OpenFirstDocuments() {
    if (appFrame)
        for (const auto& recover : recoverySteps)
            recover(*appFrame);
    for (const wxString& path : filesToOpen)
        if (appFrame) appFrame->OpenFile(path);
}

void DOVODiroApp::OnInitCmdLine(wxCmdLineParser& parser) {
    wxApp::OnInitCmdLine(parser);
    parser.AddParam("file", wxCMD_LINE_VAL_STRING, wxCMD_LINE_PARAM_OPTIONAL | wxCMD_LINE_PARAM_MULTIPLE);
}

bool DOVODiroApp::OnCmdLineParsed(wxCmdLineParser& parser) {
    for (std::size_t i = 0; i < parser.GetParamCount(); ++i)
        filesToOpen.Add(parser.GetParam(i));
    return wxApp::OnCmdLineParsed(parser);
}

int DOVODiroApp::OnExit() {
    StopBeingRunningInstance();
    wxTheClipboard->Flush(); // what the user has copied stays with the desktop
    return wxApp::OnExit();
}

DOVODiroApp::~DOVODiroApp() {
    SetCurrentPreferences(nullptr);
}

int DOVODiroApp::FilterEvent(wxEvent& event) {
    if (event.GetEventType() == wxEVT_DESTROY) {
        auto* window = static_cast<wxWindow*>(event.GetEventObject());
        ReleaseCaptureInside(window);
        if (window == mainWindow) StopBeingRunningInstance();
    }
    return TakesBackAccent(event) || IsUnknownShortcut(event) ? Event_Processed : Event_Skip;
}

bool DOVODiroApp::OnExceptionInMainLoop() {
    try {
        throw;
    } catch (const std::system_error& error) {
        // A command could not start its thread. It has done nothing yet, and nobody need lose work over it.
        if (error.code() != std::errc::resource_unavailable_try_again) throw;
    }
    wxMessageBox("The system runs too many programs to do this now.\nClose some of them and try again.",
                 ProductInfo::name, wxOK | wxICON_ERROR);
    return true;
}

void DOVODiroApp::OnUnhandledException() {
    // The crash handler writes its report and ends the program.
    std::abort();
}

void DOVODiroApp::RestartWithDefaults() {
    if (wxWindow* top = GetTopWindow(); top && !top->Close()) return;
    DeletePendingObjects(); // a window on its way out lets no message stand
    preferences.ResetToDefaults();
    StopBeingRunningInstance(); // or the new process hands over to this one

    const wxString program = wxStandardPaths::Get().GetExecutablePath();
    const wchar_t* const arguments[] = {program.wc_str(), nullptr};
    if (wxExecute(arguments, wxEXEC_ASYNC) != 0) return;
    wxMessageBox(
        wxString::Format("Your preferences were reset to their defaults, but %s could not restart itself. "
                         "Please open it again.",
                         ProductInfo::name),
        "Reset to Defaults", wxOK | wxICON_ERROR);
}
