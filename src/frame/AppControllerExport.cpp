#include "frame/AppController.h"

void AppController::ExportAsHtml() {}
