/*
 * Reads and writes whole .cos files and moves single scripts between them and an editor. Finding
 * and splicing scripts is left to the block and edit functions. SaveScriptToBootstrap joins the
 * steps: it checks the editor's text, reads the file afresh, replaces the one script and writes
 * everything back.
 */
#include "panes/BootstrapFile.h"

#include <algorithm>

#include <wx/log.h>

#include "app/AsciiText.h"
#include "app/CreaturesText.h"
#include "app/Fail.h"
#include "app/LogCollector.h"
#include "panes/BootstrapFileEdits.h"

namespace {

bool HasScrpLine(const std::string& text) {
    return std::ranges::any_of(SplitLines(text),
                               [](std::string_view line) { return ReadScrpLine(line).has_value(); });
}

} // namespace

bool TryReadTextFile(const wxString& path, std::string& text) {
    // Silences the log messages of wxWidgets until the function returns.
    const wxLogNull silent;
    wxString read, error;
    if (!ReadTextFile(path, read, error)) return false;
    text = read.utf8_string();
    return true;
}

bool ReadBootstrapFile(const wxString& file, std::string& text, wxString& error) {
    return TryReadTextFile(file, text) || Fail(error, "Couldn't read " + file + ".");
}

bool WriteBootstrapFile(const wxString& file, const std::string& text, wxString& error) {
    // Gathers what is logged during the write, so that a failure can add it to the error.
    const LogCollector log;
    return WriteCreaturesTextFile(file, wxString::FromUTF8(text), error) || Fail(error, error + log.messages);
}

std::vector<ScriptBlock> ReadBootstrapScripts(const wxString& file) {
    std::string text;
    return TryReadTextFile(file, text) ? ReadScriptBlocks(text) : std::vector<ScriptBlock>();
}

std::string FindBootstrapScript(const std::vector<ScriptBlock>& scripts, const ScriptTuple& script) {
    const ScriptBlock* block = FindShownBlock(scripts, script);
    return block ? ScriptWithHeader(script, block->header, block->body) : std::string();
}

std::string ReadBootstrapScript(const wxString& file, const ScriptTuple& script) {
    return FindBootstrapScript(ReadBootstrapScripts(file), script);
}

bool HasOtherText(const std::string& now, const std::string& known) {
    const auto present = ReadOnlyScript(now), given = ReadOnlyScript(known);
    // A text that can't be read as one script can't be compared and counts as unchanged.
    if (!present || !given) return false;
    return present->body != given->body || !EndsInComments(*present, given->header);
}

bool SaveScriptToBootstrap(const ScriptTuple& script, const wxString& file, const std::string& text,
                           const std::string& known, wxString& error) {
    const auto edited = ReadOnlyScript(text);
    if (!edited)
        return Fail(error, HasScrpLine(text)
                               ? "The text must hold this one script, with nothing but comments above it."
                               : "The script has no scrp line.");
    if (edited->script != script)
        return Fail(error, "The scrp line no longer names script " + ClassifierText(script) + ".");

    // The file is read at the time of saving, so changes made to its other scripts since the
    // editor got this one are kept.
    std::string fileText;
    if (!ReadBootstrapFile(file, fileText, error)) return false;
    // When `known` can't be read as one script, the whole header of the old script is replaced.
    const auto changed = ReplaceScript(fileText, *edited, ReadOnlyScript(known));
    if (!changed) return Fail(error, file + " no longer contains this script.");
    return WriteBootstrapFile(file, *changed, error);
}
