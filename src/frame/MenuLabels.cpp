#include "frame/MenuLabels.h"
