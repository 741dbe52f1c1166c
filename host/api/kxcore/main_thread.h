#pragma once

// Has the main thread call the action, from whatever thread; with wait it has run on return.
void kxExecuteMainThreadAction(void (*action)(void*), void* data, bool wait);
