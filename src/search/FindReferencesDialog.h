#pragma once

#include "search/ClassifierFields.h"

// Asks whose references to list; 0 can stand for any family, genus or species.
class FindReferencesDialog : public ClassifierFields {
public:
    explicit FindReferencesDialog(wxWindow* parent)
        : ClassifierFields(
              parent,
              {.title = "Find References to Classifier",
               .messageTitle = "Find References",
               .hint = "Use 0 for any family, genus, or species when \"Include Wildcards\" is ticked."},
              Event::NotAsked) {}
};
