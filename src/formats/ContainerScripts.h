#pragma once

#include <vector>

#include <wx/string.h>

#include "GameVersion.h"

// The scripts inside agent and COB files, opened and saved one by one.

struct ContainerScriptEntry {
    wxString title;
    wxString text;
    wxString key; // finds the script in its file again; no two of a file are equal
};

// What such files end in.
inline constexpr char cobExtensions[] = "cob;rcb";
inline constexpr char agentExtensions[] = "agent;agents;oeagent;seamonkeys;pray";
bool IsContainerName(const wxString& path);

// Each row of a list of scripts costs far more than it takes in a damaged file.
inline constexpr std::size_t mostContainerScripts = 10000;

enum ContainerKind : int { Cob1Container = 0, Cob2Container = 1, PrayContainer = 2, SeaMonkeysContainer = 3 };

// The game that the window turns to when such a file is opened. For most agent files it may stay with the
// game that agents are for now.
NamedGame GameForContainer(ContainerKind kind, const NamedGame& agents);
// RCB files for Creatures 2 have the layout of Creatures 1, too: the user says which of the two is meant.
bool MayBeRemoverFor(const wxString& path, GameVersion game);

// What a script's key tells of it.
NamedGame GameOfScriptKey(const wxString& key); // None for an agent of any game
bool IsRemoveScriptKey(const wxString& key);

struct ContainerScriptList {
    ContainerKind kind = Cob1Container;
    std::vector<ContainerScriptEntry> entries;
    wxString error;
};

// True also when the file holds no script. On failure `list.error` says why.
bool ListContainerScripts(ContainerScriptList& list, const wxString& path);

// The texts, as hashes, of the other scripts that are numbered together with this one.
using OtherScripts = std::vector<std::size_t>;
OtherScripts ListOthers(const ContainerScriptList& list, const wxString& key);

// The script that had this key, this text and these others beside it when it was last read; null when it has
// gone. Keys number the scripts, and others may have come or gone before it: so it is known by its text, and
// one that begins with an event script also by its classifiers.
const ContainerScriptEntry* FindScriptAgain(const ContainerScriptList& list, const wxString& key,
                                            const wxString& text, const OtherScripts& others);

inline constexpr char goneFromContainer[] =
    "This script is no longer in the file. The file may have been changed since the script was opened.";

// Replaces the script that the key names. All else in the file stays as it is.
bool WriteContainerScript(const wxString& path, const wxString& key, const wxString& newText,
                          wxString& error);
