#pragma once

#include <wx/string.h>

#include "GameVersion.h"
#include "formats/AgentDocument.h"

class CAOSSyntax;

// What makes that only the Orvane Edition can use the document: the first thing found, for the user to read.
// Empty when there is none. The edition's files have an extension of their own.
wxString FindOrvaneFeature(const AgentDocument& document, GameVersion game, const CAOSSyntax& syntax);
wxString ForceOrvaneExtension(const wxString& path);
