/*
 * Declares the page for the picture of an agent. It holds no picture itself, only the position of
 * the agent, and works on the document of the editor.
 */
#pragma once

#include "cobeditor/CobEditorPage.h"

class wxButton;
class wxStaticBitmap;
class wxStaticText;

// What the injector shows of an agent.
class CobPicturePage : public CobEditorPage {
public:
    CobPicturePage(wxWindow* book, ICobEditor& editor);
    void ShowItem(const NodeKey& key) override;

private:
    CobAgent* GetAgent();
    void SetPicture(RgbaImage picture);
    bool MayExport();
    void OnImport(wxCommandEvent& event);
    void OnExport(wxCommandEvent& event);
    void OnClear(wxCommandEvent& event);

    wxStaticText* size;
    wxStaticBitmap* view;
    wxButton* exportPicture;
    wxButton* clear;
    // Position in the document's agents; -1, which names none, until ShowItem sets it.
    int agent = -1;
};
