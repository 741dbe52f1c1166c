#pragma once

void cmdToolbar();
void cmdToolbarCommandLine();

class CVrToolbars;
// Null when the host has none.
CVrToolbars* hostToolbars();
