/*
 * Supplies agents with known content, and helpers that take them through the tag and document
 * code. AsLoaded imitates an agent that was read from a file with extra bytes behind its tags, and
 * IsSavedAsLoaded then tells whether those bytes are still there after saving.
 */
#pragma once

#include <gtest/gtest.h>

#include "formats/AgentDocumentFile.h"
#include "formats/AgentTags.h"
#include "formats/RawBytes.h"

// An agent with something in every field.
inline AgentBlock PumpAgent() {
    AgentBlock agent;
    agent.chunkName = "Pump";
    agent.agentTypeValue = 1;
    agent.descriptions = {{0, "A pump"}, {1, "Eine Pumpe"}};
    agent.animationFile = "pump.c16";
    agent.animationGallery = "pump";
    agent.animationString = "1 2 255";
    agent.bioenergyValue = 2;
    // The number and its flag are separate fields that are set together; the same goes for
    // spriteFirstImage, webIconBase and removeScript.
    agent.hasBioenergyValue = true;
    agent.spriteFirstImage = 3;
    agent.hasSpriteFirstImage = true;
    agent.webLabel = "Home";
    agent.webUrl = "example.org";
    agent.webIcon = "icon";
    agent.webIconAnimationString = "6";
    agent.webIconBase = 4;
    agent.hasWebIconBase = true;
    agent.removeScript = "enum 1 2 3 kill targ next";
    agent.hasRemoveScript = true;
    agent.scripts = {"new: simp 1 2 3 \"pump\" 1 0 0", "inst"};
    agent.dependencies = {{"pump.c16", 2}, {"pump.wav", 1}};
    agent.customIntTags = {{"Mine", 5}};
    agent.customStringTags = {{"My text", "yes"}};
    return agent;
}

inline AgentBlock EggAgent() {
    AgentBlock agent;
    agent.type = AgentType::EGGS;
    agent.chunkName = "Norn eggs";
    agent.dependencies = {{"norn.gen", 3}};
    // Filled by position, with a different text in each place, so that a mix-up of two fields
    // shows.
    agent.egg = {"norn*", "mum*", "dad*", "eggs.c16", "eggs2.c16", "male", "female", "7"};
    return agent;
}

// The content of its chunk.
inline std::string TagsOf(const AgentBlock& agent) {
    TagBlock tags;
    AgentToTags(agent, tags);
    return Text(WriteTagBlock(tags));
}

// The agent as it comes from a file where a tool left these bytes behind its tags.
inline AgentBlock AsLoaded(const AgentBlock& agent, const std::string& behind) {
    TagBlock tags;
    AgentToTags(agent, tags);
    AgentBlock loaded;
    wxString error;
    EXPECT_TRUE(AgentFromTags(tags, agent.type, agent.chunkName, loaded, error)) << error;
    // Keeps the chunk unpacked, so that the bytes in behind can be found literally in the saved
    // file.
    loaded.compressed = false;
    loaded.rawChunk = Bytes(Text(WriteTagBlock(tags)) + behind);
    return loaded;
}

// Looks for the extra bytes anywhere in the output. They must not be empty or occur in the agent
// itself, or the answer is true without meaning anything.
inline bool IsSavedAsLoaded(const AgentDocument& document, const std::string& behind) {
    std::vector<std::uint8_t> bytes;
    wxString error;
    EXPECT_TRUE(SerializeAgentDocument(document, bytes, error)) << error;
    return Text(bytes).find(behind) != std::string::npos;
}
