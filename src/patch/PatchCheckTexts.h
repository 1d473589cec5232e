#pragma once

#include <optional>
#include <vector>

#include <wx/string.h>

#include "patch/PatchCheck.h"

class CAOSSyntax;
class ClassifierNames;

// One line of the list: first come the operations, then the changes to remove scripts.
struct PatchRow {
    wxString script{};
    wxString object{};
    wxString kind{};
    wxString status{};
};

// A script with its title.
struct TitledScript {
    wxString title{};
    wxString text{};
};

// What a row does to its script: two versions, or a message in their place.
struct PatchPreview {
    wxString message{};
    wxString details{};
    std::optional<std::pair<TitledScript, TitledScript>> versions{};
};

// What the user reads about a patch and its check.
class PatchCheckTexts {
public:
    // All of these must live as long as this object.
    PatchCheckTexts(const WorldPatch::PatchFile& patch, const PatchCheck& check, const ClassifierNames& names,
                    const CAOSSyntax& syntax)
        : patch(patch), check(check), names(names), syntax(syntax) {}

    std::vector<PatchRow> ListRows() const;
    wxString Summarise() const;

    // A row of -1 is none.
    PatchPreview PreviewRow(int row) const;
    // The script before or after the row's change, for an editor. None when there is no such script.
    std::optional<TitledScript> FindScript(int row, bool before) const;
    bool HasScript(int row, bool before) const; // whether FindScript finds one

private:
    // The script that a row is about.
    struct Subject {
        const PatchStatus::OperationStatus* status;
        wxString name;
        const char* missingMark;               // behind its name when there is no script
        std::optional<ScriptTuple> classifier; // remove scripts have none
    };

    const WorldPatch::CobRemoveEdit* FindCobEdit(int row) const;
    std::optional<Subject> FindSubject(int row) const;
    PatchRow DescribeOperation(std::size_t index) const;
    PatchRow DescribeCobEdit(std::size_t index) const;
    wxString CobFileName(const PatchStatus::CobMatch& match) const;
    wxString DescribeCobMatches(std::size_t index) const;
    wxString DescribeCobCheck(std::size_t index) const;
    wxString DescribeStatus(int row, const std::optional<Subject>& subject) const;
    wxString WhyNoPreview(int row) const;
    std::pair<TitledScript, TitledScript> CompareVersions(const Subject& subject) const;
    wxString LayOut(const std::string& script, const Subject& subject) const;

    const WorldPatch::PatchFile& patch;
    const PatchCheck& check;
    const ClassifierNames& names;
    const CAOSSyntax& syntax;
};
