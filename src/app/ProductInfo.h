#pragma once

// Every text that names the product, in one place.
namespace ProductInfo {

inline constexpr char name[] = "Naro";
inline constexpr char title[] = "Naro DOVO Diro";
inline constexpr char version[] = "1.4.8";
inline constexpr char vendor[] = "Naro";
inline constexpr char supportAddress[] = "support@naro.example";
inline constexpr char downloadPage[] = "https://naro.example/download/compatibility";
// "%s" stands for the command name.
inline constexpr char wikiUrlTemplate[] = "https://naro.example/caos/%s";

} // namespace ProductInfo
