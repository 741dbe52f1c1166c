#pragma once

// The text window, and the drawing where that window hides it. All answer 5100.
int kxedTextScr();
int kxedGraphScr();
// All that the command line has shown.
int kxedCopyHistToClip();
