#pragma once

#include "platform/user/user.h"

// Windows that stand open beside what waits for the user and don't keep him from anything else.

// Shows him those that have appeared, and of one that he knows only what is new. Whether he edits a text now.
void showOpenedWindows(bool isText);
// Does his step in the first of them that it fits; answers false when there is none.
bool useOpenWindow(const Step& step);
