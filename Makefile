# make run: build and open the program. make test: build and run all tests. make bench: measure what users wait for.
BUILD ?= build
BUILD_TYPE ?= RelWithDebInfo
JOBS ?= $(shell nproc)
PACKAGES = packages.txt

.PHONY: run test bench build configure packages

run: configure
	cmake --build $(BUILD) --parallel $(JOBS) --target dovodiro
	$(BUILD)/bin/dovodiro

test: build
	ctest --test-dir $(BUILD) --no-tests=error --output-on-failure --parallel $(JOBS)

bench: build
	tests/support/with-display $(BUILD)/bin/bench

# Only `run` does without what tests and benchmarks need.
build: PACKAGES += tests/packages.txt
build: configure
	cmake --build $(BUILD) --parallel $(JOBS)

configure: packages
	@cmake -S . -B $(BUILD) -G Ninja -DCMAKE_BUILD_TYPE=$(BUILD_TYPE) > /dev/null

packages:
	@tools/install-packages $(PACKAGES)
