#include <benchmark/benchmark.h>

#include <wx/wx.h>

namespace {

// Measures inside a running event loop, as the program's windows expect it.
class BenchApp : public wxApp {
public:
    bool OnInit() override {
        SetAppName("Naro");
        wxInitAllImageHandlers();
        SetExitOnFrameDelete(false);
        CallAfter([this] {
            benchmark::RunSpecifiedBenchmarks();
            ExitMainLoop();
        });
        return true;
    }
};

} // namespace

wxIMPLEMENT_APP_NO_MAIN(BenchApp);

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    return wxEntry(argc, argv);
}
