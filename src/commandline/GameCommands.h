#pragma once

class CommandLineSession;
class SlashLine;

// Commands that ask the running game, or choose it.
void RunId(CommandLineSession& session, const SlashLine& line);
void RunList(CommandLineSession& session, const SlashLine& line);
void RunDump(CommandLineSession& session, const SlashLine& line);
void RunReconnect(CommandLineSession& session, const SlashLine& line);
void RunGame(CommandLineSession& session, const SlashLine& line);
