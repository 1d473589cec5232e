/*
 * Sets up the main window around one client area for its child windows, links the window commands
 * to that area, and takes everything down in a fixed order.
 */
#include "frame/MainFrame.h"

#include "app/CommandIds.h"
#include "app/Preferences.h"
#include "window/MdiClientWindow.h"

MainFrame::MainFrame(Preferences& preferences)
    : AppFrameBase(preferences), willBeMaximized(preferences.windowMaximized) {
    BuildBars(true);
    client = new MdiClientWindow(this);
    client->Bind(wxEVT_SIZE, &MainFrame::OnAreaSize, this);
    BindWindowCommands();
    StartWork(*client);
}

MainFrame::~MainFrame() {
    StopGameDetection();
    StopToolPanels();
    // Set before the children go: the activation of a window would otherwise still call
    // ShowActiveDocument. The emptied lists keep lookups from finding windows that are being
    // destroyed.
    shuttingDown = true;
    tools.clear();
    documents.clear();
    DestroyChildren();
}

void MainFrame::BindWindowCommands() {
    const std::pair<int, void (MdiClientWindow::*)()> commands[] = {
        {CommandId::WindowTileHorz, &MdiClientWindow::TileHorizontally},
        {CommandId::WindowTileVert, &MdiClientWindow::TileVertically},
        {CommandId::WindowCascade, &MdiClientWindow::Cascade},
        {CommandId::WindowArrange, &MdiClientWindow::ArrangeIcons},
    };
    for (const auto& [id, run] : commands)
        Bind(
            wxEVT_MENU, [this, run](wxCommandEvent&) { (client->*run)(); }, id);
}

void MainFrame::UpdateLayout() {
    if (IsIconized()) return; // it has no room then
    SendSizeEvent();
}
