#pragma once

#include <wx/sizer.h>
#include <wx/string.h>

class wxStaticBoxSizer;
class wxWindow;

// A titled box below what the page's sizer already holds.
wxStaticBoxSizer* AddFormSection(wxWindow* page, const wxString& title, int border, int proportion = 0);

// The rows of a page or of a section: a label and its editor, which takes all spare width. Everything belongs
// to the page; the form itself goes into a sizer.
class PropertyForm : public wxFlexGridSizer {
public:
    struct Gaps {
        int rows;
        int columns;
        int afterLabel = 0; // besides that between the columns
    };
    enum class Width { Spare, Natural };

    PropertyForm(wxWindow* page, const Gaps& gaps);

    // Each gives the editor back, which can also be a sizer.
    template <typename Editor>
    Editor* AddRow(const wxString& label, Editor* editor, Width width = Width::Spare) {
        AddLabel(label, FirstWindow(editor));
        return AddEditor(editor, width);
    }
    // A row whose check box stands in place of the label.
    template <typename Editor>
    Editor* AddOptionalRow(wxWindow* checkBox, Editor* editor) {
        Add(checkBox, 0, wxALIGN_CENTER_VERTICAL);
        return AddEditor(editor, Width::Natural);
    }

private:
    void AddLabel(const wxString& label, wxWindow* editor);
    static wxWindow* FirstWindow(wxWindow* editor) { return editor; }
    static wxWindow* FirstWindow(const wxSizer* editors);
    template <typename Editor>
    Editor* AddEditor(Editor* editor, Width width) {
        if (width == Width::Spare)
            Add(editor, 1, wxEXPAND);
        else
            Add(editor, 0, wxALIGN_CENTER_VERTICAL);
        return editor;
    }

    wxWindow* const page;
    const int afterLabel;
};
