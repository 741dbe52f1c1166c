#pragma once

class KxDbIdMapping;

// Copied dimensions on blocks for which the drawing shows its own of that name measure these. Those that
// can't, or would measure another edge, show what they did before, and the user hears of it.
void measureKeptBlocks(const KxDbIdMapping& mapping);
