#pragma once

// The terminal hands over each key as it is pressed, and shows none by itself, also while a command works:
// the line that it would collect then holds 4095 letters.
namespace terminalMode {

void begin();
// Whether Ctrl+Z stops the process, as in every shell, or is a key like others. That lasts until it is told
// again.
void setStops(bool stops);
// As it was before. Both may be called while a signal is handled.
void end();

}  // namespace terminalMode
