/*
 * Builds a small dictionary in memory from a fixed table, without reading a file. Each row becomes
 * one entry, and words that open, divide or close a block also go into the set for their role.
 * Callers get a copy of their own by value and may change it freely.
 */
#pragma once

#include "caos/CAOSSyntax.h"

// A few words of every kind, for the tests of all that reads a dictionary.
inline CAOSSyntax SmallSyntax() {
    using enum CAOSSyntaxKind;
    // Rows may leave out the last fields. "over" has to spell out its empty argument types to
    // reach the tick behaviour behind them.
    struct Word {
        CAOSSyntaxKind kind;
        const char* name;
        const char* argumentTypes = "";
        const char* tickBehaviour = "same";
    };
    // A word may stand here more than once under different kinds, as "targ" does as command and as
    // value. Names of two words, such as "new: simp", are full entries beside the one for their
    // prefix.
    const Word words[]{
        {Command, "anim", "b"},
        {Command, "inst"},
        {Command, "kill", "a"},
        {Command, "outs", "s"},
        {Command, "outv", "d"},
        {Command, "over", "", "next"},
        {Command, "seta", "va"},
        {Command, "sets", "vs"},
        {Command, "setv", "vd"},
        {Command, "slow"},
        {Command, "snde", "s"},
        {Command, "stop"},
        {Command, "targ", "a"},
        {Command, "wait", "i", "next"},

        {Prefix, "new:"},
        {Command, "new: simp", "iiisiii"},
        {Prefix, "dde:"},
        {Command, "dde: putv", "i"},
        {Command, "dde: getb cnam"},
        {Prefix, "prt:"},
        {RValue, "prt: itot"},

        {Flow, "scrp", "iiii"},
        {Flow, "iscr"},
        {Flow, "rscr"},
        {Flow, "endm"},
        {Flow, "doif", "c"},
        {Flow, "elif", "c"},
        {Flow, "else"},
        {Flow, "endi"},
        {Flow, "reps", "i"},
        {Flow, "repe"},
        {Flow, "loop"},
        {Flow, "untl", "c"},
        {Flow, "ever"},
        {Flow, "enum", "iii"},
        {Flow, "econ", "a"},
        {Flow, "next"},
        {Flow, "escn", "iii"},
        {Flow, "nscn"},
        {Flow, "subr", "#"},
        {Flow, "retn"},
        {Flow, "gsub", "#"},
        {Flow, "goto", "#"},

        {RValue, "rand", "ii"},
        {RValue, "abso", "i"},
        {RValue, "vtos", "d"},
        {RValue, "targ"},
        {LValue, "clas"},
        {LValue, "name", "m"},
        {ObjRef, "ownr"},
        {ObjRef, "agnt", "i"},
        {Variable, "game", "s"},
        {Variable, "va00"},
        {Variable, "va01"},
        {Operator, "eq"},
        {Operator, "ne"},
        {Operator, "and"},
        {Operator, "or"},
    };

    CAOSSyntax syntax;
    for (const Word& word : words) {
        CAOSSyntaxEntry entry;
        entry.name = word.name;
        entry.kind = word.kind;
        entry.argumentTypes = word.argumentTypes;
        entry.tickBehaviour = word.tickBehaviour;
        syntax.AddEntry(entry);
        // The role comes from the name alone, not from the kind in the table, so a new block word
        // needs only its row. Words with none of the three roles join no set.
        const BlockRole role = CAOSSyntax::BlockFamily(word.name).role;
        if (role == BlockRole::Opener) syntax.blockOpeners.insert(word.name);
        if (role == BlockRole::Middle) syntax.blockMiddles.insert(word.name);
        if (role == BlockRole::Closer) syntax.blockClosers.insert(word.name);
    }
    // Set by hand, since no Load has run that could have done it.
    syntax.loaded = true;
    return syntax;
}
