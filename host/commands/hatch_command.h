#pragma once

// Fills what closed curves enclose, with a pattern or a gradient.
void drawHatch();
