#pragma once

// Every text that names the product, in one place.
namespace ProductInfo {

inline constexpr char name[] = "Naro";
inline constexpr char title[] = "Naro DOVO Diro";
inline constexpr char shortTitle[] = "DOVO Diro"; // of questions
inline constexpr char version[] = "1.4.8";
inline constexpr char vendor[] = "Naro";
// "%s" stands for the command name.
inline constexpr char wikiUrlTemplate[] = "https://creatures.wiki/index.php?search=%s";

// Settings of the build (SUPPORT_ADDRESS, DOWNLOAD_PAGE); empty unless they are given.
extern const char supportAddress[];
extern const char downloadPage[];

} // namespace ProductInfo
