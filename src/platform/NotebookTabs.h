#pragma once

class wxNotebook;

// What a notebook needs to show all its tabs side by side; the toolkit thinks of the pages only.
int WidthOfTabs(const wxNotebook& notebook);
