/*
 * Turns a shader name into the bytes that the games use, and wraps a finished pack in two PRAY
 * chunks: one that describes the agent and one that carries the file. The names of both chunks
 * derive from the encoded name, and the first chunk refers to them in its tags and its script.
 */
#include "shader/ShaderAgent.h"

#include <algorithm>

#include "app/CreaturesText.h"
#include "app/Fail.h"
#include "formats/TagBlock.h"

namespace {

constexpr std::uint32_t shaderCategory = 12; // of a dependency
// With its ending it has to fit into the name of a part of an agent file.
constexpr std::size_t longestName = 120;

// Without the cast a byte such as 0xE9 would be -23 where char is signed, and count as a control
// character.
bool IsForbidden(char character) {
    return static_cast<unsigned char>(character) < 0x20 || character == 0x7F ||
           std::string_view("\\/:*?\"<>|").find(character) != std::string_view::npos;
}

} // namespace

bool EncodeShaderName(const wxString& name, std::string& encoded, wxString& error) {
    if (name.empty()) return Fail(error, "Enter a shader name first.");
    wxString unsupported;
    if (!EncodeCreaturesText(name, encoded, &unsupported))
        return Fail(error, FormatUnsupportedCharsMessage(unsupported));
    if (std::ranges::any_of(encoded, IsForbidden))
        return Fail(error, "A shader name can't contain line breaks or any of these: \\ / : * ? \" < > |");
    // Counted in encoded bytes: 120 and the 7 of ".oeshad" or " shader" make 127.
    if (encoded.size() > longestName)
        return Fail(error, wxString::Format("A shader name can have %zu characters at most.", longestName));
    return true;
}

// The name goes into a quoted string of the script, so it must have passed EncodeShaderName, which
// refuses quotes and line breaks.
std::vector<PrayChunk> MakeShaderAgent(const std::string& name, const std::vector<std::uint8_t>& pack) {
    const std::string agentName = name + " shader";
    const std::string fileName = name + ".oeshad";

    TagBlock tags;
    tags.SetIntTag("Agent Type", 0);
    tags.SetIntTag("Script Count", 1);
    tags.SetIntTag("Dependency Count", 1);
    tags.SetIntTag("Dependency Category 1", shaderCategory);
    tags.SetStringTag("Agent Description", "User shader pack: " + name);
    tags.SetStringTag("Script 1", "* Installs " + fileName + " into the game's Shaders directory.\n" +
                                      "setv va00 pray deps \"" + agentName + "\" 1\n");
    tags.SetStringTag("Dependency 1", fileName);
    return {{PackChunkType("DSAG"), agentName, WriteTagBlock(tags), true},
            {PackChunkType("FILE"), fileName, pack, true}};
}
