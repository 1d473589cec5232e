/*
 * Declares a popup window around a single DiffView, which does the comparing and drawing while the
 * frame supplies title and texts.
 */
#pragma once

#include "compare/DiffView.h"
#include "window/PopupFrame.h"

// "Compare Files": a free window with one comparison.
class DiffFrame : public PopupFrame {
public:
    explicit DiffFrame(IAppFrame& appFrame);

    void SetFiles(const wxString& leftText, const wxString& leftTitle, const wxString& rightText,
                  const wxString& rightTitle, GameVersion game);
    void ApplyTheme(const ThemeColors& colours) override;

private:
    // Child of the frame's panel, deleted along with it.
    DiffView* view;
};
