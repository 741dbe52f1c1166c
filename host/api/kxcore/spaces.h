#pragma once

// Whether a viewport of the layout has the whole window. Answers 5100, as the next.
int kxedSetVarVpMax(bool maximized);
// From a viewport of the layout back to its paper.
int kxedPspace();
