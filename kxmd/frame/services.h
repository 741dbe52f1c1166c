#pragma once

// What the module gives the host besides its commands, in a fixed order. Some of it must outlive the
// commands.
void installServices();
void withdrawServices();
void withdrawLastServices();
// The last of all. Their workers run code of the module's own, and have ended on return.
void stopOnlineServices();
