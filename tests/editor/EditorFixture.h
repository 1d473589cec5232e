/*
 * Gives editor tests a real window with one script editor and a frame that records the editor's
 * requests. The editor reaches the rest of the program through the frame and the current
 * preferences, both members of the fixture, so a test can change them directly. The window owns
 * the editor and its control, so those two pointers end with it.
 */
#pragma once

#include <gtest/gtest.h>

#include <wx/stc/stc.h>
#include <wx/wx.h>

#include "app/Preferences.h"
#include "caos/CAOSReference.h"
#include "editor/CaosEditorPanel.h"
#include "reference/ValueDecodeInfo.h"
#include "support/AppFrameStub.h"
#include "support/MdiAreaStub.h"
#include "support/SmallSyntax.h"
#include "support/Waiting.h"
#include "window/CodeText.h"

// A main window with one script editor.
class EditorFrameStub : public AppFrameStub {
public:
    EditorFrameStub() {
        syntax = &words;
        reference = &pages; // the mouse pointer may rest on a word
        decodeInfo = &tables;
    }
    CaosEditorPanel* GetActiveCaosEditor() override { return editor; }
    wxFrame* GetFrameWindow() override { return window; }
    void WatchFile(const wxString& path) override { watched = path; }
    void AppendErrorAtLine(const wxString& text, int, int) override { error = text; }
    void SetSecondaryStatus(const wxString& text) override { status = text; }
    void SetCaretStatus(int line, int column) override { caretStatus = {line, column}; }
    ReferenceFrame* ShowReferenceWindow(const std::string& command, GameVersion) override {
        request = "reference " + command;
        return nullptr;
    }
    void ShowDecodeTable(DecodeTableRef table, std::optional<int> value, GameVersion) override {
        // A missing value is written as -1.
        request = wxString::Format("table %d %d", table.tableId, value.value_or(-1));
    }
    FindReferencesFrame* ShowFindReferencesWindow(int family, int genus, int species,
                                                  FindReferencesTab) override {
        request = wxString::Format("references %d %d %d", family, genus, species);
        return nullptr;
    }

    CAOSSyntax words = SmallSyntax();
    CAOSReference pages;
    ValueDecodeInfo tables;
    wxFrame* window = nullptr;
    CaosEditorPanel* editor = nullptr;
    wxString watched;
    wxString error;
    wxString status;
    std::pair<int, int> caretStatus;
    wxString request; // for another window
};

class EditorFixture : public testing::Test {
protected:
    EditorFixture() {
        // Comes before the editor is created, so that it finds these preferences from the start.
        SetCurrentPreferences(&preferences);
        window = new wxFrame(nullptr, wxID_ANY, "", wxPoint(50, 50), wxSize(700, 500));
        frame.window = window;
        frame.editor = editor = new CaosEditorPanel(window, &frame, frame.words, 1);
        control = editor->control;
        window->Show();
        control->SetFocus();
        // Lets pending events run, so that a test begins with the window laid out.
        MdiAreaStub::Settle();
    }
    ~EditorFixture() override {
        // Takes the editor along while the frame and the preferences still exist; members are
        // destroyed after this body. The global pointer is cleared last, so that it never refers
        // to preferences that are gone.
        delete window;
        SetCurrentPreferences(nullptr);
    }

    std::string Text() { return GetCodeBytes(*control); }
    int Indentation(int line) { return control->GetLineIndentation(line); }

    Preferences preferences;
    EditorFrameStub frame;
    wxFrame* window;
    CaosEditorPanel* editor;
    wxStyledTextCtrl* control;
};
