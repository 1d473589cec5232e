#pragma once

#include <initializer_list>
#include <vector>

#include "agenteditor/AgentEditorPage.h"

class PropertyForm;
class wxCheckBox;
class wxComboBox;
class wxSpinCtrl;
class wxTextCtrl;

// A page with the named properties of one agent, each with a field that edits it.
class AgentFieldsPage : public AgentEditorPage {
public:
    void ShowItem(const NodeKey& key) override;

protected:
    // What the list of a field offers; one without a list has Names::None.
    enum class Names { None, Genomes, Sprites, Galleries };
    struct TextRow {
        int id;
        const char* label;
        std::string& (*text)(AgentBlock& agent);
        Names names;
        const char* tooltip;
    };
    // A number that an agent can lack: a check box with this id, and its field with the next one.
    struct NumberRow {
        int id;
        const char* label;
        bool AgentBlock::*isPresent;
        std::uint32_t AgentBlock::*value;
        int largest;
    };
    struct NumberField {
        NumberRow row;
        wxCheckBox* checkBox;
        wxSpinCtrl* spin;
    };

    using AgentEditorPage::AgentEditorPage;
    PropertyForm& AddSection(const char* title);
    void AddChunkName(PropertyForm& form, int id, const char* tooltip);
    void AddTexts(PropertyForm& form, std::initializer_list<TextRow> rows);
    void AddNumber(PropertyForm& form, const NumberRow& row);
    NumberField MakeNumber(const NumberRow& row);

    AgentBlock* GetAgent();
    int agent = -1;

private:
    struct TextField {
        TextRow row;
        wxTextEntry* entry;
        wxComboBox* combo; // null when the field has no list
    };
    void FillLists();

    wxTextCtrl* chunkName = nullptr;
    std::vector<TextField> texts;
    std::vector<NumberField> numbers;
};
