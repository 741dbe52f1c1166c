#pragma once

// Has the main thread call the action; with wait it has run on return.
void kxExecuteMainThreadAction(void (*action)(void*), void* data, bool wait);
