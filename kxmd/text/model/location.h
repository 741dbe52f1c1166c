#pragma once

#include <compare>

class TextEditor;
class TextEditorFragment;
class TextEditorLine;
class TextEditorParagraph;

enum class TextSide { Start, End };
// Whether the caret also stops behind the last character of a wrapped line.
enum class LineEnds { Stop, Skip };

// A place for the caret: before a fragment, or behind the last one of a wrapped line.
struct TextEditorLocation {
  TextEditorLocation() = default;
  explicit TextEditorLocation(const TextEditor& editor, int paragraphIndex = 0, int lineIndex = 0,
                              int fragmentIndex = 0)
      : owner(&editor), paragraph(paragraphIndex), line(lineIndex), fragment(fragmentIndex) {}

  // Null where there is none.
  TextEditorParagraph* getParagraph() const;
  TextEditorLine* getLine() const;
  TextEditorFragment* getFragment() const;

  bool isInsideText() const;
  bool isNotAtStart() const { return paragraph != 0 || line != 0 || fragment != 0; }
  bool hasNext() const;

  // The same place at the ends of the text.
  TextEditorLocation next(LineEnds lineEnds) const;
  TextEditorLocation previous(LineEnds lineEnds) const;
  // The start of the next line for the end of a wrapped one, between which no character stands.
  TextEditorLocation atFragment() const;
  // Back to the first fragment of a field, or on behind its last one.
  TextEditorLocation fieldStart() const;
  TextEditorLocation fieldEnd() const;

  TextEditorLocation lineUp() const;
  TextEditorLocation lineDown() const;
  TextEditorLocation pageUp() const;
  TextEditorLocation pageDown() const;

  // The characters up to the one at the caret, or from it to the end. A field is one character. The end of a
  // wrapped line counts as the start of the next.
  int charOffset(TextSide from) const;
  // Goes to the start of the text, and answers false, when it has no such character.
  bool setCharOffset(int offset, TextSide from);

  const TextEditor* owner = nullptr;
  int paragraph = 0;
  int line = 0;
  int fragment = 0;

 private:
  bool isOnLastLine() const;
  TextEditorLocation onLine(int paragraphIndex, int lineIndex) const;
};

inline bool operator==(const TextEditorLocation& a, const TextEditorLocation& b) {
  return a.paragraph == b.paragraph && a.line == b.line && a.fragment == b.fragment;
}
inline std::strong_ordering operator<=>(const TextEditorLocation& a, const TextEditorLocation& b) {
  if (const auto order = a.paragraph <=> b.paragraph; order != 0) return order;
  if (const auto order = a.line <=> b.line; order != 0) return order;
  return a.fragment <=> b.fragment;
}

struct TextEditorRange {
  TextEditorLocation start;
  TextEditorLocation end;
};
