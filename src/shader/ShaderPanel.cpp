/*
 * Builds the shader editor's controls and its log. The constructor creates them, loads a starting
 * text and only then binds the handlers for changes, which lead to SourceChanged and so to the
 * recovery copy. The buttons for the pack come from a table of labels, actions and conditions, and
 * each asks the frame before it acts. Messages go to a read-only view at the bottom, whose text
 * GetLog returns.
 */
#include "shader/ShaderPanel.h"

#include <wx/button.h>
#include <wx/sizer.h>
#include <wx/stattext.h>
#include <wx/stc/stc.h>
#include <wx/textctrl.h>

#include "app/ThemeColors.h"
#include "editor/EditorDropTarget.h"
#include "shader/GlslTheme.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"
#include "window/WindowHelpers.h"

namespace {

// Passes the sprite's colour through unchanged until the user edits it.
constexpr char newSource[] = "// Return the color to draw for each fragment.\n"
                             "// texel = the sprite's color (pre-tint); uv = sprite-local 0..1.\n"
                             "// Helpers: spriteUV(), spriteSize(), sampleSprite(uv), shaderTime(),\n"
                             "//          param(0..63), texelSize(), worldPos().\n"
                             "vec4 shade(vec4 texel, vec2 uv)\n"
                             "{\n"
                             "    return texel;\n"
                             "}\n";

wxStyledTextCtrl* NewView(wxWindow* parent) {
    auto* view = new wxStyledTextCtrl(parent, wxID_ANY);
    SetUpCodeView(*view);
    // An event that is not skipped ends here: with Ctrl held the wheel does nothing, otherwise the
    // view scrolls as usual.
    view->Bind(wxEVT_MOUSEWHEEL, [](wxMouseEvent& event) { event.Skip(!event.ControlDown()); }); // no zoom
    return view;
}

} // namespace

ShaderPanel::ShaderPanel(wxWindow* parent, IAppFrame& frame, int number)
    : wxPanel(parent, wxID_ANY, wxDefaultPosition, wxDefaultSize, wxTAB_TRAVERSAL | wxBORDER_NONE),
      frame(frame), number(number),
      recovery([this] { return WriteRecoveryCopy(); },
               [&frame](const wxString& message) { frame.AppendError(message); }) {
    BuildUI();
    LoadFileText(*sourceEditor, newSource);
    sourceEditor->Bind(wxEVT_STC_CHANGE, [this](wxStyledTextEvent&) { SourceChanged(); });
    // Undo back to the saved text arrives here, and so does a save, which changes no text.
    // IsModified is false then, and the recovery copy is told so.
    sourceEditor->Bind(wxEVT_STC_SAVEPOINTREACHED, [this](wxStyledTextEvent&) { SourceChanged(); });
    nameField->Bind(wxEVT_TEXT,
                    [this](wxCommandEvent&) { SourceChanged(); }); // the recovery copy has it, too
    ApplyTheme(CurrentThemeColors());
}

void ShaderPanel::BuildUI() {
    const int border = FromDIP(6);
    auto* column = new wxBoxSizer(wxVERTICAL);

    auto* nameRow = new wxBoxSizer(wxHORIZONTAL);
    nameField = new wxTextCtrl(this, wxID_ANY, "myshader");
    nameField->SetToolTip("Enter the shader name you'll use in CAOS, e.g. shdr \"name\". Naro uses that name "
                          "for the .oeshad file.");
    auto* open = new wxButton(this, wxID_ANY, "Open...");
    auto* save = new wxButton(this, wxID_ANY, "Save GLSL...");
    nameRow->Add(new wxStaticText(this, wxID_ANY, "Name:"), InRow(*this, 4));
    nameRow->Add(nameField, InRow(*this, 8).Proportion(1));
    nameRow->Add(open, InRow(*this, 4));
    nameRow->Add(save, InRow(*this));
    column->Add(nameRow, wxSizerFlags().Expand().Border(wxALL, border));

    sourceEditor = NewView(this);
    sourceEditor->SetDropTarget(new EditorDropTarget(frame, *sourceEditor));
    // With 4 parts here and 1 for the log, the source gets four fifths of the height that is left
    // over.
    column->Add(sourceEditor, wxSizerFlags(4).Expand().Border(wxLEFT | wxRIGHT, border));

    AddPackButtons(*column);

    column->Add(new wxStaticText(this, wxID_ANY, "Diagnostics:"),
                wxSizerFlags().Border(wxLEFT | wxRIGHT, border));
    diagnosticsView = NewView(this);
    MakeReadOnly(*diagnosticsView);
    diagnosticsView->SetMarginWidth(1, 0);
    diagnosticsView->SetWrapMode(wxSTC_WRAP_WORD);
    diagnosticsView->SetDropTarget(new CaosFileDropTarget(frame));
    column->Add(diagnosticsView, wxSizerFlags(1).Expand().Border(wxALL, border));
    SetSizer(column);

    open->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { OnOpen(); });
    // While a build runs, OnOpen would only end in the refusal of ConfirmClose.
    open->Bind(wxEVT_UPDATE_UI, [this](wxUpdateUIEvent& event) { event.Enable(!compiling); });
    save->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { SaveGlsl(); });
}

void ShaderPanel::AddPackButtons(wxSizer& column) {
    // HasPack is also false during a build, so all four buttons are disabled then.
    const auto hasPack = [this] { return HasPack(); };
    const struct {
        const char* label;
        std::function<void()> run;
        std::function<bool()> isEnabled;
        // Must not be null, as the loop below looks at its first character; an empty text means no
        // tooltip.
        const char* help = "";
    } buttons[] = {
        {"Compile", [this] { Compile(nullptr); }, [this] { return !compiling; }},
        {"Install to Game", [this] { UsePack([this] { InstallToGame(); }); },
         [this] { return HasPack() && CanInstall(); },
         "Write the pack into the connected game's Shaders directory and hot-reload it (dbg: shdr)."},
        {"Save Pack...", [this] { UsePack([this] { SavePack(); }); }, hasPack},
        {"Export Agent...", [this] { UsePack([this] { ExportAgent(); }); }, hasPack,
         "Export an .agents file. Inject it from My Agents to install the shader."},
    };
    auto* row = NewButtonRow();
    for (const auto& [label, run, isEnabled, help] : buttons) {
        auto* button = new wxButton(this, wxID_ANY, label);
        if (*help) button->SetToolTip(help);
        // The table is gone when this function returns, so the handlers hold copies of its
        // functions.
        button->Bind(wxEVT_BUTTON, [this, run = run](wxCommandEvent&) {
            if (frame.AskAboutChanges(glsl.path)) run();
        });
        // Asked again whenever the toolkit updates its controls, so nothing has to enable the
        // buttons when a build ends.
        button->Bind(wxEVT_UPDATE_UI,
                     [isEnabled = isEnabled](wxUpdateUIEvent& event) { event.Enable(isEnabled()); });
        row->Add(button, InRow(*this, 4));
    }
    column.Add(row, wxSizerFlags().Expand().Border(wxALL, FromDIP(6)));
}

void ShaderPanel::SetFocus() {
    if (!lastFocus.GiveBack()) sourceEditor->SetFocus();
}

void ShaderPanel::ApplyTheme(const ThemeColors& colours) {
    ApplyGlslTheme(*sourceEditor, colours);
    ApplyMessageTheme(*diagnosticsView, colours);
}

// A read-only view refuses text from the program, too, so the lock is lifted for the moment. The
// line break goes before the text, which spares the log an empty last line, and the caret then
// moves to the end to show the newest message.
void ShaderPanel::AppendMessage(const wxString& text) {
    diagnosticsView->SetReadOnly(false);
    diagnosticsView->AppendText(diagnosticsView->GetLength() > 0 ? "\n" + text : text);
    diagnosticsView->SetReadOnly(true);
    diagnosticsView->GotoPos(diagnosticsView->GetLength());
}

wxString ShaderPanel::GetLog() const {
    return diagnosticsView->GetText();
}

// " Glow.OESHAD " becomes "glow.oeshad" and then "glow". Lower case comes first, so the ending is
// found however it was typed, and names can be compared directly. A field with only spaces or only
// the ending gives an empty name.
wxString ShaderPanel::GetShaderName() const {
    const wxString name = nameField->GetValue().Lower().Trim(true).Trim(false);
    wxString bareName;
    return name.EndsWith(".oeshad", &bareName) ? bareName : name;
}
