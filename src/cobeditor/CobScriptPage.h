#pragma once

#include "cobeditor/CobEditorPage.h"

class wxButton;
class WrappedText;
class wxTextCtrl;

// A script, for reading: it is edited in a tab.
class CobScriptPage : public CobEditorPage {
public:
    CobScriptPage(wxWindow* book, ICobEditor& editor);
    void ShowItem(const NodeKey& key) override;
    void RefreshItem() override { ShowItem(shown); }

private:
    WrappedText* title;
    wxButton* open;
    wxTextCtrl* preview;
    NodeKey shown{-1, -1, -1};
};
