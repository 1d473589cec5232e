#pragma once

#include <optional>

#include "ScriptTuple.h"

class CommandLineSession;
class SlashLine;

// Commands that tell what numbers mean, without asking the game.
void RunWhatis(CommandLineSession& session, const SlashLine& line);
void RunFind(CommandLineSession& session, const SlashLine& line);
void RunAttr(CommandLineSession& session, const SlashLine& line);
void RunDecode(CommandLineSession& session, const SlashLine& line);

// The classifier that a command's arguments begin with, and the event behind it when the command takes one,
// else -1. None, with the usage printed, when they are no numbers.
std::optional<ScriptTuple> ReadClassifier(CommandLineSession& session, const SlashLine& line,
                                          bool takesEvent);
