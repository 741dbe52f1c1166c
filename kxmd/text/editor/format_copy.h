#pragma once

#include "text/model/selection_offsets_guard.h"

class InplaceSession;

// Where a format is copied from.
struct InplaceFormatSource {
  PlaceInParagraph place;
  bool withParagraph;
};

// The look of the selected text goes to everything that the user marks with the mouse from now on, until he
// changes anything else.
void beginFormatCopy(InplaceSession& session);
void endFormatCopy(InplaceSession& session);
bool isCopyingFormat(const InplaceSession& session);
// To the selection, or the word at the caret.
void applyCopiedFormat(InplaceSession& session);
