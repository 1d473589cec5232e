#include "editor/CaosEditorPanel.h"
