#pragma once

#include <optional>
#include <vector>

#include "text/model/lists/list_numbering_state.h"
#include "text/model/location.h"

// List labels that stand in a text as ordinary characters, such as "2.a)" and a blank.

enum class LabelSeparator {
  AnyBlank,  // as it is typed
  Tab        // as it stands in a stored text; blanks may stand before such a label
};

// The place behind the separator of what may be a label at a paragraph's start.
std::optional<TextEditorLocation> findListLabelEnd(const TextEditor& editor, int paragraph,
                                                   LabelSeparator separator);

struct TypedLabel {
  // Whether a list would write the same characters in front of the paragraph, and lose no line under, over or
  // through them.
  bool readsLikeItsList() const;
  // Whether it is no mark but part of the line, as in "\u2264 30", "+/- 0.00" and "*** Draft ***".
  bool belongsToText() const;

  ListNumberingState state;  // not linked yet
  // Behind the separator; within a row of more characters than a label has levels, behind the last level.
  TextEditorLocation end;
};

// Reads the characters from the paragraph's start to the end of the separator. The mark of an item isn't one
// of them.
std::optional<TypedLabel> detectAutoList(const TextEditorLocation& labelEnd);

// The places of a paragraph up to this one, which is on one of its fragments or behind the last.
std::vector<TextEditorLocation> placesBefore(const TextEditorLocation& end);

// A blank of any kind.
bool isLabelSeparator(const TextEditorFragment& fragment);
bool isBulletCharacter(wchar_t c);
// One that belongs to what follows: a value, a quotation, a remark in brackets, a section.
bool isTextSign(wchar_t c);
