#pragma once

#include <cstdlib>
#include <random>
#include <vector>

// Changes bytes as a broken disk, a careless tool or an attacker might. The same seed gives the same damage.
class DamagedBytes {
public:
    explicit DamagedBytes(unsigned seed) : random(seed) {}

    std::vector<std::uint8_t> Damage(std::vector<std::uint8_t> bytes) {
        for (std::size_t changes = 1 + Below(4); changes > 0; --changes)
            DamageOnce(bytes);
        return bytes;
    }

    std::size_t Below(std::size_t limit) { return random() % limit; }

private:
    void DamageOnce(std::vector<std::uint8_t>& bytes) {
        const std::size_t at = Below(bytes.size() + 1);
        const std::size_t length = std::min(Below(Below(2) ? 8 : 200), bytes.size() - at);
        const auto place = bytes.begin() + static_cast<std::ptrdiff_t>(at);
        const std::vector<std::uint8_t> part(place, place + static_cast<std::ptrdiff_t>(length));
        switch (Below(6)) {
        case 0:
            bytes.erase(place, place + static_cast<std::ptrdiff_t>(length));
            break;
        case 1:
            bytes.insert(place, part.begin(), part.end());
            break;
        case 2:
            bytes.resize(at);
            break;
        case 3:
            WriteNumber(bytes, at);
            break;
        default:
            if (length > 0) bytes[at] = static_cast<std::uint8_t>(Below(3) ? random() : bytes[at] + 1);
        }
    }

    // The numbers at which sizes and counts go wrong.
    void WriteNumber(std::vector<std::uint8_t>& bytes, std::size_t at) {
        constexpr std::uint32_t numbers[] = {0,      1,          0x7F,       0xFF,       0x7FFF,
                                             0xFFFF, 0x10000000, 0x7FFFFFFF, 0x80000000, 0xFFFFFFFF};
        const std::uint32_t number = numbers[Below(std::size(numbers))];
        for (std::size_t i = 0; i < 4 && at + i < bytes.size(); ++i)
            bytes[at + i] = static_cast<std::uint8_t>(number >> 8 * i);
    }

    std::mt19937 random;
};

// Calls `check(seed)` for some rounds. DAMAGE_SEED and DAMAGE_ROUNDS choose others, to search for long.
// Each round writes into a folder of its own: overwriting one file again and again waits for the disk.
template <typename Check>
void ForEachDamage(const Check& check) {
    const auto setting = [](const char* name, unsigned otherwise) {
        const char* value = std::getenv(name);
        return value ? static_cast<unsigned>(std::strtoul(value, nullptr, 10)) : otherwise;
    };
    const unsigned first = setting("DAMAGE_SEED", 1);
    const unsigned rounds = setting("DAMAGE_ROUNDS", 3000);
    for (unsigned seed = first; seed != first + rounds && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(testing::Message() << "DAMAGE_SEED=" << seed << " DAMAGE_ROUNDS=1");
        check(seed);
    }
}
