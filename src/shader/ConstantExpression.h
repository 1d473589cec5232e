#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

// The value of an integer expression with C's operators, without names, comparisons and logic. Nothing when
// the text is no such expression or a value leaves the 64-bit range.
std::optional<std::int64_t> EvaluateConstant(std::string_view text);
