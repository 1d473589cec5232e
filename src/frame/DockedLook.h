#pragma once

class wxAuiDockArt;
class wxAuiTabArt;

// How tabs of documents and captions of panes look: flat, in the colours of the desktop's theme. Both are new
// and belong to whom they are given.
wxAuiTabArt* MakeTabArt();
wxAuiDockArt* MakeDockArt();
