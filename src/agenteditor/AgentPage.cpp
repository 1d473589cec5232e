/*
 * Builds the form for an agent's name, type, animation, bioenergy and web fields. The constructor
 * makes the controls once and ties them to members of AgentBlock; ShowItem then turns the page to
 * another agent and refills the choice of types. The choice and blockTypes must be filled in the
 * same order, since the handler finds the type by the place of the selected row.
 */
#include "agenteditor/AgentPage.h"

#include <wx/checkbox.h>
#include <wx/choice.h>
#include <wx/spinctrl.h>
#include <wx/statbox.h>

#include "agenteditor/AgentNodes.h"
#include "window/PropertyForm.h"

namespace {

// With the member as a template argument, each field gets a plain function of its own, which can
// stand in the tables of fields below.
template <auto text>
std::string& TextOf(AgentBlock& agent) {
    return agent.*text;
}

constexpr const char* animationTooltip =
    "Enter space-separated frame numbers using ANMS syntax. Add R at the end "
    "to loop, e.g. \"0 1 2 3 R\".";

} // namespace

AgentPage::AgentPage(wxWindow* book, IAgentEditor& editor) : AgentFieldsPage(book, editor) {
    ScrollBothWays();
    PropertyForm& identity = AddSection("Chunk Identity");
    AddChunkName(identity, 11101, "");
    blockType = identity.AddRow("Block Type:", new wxChoice(this, 11102));
    KeepFromWheel(*blockType);
    blockType->Bind(wxEVT_CHOICE, [this](wxCommandEvent&) {
        const AgentType* type = ItemAt(blockTypes, blockType->GetSelection());
        if (!type || !GetAgent()) return;
        GetAgent()->type = *type;
        // The agent's row in the tree begins with the code of its type, so it is out of date now.
        this->editor.RenewLabel({AgentNode::Agent, agent});
        this->editor.MarkModified();
    });

    PropertyForm& icon = AddSection("Animation / Icon");
    AddTexts(
        icon,
        {{11103, "Animation File (.c16/.s32):", TextOf<&AgentBlock::animationFile>, Names::Sprites,
          "Sprite filename installed by this agent. Pick from bundled FILE chunks or type one installed "
          "elsewhere."},
         {11104, "Animation Gallery:", TextOf<&AgentBlock::animationGallery>, Names::Galleries,
          "Gallery name used to spawn the preview agent. Same as the Animation File without its extension."},
         {11105, "Animation String:", TextOf<&AgentBlock::animationString>, Names::None, animationTooltip}});
    AddNumber(icon, {11106, "Sprite First Image:", &AgentBlock::hasSpriteFirstImage,
                     &AgentBlock::spriteFirstImage, 65535});

    const NumberField bioenergy = MakeNumber(
        {11108, "Bioenergy:", &AgentBlock::hasBioenergyValue, &AgentBlock::bioenergyValue, 1000000});
    auto* row = new wxBoxSizer(wxHORIZONTAL);
    row->Add(bioenergy.checkBox, 0, wxALIGN_CENTER_VERTICAL);
    row->Add(bioenergy.spin, 1, wxLEFT, 8);
    AddFormSection(this, "Bioenergy (C3)", 4)->Add(row, 0, wxEXPAND | wxALL, 4);

    PropertyForm& web = AddSection("Web (DS Comms Screen)");
    AddTexts(web,
             {{11110, "Web Label:", TextOf<&AgentBlock::webLabel>, Names::None, ""},
              {11111, "Web URL:", TextOf<&AgentBlock::webUrl>, Names::None, ""},
              {11112, "Web Icon Gallery:", TextOf<&AgentBlock::webIcon>, Names::Galleries,
               "Leave blank to use the game's \"webicons\" gallery. For a custom icon, bundle the .c16 file "
               "and add it as an Images dependency."},
              {11113, "Web Icon Anim. String:", TextOf<&AgentBlock::webIconAnimationString>, Names::None,
               animationTooltip}});
    AddNumber(web, {11114, "Web Icon Base:", &AgentBlock::hasWebIconBase, &AgentBlock::webIconBase, 65535});
    GetSizer()->AddStretchSpacer();
}

void AgentPage::ShowItem(const NodeKey& key) {
    AgentFieldsPage::ShowItem(key);
    if (!GetAgent()) return;
    using enum AgentType;
    const AgentType type = GetAgent()->type;
    // Offers only types of the agent's own family, so an agent can't change from one family to the
    // other here.
    blockTypes = IsSeaMonkeysType(type) ? std::vector{LIVE, MACH, MONK, HAND} : std::vector{DSAG, AGNT, CVAG};
    blockType->Clear();
    for (const AgentType each : blockTypes)
        blockType->Append(AgentTypeLabels[static_cast<std::size_t>(each)]);
    const auto found = std::ranges::find(blockTypes, type);
    // MONK, for example, selects row 2. A type outside of the list shows row 0, but the agent
    // keeps its type: SetSelection sends no event, so the handler above doesn't run.
    blockType->SetSelection(found == blockTypes.end() ? 0 : static_cast<int>(found - blockTypes.begin()));
}
