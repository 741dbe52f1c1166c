#pragma once

// Lists the open drawings and lets the user go to another.
void chooseOpenDrawing();
