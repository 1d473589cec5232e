/*
 * Finds the first reason why a document of agents and bundled files may not be saved. The search
 * runs from the whole document down to one agent and its parts, agents before files, and ends at
 * the first fault text that is not empty. The checks of an agent's parts return only the end of a
 * sentence, starting with a space, and their caller puts the agent's name in front. The document
 * is not changed.
 */
#include "formats/AgentDocumentFile.h"

namespace {

using std::to_string;

// In quotes. A message with all of a long name could be wider than the screen.
std::string Quoted(const std::string& name) {
    constexpr std::size_t shown = 40;
    // A name of 40 bytes is shown whole; one of 41 bytes shows its first 40 and three dots.
    return "'" + name.substr(0, shown) + (name.size() > shown ? "...'" : "'");
}

// Each check gives the first fault, or an empty text.

std::string NameFault(const std::string& name, const std::string& chunk, const std::string& position) {
    // An empty name can't be quoted, so the position has to tell which chunk is meant.
    if (name.empty()) return position + " has an empty chunk name";
    // The length must stay below the field size: a name that fills the whole field is refused too.
    if (name.size() < prayNameFieldSize) return {};
    return chunk + " " + Quoted(name) + " name exceeds the PRAY chunk-name field (127-byte) limit";
}

std::string DependencyFault(const AgentBlock& agent) {
    for (std::size_t i = 0; i < agent.dependencies.size(); ++i) {
        const auto& [name, category] = agent.dependencies[i];
        // Counts from 1, like the numbers in the tag names.
        if (name.empty()) return " dependency " + to_string(i + 1) + " has empty filename";
        const auto* end = std::end(SelectableDependencyCategories);
        if (std::find(std::begin(SelectableDependencyCategories), end, category) == end)
            return " dependency " + Quoted(name) + " has invalid category " + to_string(category) +
                   " (engine rejects this value)";
    }
    return {};
}

std::string ScriptFault(const AgentBlock& agent) {
    const auto found = std::find(agent.scripts.begin(), agent.scripts.end(), "");
    if (found == agent.scripts.end()) return {};
    return " script " + to_string(found - agent.scripts.begin() + 1) + " is empty";
}

std::string DescriptionFault(const AgentBlock& agent) {
    bool isDescribed[std::size(DescriptionLanguageNames)] = {};
    for (const AgentDescription& description : agent.descriptions) {
        const std::uint32_t language = description.language;
        // A language beyond the table has no place in the array and is not judged here.
        if (language >= std::size(isDescribed)) continue;
        // The exchange sets the mark and returns the old one, so the first description of a
        // language passes and the second is the fault.
        if (std::exchange(isDescribed[language], true))
            return std::string(" has multiple descriptions for language '") +
                   DescriptionLanguageName(language) + "'";
    }
    return {};
}

std::string AgentFault(const AgentBlock& agent, std::size_t position) {
    const std::string nameFault =
        NameFault(agent.chunkName, "Agent block", "Agent block " + to_string(position));
    if (!nameFault.empty()) return nameFault;
    // Runs after the name check because these messages quote the name.
    for (const auto check : {DependencyFault, ScriptFault, DescriptionFault}) {
        const std::string fault = check(agent);
        if (!fault.empty()) return "Agent " + Quoted(agent.chunkName) + fault;
    }
    return {};
}

std::string DocumentFault(const AgentDocument& document) {
    for (std::size_t i = 0; i < document.agents.size(); ++i) {
        const std::string fault = AgentFault(document.agents[i], i);
        if (!fault.empty()) return fault;
    }
    for (std::size_t i = 0; i < document.files.size(); ++i) {
        const std::string fault =
            NameFault(document.files[i].name, "FILE chunk", "FILE chunk " + to_string(i));
        if (!fault.empty()) return fault;
    }
    return {};
}

} // namespace

bool ValidateAgentDocument(const AgentDocument& document, std::string& message) {
    std::string fault = DocumentFault(document);
    if (fault.empty()) return true;
    // Reached only with a fault; for a valid document the caller's message stays as it was.
    message = std::move(fault);
    return false;
}
