#pragma once

#include "text/editor/foreign_text.h"
#include "text/editor/undo_stack.h"

class InplaceSession;

enum class ForeignLists { GoOn, AsWritten };  // whether a list with the caret goes on in the new paragraphs

// Puts text from elsewhere in the place of the selection, as one step. Labels at the starts of its paragraphs
// make lists.
void insertForeignText(InplaceSession& session, PastedText text, InplaceUndo action, ForeignLists lists);

// Before text for that place is read.
void putAnchorAtSelectionStart(TextEditor& model);
// How the text in the place of the selection looks that the user types there.
TextEditorCharAttributes lookAtSelection(InplaceSession& session);

// Puts plain text in the place of a range, with the look of its first character.
void replaceRange(InplaceSession& session, const TextEditorLocation& start, const TextEditorLocation& end,
                  std::wstring_view text);
