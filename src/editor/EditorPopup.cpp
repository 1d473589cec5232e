/*
 * Makes the small windows that explain code, either as plain text or as an HTML page, and builds
 * the page for an entry of the reference. Both kinds of popup follow one path: create the window
 * and a single view inside it, fill the view, measure the content, limit the size and let ShowAt
 * place it. GetMarkedText depends on that layout. The caller gets a popup that is already on
 * display.
 */
#include "editor/EditorPopup.h"

#include <algorithm>

#include <wx/popupwin.h>
#include <wx/textctrl.h>
#include <wx/tokenzr.h>

#include "app/CreaturesText.h"
#include "app/Preferences.h"
#include "app/ThemeColors.h"
#include "caos/CAOSReference.h"
#include "caos/CAOSReferenceHtml.h"
#include "caos/CodeTheme.h"
#include "caos/HtmlText.h"
#include "window/HtmlView.h"
#include "window/WrappedText.h"

namespace {

// All sizes count device-independent pixels.
constexpr int textWidthMargin = 40;
constexpr int textHeightMargin = 8;
const wxSize smallestText(150, 40);
const wxSize largestText(400, 300);
constexpr int pageWidth = 420;
constexpr int pageHeightMargin = 10;
constexpr int emptyPageHeight = 40;
constexpr int smallestPage = 40;
constexpr int largestPage = 360;
constexpr int lineHeight = 20;
constexpr int layoutHeight = 2000; // no page needs a scroll bar while it is measured

// Below the line that the popup explains, or above it at the bottom of the display.
void ShowAt(wxPopupWindow& popup, const wxSize& size, const wxPoint& position) {
    // The size is set first, because Position uses it to find out whether the popup fits below.
    // With `position` at y = 500 and a line of 20 pixels, the popup starts at 500 or, moved above,
    // ends at 480.
    popup.SetClientSize(size);
    const wxSize line(0, popup.FromDIP(lineHeight));
    popup.Position(position - line, line);
    popup.Show();
}

wxSize TextSize(wxTextCtrl& view, const wxString& text) {
    wxSize size(0, 0);
    // Empty tokens are kept so that blank lines add to the height too.
    for (const wxString& line : wxStringTokenize(text, "\n", wxTOKEN_RET_EMPTY_ALL)) {
        size.x = std::max(size.x, view.GetTextExtent(line).x);
        size.y += view.GetTextExtent("X").y;
    }
    size += view.FromDIP(wxSize(textWidthMargin, textHeightMargin));
    // First the upper limit, then the lower one. A longest line of 200 pixels gives 200 + 40 = 240
    // unscaled, while one of 50 is raised from 90 to 150.
    size.DecTo(view.FromDIP(largestText));
    size.IncTo(view.FromDIP(smallestText));
    return size;
}

// The category and when the script goes on after the command.
std::string FactsLine(const CAOSReferenceEntry& entry) {
    std::string line = EscapeHtmlQuoted(entry.category);
    // With neither category nor tick behaviour the result is empty, and ReferenceEntryPage then
    // leaves out the whole line.
    if (entry.tickBehaviour.empty()) return line;
    if (!line.empty()) line += " &middot; ";
    return line + (entry.tickBehaviour == "same" ? "<i>Continues this tick</i>"
                                                 : "<i>Continues on a later tick</i>");
}

} // namespace

wxWindow* OpenTextPopup(wxWindow* parent, const wxString& text, const wxPoint& position) {
    auto* popup = new wxPopupWindow(parent, wxBORDER_NONE);
    auto* view = new wxTextCtrl(popup, wxID_ANY, "", wxDefaultPosition, wxDefaultSize,
                                wxTE_MULTILINE | wxTE_READONLY | wxTE_DONTWRAP | wxBORDER_NONE);
    const Preferences& preferences = CurrentPreferences();
    const ThemeColors colours = CurrentThemeColors();
    // The font has to be set before WrapLines and TextSize, which measure the text with this view.
    view->SetFont(CodeFont(preferences.fontName, preferences.fontSize));
    view->SetBackgroundColour(colours.popupBackground);
    view->SetForegroundColour(colours.popupForeground);
    popup->SetBackgroundColour(colours.popupBackground);
    // Wraps at 400 - 40 = 360 pixels, so that the margin added by TextSize still fits into the
    // largest width.
    const wxString wrapped = WrapLines(*view, text, view->FromDIP(largestText.x - textWidthMargin));
    view->ChangeValue(wrapped);
    const wxSize size = TextSize(*view, wrapped);
    // The view is inset by 6 pixels at the sides and 4 above and below; the popup's own background
    // fills the rim.
    const wxPoint margin = popup->FromDIP(wxPoint(6, textHeightMargin / 2));
    view->SetSize(margin.x, margin.y, size.x - 2 * margin.x, size.y - 2 * margin.y);
    ShowAt(*popup, size, position);
    return popup;
}

wxWindow* OpenHtmlPopup(wxWindow* parent, const wxString& page, const wxPoint& position) {
    auto* popup = new wxPopupWindow(parent, wxBORDER_NONE);
    const int width = popup->FromDIP(pageWidth);
    // The width is final from the start, since the height of the laid out page depends on it. The
    // height is only for measuring and is replaced below.
    auto* view =
        new HtmlView(popup, wxSize(width, popup->FromDIP(layoutHeight)), wxHW_SCROLLBAR_AUTO | wxBORDER_NONE);
    view->Bind(wxEVT_HTML_LINK_CLICKED, [](wxHtmlLinkEvent&) {}); // links lead nowhere from here
    view->SetPage(page);
    const wxHtmlContainerCell* root = view->GetInternalRepresentation();
    const int content = root ? root->GetHeight() : popup->FromDIP(emptyPageHeight);
    // With less room below its text the view would show a scroll bar.
    const int margin = std::max(popup->FromDIP(pageHeightMargin), view->GetCharHeight());
    // A content of 100 pixels with a margin of 10 gives 110. One of 500 is cut to 360, and the
    // view scrolls.
    const int height =
        std::clamp(content + margin, popup->FromDIP(smallestPage), popup->FromDIP(largestPage));
    view->SetSize(width, height);
    ShowAt(*popup, {width, height}, position);
    return popup;
}

wxString GetMarkedText(const wxWindow& popup) {
    // Expects a popup from one of the two functions above, whose first child is the view. Another
    // kind of child would make the reference cast throw.
    wxWindow* view = popup.GetChildren().front();
    if (auto* page = dynamic_cast<HtmlView*>(view)) return page->MarkedText();
    return dynamic_cast<wxTextCtrl&>(*view).GetStringSelection();
}

wxString ReferenceEntryPage(const CAOSReferenceEntry& entry, bool asFunction, int argument,
                            const ThemeColors& colours) {
    // An entry without a function form is shown as a command even when a function was asked for.
    // This must be settled before the four texts below are chosen, so that they all describe the
    // same form.
    asFunction = asFunction && !entry.functionKindName.empty();
    const std::string& syntax = asFunction ? entry.functionSyntax : entry.syntax;
    const std::string& kind = asFunction ? entry.functionKindName : entry.kindName;
    const std::string& arguments = asFunction ? entry.functionArgumentTypes : entry.argumentTypes;
    const std::string& description = asFunction ? entry.functionDescription : entry.description;
    const wxColour dim = BlendColour(colours.popupForeground, colours.popupBackground, 0.7);

    std::string page =
        HtmlPageStart({HtmlColour(colours.popupBackground), HtmlColour(colours.popupForeground)}) +
        "<tt><b>" +
        SyntaxToHtml(syntax, entry.name, kind, arguments, argument, HtmlColour(colours.popupAccent)) +
        "</b></tt>";
    const std::string facts = FactsLine(entry);
    if (!facts.empty()) page += "<br><font color=\"" + HtmlColour(dim) + "\">" + facts + "</font>";
    if (!description.empty())
        page += "<p>" + EntryDescriptionToHtml(description, [](const std::string&) { return false; });
    // The page is put together as bytes and decoded once, as a whole.
    return DecodeCreaturesText(page + "</body></html>");
}
