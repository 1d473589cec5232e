/*
 * Sets up a text control's fonts, colours, margins, indicators and fold symbols, either for CAOS
 * or for plain text. Both themes begin with ApplyTextSettings, which resets every style, so
 * anything specific has to come after it. ApplyEditorTheme then adds syntax colours, indicators
 * and folding, and ApplyPlainTextTheme takes the fold margin and old styles away again, so one
 * control can change between the two.
 */
#include "caos/CodeTheme.h"

#include <algorithm>
#include <string>

#include <wx/stc/stc.h>

#include "app/Preferences.h"
#include "app/ThemeColors.h"
#include "caos/CAOSLexer.h"
#include "caos/CAOSStyle.h"

namespace {

// The colour of each CAOSStyle.
constexpr wxColour ThemeColors::*styleColours[] = {
    &ThemeColors::editorForeground,
    &ThemeColors::syntaxCommand,
    &ThemeColors::syntaxFlow,
    &ThemeColors::syntaxKeyword,
    &ThemeColors::syntaxPrefix,
    &ThemeColors::syntaxNumber,
    &ThemeColors::syntaxString,
    &ThemeColors::syntaxComment,
    &ThemeColors::syntaxUnknown,
    &ThemeColors::syntaxC2P,
    &ThemeColors::commandLineBuiltin,
    &ThemeColors::commandLineSnippet,
    &ThemeColors::commandLineSubstitution,
};
// Catches a style without a colour, but not a wrong order: the entries must follow the numbers of
// CAOSStyle.
static_assert(std::size(styleColours) == caosStyleCount);

// An alpha of -1 leaves the control's own setting alone; fillAlpha decides for both values.
struct Indicator {
    int style;
    wxColour ThemeColors::*colour;
    int fillAlpha = -1;
    int outlineAlpha = -1;
};
// The place in this list is the indicator's number in the control, so a new entry in the middle
// would renumber those behind it.
constexpr Indicator indicators[] = {
    {wxSTC_INDIC_SQUIGGLE, &ThemeColors::errorIndicator},
    {wxSTC_INDIC_FULLBOX, &ThemeColors::errorIndicator, 35, 70},
    {wxSTC_INDIC_ROUNDBOX, &ThemeColors::wordHighlight, 80, 160},
    {wxSTC_INDIC_ROUNDBOX, &ThemeColors::blockMatchHighlight, 60, 120},
};

constexpr int foldMarkers[][2] = {
    {wxSTC_MARKNUM_FOLDEROPEN, wxSTC_MARK_BOXMINUS},
    {wxSTC_MARKNUM_FOLDER, wxSTC_MARK_BOXPLUS},
    {wxSTC_MARKNUM_FOLDERSUB, wxSTC_MARK_VLINE},
    {wxSTC_MARKNUM_FOLDERTAIL, wxSTC_MARK_LCORNER},
    {wxSTC_MARKNUM_FOLDEREND, wxSTC_MARK_BOXPLUSCONNECTED},
    {wxSTC_MARKNUM_FOLDEROPENMID, wxSTC_MARK_BOXMINUSCONNECTED},
    {wxSTC_MARKNUM_FOLDERMIDTAIL, wxSTC_MARK_TCORNER},
};

constexpr int lineNumberMargin = 0;
// Keeps the margin at one width up to 9999 lines, so that the text does not shift while a short
// script grows.
constexpr std::size_t fewestDigits = 4;
constexpr int foldMargin = 2;
constexpr int foldMarginWidth = 16;

// What CAOS and plain text have in common.
void ApplyTextSettings(wxStyledTextCtrl& control, const ThemeColors& colours) {
    const Preferences& preferences = CurrentPreferences();
    control.StyleSetFont(wxSTC_STYLE_DEFAULT, CodeFont(preferences.fontName, preferences.fontSize));
    control.StyleSetForeground(wxSTC_STYLE_DEFAULT, colours.editorForeground);
    control.StyleSetBackground(wxSTC_STYLE_DEFAULT, colours.editorBackground);
    // Copies the default style to all the others. The default's font and colours must therefore be
    // set before it, and the line number colours after it, or they would be lost.
    control.StyleClearAll();
    control.StyleSetForeground(wxSTC_STYLE_LINENUMBER, colours.editorLineNumberFg);
    control.StyleSetBackground(wxSTC_STYLE_LINENUMBER, colours.editorLineNumberBg);
    control.SetCaretForeground(colours.editorCaret);

    control.SetTabWidth(preferences.tabWidth);
    control.SetUseTabs(preferences.indentUseTabs);
    control.SetIndent(preferences.tabWidth);

    control.SetMarginType(lineNumberMargin, wxSTC_MARGIN_NUMBER);
    // Measures with the line number style, so the font has to be in place by now.
    FitLineNumberMargin(control);
}

void ApplyIndicators(wxStyledTextCtrl& control, const ThemeColors& colours) {
    int number = 0;
    for (const Indicator& indicator : indicators) {
        control.IndicatorSetStyle(number, indicator.style);
        control.IndicatorSetForeground(number, colours.*indicator.colour);
        // Squiggles have no fill, so their entry skips both alpha calls.
        if (indicator.fillAlpha >= 0) {
            control.IndicatorSetAlpha(number, indicator.fillAlpha);
            control.IndicatorSetOutlineAlpha(number, indicator.outlineAlpha);
        }
        // Draws beneath the text, which stays readable under the filled boxes.
        control.IndicatorSetUnder(number, true);
        ++number;
    }
}

void ApplyFolding(wxStyledTextCtrl& control, const ThemeColors& colours) {
    control.SetMarginType(foldMargin, wxSTC_MARGIN_SYMBOL);
    // Only markers in the mask show in this margin; without it the fold symbols would not appear
    // here.
    control.SetMarginMask(foldMargin, static_cast<int>(wxSTC_MASK_FOLDERS));
    control.SetMarginWidth(foldMargin, foldMarginWidth);
    // Makes the control report clicks on the margin.
    control.SetMarginSensitive(foldMargin, true);
    for (const auto& [marker, symbol] : foldMarkers)
        control.MarkerDefine(marker, symbol, colours.editorLineNumberBg, colours.editorLineNumberFg);
    control.SetFoldMarginColour(true, colours.editorLineNumberBg);
    control.SetFoldMarginHiColour(true, colours.editorLineNumberBg);
    control.SetFoldFlags(wxSTC_FOLDFLAG_LINEAFTER_CONTRACTED);
    // Covers only changes of the fold structure; clicks on the margin are not handled by this
    // flag.
    control.SetAutomaticFold(wxSTC_AUTOMATICFOLD_CHANGE);
}

} // namespace

wxFont CodeFont(const wxString& face, int size) {
    // The fallback goes behind the chosen face, and stands alone when none is chosen.
    const wxString faces = face.empty() ? "Monospace" : face + ",Monospace";
    return wxFontInfo(size).Family(wxFONTFAMILY_MODERN).FaceName(faces);
}

void ApplyEditorTheme(CAOSLexer& lexer, wxStyledTextCtrl* control, const CAOSSyntax* syntax,
                      const ThemeColors& colours) {
    lexer.syntax = syntax;
    // With the container lexer the control does no styling itself, but asks the program for it by
    // an event.
    control->SetLexer(wxSTC_LEX_CONTAINER);
    ApplyTextSettings(*control, colours);
    // Has to follow ApplyTextSettings, which gives every style the default colours.
    for (int style = 0; style < caosStyleCount; ++style)
        control->StyleSetForeground(style, colours.*styleColours[style]);
    control->StyleSetBold(static_cast<int>(CAOSStyle::Prefix), true);
    ApplyIndicators(*control, colours);
    ApplyFolding(*control, colours);
}

void FitLineNumberMargin(wxStyledTextCtrl& control) {
    // 12 lines still reserve four digits, 12345 lines take five. The underscore in the measured
    // text adds some room beside the number.
    const std::size_t digits = std::max(fewestDigits, std::to_string(control.GetLineCount()).size());
    control.SetMarginWidth(lineNumberMargin,
                           control.TextWidth(wxSTC_STYLE_LINENUMBER, "_" + wxString('9', digits)));
}

void ApplyPlainTextTheme(wxStyledTextCtrl* control, const ThemeColors& colours) {
    control->SetLexer(wxSTC_LEX_NULL);
    ApplyTextSettings(*control, colours);
    // The control may have had the CAOS theme before, which shows this margin and makes it react
    // to clicks.
    control->SetMarginWidth(foldMargin, 0);
    control->SetMarginSensitive(foldMargin, false);
    // This lexer writes no styles: those of CAOS would stay.
    control->ClearDocumentStyle();
    // An end of -1 stands for the end of the document.
    control->Colourise(0, -1);
}
