#include "frame/AppController.h"

void AppController::BindCommonEvents(wxEvtHandler&) {}
