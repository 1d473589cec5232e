/*
 * Checks the two ways of showing content as text: scripts laid out with one command per line and
 * indented blocks, and other bytes as a hex dump.
 */
#include "agenteditor/PreviewText.h"

#include "formats/RawBytes.h"
#include "support/SmallSyntax.h"

TEST(AgenteditorPreviewText, ScriptsAreLaidOut) {
    const CAOSSyntax syntax = SmallSyntax();
    EXPECT_EQ(FormatScriptPreview("enum 1 2 3 kill targ next", syntax), "enum 1 2 3\n    kill targ\nnext");
    // A CR LF pair and a lone CR each become one line break, blank lines stay, and the byte E4 is
    // decoded to its character.
    EXPECT_EQ(FormatScriptPreview("inst\r\n\r\nsets va00 \"\xe4\"\r", syntax),
              L"inst\n\nsets va00 \"\u00e4\"\n");
}

TEST(AgenteditorPreviewText, BytesAreDumped) {
    EXPECT_EQ(FormatHexDump({}), "");
    EXPECT_EQ(FormatHexDump(Bytes("0123456789 bcdef\x7f")),
              "00000000  30 31 32 33 34 35 36 37  38 39 20 62 63 64 65 66  |0123456789 bcdef|\n"
              "00000010  7f                                                |.|\n");
    // The dump stops after 1024 bytes: 64 rows of 16 and the closing line make 65 line breaks, and
    // 1030 - 1024 = 6 bytes are left over.
    const wxString dump = FormatHexDump(Bytes(std::string(1030, 'x')));
    EXPECT_EQ(dump.Freq('\n'), 65);
    EXPECT_TRUE(dump.EndsWith("|\n... (6 bytes more)\n")) << dump;
}
