#pragma once

#include <algorithm>

#include "app/CommandIds.h"
#include "support/MainWindowTest.h"

// The main window, connected to an engine that tells where its debug output comes from.
class InspectedGameTest : public MainWindowTest {
protected:
    explicit InspectedGameTest(Layout layout = Docked) : MainWindowTest(layout) {
        engine.Answer("outv eame \"engine_orvane_edition\"", "7");
        Choose(CommandId::FileGameC3DS);
    }

    template <typename Panel>
    Panel& FindPanel() {
        return *Find<Panel>(frame->GetChildren(), [](const auto&) { return true; });
    }

    // The command of an item in a popup menu.
    static void Choose(wxMenu& menu, const wxString& label) {
        const int id = menu.FindItem(label);
        ASSERT_NE(id, wxNOT_FOUND) << label;
        wxCommandEvent event(wxEVT_MENU, id);
        menu.ProcessEvent(event);
    }
    using MainWindowTest::Choose;

    bool WasAsked(const std::string& text) { return CountRequests(text) > 0; }
    std::ptrdiff_t CountRequests(const std::string& text) {
        return std::ranges::count(engine.Requests(), "execute\n" + text);
    }

    FakeEngine engine;
};
