#pragma once

#include <dtl/dtl.hpp>

// What turns the left sequence into the right one, element by element.
template <typename Element, typename Sequence>
auto DiffSteps(const Sequence& left, const Sequence& right) {
    dtl::Diff<Element, Sequence> diff(left, right);
    diff.compose();
    return diff.getSes().getSequence();
}
