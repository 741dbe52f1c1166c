/*
 * Keeps and brings back moments of a text as lists of shared, unchanging pieces. Contents are
 * first turned into letters with a single mark for each field, so that two moments compare letter
 * by letter and field by field. Keeping a moment looks for what is the same at both ends of it and
 * the last one, reuses the parts for that and writes a new piece only for what lies between. The
 * lengths of the kept parts add up to that of the last marked text, so a place in one is a place
 * in the other; whatever changes one has to change both.
 */
#include "text/editor/kept_contents.h"

#include <algorithm>

#include "text/model/contents_text.h"
#include "text/model/mtext_copy.h"

namespace {

constexpr wchar_t kMark = L'\0';  // no contents have it

using Parts = std::vector<KeptContents::Part>;

int countFields(std::wstring_view text) {
  return static_cast<int>(std::count(text.begin(), text.end(), kMark));
}

// A field that can't be opened becomes an empty one, so that there are still as many fields as
// marks.
KxDbField* copyOf(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbField> field(id);
  return field ? kxdbConvertField(field.get()) : new KxDbField;
}

// Numbers them from the given one on.
std::wstring withPlaceholders(std::wstring_view text, int& field) {
  std::wstring contents;
  for (const wchar_t c : text) {
    if (c == kMark)
      contents += fieldPlaceholder(field++).view();
    else
      contents += c;
  }
  return contents;
}

std::shared_ptr<const KeptContents::Piece> newPiece(std::wstring_view text, const KxDbObjectId* fields) {
  auto piece = std::make_shared<KeptContents::Piece>();
  piece->text = text;
  const int count = countFields(text);
  if (count == 0) return piece;
  KxArray<KxDbField*> copies;
  for (int i = 0; i < count; ++i) copies.append(copyOf(fields[i]));
  piece->fields = std::make_unique<KxDbMText>();
  int number = 0;
  // The holder's own contents are nothing but placeholders numbered from 0, so the n-th mark of
  // the piece belongs to its n-th field.
  piece->fields->setContents(withPlaceholders(std::wstring(static_cast<std::size_t>(count), kMark), number),
                             copies);
  return piece;
}

// Not worth a part of its own.
bool isSmall(const KeptContents::Part& part) {
  constexpr std::size_t kLetters = 256;
  constexpr int kFields = 4;
  return part.length() < kLetters &&
         countFields(std::wstring_view(part.piece->text).substr(part.begin, part.length())) < kFields;
}

// What lies between two places.
Parts cut(const Parts& parts, std::size_t begin, std::size_t end) {
  Parts result;
  std::size_t at = 0;
  for (KeptContents::Part part : parts) {
    const std::size_t next = at + part.length();
    // How much falls away at each end of the part. With two parts of 5 letters and the places 3
    // and 7, the first loses 3 in front and the second 3 behind, which leaves 2 of each.
    const std::size_t before = std::clamp(begin, at, next) - at, behind = next - std::clamp(end, at, next);
    at = next;
    if (before + behind >= part.length()) continue;
    // Must come before begin moves: the marks in the letters cut off in front are fields to skip
    // in the piece.
    part.firstField += countFields(std::wstring_view(part.piece->text).substr(part.begin, before));
    part.begin += before;
    part.end -= behind;
    result.push_back(std::move(part));
  }
  return result;
}

}  // namespace

ContentsKeeper::Marked::Marked(const KxDbMText& mtext) {
  const KxDbObjectPointer<KxDbField> field = openTextField(mtext);
  const KxString contents = field ? kxdbGetTextFieldRawCode(field.get()) : mtext.contents();
  const KxArray<KxDbObjectId> children = field ? field->childIds() : KxArray<KxDbObjectId>();
  constexpr std::wstring_view kStart = L"%<";
  std::wstring_view rest = contents.view();
  while (!rest.empty()) {
    const std::size_t next = std::min(rest.find(kStart), rest.size());
    text += rest.substr(0, next);
    rest.remove_prefix(next);
    const auto place = readFieldPlaceholder(rest);
    // A start without a readable placeholder, or with a number beyond the children, stays in the
    // text as ordinary letters.
    const bool isField = place && place->number < children.length();
    const std::size_t length =
        isField ? static_cast<std::size_t>(place->length) : std::min(kStart.size(), rest.size());
    if (isField) {
      fields.push_back(children[place->number]);
      text += kMark;
    } else {
      text += rest.substr(0, length);
    }
    rest.remove_prefix(length);
  }
}

KeptContents ContentsKeeper::keep(const KxDbMText& text) {
  Marked now(text);
  const std::size_t shorter = std::min(now.text.size(), last_.text.size());

  std::size_t same = 0, fields = 0;
  for (; same < shorter && now.text[same] == last_.text[same]; ++same) {
    if (now.text[same] != kMark) continue;
    // Equal marks may stand for different fields, so the ids decide as well.
    if (now.fields[fields] != last_.fields[fields]) break;
    ++fields;
  }
  const auto fromEnd = [](const auto& list, std::size_t i) { return list[list.size() - 1 - i]; };
  std::size_t sameBehind = 0;
  fields = 0;
  // The limit keeps the two ends from overlapping: from "aa" to "aaa" the beginning takes 2
  // letters, and none are left for the end.
  for (; sameBehind < shorter - same && fromEnd(now.text, sameBehind) == fromEnd(last_.text, sameBehind);
       ++sameBehind) {
    if (fromEnd(now.text, sameBehind) != kMark) continue;
    if (fromEnd(now.fields, fields) != fromEnd(last_.fields, fields)) break;
    ++fields;
  }

  Parts first = cut(kept_.parts, 0, same);
  Parts last = cut(kept_.parts, last_.text.size() - sameBehind, last_.text.size());
  // Nothing new is written where letters were only taken out: from "abc" to "ac" the parts for "a"
  // and "c" are enough.
  if (same + sameBehind < now.text.size()) {
    // With a letter typed amid 1000 others, the parts are 500, 1 and 500 long. The next letter
    // takes back the part of 1, and the new piece holds both letters.
    if (!first.empty() && isSmall(first.back())) {
      same -= first.back().length();
      first.pop_back();
    }
    if (!last.empty() && isSmall(last.front())) {
      sameBehind -= last.front().length();
      last.erase(last.begin());
    }
    const std::wstring_view changed =
        std::wstring_view(now.text).substr(same, now.text.size() - sameBehind - same);
    const int before = countFields(std::wstring_view(now.text).substr(0, same));
    first.push_back({newPiece(changed, now.fields.data() + before), 0, changed.size(), 0});
  }
  first.insert(first.end(), last.begin(), last.end());
  kept_.parts = std::move(first);
  last_ = std::move(now);
  return kept_;
}

void ContentsKeeper::restore(const KeptContents& contents, KxDbMText& text) {
  std::wstring whole;
  KxArray<KxDbField*> fields;
  for (const KeptContents::Part& part : contents.parts) {
    // Numbers run on through all parts, while each piece counts its own from 0. The call moves the
    // number on by the marks of this part, which tells the loop below how many fields to copy.
    int number = fields.length();
    whole += withPlaceholders(std::wstring_view(part.piece->text).substr(part.begin, part.length()), number);
    const KxDbObjectPointer<KxDbField> held =
        part.piece->fields ? openTextField(*part.piece->fields) : KxDbObjectPointer<KxDbField>();
    const KxArray<KxDbObjectId> children = held ? held->childIds() : KxArray<KxDbObjectId>();
    for (int i = part.firstField; fields.length() < number; ++i) fields.append(copyOf(children[i]));
  }
  KxString folded = whole;
  foldUnicodeEscapesInString(folded);
  if (fields.isEmpty())
    text.setContents(folded);
  else
    text.setContents(folded, fields);
  // Read back from the text, because its fields are now copies with ids of their own.
  last_ = Marked(text);
  kept_ = contents;
  std::size_t length = 0;
  for (const KeptContents::Part& part : contents.parts) length += part.length();
  // Where the text took the contents differently, the places no longer match. Both are emptied
  // then, and the next moment is kept as a whole.
  if (length == last_.text.size()) return;
  last_ = {};
  kept_ = {};
}

void ContentsKeeper::forget(KxDbObjectId field) {
  // A null id differs from that of the field in the text, so the next moment copies the field
  // anew.
  std::replace(last_.fields.begin(), last_.fields.end(), field, KxDbObjectId());
}
