#pragma once

#include <string>
#include <string_view>

// The whole fragment shader around the function `shade` that the user writes: what the engine hands it, the
// helpers that the user can call, and `main`. With OESHAD_SCENE_GRAB, which the build sets for
// a source that defines OESHAD_SCENE, it can read what lies behind the sprite.
std::string WrapShader(std::string_view source);
