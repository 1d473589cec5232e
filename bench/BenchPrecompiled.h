// The headers that nearly every measurement needs, compiled once.
#include <benchmark/benchmark.h>

#include "../src/CorePrecompiled.h"
