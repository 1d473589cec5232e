/*
 * Builds the editor panel and takes it down again. The constructor makes the text control, lets it
 * fill the panel, sets up its looks and behaviour, and binds the events last. The destructor first
 * silences timers, hover help and control, and only then destroys the child windows.
 */
#include "editor/CaosEditorPanel.h"

#include <wx/sizer.h>
#include <wx/stc/stc.h>

#include "app/Preferences.h"
#include "app/ThemeColors.h"
#include "caos/CodeTheme.h"
#include "caos/CommandCompletion.h"
#include "editor/EditorDropTarget.h"
#include "editor/EditorMarks.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"
#include "window/TextTips.h"

namespace {

constexpr int dwellMilliseconds = 400;

} // namespace

CaosEditorPanel::CaosEditorPanel(wxWindow* parent, IAppFrame* frame, CAOSSyntax& syntax, int documentId)
    : wxPanel(parent, wxID_ANY, wxDefaultPosition, wxDefaultSize, wxTAB_TRAVERSAL | wxNO_BORDER),
      frame(frame), documentId(documentId),
      recoveryCopy([this] { return WriteRecoveryCopy(); },
                   [frame](const wxString& message) { frame->AppendError(message); }) {
    origin.game = frame->GetGameForNewScripts();
    control = new wxStyledTextCtrl(this, wxID_ANY);
    // The control owns the drop target from here on and deletes it.
    control->SetDropTarget(new EditorDropTarget(*frame, *control));
    auto* sizer = new wxBoxSizer(wxVERTICAL);
    sizer->Add(control, 1, wxEXPAND);
    SetSizer(sizer);
    SetUpControl(syntax);
    BindEvents();
}

CaosEditorPanel::~CaosEditorPanel() {
    for (wxTimer* timer : {&checkTimer, &highlightTimer, &indentTimer})
        timer->Stop();
    hoverHelp.Close();
    // The control must not tell a half-destroyed panel anything.
    control->SetEvtHandlerEnabled(false);
    // The null lexer styles nothing, so the control no longer asks the panel for styles.
    control->SetLexer(wxSTC_LEX_NULL);
    // Done here, while the panel's members still exist. The base class would destroy the control
    // only after they have gone.
    DestroyChildren();
}

void CaosEditorPanel::SetUpControl(CAOSSyntax& syntax) {
    const ThemeColors colours = CurrentThemeColors();
    ApplyEditorTheme(lexer, control, &syntax, colours);
    control->MarkerDefine(flashMarker, wxSTC_MARK_BACKGROUND);
    control->MarkerDefine(tickMarker, wxSTC_MARK_UNDERLINE);
    ApplyMarkColours(colours);

    SetUpCodeView(*control);
    SetUpCompletionList(*control);
    control->SetBackSpaceUnIndents(true);
    // This holds for line ends typed from now on; those already in a text are not converted.
    control->SetEOLMode(wxSTC_EOL_LF);
    control->SetCaretWidth(2);
    // Reports of changed styles and marks would only slow the editor down.
    control->SetModEventMask(wxSTC_MOD_INSERTTEXT | wxSTC_MOD_DELETETEXT | wxSTC_MOD_CONTAINER);
    // A zoom of 0 is the control's normal size and needs no call.
    if (const int zoom = CurrentPreferences().zoomLevel) control->SetZoom(zoom);
}

void CaosEditorPanel::BindEvents() {
    control->Bind(wxEVT_STC_STYLENEEDED, &CaosEditorPanel::OnStyleNeeded, this);
    control->Bind(wxEVT_STC_UPDATEUI, &CaosEditorPanel::OnUpdateUI, this);
    control->Bind(wxEVT_STC_CHARADDED, &CaosEditorPanel::OnCharAdded, this);
    control->Bind(wxEVT_KEY_DOWN, &CaosEditorPanel::OnKeyDown, this);
    control->Bind(wxEVT_STC_MODIFIED, &CaosEditorPanel::OnModified, this);
    OnMouseRest(*control, dwellMilliseconds,
                [this](wxStyledTextEvent& event) { hoverHelp.OnDwellStart(event); });
    control->Bind(wxEVT_STC_DOUBLECLICK, &CaosEditorPanel::OnDoubleClick, this);
    control->Bind(wxEVT_MOUSEWHEEL, &CaosEditorPanel::OnMouseWheel, this);
    control->Bind(wxEVT_RIGHT_DOWN, &CaosEditorPanel::OnRightDown, this);
    control->Bind(wxEVT_CONTEXT_MENU, &CaosEditorPanel::OnContextMenu, this);
    control->Bind(wxEVT_LEFT_DOWN, &CaosEditorPanel::OnClickJumpToLabel, this);
    control->Bind(wxEVT_STC_MARGINCLICK, &CaosEditorPanel::OnMarginClick, this);
    control->Bind(wxEVT_STC_SAVEPOINTLEFT, &CaosEditorPanel::OnSavePoint, this);
    control->Bind(wxEVT_STC_SAVEPOINTREACHED, &CaosEditorPanel::OnSavePoint, this);
    // The margin's width is in pixels, so it has to be fitted again when the digits change their
    // size.
    control->Bind(wxEVT_STC_ZOOM, [this](wxStyledTextEvent&) { FitLineNumberMargin(*control); });

    // A wxTimer without an owner sends its events to itself. Each handler is thus bound on its own
    // timer, and no ids are needed to tell them apart.
    highlightTimer.Bind(wxEVT_TIMER, &CaosEditorPanel::OnHighlightTimer, this);
    checkTimer.Bind(wxEVT_TIMER, &CaosEditorPanel::OnCheckTimer, this);
    indentTimer.Bind(wxEVT_TIMER, &CaosEditorPanel::OnIndentTimer, this);
}
