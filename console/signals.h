#pragma once

#include <functional>

// What the system tells the process. Nothing ends it at once, so that nothing is lost.
namespace signals {

// At a terminal Ctrl+C only breaks off what the user does; otherwise it ends his input, as the others do.
void watch(bool atTerminal);
bool haveEnded();
// Whether Ctrl+C was pressed since it was asked last.
bool takeInterrupt();
// Whether others may have written on the terminal since it was asked last: the process had stopped.
bool takeReturn();
// Until the file has something to read. False when a signal came first, also one that came before the call.
bool waitForInput(int file);
// Called from time to time while it waits.
extern std::function<void()> whileWaiting;

}  // namespace signals
