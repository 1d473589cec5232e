/*
 * Declares the child window that holds one editor panel and answers close and activate events on
 * the panel's behalf.
 */
#pragma once

#include "window/MdiChildFrame.h"

class CaosEditorPanel;
class IAppFrame;

// A script editor as a child window.
class CaosChildFrame : public MdiChildFrame {
public:
    CaosChildFrame(MdiArea& area, IAppFrame& appFrame, const wxString& title, int documentId);

    CaosEditorPanel* panel;

private:
    void OnClose(wxCloseEvent& event);
    void OnActivate(wxActivateEvent& event);

    IAppFrame& appFrame;
};
