/*
 * Runs the chosen measurements inside an event loop, which those with windows need.
 */
#include <benchmark/benchmark.h>

#include "support/EventLoop.h"

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    return RunInEventLoop(argc, argv, [] {
        benchmark::RunSpecifiedBenchmarks();
        return 0;
    });
}
