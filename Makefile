# make run: build and open the program. make test: build and run all tests. make bench: measure what users wait for.
BUILD ?= build
BUILD_TYPE ?= RelWithDebInfo
JOBS ?= $(shell nproc)

.PHONY: run test bench build packages

run: build
	$(BUILD)/bin/dovodiro

test: build
	ctest --test-dir $(BUILD) --output-on-failure --parallel $(JOBS)

bench: build
	tests/support/with-display $(BUILD)/bin/bench

build: packages
	@cmake -S . -B $(BUILD) -G Ninja -DCMAKE_BUILD_TYPE=$(BUILD_TYPE) > /dev/null
	cmake --build $(BUILD) --parallel $(JOBS)

packages:
	@tools/install-packages
