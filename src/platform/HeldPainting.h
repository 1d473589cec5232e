#pragma once

class wxTopLevelWindow;

// While it lives, the window keeps its picture; afterwards all changes are painted at once. In contrast to
// freezing the window, its text fields can be filled meanwhile.
class HeldPainting {
public:
    explicit HeldPainting(const wxTopLevelWindow& window);
    ~HeldPainting();
    HeldPainting(const HeldPainting&) = delete;
    HeldPainting& operator=(const HeldPainting&) = delete;

private:
    void* const surface; // of the display; null as long as the window has none
};
