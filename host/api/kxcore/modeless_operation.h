#pragma once

// What is changed in the current drawing between the two is one step of its undo history, though no command
// runs. Inside another pair, or inside a command, they have no effect. A command that has no undo step of its
// own adds its changes to the last pair's, for as long as nothing else has changed the drawing since.
void kxedSendModelessOperationStart(const wchar_t* label);
void kxedSendModelessOperationEnded(const wchar_t* label);
