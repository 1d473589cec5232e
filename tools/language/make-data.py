#!/usr/bin/env python3
"""Writes the dictionaries, references and tick files in data/ from the word tables beside this script.

A word in a table:

    [name] kind Category flags          a name such as [va00-va99] stands for a hundred words; N is the number
    (parameter:letter parameter:letter)
    What the word does, in one line.
    How to use it, with an example.
    -> see, also

Flags: the games that have the word (c1, c2, c3, cv, sm; all of its table without one), and "next" when a script goes on
in a later tick.
"""

import re
from pathlib import Path

HERE = Path(__file__).resolve().parent
DATA = HERE.parent.parent / "data"
TABLES = {"creatures-1-2.txt": ("c1", "c2"), "creatures-3.txt": ("c3", "cv", "sm")}
KINDS = ("command", "flow", "rvalue", "lvalue", "variable", "objref", "prefix", "operator")


class Word:
    def __init__(self, block, games):
        lines = block.splitlines()
        name, kind, category, flags = re.fullmatch(r"\[(.+?)\] (\w+) (\w+)(.*)", lines.pop(0)).groups()
        assert kind in KINDS, name
        self.name, self.kind, self.category = name, kind, category
        flags = set(flags.split())
        self.tick = "next" if "next" in flags else "same"
        self.games = flags & set(games) or set(games)
        parameters = lines.pop(0)[1:-1].split() if lines[0].startswith("(") else []
        self.parameters = [p.split(":")[0] for p in parameters]
        self.letters = "".join(p.split(":")[1] for p in parameters)
        self.see = lines.pop()[3:].split(", ") if lines[-1].startswith("-> ") else []
        self.meaning, *self.details = lines

    def spread(self):
        """The words that a name such as va00-va99 stands for."""
        span = re.fullmatch(r"([a-z]+)(\d+)-\1(\d+)", self.name)
        if not span:
            return [self]
        stem, first, last = span.groups()
        words = []
        for number in range(int(first), int(last) + 1):
            word = Word.__new__(Word)
            word.__dict__.update(self.__dict__)
            word.name = f"{stem}{number:0{len(first)}}"
            word.meaning = self.meaning.replace(" N ", f" {number} ").replace(" N;", f" {number};")
            words.append(word)
        return words


def read_words(table, games):
    text = re.sub(r"^#.*\n", "", (HERE / table).read_text("ascii"), flags=re.M)
    blocks = [block for block in re.split(r"\n\s*\n", text.strip("\n")) if block.strip()]
    return [word for block in blocks for word in Word(block.strip("\n"), games).spread()]


def see_also(word, names):
    see = [name for name in word.see if name in names and name != word.name]
    return ["See also: " + ", ".join(f"@#{name}@" for name in see)] if see else []


def syntax_lines(words, with_reference):
    """The lines of a dictionary; with_reference when the game has no caos.reference that tells the rest."""
    names = {word.name for word in words}
    for word in words:
        text = word.meaning
        if with_reference:
            text = " ".join([text, *word.details, *(line + "." for line in see_also(word, names))])
            if word.parameters:
                text += " Parameters: " + ", ".join(word.parameters) + "."
        yield "|".join((word.kind, word.name, word.letters, word.category, word.tick, text))


def reference_sections(words):
    names = {word.name for word in words}
    sections = {}
    # A name that is both a command and a value has one section, that of the command.
    for word in sorted(words, key=lambda word: (word.name, KINDS.index(word.kind))):
        if word.name in sections:
            continue
        lines = [f"[{word.name}]", " ".join(["syntax:", word.name.upper(), *word.parameters]), word.meaning]
        lines += word.details
        if see := see_also(word, names):
            lines += ["", *see]
        sections[word.name] = "\n".join(lines)
    return sections.values()


def write(path, lines):
    path.write_text("\n".join(lines) + "\n", "ascii")


def main():
    for table, games in TABLES.items():
        words = read_words(table, games)
        header = [f"# Written by tools/language/make-data.py from {table}.", ""]
        for game in games:
            own = sorted((word for word in words if game in word.games), key=lambda word: word.name)
            is_c3_era = game not in ("c1", "c2")
            write(DATA / game / "caos.syntax", header + [*syntax_lines(own, is_c3_era)])
            if is_c3_era:
                write(DATA / game / "tick_behavior.txt",
                      header + [word.name for word in own if word.tick == "next"])
            else:
                write(DATA / game / "caos.reference", header + ["\n\n".join(reference_sections(own))])


main()
