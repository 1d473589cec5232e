/*
 * Makes the picture for a command from small SVG drawings that are kept as text. ToolImage looks
 * up the shapes, sets them into a common frame, puts real colours in place of names such as
 * {blue}, and hands the result to wxWidgets. The colours are chosen for the light or dark
 * appearance at that moment, so a picture must be asked for again to follow a change.
 */
#include "frame/ToolImages.h"

#include <algorithm>

#include <wx/settings.h>

#include "app/CommandIds.h"

namespace {

// Drawn on a square of 16 units.
struct Drawing {
    // The key of the table. The search takes the first match, so a second entry for the same
    // command would have no effect.
    int command;
    // SVG elements whose colours are names from `inks`, braces included. The vertical axis points
    // down, so larger second numbers lie lower.
    const char* shapes;
};

// The bar lies at height 14, and the arrow comes down from 2 to its tip at 10.5, which leaves a
// gap between them. Two commands share this drawing.
constexpr char intoBar[] = R"(<path stroke="{ink}" d="M3 14H13"/>
<path stroke="{blue}" d="M8 2V10.5 M4.5 7L8 10.5L11.5 7"/>)";

// clang-format off
constexpr Drawing drawings[] = {
    {CommandId::FileNew, R"(<path stroke="{ink}" d="M3 1.5H9.5L13 5V14.5H3Z M9.5 1.5V5H13"/>
<path stroke="{green}" d="M8 7V12 M5.5 9.5H10.5"/>)"},
    {CommandId::FileOpen, R"(<path stroke="{orange}" d="M1.5 13.5V2.5H6L7.5 4.5H12.5V7 M1.5 13.5L4 7H15L12.5 13.5Z"/>)"},
    {CommandId::FileSave, R"(<path stroke="{blue}" d="M2 2H11.5L14 4.5V14H2Z M5 2V5.5H10V2 M4.5 14V9H11.5V14"/>)"},
    {CommandId::FileSaveAll, R"(<path stroke="{blue}" d="M1.5 4.5H9.5L11.5 6.5V14.5H1.5Z M4 14.5V10.5H9V14.5 M4.5 1.5H12.5L14.5 3.5V11.5"/>)"},
    {CommandId::EditCut, R"(<path stroke="{ink}" d="M5.75 10.75L11 1.5 M10.25 10.75L5 1.5"/>
<path stroke="{red}" d="M2.5 12.5A2 2 0 1 0 6.5 12.5A2 2 0 1 0 2.5 12.5 M9.5 12.5A2 2 0 1 0 13.5 12.5A2 2 0 1 0 9.5 12.5"/>)"},
    {CommandId::EditCopy, R"(<path stroke="{ink}" d="M5.5 5.5H13.5V14.5H5.5Z M2.5 10.5V1.5H10.5"/>)"},
    {CommandId::EditPaste, R"(<path stroke="{ink}" d="M5.5 3H3V14.5H13V3H10.5 M5.5 1.5H10.5V4.5H5.5Z"/>
<path stroke="{blue}" d="M6 8H10 M6 11H10"/>)"},
    {CommandId::EditFind, R"(<path stroke="{ink}" d="M2 6.5A4.5 4.5 0 1 0 11 6.5A4.5 4.5 0 1 0 2 6.5 M10 10L14.5 14.5"/>)"},
    {CommandId::EditUndo, R"(<path stroke="{blue}" d="M2.5 6H10A4 4 0 0 1 10 14H6 M5.5 3L2.5 6L5.5 9"/>)"},
    {CommandId::EditRedo, R"(<path stroke="{blue}" d="M13.5 6H6A4 4 0 0 0 6 14H10 M10.5 3L13.5 6L10.5 9"/>)"},
    {CommandId::EditBlockIndent, R"(<path stroke="{ink}" d="M9 3.5H14.5 M9 8H14.5 M9 12.5H14.5"/>
<path stroke="{blue}" d="M1.5 8H6.5 M4 5.5L6.5 8L4 10.5"/>)"},
    {CommandId::EditBlockOutdent, R"(<path stroke="{ink}" d="M9 3.5H14.5 M9 8H14.5 M9 12.5H14.5"/>
<path stroke="{blue}" d="M6.5 8H1.5 M4 5.5L1.5 8L4 10.5"/>)"},
    {CommandId::EditBlockComment, R"(<path stroke="{blue}" stroke-width="2" d="M8 2.5V13.5 M3.25 5.25L12.75 10.75 M12.75 5.25L3.25 10.75"/>)"},
    {CommandId::EditBlockUncomment, R"(<path stroke="{grey}" stroke-width="2" d="M8 2.5V13.5 M3.25 5.25L12.75 10.75 M12.75 5.25L3.25 10.75"/>
<path stroke="{red}" d="M2 14L14 2"/>)"},
    {CommandId::EditReformat, R"(<path stroke="{ink}" d="M2 2.5H11 M7 6H14 M7 10H12 M2 13.5H11"/>
<path stroke="{blue}" d="M4.5 5.5H2.5V10.5H4.5"/>)"},
    {CommandId::ToolsCheckSyntax, R"(<path stroke="{ink}" d="M4 3.5L1 8L4 12.5 M12 3.5L15 8L12 12.5"/>
<path stroke="{green}" stroke-width="2" d="M5.5 8.5L7.25 10.5L10.5 5.5"/>)"},
    {CommandId::InjectScript, intoBar},
    {CommandId::InjectInstall, intoBar},
    {CommandId::InjectEvent, R"(<path stroke="{ink}" d="M2 14H14"/>
<path stroke="{orange}" d="M4.5 2V10.5 M2 8L4.5 10.5L7 8 M11.5 2V10.5 M9 8L11.5 10.5L14 8"/>)"},
    {CommandId::InjectInstallAndEvent, R"(<path stroke="{ink}" d="M2 14H14"/>
<path fill="{green}" d="M5.5 1.5H10.5V6H14L8 12L2 6H5.5Z"/>)"},
    {CommandId::InjectRemove, R"(<path stroke="{ink}" d="M3 14H13"/>
<path stroke="{red}" d="M8 10.5V2 M4.5 5.5L8 2L11.5 5.5"/>)"},
    {CommandId::ScriptoriumSourceEngine, R"(<path stroke="{green}" d="M1 8H6.5 M4 5.5L6.5 8L4 10.5 M15 8H9.5 M12 5.5L9.5 8L12 10.5"/>)"},
    {CommandId::DebugPauseResume, R"(<path fill="{ink}" d="M4 3H6.5V13H4Z M9.5 3H12V13H9.5Z"/>)"},
    {CommandId::DebugStep, R"(<path fill="{ink}" d="M3 3L10 8L3 13Z M11 3H13.5V13H11Z"/>)"},
};
// clang-format on

struct Ink {
    // The braces belong to the name, so that replacing it cannot touch other text of the SVG.
    const char* name;
    const char* onLight;
    const char* onDark;
};

// A name used in a drawing needs an entry here, or it stays in the SVG as an invalid colour.
constexpr Ink inks[] = {
    {"{ink}", "#3F4A55", "#D0D7DE"},   {"{grey}", "#8A939C", "#8A939C"},   {"{blue}", "#1F6FD0", "#6CB0FF"},
    {"{green}", "#2C8C3C", "#6CCB78"}, {"{orange}", "#D9731A", "#FFA657"}, {"{red}", "#C9302C", "#FF7B72"},
};

} // namespace

wxBitmapBundle ToolImage(int command) {
    const auto drawing = std::ranges::find(drawings, command, &Drawing::command);
    // A command without a drawing gets an empty bundle.
    if (drawing == std::end(drawings)) return {};
    // The group's settings hold for all shapes that do not state their own. A path with only a
    // fill gets no outline, as no stroke colour is set here.
    wxString svg = R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 16 16">
<g fill="none" stroke-width="1.5" stroke-linecap="round" stroke-linejoin="round">)";
    svg << drawing->shapes << "</g></svg>";
    const bool isDark = wxSystemSettings::GetAppearance().IsDark();
    // Replaces every occurrence: in a dark appearance "{red}" becomes "#FF7B72".
    for (const Ink& ink : inks)
        svg.Replace(ink.name, isDark ? ink.onDark : ink.onLight);
    // The size is that at normal scale; the bundle can render the shapes larger for denser
    // screens.
    return wxBitmapBundle::FromSVG(svg.utf8_str(), wxSize(16, 16));
}
