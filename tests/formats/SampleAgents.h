#pragma once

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
    agent.egg = {"norn*", "mum*", "dad*", "eggs.c16", "eggs2.c16", "male", "female", "7"};
    return agent;
}

// The content of its chunk.
inline std::string TagsOf(const AgentBlock& agent) {
    TagBlock tags;
    AgentToTags(agent, tags);
    return Text(WriteTagBlock(tags));
}
