#pragma once

#include <vector>

#include <wx/wx.h>

#include "support/Waiting.h"
#include "window/MdiArea.h"
#include "window/MdiChildFrame.h"
#include "window/MdiClientWindow.h"

// A main window that holds child windows and remembers which ones it was told to forget.
class MdiAreaStub : public wxFrame, public MdiArea {
public:
    MdiAreaStub() : wxFrame(nullptr, wxID_ANY, "Main", wxPoint(50, 50), wxSize(900, 600)) {
        client = new MdiClientWindow(this);
        Show();
        Settle();
    }
    ~MdiAreaStub() override {
        shuttingDown = true;
        DestroyChildren();
    }
    MdiClientWindow* ClientArea() override { return client; }
    void ForgetChild(MdiChildFrame* child) override { forgotten.push_back(child); }
    bool IsShuttingDown() const override { return shuttingDown; }

    // Lets the display catch up.
    static void Settle() { Wait(100); }

    MdiClientWindow* client;
    std::vector<MdiChildFrame*> forgotten;
    bool shuttingDown = false;
};
