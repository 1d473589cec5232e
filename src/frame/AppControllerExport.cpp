#include "frame/AppController.h"
