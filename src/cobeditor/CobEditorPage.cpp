/*
 * Supplies what the pages of the COB editor share: a form with common spacing, the page for rows
 * without properties, and the filling of the book. CobPages::AddTo creates one page per index, and
 * the editor later picks them by that index alone.
 */
#include "cobeditor/CobEditorPage.h"

#include <wx/simplebook.h>
#include <wx/sizer.h>

#include "cobeditor/CobAgentPage.h"
#include "cobeditor/CobAuthorPage.h"
#include "cobeditor/CobEmbeddedFilesPage.h"
#include "cobeditor/CobFilePage.h"
#include "cobeditor/CobNodes.h"
#include "cobeditor/CobPicturePage.h"
#include "cobeditor/CobRequiredFilesPage.h"
#include "cobeditor/CobScriptPage.h"
#include "window/PropertyForm.h"
#include "window/WrappedText.h"

// The page is the parent window and deletes the form; callers just place it in a sizer.
PropertyForm* CobEditorPage::NewForm() {
    return new PropertyForm(this, {6, 6, 4});
}

namespace {

// For the row that only holds the event scripts, and without a selected row.
class EmptyPage : public CobEditorPage {
public:
    EmptyPage(wxWindow* book, ICobEditor& editor) : CobEditorPage(book, editor) {
        GetSizer()->Add(hint, 0, wxEXPAND | wxALL, 12);
    }
    void ShowItem(const NodeKey& key) override {
        hint->ShowText(key.kind == CobNode::EventScripts
                           ? "Select one of the event scripts, or add one with \"Add...\"."
                           : "Select a node from the tree to view its properties.");
    }

private:
    // Initialised after the base class and before the constructor's body, so the page is already a
    // window to put it in, and the sizer can take it.
    WrappedText* const hint = new WrappedText(this);
};

template <typename Page>
void Add(wxSimplebook& book, ICobEditor& editor, const char* name) {
    book.AddPage(new Page(&book, editor), name);
}

} // namespace

// The calls must follow the order of CobPages::Index, since a page's place in the book is its
// index. A page put in the middle without its enumerator would make the rows behind it open the
// wrong pages.
void CobPages::AddTo(wxSimplebook& book, ICobEditor& editor) {
    Add<EmptyPage>(book, editor, "Empty");
    Add<CobAgentPage>(book, editor, "Agent");
    Add<CobAuthorPage>(book, editor, "Author");
    Add<CobPicturePage>(book, editor, "Picture");
    Add<CobRequiredFilesPage>(book, editor, "RequiredFiles");
    Add<CobEmbeddedFilesPage>(book, editor, "EmbeddedFiles");
    Add<CobScriptPage>(book, editor, "ScriptInfo");
    Add<CobFilePage>(book, editor, "FilePreview");
}
