#pragma once

// Whether a viewport of the layout has the whole window. Answers 5100, as the next.
int kxedSetVarVpMax(bool maximized);

// From a viewport of the layout back to its paper, and into the viewport where the user last worked. Both
// answer -5001 when there is nothing of the kind.
int kxedPspace();
int kxedMspace();
