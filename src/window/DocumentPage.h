#pragma once

#include <functional>
#include <set>
#include <string>

#include "window/NodeKey.h"
#include "window/ScrolledForm.h"

class wxSpinCtrl;
class wxTextEntry;

// One page of an agent or COB editor's book. It is made once, remembers what it shows, and writes each change
// into the document at once. When the window is too low for it, it scrolls.
class DocumentPage : public ScrolledForm {
public:
    explicit DocumentPage(wxWindow* book);

    virtual void ShowItem(const NodeKey& key) = 0;
    // The same, from its top when it is another item than before.
    void TurnTo(const NodeKey& key);
    // The editor came to the front, or a tab was saved or closed: what the page only shows can be another
    // one.
    virtual void RefreshItem() {}
    void FocusFirstText();

protected:
    // For content that a narrow window would press together.
    void ScrollBothWays();
    // A choice or number would take another value when the user scrolls the page over it.
    void KeepFromWheel(wxWindow& control);
    // `store` runs after each change of the number, also while the user types it.
    void FollowNumber(wxSpinCtrl& field, const std::function<void()>& store);

    // Shows a stored text in its field. One that is too long for it can only be read there: the field would
    // write back what it holds.
    void FillField(wxTextEntry& field, const std::string& text);

    // After the user changed a field: whether the stored text is another one now. Names have a single line,
    // even if more were pasted.
    bool ReadText(wxTextEntry& field, std::string& text);
    bool ReadName(wxTextEntry& field, std::string& name);

private:
    NodeKey shownKey{};
    std::set<const wxTextEntry*> crLfFields; // those that were filled with a text with such line ends
};
