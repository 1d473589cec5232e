/*
 * Checks the decision whether a processor has the AVX2 level, using a fake that answers from a
 * table. The complete fake must pass; then one thing at a time is taken from a new copy, and each
 * of these must fail.
 */
#include "app/ProcessorCheck.h"

#include <gtest/gtest.h>

namespace {

// A processor with everything, until a test takes something away.
class FakeProcessor : public ProcessorReader {
public:
    CpuidRegisters Cpuid(std::uint32_t leaf) const override {
        // Leaf 0 tells the highest basic leaf. A real processor may answer a higher one with
        // unrelated data, so the check must look there before it asks for leaf 7.
        if (leaf == 7 && leaves.at(0).eax < 7) ADD_FAILURE() << "asked for a leaf that is not there";
        return leaves.at(leaf);
    }
    std::uint64_t EnabledStates() const override { return states; }

    std::map<std::uint32_t, CpuidRegisters> leaves = {{0, {7, 0, 0, 0}},
                                                      {1, {0, 0, 0x3CD83201, 0}},
                                                      {7, {0, 0x128, 0, 0}},
                                                      {0x80000000, {0x80000001, 0, 0, 0}},
                                                      {0x80000001, {0, 0, 0x21, 0}}};
    std::uint64_t states = 0x6;
};

} // namespace

TEST(AppProcessorCheck, AsksForEveryFeatureOfTheLevel) {
    EXPECT_TRUE(HasAvx2Level(FakeProcessor()));
    // The last case leaves the processor complete but lacks a state that the system must enable.
    const std::vector<std::function<void(FakeProcessor&)>> lacks = {
        [](FakeProcessor& fake) { fake.leaves[0].eax = 6; },
        [](FakeProcessor& fake) { fake.leaves[1].ecx &= ~(1u << 22); },
        [](FakeProcessor& fake) { fake.leaves[7].ebx &= ~(1u << 5); },
        [](FakeProcessor& fake) { fake.leaves[0x80000000].eax = 0x80000000; },
        [](FakeProcessor& fake) { fake.leaves[0x80000001].ecx &= ~(1u << 5); },
        [](FakeProcessor& fake) { fake.states = 0x2; },
    };
    for (std::size_t i = 0; i < lacks.size(); ++i) {
        FakeProcessor fake;
        lacks[i](fake);
        EXPECT_FALSE(HasAvx2Level(fake)) << "case " << i;
    }
}
