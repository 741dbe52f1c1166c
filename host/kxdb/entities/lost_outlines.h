#pragma once

class KxDbDatabase;

// To be called when a command has ended. The user hears of hatches that have lost some of their outlines by
// it, and follow the others no longer.
void tellOfLostOutlines(const KxDbDatabase& drawing);
