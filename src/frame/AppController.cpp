#include "frame/AppController.h"

AppController::AppController(IAppFrame* owner) : owner(owner) {}

AppController::~AppController() {
    *aliveToken = false;
}

FocusedTextTarget AppController::GetFocusedTextTarget() const {
    return {};
}

void AppController::SetPopupAccelerators(wxWindow*, const std::vector<wxAcceleratorEntry>&) {}

void AppController::UpdateCaretStatus(int, int) {}

void AppController::ApplyThemeToToolWindows(const ThemeColors&) {}

void AppController::OnSystemColoursChanged() {}

void AppController::TrackPopupActivation(wxFrame*) {}
