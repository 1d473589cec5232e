/*
 * Times loading and saving of a large agent file, beside zlib and plain file writing as
 * yardsticks. AgentFile writes a made-up document to a test folder and loads it back, so the loops
 * start from content in the packed form that the file holds. A step that goes through Expect and
 * fails ends the program, as its time would mean nothing.
 */
#include <cstdlib>
#include <iostream>
#include <random>

#include <zlib.h>

#include "LongScript.h"
#include "app/FileBytes.h"
#include "formats/AgentDocumentFile.h"
#include "support/TestFolder.h"

namespace {

// Pictures and sounds shrink to about two thirds.
std::vector<std::uint8_t> MakeContent(std::mt19937& random) {
    std::vector<std::uint8_t> content(1'000'000);
    // 40 equally likely values carry about 5.3 bits of the 8 in a byte, which gives the two
    // thirds.
    for (std::uint8_t& byte : content)
        byte = static_cast<std::uint8_t>(random() % 40);
    return content;
}

AgentDocument MakeDocument() {
    // A generator without a seed starts the same way in each run, so results can be compared. It
    // is handed on by reference, or all pictures would be equal.
    std::mt19937 random;
    AgentDocument document;
    document.agents.resize(1);
    document.agents[0].chunkName = "Agent";
    document.agents[0].scripts = {LongScript()};
    // 29 pictures of 1 MB shrink to about 19 MB; the script adds the rest.
    for (int i = 0; i < 29; ++i)
        document.files.push_back({"picture " + std::to_string(i) + ".c16", true, MakeContent(random)});
    return document;
}

// The error comes by reference: the call in the first argument may fill it after the second
// argument is evaluated.
void Expect(bool isDone, const wxString& error) {
    if (isDone) return;
    std::cerr << error.utf8_string() << '\n';
    std::exit(1);
}

// An agent file of 20 MB and its document.
struct AgentFile {
    AgentFile() {
        wxString error;
        Expect(SaveAgentDocument(path, MakeDocument(), error), error);
        Load();
    }

    void Load() {
        wxString error;
        Expect(LoadAgentDocument(path, document, error), error);
    }
    void Save() {
        wxString error;
        Expect(SaveAgentDocument(path, document, error), error);
    }

    // The folder must stand before the path, which is made from it.
    TestFolder folder;
    wxString path = folder.Path("large.agents");
    AgentDocument document;
};

} // namespace

// For comparison with loading: what unpacking the same chunks takes on one core.
static void UnpackWithZlibAlone(benchmark::State& state) {
    const AgentFile file;
    std::vector<std::uint8_t> content;
    for (auto _ : state)
        for (const BundledFile& bundled : file.document.files) {
            content.resize(bundled.data.size());
            // Holds the room before the call and the bytes written after it, so it is set anew for
            // each file.
            uLongf length = content.size();
            uncompress(content.data(), &length, bundled.data.Packed().data(), bundled.data.Packed().size());
        }
}
BENCHMARK(UnpackWithZlibAlone)->Unit(benchmark::kMillisecond);

static void LoadAgentFile(benchmark::State& state) {
    AgentFile file;
    for (auto _ : state)
        file.Load();
    state.counters["MB"] = static_cast<double>(std::filesystem::file_size(file.path.utf8_string())) / 1e6;
}
BENCHMARK(LoadAgentFile)->Unit(benchmark::kMillisecond);

// For comparison with saving: the same bytes, written and flushed.
static void WriteSameBytes(benchmark::State& state) {
    const AgentFile file;
    std::vector<std::uint8_t> bytes;
    wxString error;
    // Read before the loop, so that only writing is timed.
    Expect(ReadFileBytes(file.path, bytes, error), error);
    for (auto _ : state)
        Expect(AtomicWriteFile(file.path, bytes, error), error);
}
BENCHMARK(WriteSameBytes)->Unit(benchmark::kMillisecond);

static void SaveAgentFile(benchmark::State& state) {
    AgentFile file;
    for (auto _ : state)
        file.Save();
}
BENCHMARK(SaveAgentFile)->Unit(benchmark::kMillisecond);

// For comparison with saving anew.
static void PackWithZlibAlone(benchmark::State& state) {
    const AgentFile file;
    std::vector<std::uint8_t> packed;
    wxString error;
    for (auto _ : state)
        for (const BundledFile& bundled : file.document.files)
            Expect(CompressChunk(bundled.data, packed, error), error);
}
BENCHMARK(PackWithZlibAlone)->Unit(benchmark::kMillisecond);

// All content is compressed anew.
static void SaveNewAgentFile(benchmark::State& state) {
    AgentFile file;
    // Takes away the packed form that came with loading, so that saving has none to reuse.
    for (BundledFile& bundled : file.document.files)
        bundled.data.SetPacked({});
    for (auto _ : state)
        file.Save();
}
BENCHMARK(SaveNewAgentFile)->Unit(benchmark::kMillisecond);
