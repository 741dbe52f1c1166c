/*
 * Cuts paragraph breaks off the end of a text's coded contents, counting them in the editor but
 * removing them in the code. The contents are split into parts, breaks are dropped from the back
 * together with groups they leave empty, and the remaining sources are joined again.
 */
#include "kxdb/mtext_codes.h"
#include "text/model/codes.h"
#include "text/model/contents_text.h"
#include "text/model/text_editor.h"

namespace {

using Part = KxDbMTextPart;

int emptyParagraphsAtEnd(const TextEditor& editor) {
  const auto isEmpty = [](const TextEditorParagraph* paragraph) {
    return paragraph && paragraph->lines.count() == 1 && paragraph->lastLine()->fragmentCount() == 1 &&
           paragraph->lastLine()->fragmentAt(0)->isCharacter(kParagraphBreak);
  };
  int count = 0;
  while (isEmpty(editor.paragraphAt(editor.paragraphCount() - 1 - count))) ++count;
  return count;
}

// Looks through the ends of groups that the break stands in.
bool removeLastBreak(std::vector<Part>& parts) {
  const auto last = std::find_if(parts.rbegin(), parts.rend(),
                                 [](const Part& part) { return part.kind != Part::kGroupEnd; });
  if (last == parts.rend() || last->kind != Part::kParagraphBreak) return false;
  // A reverse iterator's base lies one element further on, so the next one's base is the break
  // itself.
  parts.erase(std::next(last).base());
  return true;
}

// A group without text at the end.
void removeEmptiedGroup(std::vector<Part>& parts) {
  if (parts.empty() || parts.back().kind != Part::kGroupEnd) return;
  // Formats don't count as content: a group of only formats goes, one with text stays.
  const auto inside = std::find_if(std::next(parts.rbegin()), parts.rend(),
                                   [](const Part& part) { return part.kind != Part::kFormat; });
  if (inside != parts.rend() && inside->kind == Part::kGroupStart)
    parts.erase(std::next(inside).base(), parts.end());
}

}  // namespace

void trimTrailingBreaks(const TextEditor& editor, KxString& contents) {
  std::vector<Part> parts;
  // Each part's source moves the rest on, so it must not be empty.
  for (std::wstring_view rest = contents.view(); !rest.empty();
       rest.remove_prefix(parts.back().source.size()))
    parts.push_back(kxdbLeadingMTextPart(rest));
  // One break more than there are empty paragraphs may go; it stops early at anything but a break.
  // "abc{\P}" first becomes "abc{}" and then "abc".
  for (int breaks = emptyParagraphsAtEnd(editor) + 1; breaks > 0 && removeLastBreak(parts); --breaks)
    removeEmptiedGroup(parts);
  std::wstring trimmed;
  for (const Part& part : parts) trimmed += part.source;
  contents = trimmed;
}
