/*
 * Declares the page for the author block, of which a document has one, so ShowItem ignores its key
 * and no position is kept.
 */
#pragma once

#include "cobeditor/CobFieldsPage.h"

class wxCheckBox;

// Who made the document.
class CobAuthorPage : public CobFieldsPage<CobAuthorInfo> {
public:
    CobAuthorPage(wxWindow* book, ICobEditor& editor);
    void ShowItem(const NodeKey& key) override;

private:
    CobAuthorInfo* GetRecord() override { return &editor.GetDocument().author; }
    void RecordChanged() override { editor.MarkModified(); }
    void EnableFields();

    wxCheckBox* isPresent;
    // Enabled and disabled together; the windows belong to the page, not to this list.
    std::vector<wxWindow*> fields;
};
