#pragma once

// Moves what is chosen by one pixel in the direction of the arrow key that was pressed last with Ctrl.
void cmdNudge();

void installNudgeMessageHook();
void withdrawNudgeMessageHook();
