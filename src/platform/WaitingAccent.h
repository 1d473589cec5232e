#pragma once

class wxEvent;

// An accent waits for the letter that it belongs to. Code views carry out Backspace, Enter and the arrows
// before the desktop hears of them, so that it would wait on. Call for each event: a click and a key that
// types nothing drop the accent. True when the key has thereby done its work, as Backspace has.
bool TakesBackAccent(const wxEvent& event);
