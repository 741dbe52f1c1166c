#pragma once

// Asks at the cursor what to do with what was dropped; answers a DropCode.
int showDropMenu(bool areOwnObjects);
