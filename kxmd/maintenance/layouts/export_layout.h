#pragma once

// Writes a layout as a drawing of its own, with everything that it shows in model space.
void cmdExportLayout();
