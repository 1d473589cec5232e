#include <wx/utils.h>

#include "app/Preferences.h"
#include "frame/AppFrameBase.h"
#include "frame/MainWindow.h"
#include "frame/SeveralDocuments.h"

// The scripts of a large COB, then Close All. The argument is the layout, as the settings number it.
static void OpenAndClose200Documents(benchmark::State& state) {
    Preferences preferences;
    preferences.layoutMode = static_cast<int>(state.range(0));
    SetCurrentPreferences(&preferences);
    AppFrameBase* frame = MakeMainWindow(preferences);
    frame->Show();
    wxYield();
    for (auto _ : state) {
        for (int i = 0; i < 200; ++i)
            frame->NewCaosScriptWithText("", "inst\n", 2, 13, 100, i, true);
        wxYield();
        CloseDocuments(*frame);
        wxYield();
    }
    frame->Destroy();
    wxYield();
    SetCurrentPreferences(nullptr);
}
BENCHMARK(OpenAndClose200Documents)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);
