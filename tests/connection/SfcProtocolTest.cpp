/*
 * Pins down the SFC-CAOS/1 wire format: a header line with a word and a body size, then exactly
 * that many bytes. Requests are compared byte for byte, replies are parsed into status and body,
 * and broken replies must give an error that tells a foreign header from a damaged one. The last
 * case reads the key=value lines of an engine's self-description.
 */
#include "connection/SfcProtocol.h"

using namespace CreatureConnection;

TEST(ConnectionSfcProtocol, Requests) {
    EXPECT_EQ(BuildSfcRequest("INFO", "", 0), "SFC-CAOS/1 INFO 0\n");
    // The size counts the 11 bytes of the script. The last number is left out when it is 0, as in
    // the line above.
    EXPECT_EQ(BuildSfcRequest("EXEC", "dde: putv 1", 2), "SFC-CAOS/1 EXEC 11 2\ndde: putv 1");
}

TEST(ConnectionSfcProtocol, GoodReplies) {
    struct Case {
        std::string text, status, body;
    };
    // The size may have leading zeros up to ten digits, a body may contain line breaks, and even
    // an empty status is accepted.
    const Case cases[] = {
        {"SFC-CAOS/1 OK 2\n42", "OK", "42"},
        {"SFC-CAOS/1 OK 0000000002\n42", "OK", "42"},
        {"SFC-CAOS/1 FAIL 3\na\nb", "FAIL", "a\nb"},
        {"SFC-CAOS/1  0\n", "", ""},
    };
    for (const auto& [text, status, body] : cases) {
        SfcReply reply;
        std::string error;
        EXPECT_TRUE(ParseSfcReply(text, reply, error)) << text << error;
        EXPECT_EQ(reply.status, status);
        EXPECT_EQ(reply.body, body);
    }
}

TEST(ConnectionSfcProtocol, BrokenReplies) {
    const std::string notSfc = "The reply is not an SFC-CAOS/1 reply";
    const std::string cutShort = "The engine's reply was cut short";
    // A wrong number of header fields is a foreign reply; a right number with an unusable size
    // counts as cut short. So "OK" without a second blank and "OK " with one give different
    // errors. Eleven digits are refused even if the value is 2, and a body longer than announced
    // is refused like a shorter one.
    const std::pair<std::string, std::string> cases[] = {
        {"", "The engine closed the connection without replying"},
        {"SFC-CAOS/1 OK 2", "The engine's reply has no header"},
        {"\n", notSfc},
        {"SFC-CAOS/1 \n", notSfc},
        {"SFC-CAOS/1 OK\n", notSfc},
        {"SFC-CAOS/2 OK 0\n", notSfc},
        {"HTTP/1.1 400 Bad Request\n", notSfc},
        {"SFC-CAOS/1 OK 2 1\n42", notSfc},
        {"SFC-CAOS/1 OK 2\r\n42", cutShort},
        {"SFC-CAOS/1 OK \n", cutShort},
        {"SFC-CAOS/1 OK -1\n", cutShort},
        {"SFC-CAOS/1 OK 00000000002\n42", cutShort},
        {"SFC-CAOS/1 OK 3\n42", cutShort},
        {"SFC-CAOS/1 OK 1\n42", cutShort},
        {"SFC-CAOS/1 OK 9999999999\n42", cutShort},
    };
    for (const auto& [text, expected] : cases) {
        SfcReply reply;
        std::string error;
        EXPECT_FALSE(ParseSfcReply(text, reply, error)) << text;
        EXPECT_EQ(error, expected) << text;
    }
}

TEST(ConnectionSfcProtocol, EngineInfo) {
    EngineInfo info;
    // A line splits at its first equals sign, so the title keeps its second one. Lines without a
    // key are skipped, an empty path is left out, and a carriage return stays in the value.
    ASSERT_TRUE(ParseEngineInfo("game=2\nno key\npid=77\nwine=1\ntitle=Al=bia\npath.Images=/i\npath.Sounds=\n"
                                "world=Eden\r\ngame=1",
                                info));
    EXPECT_EQ(info.game, 1) << "the later line counts";
    EXPECT_EQ(info.pid, 77u);
    EXPECT_TRUE(info.wine);
    EXPECT_EQ(info.title, "Al=bia");
    EXPECT_EQ(info.world, "Eden\r");
    EXPECT_EQ(info.paths, (std::map<std::string, std::string>{{"Images", "/i"}}));

    // Without a usable game number the whole text is refused; keys are case-sensitive, so "Game"
    // does not count.
    for (const char* body : {"", "game=3", "game=two", "Game=1", "=1"})
        EXPECT_FALSE(ParseEngineInfo(body, info)) << body;
}
