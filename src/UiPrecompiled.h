// The headers that nearly every window needs, compiled once.
#include "CorePrecompiled.h"

#include <wx/aui/aui.h>
#include <wx/stc/stc.h>
#include <wx/wx.h>
