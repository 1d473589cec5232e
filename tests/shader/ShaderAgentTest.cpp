/*
 * Packs a shader into an agent file, loads that file again with the general agent reader and
 * checks its name, dependency and content. The second test covers the names that EncodeShaderName
 * turns down before anything is packed.
 */
#include "shader/ShaderAgent.h"

#include "formats/AgentDocumentFile.h"
#include "support/TestFolder.h"

TEST(ShaderAgent, BringsThePackIntoTheGame) {
    std::string name;
    wxString error;
    ASSERT_TRUE(EncodeShaderName(wxString::FromUTF8("größe"), name, error));
    const std::vector<std::uint8_t> pack(1000, 7);
    const TestFolder folder;
    ASSERT_TRUE(SavePrayFile(folder.Path("a.agents"), MakeShaderAgent(name, pack), error));

    AgentDocument document;
    ASSERT_TRUE(LoadAgentDocument(folder.Path("a.agents"), document, error)) << error;
    ASSERT_EQ(document.agents.size(), 1u);
    const AgentBlock& agent = document.agents[0];
    // The name is stored with one byte for each letter. The literal is split because the "e" would
    // otherwise be read as part of the hex escape before it.
    EXPECT_EQ(agent.chunkName, "gr\xF6\xDF"
                          "e shader");
    ASSERT_EQ(agent.dependencies.size(), 1u);
    EXPECT_EQ(agent.dependencies[0].name, "gr\xF6\xDF"
                                          "e.oeshad");
    EXPECT_EQ(agent.dependencies[0].category, 12u);
    ASSERT_EQ(document.files.size(), 1u);
    EXPECT_EQ(document.files[0].name, agent.dependencies[0].name);
    EXPECT_EQ(document.files[0].data, pack);
}

TEST(ShaderAgent, RefusesNamesThatMeanMore) {
    std::string encoded = "unchanged";
    wxString error;
    // Quotes, slashes, colons, stars and control characters are refused, and so are an empty name
    // and letters that the one-byte encoding lacks.
    for (const char* name : {"", "x\" 1 kill targ", "../x", "a\\b", "a\nb", "a\tb", "c:", "*", "日本"}) {
        error.clear();
        EXPECT_FALSE(EncodeShaderName(wxString::FromUTF8(name), encoded, error)) << name;
        EXPECT_FALSE(error.empty()) << name;
    }
    // The limit is 120 characters: 121 fail and 120 pass.
    EXPECT_FALSE(EncodeShaderName(wxString('x', 121), encoded, error));
    EXPECT_TRUE(EncodeShaderName(wxString('x', 120), encoded, error));
    EXPECT_TRUE(EncodeShaderName("my shader-2.1 (new)", encoded, error));
}
