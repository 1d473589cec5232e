/*
 * Evaluates an integer expression with brackets, signs and binary operators in 64 bits, and gives
 * no value when anything in it fails. ReadLevel joins operands by the operator table and calls
 * itself for the right side; ReadOperand reads signs, brackets and numbers and returns to
 * ReadLevel inside a bracket. All of them eat from the front of `rest`, so the order of calls is
 * the order of the text.
 */
#include "shader/ConstantExpression.h"

#include <algorithm>
#include <charconv>
#include <limits>

namespace {

using Value = std::optional<std::int64_t>;
constexpr std::int64_t smallest = std::numeric_limits<std::int64_t>::min();
constexpr std::int64_t largest = std::numeric_limits<std::int64_t>::max();

// Each nested sign or bracket is a recursive call, so this bounds the stack. 199 brackets around a
// number still pass, 200 do not.
constexpr int deepestNesting = 200; // the text can come from anybody

Value Add(std::int64_t a, std::int64_t b) {
    std::int64_t result = 0;
    return __builtin_add_overflow(a, b, &result) ? Value() : result;
}

Value Subtract(std::int64_t a, std::int64_t b) {
    std::int64_t result = 0;
    return __builtin_sub_overflow(a, b, &result) ? Value() : result;
}

Value Multiply(std::int64_t a, std::int64_t b) {
    std::int64_t result = 0;
    return __builtin_mul_overflow(a, b, &result) ? Value() : result;
}

bool CanDivide(std::int64_t a, std::int64_t b) {
    // The smallest value divided by -1 would be one more than the largest.
    return b != 0 && !(a == smallest && b == -1);
}

bool CanShift(std::int64_t places) {
    // 2 to the power of 62 is the highest power of two that a signed 64-bit value holds.
    return places >= 0 && places <= 62;
}

// The higher level binds more tightly.
struct Operator {
    std::string_view text;
    int level;
    Value (*apply)(std::int64_t a, std::int64_t b);
};
constexpr Operator operators[] = {
    {"|", 1, [](std::int64_t a, std::int64_t b) -> Value { return a | b; }},
    {"^", 2, [](std::int64_t a, std::int64_t b) -> Value { return a ^ b; }},
    {"&", 3, [](std::int64_t a, std::int64_t b) -> Value { return a & b; }},
    {"<<", 4,
     [](std::int64_t a, std::int64_t b) {
         // Multiplying catches an overflow and also serves negative values: -3 << 2 is -3 * 4 =
         // -12.
         return CanShift(b) ? Multiply(a, std::int64_t{1} << b) : Value();
     }},
    {">>", 4, [](std::int64_t a, std::int64_t b) { return CanShift(b) ? Value(a >> b) : Value(); }},
    {"+", 5, Add},
    {"-", 5, Subtract},
    {"*", 6, Multiply},
    {"/", 6, [](std::int64_t a, std::int64_t b) { return CanDivide(a, b) ? Value(a / b) : Value(); }},
    {"%", 6, [](std::int64_t a, std::int64_t b) { return CanDivide(a, b) ? Value(a % b) : Value(); }},
};

class Parser {
public:
    explicit Parser(std::string_view text) : rest(text) {}

    // Reads as far as operators of this level or a higher one go.
    Value ReadLevel(int level) {
        Value value = ReadOperand();
        while (value) {
            const Operator* next = PeekOperator();
            if (!next || next->level < level) break;
            rest.remove_prefix(next->text.size());
            // One level higher on the right makes equal operators group from the left: in 8-2-1
            // the right side stops after 2, giving 6, then 5. In 2+3*4 it reads on through the 12,
            // giving 14.
            const Value right = ReadLevel(next->level + 1);
            value = right ? next->apply(*value, *right) : right;
        }
        return value;
    }

    bool IsAtEnd() {
        SkipBlanks();
        return rest.empty();
    }

private:
    // When only blanks are left the search finds no position, and the minimum then removes just
    // what is there.
    void SkipBlanks() { rest.remove_prefix(std::min(rest.find_first_not_of(" \t\n\v\f\r"), rest.size())); }

    bool Take(char character) {
        if (!rest.starts_with(character)) return false;
        rest.remove_prefix(1);
        return true;
    }

    const Operator* PeekOperator() {
        SkipBlanks();
        // Logical operators are not supported. Without this check "||" would pass for "|"; now it
        // stays unread and the evaluation gives no value.
        if (rest.starts_with("||") || rest.starts_with("&&")) return nullptr;
        const auto* found = std::ranges::find_if(
            operators, [this](const Operator& each) { return rest.starts_with(each.text); });
        return found == std::end(operators) ? nullptr : found;
    }

    Value ReadOperand() {
        // The depth is not lowered on this way out, which does not matter because the missing
        // value makes the whole evaluation fail.
        if (++depth > deepestNesting) return {};
        const Value value = ReadPrefixed();
        --depth;
        return value;
    }

    Value ReadPrefixed() {
        SkipBlanks();
        if (Take('+')) return ReadOperand();
        if (Take('-')) {
            const Value value = ReadOperand();
            // Negating the smallest value overflows, and Subtract then gives no value.
            return value ? Subtract(0, *value) : value;
        }
        if (Take('~')) {
            const Value value = ReadOperand();
            return value ? Value(~*value) : value;
        }
        if (!Take('(')) return ReadNumber();
        const Value value = ReadLevel(1);
        SkipBlanks();
        return Take(')') ? value : Value();
    }

    Value ReadNumber() {
        const bool isHexadecimal = rest.starts_with("0x") || rest.starts_with("0X");
        // from_chars does not accept the prefix itself, even for base 16.
        if (isHexadecimal) rest.remove_prefix(2);
        std::uint64_t value = 0;
        const auto [end, error] =
            std::from_chars(rest.data(), rest.data() + rest.size(), value, isHexadecimal ? 16 : 10);
        // Covers missing digits as well as numbers beyond the signed range.
        if (error != std::errc() || value > std::uint64_t{largest}) return {};
        rest.remove_prefix(static_cast<std::size_t>(end - rest.data()));
        if (!Take('u')) Take('U');
        return static_cast<std::int64_t>(value);
    }

    std::string_view rest;
    int depth = 0;
};

} // namespace

std::optional<std::int64_t> EvaluateConstant(std::string_view text) {
    Parser parser(text);
    const Value value = parser.ReadLevel(1);
    // Text left over makes the value void: "4px" reads 4 and stops before "px". The check must
    // follow ReadLevel, which moves the parser on.
    return parser.IsAtEnd() ? value : Value();
}
