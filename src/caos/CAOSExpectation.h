#pragma once

#include <string_view>
#include <vector>

// What the words before it lead a reader of CAOS to expect next. The top of a stack is its last element.
enum class CAOSExpectation : int {
    Value = 0,
    String = 1,
    Condition = 2, // stands for a value, an operator, a value and AndOr
    Operator = 3,
    AndOr = 4, // an optional "and" or "or" that continues a condition
    Bareword = 5,
};
using CAOSExpectations = std::vector<CAOSExpectation>;

// Both push so that the first argument is on top.
void PushArgumentKinds(std::string_view argumentTypes, CAOSExpectations& stack);
void PushCondition(CAOSExpectations& stack);
