/*
 * Collects the variables that a script text uses or describes, and the groups under which they are
 * listed. Run makes a group for each script, then takes in the descriptions, then the uses of
 * indexed and of named variables. Descriptions and uses reach their entry through Find, which ties
 * a key to one VariableInfo, so that both end up in the same place. The order matters: uses rely
 * on the groups and descriptions gathered before them.
 */
#include "panes/VariableScan.h"

#include <algorithm>
#include <map>

#include "caos/CAOSSyntax.h"
#include "caos/ClassifierNames.h"
#include "caos/ScriptDefinitions.h"
#include "caos/VariableDescriptions.h"
#include "caos/VariableUses.h"

using VariableDescriptions::VarKind;
using VariableDescriptions::VarMeta;

namespace {

class Scanner {
public:
    Scanner(const std::string& text, const CAOSSyntax& syntax, const ClassifierNames& names)
        : text(text), eventNames(names), scriptNames(CollectScriptDefinitions(text)),
          namedWords(syntax.NamedVariableWords()), globalWords(syntax.NamedVariableFunctions()),
          variableCommands(syntax.VariableArgumentWords()) {}

    VariableScan Run() {
        const std::vector<ScriptRange> scripts = FindScriptRanges(text);
        // Each branch of AddGroup appends exactly one group, so group i belongs to script i.
        // AddUse counts on this when it takes a script index as a group index; nothing else may
        // add groups before this loop is done.
        for (const ScriptRange& script : scripts)
            AddGroup(script.header);
        for (const VarMeta& meta : ScriptMetadataList(text, namedWords))
            AddDescribed(meta);
        for (const VariableUse& use : CollectIndexedVariableUses(text, scripts))
            AddUse(use);
        for (const NamedVariableUse& use : CollectVariableUses(text, namedWords, variableCommands))
            Find(use.key, [&] { return Named(use.namedWord, use.namedText); }).firstUseLine = use.line;
        // This empties the scanner, so Run works once per object.
        return std::move(scan);
    }

private:
    void AddGroup(const ScriptHeader& header) {
        const std::string headerText = ScriptHeaderText(header);
        switch (header.kind) {
        case CosScriptKind::Install:
            scan.groups.push_back({header, "Install script", ""});
            return;
        case CosScriptKind::Remove:
            scan.groups.push_back({header, "Removal script", ""});
            return;
        case CosScriptKind::Event:
            break;
        }
        // A name that the text itself gives to the script goes before the one from the classifier
        // names.
        const auto given = scriptNames.find(header);
        const std::string name =
            given == scriptNames.end() ? eventNames.EventName(header.event) : given->second;
        // Without a name the header text becomes the title, and the subtitle stays empty so that
        // it doesn't appear twice.
        scan.groups.push_back({header, name.empty() ? headerText : name, name.empty() ? "" : headerText});
    }

    // A script that the text does not hold gets a group of its own.
    int GroupOf(const ScriptHeader& header) {
        const auto isSame = [&](const VariableGroup& group) { return group.header == header; };
        const auto found = std::ranges::find_if(scan.groups, isSame);
        // Taken before AddGroup can grow the vector. With three groups and no match, `found` is
        // the end and the index is 3, just where AddGroup puts the new one.
        const auto index = static_cast<int>(found - scan.groups.begin());
        if (found == scan.groups.end()) AddGroup(header);
        return index;
    }

    VariableInfo Named(const std::string& word, const std::string& name) const {
        VariableInfo variable;
        variable.scope = globalWords.contains(word) ? VariableScope::Global : VariableScope::Object;
        variable.named = true;
        variable.word = word;
        variable.name = name;
        return variable;
    }

    // The variable with this key; a new one is made when there is none.
    template <typename Make>
    VariableInfo& Find(const std::string& key, Make make) {
        // The size before the insertion is the index that the new entry gets: with two variables,
        // a new key maps to 2. `make` may add groups but must not add variables, or the index
        // would be wrong. The returned reference holds until the next variable is added.
        const auto [place, isNew] = byKey.try_emplace(key, scan.variables.size());
        if (isNew) scan.variables.push_back(make()), scan.variables.back().key = key;
        return scan.variables[place->second];
    }

    void AddDescribed(const VarMeta& meta) {
        if (meta.isLocal && !meta.script) {
            // The first such description of a variable wins, as try_emplace leaves an existing one
            // alone.
            everywhere.try_emplace(meta.variable, meta); // for each script that uses the variable
            return;
        }
        VariableInfo& variable = Find(meta.key, [&] {
            if (meta.kind == VarKind::Named) return Named(meta.namedWord, meta.namedText);
            VariableInfo indexed;
            indexed.token = meta.variable;
            if (meta.isLocal) {
                indexed.scope = VariableScope::Script;
                // `meta.script` is set here, since local variables without a script have returned
                // above.
                indexed.groupIndex = GroupOf(*meta.script);
            }
            return indexed;
        });
        // Also done for an entry that exists already, so the last description with the same key
        // wins.
        Describe(variable, meta);
    }

    static void Describe(VariableInfo& variable, const VarMeta& meta) {
        variable.alias = meta.alias;
        variable.description = meta.description;
        variable.metadataLine = meta.line;
    }

    void AddUse(const VariableUse& use) {
        // A use that is neither of an object variable nor in a script has no group to go to.
        if (!use.isObjectVariable && use.scriptIndex < 0) return;
        const std::string script =
            use.isObjectVariable
                ? ""
                : ScriptHeaderText(scan.groups[static_cast<std::size_t>(use.scriptIndex)].header) + ' ';
        // The key has to be built just like the one of a "*#VAR" line for this script; otherwise a
        // variable that is both described and used would be listed twice.
        VariableInfo& variable = Find(script + use.variable, [&] {
            VariableInfo indexed;
            indexed.token = use.variable;
            if (use.isObjectVariable) return indexed;
            indexed.scope = VariableScope::Script;
            indexed.groupIndex = use.scriptIndex;
            // This runs only for a new entry, so a description for this very script, which has
            // made its entry earlier, is not replaced by the general one.
            if (const auto meta = everywhere.find(use.variable); meta != everywhere.end())
                Describe(indexed, meta->second);
            return indexed;
        });
        // Scripts with the same header share their variables.
        if (variable.firstUseLine < 0 || use.firstLine < variable.firstUseLine)
            variable.firstUseLine = use.firstLine;
    }

    const std::string& text;
    const ClassifierNames& eventNames;
    const ScriptDefinitions scriptNames;
    const std::set<std::string> namedWords;
    const std::set<std::string> globalWords;
    const std::set<std::string> variableCommands;
    // Holds indexes into `scan.variables`, as pointers would break when the vector grows.
    std::map<std::string, std::size_t> byKey;
    std::map<std::string, VarMeta> everywhere; // descriptions that name no script
    VariableScan scan;
};

} // namespace

VariableScan ScanVariables(const std::string& text, const CAOSSyntax& syntax, const ClassifierNames& names) {
    return Scanner(text, syntax, names).Run();
}
