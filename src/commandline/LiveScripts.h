#pragma once

#include <functional>
#include <vector>

#include <wx/string.h>

#include "ScriptTuple.h"

class IAppFrame;

// Opens scripts of one classifier, fetched from the running game. Once the last of them is there or has
// failed, `whenDone` gets their number and a text about those that could not be fetched, which is empty when
// all could.
void OpenLiveScripts(IAppFrame& frame, const ScriptTuple& type, const std::vector<int>& events,
                     const std::function<void(int opened, const wxString& problem)>& whenDone);
