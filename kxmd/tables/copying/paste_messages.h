#pragma once

// Why cells can't be pasted where the user wants them.
void showRangeMismatchMessage();
void showRangeOverlapMessage();
void showLockedCellsMessage();
