// The headers that nearly every test needs, compiled once.
#include <gtest/gtest.h>

#include "../src/CorePrecompiled.h"
