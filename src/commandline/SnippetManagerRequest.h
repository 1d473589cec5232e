#pragma once

// What a view of the command line asks of the snippet manager.
enum class SnippetManagerRequest : int {
    ShowSnippets = 0,
    ShowSubstitutions = 1,
    NewSnippet = 2, // from the given text
    NewSubstitution = 3,
};
