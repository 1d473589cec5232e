#pragma once

#include <string>

#include <wx/gdicmn.h>
#include <wx/string.h>

class ThemeColors;
class wxWindow;
struct CAOSReferenceEntry;

// Small windows beside the mouse that explain a piece of text. They leave the keyboard and the mouse to the
// editor, and stay until their parent destroys them. Positions are those of the screen.
wxWindow* OpenTextPopup(wxWindow* parent, const wxString& text, const wxPoint& position);
wxWindow* OpenHtmlPopup(wxWindow* parent, const wxString& page, const wxPoint& position);
// What the user has marked there with the mouse.
wxString GetMarkedText(const wxWindow& popup);

// A reference entry as a page, the parameter at `argument` (-1 for none) in the accent colour.
wxString ReferenceEntryPage(const CAOSReferenceEntry& entry, bool asFunction, int argument,
                            const ThemeColors& colours);
