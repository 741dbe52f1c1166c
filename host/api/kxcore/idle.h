#pragma once

// Calls back each time the application has nothing else to do.
void kxedRegisterOnIdleWinMsg(void (*handler)());
void kxedRemoveOnIdleWinMsg(void (*handler)());
