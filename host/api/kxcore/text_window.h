#pragma once

// Shows the drawing where the text window hides it. Answers 5100.
int kxedGraphScr();
