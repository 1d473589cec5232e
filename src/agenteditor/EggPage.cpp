/*
 * Builds the form for an agent's egg properties in three sections: identity, genetics and display.
 * The page has no handlers of its own: each row in the last two sections hands AddTexts a function
 * that finds its string in an agent, together with the kind of names that suit it.
 */
#include "agenteditor/EggPage.h"

#include <wx/stattext.h>

#include "window/PropertyForm.h"

namespace {

// Each member pointer makes a separate plain function, so a row needs no captured state.
// TextOf<&EggProperties::geneticsFile>, for example, returns a reference to
// agent.egg.geneticsFile, and writing through it changes the agent itself.
template <auto text>
std::string& TextOf(AgentBlock& agent) {
    return agent.egg.*text;
}

} // namespace

EggPage::EggPage(wxWindow* book, IAgentEditor& editor) : AgentFieldsPage(book, editor) {
    ScrollBothWays();
    PropertyForm& identity = AddSection("Chunk Identity");
    AddChunkName(identity, 11128, "The name the egg layer shows when this egg type is selected.");
    identity.AddRow("Block Type:", new wxStaticText(this, wxID_ANY, "EGGS (Egg Layer)"),
                    PropertyForm::Width::Natural);

    AddTexts(
        AddSection("Genetics"),
        {{11129, "Genetics File:", TextOf<&EggProperties::geneticsFile>, Names::Genomes,
          "The genome each egg gets (without the .gen extension). * and ? pick a random matching genome, "
          "e.g. \"norn.bengal*\". When empty, the egg layer uses \"n*\"."},
         {11130, "Mother Genetics File:", TextOf<&EggProperties::motherGeneticsFile>, Names::Genomes,
          "Docking Station only. If no father is given, this replaces the Genetics File. If a father is "
          "present, the egg will cross the two genomes."},
         {11131, "Father Genetics File:", TextOf<&EggProperties::fatherGeneticsFile>, Names::Genomes,
          "In Docking Station, set both parent files to cross the father's genome with the mother's."}});

    // The two glyph members differ only by a digit: eggGlyphFile is the male picture and
    // eggGlyphFile2 the female one. Swapping them would still compile.
    AddTexts(
        AddSection("Egg Layer Display"),
        {{11132, "Male Glyph File:", TextOf<&EggProperties::eggGlyphFile>, Names::Sprites,
          "Sprite file for the male picture. If the game doesn't have it yet, the egg layer installs it "
          "from the bundled FILE chunk of that name."},
         {11133, "Male Gallery:", TextOf<&EggProperties::eggGalleryMale>, Names::Galleries,
          "Gallery shown while Male is selected."},
         {11134, "Female Glyph File:", TextOf<&EggProperties::eggGlyphFile2>, Names::Sprites,
          "Sprite file for the female picture. If the game doesn't have it yet, the egg layer installs it "
          "from the bundled FILE chunk of that name."},
         {11135, "Female Gallery:", TextOf<&EggProperties::eggGalleryFemale>, Names::Galleries,
          "Gallery shown while Female is selected."},
         {11136, "Animation String:", TextOf<&EggProperties::eggAnimationString>, Names::None,
          "Frames of the gallery to show. This uses the same syntax as ANMS. If left empty, the egg layer "
          "will show frame 0."}});
    // Takes up the spare height below the last section.
    GetSizer()->AddStretchSpacer();
}
