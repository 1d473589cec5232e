/*
 * Declares handlers with the signature of SlashCommand::run, so that a command table can hold
 * pointers to them and call them with the session and the parsed line.
 */
#pragma once

class CommandLineSession;
class SlashLine;

// Commands that list, save and delete snippets and substitutions.
void RunSnip(CommandLineSession& session, const SlashLine& line);
void RunAdd(CommandLineSession& session, const SlashLine& line);
void RunDel(CommandLineSession& session, const SlashLine& line);
void RunSub(CommandLineSession& session, const SlashLine& line);
void RunAddSub(CommandLineSession& session, const SlashLine& line);
void RunDelSub(CommandLineSession& session, const SlashLine& line);
