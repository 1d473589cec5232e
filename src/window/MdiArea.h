#pragma once

class MdiChildFrame;
class MdiClientWindow;

// All that a child window knows of the main window that holds it.
class MdiArea {
public:
    virtual ~MdiArea() = default;

    // The window in which child windows live.
    virtual MdiClientWindow* ClientArea() = 0;
    virtual void ForgetChild(MdiChildFrame* child) = 0;
    virtual bool IsShuttingDown() const = 0;
};
