/*
 * Draws the application's icon from an SVG text kept in the program, and keeps the finished set
 * for all callers.
 */
#include "window/AppIcon.h"

#include <wx/bmpbndl.h>

namespace {

// An egg that holds a command prompt.
const char drawing[] = R"svg(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64">
<linearGradient id="sky" x1="0" y1="0" x2="0" y2="64" gradientUnits="userSpaceOnUse">
<stop offset="0" stop-color="#2F9E8F"/><stop offset="1" stop-color="#14505E"/>
</linearGradient>
<linearGradient id="shell" x1="20" y1="8" x2="44" y2="58" gradientUnits="userSpaceOnUse">
<stop offset="0" stop-color="#FFFDF4"/><stop offset="1" stop-color="#F0D9A8"/>
</linearGradient>
<rect x="1" y="1" width="62" height="62" rx="13" fill="url(#sky)"/>
<path d="M32 6 C43 6 53 23 53 37 C53 50 44 58 32 58 C20 58 11 50 11 37 C11 23 21 6 32 6 Z" fill="url(#shell)"/>
<path d="M21 27 L32 36 L21 45" fill="none" stroke="#14505E" stroke-width="6" stroke-linecap="round"
 stroke-linejoin="round"/>
<path d="M34 46 L43 46" fill="none" stroke="#D9622B" stroke-width="6" stroke-linecap="round"/>
</svg>)svg";

wxIconBundle DrawIcons() {
    wxIconBundle icons;
    // The drawing is const, which picks the overload that copies the text; the one for a writable
    // buffer changes it while parsing.
    const wxBitmapBundle bundle = wxBitmapBundle::FromSVG(drawing, wxSize(256, 256));
    for (const int size : {16, 32, 48, 256})
        icons.AddIcon(bundle.GetIcon(wxSize(size, size)));
    return icons;
}

} // namespace

const wxIconBundle& AppIcons() {
    // Drawn at the first call, not before main, when wxWidgets isn't ready for bitmaps. The
    // reference stays valid until the program ends.
    static const wxIconBundle icons = DrawIcons();
    return icons;
}
