#pragma once

#include <wx/string.h>

#include "GameVersion.h"
#include "formats/AgentDocument.h"

class CAOSSyntax;

// Whether only the Orvane Edition can use the document. Its files have an extension of their own.
bool UsesOrvaneFeatures(const AgentDocument& document, GameVersion game, const CAOSSyntax& syntax);
wxString ForceOrvaneExtension(const wxString& path);
