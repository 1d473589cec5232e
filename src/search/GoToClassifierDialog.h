#pragma once

#include "search/ClassifierFields.h"

// Asks which species or script to go to; the event is -1 for a species.
class GoToClassifierDialog : public ClassifierFields {
public:
    explicit GoToClassifierDialog(wxWindow* parent)
        : ClassifierFields(parent,
                           {.title = "Go To Classifier",
                            .messageTitle = "Go To Classifier",
                            .hint = "Event is optional. Leave blank to navigate to the species in the tree."},
                           Event::Optional) {}
};
