#pragma once

// A second command switches the magnifier off again.
void cmdMagnifier();
// For the time when the module goes.
void withdrawMagnifierHook();
