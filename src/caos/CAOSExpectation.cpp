/*
 * Maps the type letters of arguments to coarser expectations and stacks them, taking a letter
 * without a case as a plain value.
 */
#include "caos/CAOSExpectation.h"

namespace {

CAOSExpectation ArgumentKind(char type) {
    switch (type) {
    case 's':
        return CAOSExpectation::String;
    case 'c':
        return CAOSExpectation::Condition;
    case '#':
    case 'I':
    case 'S':
        return CAOSExpectation::Bareword;
    default:
        return CAOSExpectation::Value;
    }
}

} // namespace

void PushArgumentKinds(std::string_view argumentTypes, CAOSExpectations& stack) {
    // For "vcs" this pushes String, Condition, Value, so Value is popped first.
    for (auto type = argumentTypes.rbegin(); type != argumentTypes.rend(); ++type)
        stack.push_back(ArgumentKind(*type));
}

void PushCondition(CAOSExpectations& stack) {
    using enum CAOSExpectation;
    stack.insert(stack.end(), {AndOr, Value, Operator, Value});
}
