#pragma once

class KxEdInplaceTextEditor;

// Has the next edit begin where the user has pointed, when texts are edited where they stand.
void placeCaretAtPick(KxEdInplaceTextEditor& editor);
