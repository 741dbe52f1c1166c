#pragma once

#include "text/editor/foreign_text.h"

class InplaceSession;

// Whether there is plain text to paste. Not while another program has the clipboard.
bool hasClipboardText(const InplaceSession& session);
// Puts the selected text on the clipboard, for other programs and for other edits. False when that didn't
// take it, or the user would rather not.
bool copySelection(InplaceSession& session);
void pasteText(InplaceSession& session, PasteMode mode);
