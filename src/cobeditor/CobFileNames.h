#pragma once

#include <optional>

#include <wx/string.h>

#include "formats/CobDocument.h"

// Creatures 2 knows its pictures and sounds by names of four characters.

struct FileNameProblem {
    wxString title;
    wxString text;
};

// Each puts name and type into the new entry, or says why the name can't be one.
std::optional<FileNameProblem> NameRequiredFile(const wxString& name, const CobAgent& agent,
                                                CobRequiredFile& file);
std::optional<FileNameProblem> NameEmbeddedFile(const wxString& name, const CobDocument& document,
                                                CobEmbeddedFile& file);
