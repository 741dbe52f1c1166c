#include "kxcore/main_thread.h"

// All of the host runs on the main thread.
void kxExecuteMainThreadAction(void (*action)(void*), void* data, bool /*wait*/) { action(data); }
