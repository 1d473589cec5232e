/*
 * Makes text for display from stored data: a script decoded and laid out by the user's
 * preferences, and bytes as a hexadecimal dump that stops after 1024 of them.
 */
#include "agenteditor/PreviewText.h"

#include "app/CreaturesText.h"
#include "app/FileBytes.h"
#include "app/Preferences.h"
#include "caos/ScriptLayout.h"

wxString FormatScriptPreview(const std::string& script, const CAOSSyntax& syntax) {
    return LayOutStoredScript(DecodeCreaturesText(script), syntax, CurrentPreferences());
}

wxString FormatHexDump(const std::vector<std::uint8_t>& bytes) {
    constexpr std::size_t longest = 1024;
    constexpr std::size_t columns = 16;
    const std::size_t end = std::min(bytes.size(), longest);
    wxString dump;
    for (std::size_t start = 0; start < end; start += columns) {
        dump += wxString::Format("%08zx  ", start);
        wxString characters;
        for (std::size_t at = start; at < start + columns; ++at) {
            // Runs over all 16 columns even when the bytes have ended, so that the characters stay
            // aligned: of 20 bytes, the second row has 4 numbers and 12 gaps.
            dump += at < end ? wxString::Format("%02x ", bytes[at]) : wxString("   ");
            if (at == start + columns / 2 - 1) dump += " ";
            if (at < end)
                characters += bytes[at] >= 0x20 && bytes[at] < 0x7F ? static_cast<char>(bytes[at]) : '.';
        }
        dump += " |" + characters + "|\n";
    }
    if (bytes.size() > longest)
        dump += wxString::Format("... (%s more)\n", FormatByteSize(bytes.size() - longest));
    return dump;
}
