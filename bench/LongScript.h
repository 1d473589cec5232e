#pragma once

#include <string>

class CAOSSyntax;

// A script of 1 MB, made from the sample scripts, and the dictionary of its game.
const std::string& LongScript();
const CAOSSyntax& LongScriptSyntax();
