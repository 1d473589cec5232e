#pragma once

#include <set>
#include <string>
#include <vector>

#include "caos/ScriptDefinitions.h"
#include "caos/VariableDescriptions.h"

// Changes to the "*#" lines in which a text names its scripts and variables: text in, line edits out.

// Edits are done one after another: each counts lines, from 0, in the text that the one before has left.
struct LineEdit {
    enum Kind { Insert, Replace, Delete };

    Kind kind;
    int line; // an insertion comes before it
    std::string text{};

    bool operator==(const LineEdit&) const = default;
};

// New lines go under the last "*#" line of the comments at the top.
int MetadataInsertLine(const std::vector<std::string_view>& lines);

// Names a classifier or a script. Of several lines for it the one that counts is replaced.
std::vector<LineEdit> DefineName(const std::string& text, const ScriptDefinition& definition);

// Puts the variable's "*#VAR" line into the text, or takes it out when the variable has neither name nor
// description.
std::vector<LineEdit> DescribeVariable(const std::string& text, const VariableDescriptions::VarMeta& meta,
                                       const std::set<std::string>& namedWords);

// The comments such as "* ov00: speed" that can become "*#VAR" lines, in the order of the text. A variable
// that has such a line already keeps its comment.
std::vector<LegacyVariableComment> ConvertibleComments(const std::string& text,
                                                       const std::set<std::string>& namedWords);
std::vector<LineEdit> ConvertComments(const std::string& text,
                                      const std::vector<LegacyVariableComment>& comments, bool useAsNames);
