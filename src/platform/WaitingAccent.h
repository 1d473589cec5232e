#pragma once

class wxKeyEvent;

// An accent waits for the letter that it belongs to. Code views carry out Backspace, Enter and the arrows
// before the desktop hears of them, so that it would wait on. Call at each pressed key: one that types
// nothing drops the accent. True when it has thereby done its work, as Backspace has.
bool TakesBackAccent(const wxKeyEvent& pressed);
