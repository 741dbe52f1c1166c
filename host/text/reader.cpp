/*
 * Reads the contents of a multiline text into paragraphs of items, with the formats and stacks
 * that the items refer to by number. Reader takes one part after another from
 * kxdbLeadingMTextPart: fragments become items, other parts change the format of what follows.
 * Groups save and restore the format of characters but not that of the paragraph. The fields and
 * the other start values are used by reference, so they must outlive the reading. Reader and
 * StackReader give their result away and are good for one reading.
 */
#include "host/text/reader.h"

#include <map>

#include "host/kxdb/fields/placeholders.h"
#include "host/kxdb/fields/text_field.h"
#include "host/text/metrics.h"
#include "kxdb/mtext_codes.h"

namespace {

using Part = KxDbMTextPart;
using Fragment = KxDbTextEditorFragment;

using Fields = std::vector<std::wstring>;

// What the fields of a text say, as long as all of it together isn't too much.
class FieldTexts {
 public:
  explicit FieldTexts(const Fields& fields) : fields_(fields) {}

  int count() const { return static_cast<int>(fields_.size()); }
  // A field counts each time it is shown. The value that goes over the limit is left out whole,
  // and so are all later ones, since taken_ only grows.
  std::wstring_view take(int child) {
    const std::wstring_view value = fields_[static_cast<std::size_t>(child)];
    taken_ += value.size();
    return taken_ <= kMostFieldValues ? value : std::wstring_view();
  }

 private:
  const Fields& fields_;
  std::size_t taken_ = 0;
};

class StackReader {
 public:
  explicit StackReader(FieldTexts& fields) : fields_(fields) {}

  StackTexts read(std::wstring_view argument) {
    std::size_t middle = 0;
    // An escaped sign is skipped with its backslash and doesn't end the upper text. A backslash at
    // the very end moves middle past the argument, which the check below catches.
    while (middle < argument.size() && std::wstring_view(L"/#^~").find(argument[middle]) == argument.npos)
      middle += argument[middle] == L'\\' ? 2 : 1;
    readText(argument.substr(0, middle), false);
    if (middle >= argument.size()) return std::move(stack_);
    stack_.separator = argument[middle++];
    if (stack_.separator == L'~' && middle < argument.size()) {
      // The decimal character follows the ~, as the point does in 1~.5, unless a backslash or a
      // field is there, which belongs to the lower text.
      const bool hasNone = argument[middle] == L'\\' || leadingField(argument.substr(middle)).length > 0;
      stack_.decimal = hasNone ? L'\0' : argument[middle++];
    }
    readText(argument.substr(middle), true);
    return std::move(stack_);
  }

 private:
  // Placeholders without a field are text.
  FieldPlaceholder leadingField(std::wstring_view text) const {
    const FieldPlaceholder place = leadingPlaceholder(text);
    return place.child < fields_.count() ? place : FieldPlaceholder();
  }

  void readText(std::wstring_view text, bool isLower) {
    std::wstring& plain = isLower ? stack_.lower : stack_.upper;
    while (!text.empty()) {
      if (const FieldPlaceholder place = leadingField(text); place.length > 0) {
        const int begin = static_cast<int>(plain.size());
        plain += fields_.take(place.child);
        stack_.values.push_back({isLower, begin, static_cast<int>(plain.size())});
        text.remove_prefix(place.length);
        continue;
      }
      // A backslash at the very end has nothing to escape and stays as text.
      if (text[0] == L'\\' && text.size() > 1) text.remove_prefix(1);
      plain += text[0];
      text.remove_prefix(1);
    }
  }

  FieldTexts& fields_;
  StackTexts stack_;
};

class Reader {
 public:
  explicit Reader(const ReadingStart& start) : start_(start), fields_(start.fields) {
    paragraphFormat_.lineSpacingFactor = start.lineSpacingFactor;
    setFormat(start.characters);
    beginParagraph();
  }

  ReadText read(std::wstring_view contents) {
    while (!contents.empty()) {
      const Part part = kxdbLeadingMTextPart(contents, static_cast<int>(start_.fields.size()));
      if (part.isFragment())
        addFragment(part);
      else
        changeFormat(part);
      // Each part must have a source, or the loop wouldn't end.
      contents.remove_prefix(part.source.size());
    }
    return std::move(text_);
  }

 private:
  // The height that was scaled for the next part, which is the measure of a stack.
  struct Scaling {
    double factor;
    double height;
  };

  void beginParagraph() {
    text_.paragraphs.emplace_back();
    text_.paragraphs.back().format = paragraphFormat_;
    isOver_ = false;
  }

  void setFormat(const CharacterFormat& format) {
    format_ = format;
    number_ = numberOf(format);
  }

  // Equal formats share one number, their index in formats; a new one gets the size from before it
  // is added.
  int numberOf(const CharacterFormat& format) {
    const auto [entry, isNew] = numbers_.try_emplace(format, static_cast<int>(text_.formats.size()));
    if (isNew) text_.formats.push_back(format);
    return entry->second;
  }

  TextItem& add(int kind, std::wstring_view text, wchar_t shown) {
    std::vector<TextItem>& items = text_.paragraphs.back().items;
    items.push_back({.kind = kind, .text = std::wstring(text), .shown = shown, .format = number_});
    return items.back();
  }

  void addFragment(const Part& part) {
    if (isOver_) beginParagraph();
    // Any fragment uses the scaling up, but only a stack applies it.
    const std::optional<Scaling> scaling = std::exchange(scaling_, std::nullopt);
    switch (part.kind) {
      case Part::kParagraphBreak:
      case Part::kColumnBreak:
        endParagraph(part.kind == Part::kColumnBreak);
        break;
      case Part::kLineBreak:
        add(Fragment::kCharacter, part.source, 0);
        break;
      case Part::kStack:
        addStack(part.argument, scaling);
        break;
      case Part::kField:
        addField(part.source);
        break;
      default:
        addCharacter(part);
    }
  }

  void endParagraph(bool endsColumn) {
    add(Fragment::kCharacter, endsColumn ? L"\\N" : L"\\P", 0);
    text_.paragraphs.back().endsColumn = endsColumn;
    // The next paragraph waits for a fragment, so a\P is one paragraph, while a\N is two.
    isOver_ = true;
    if (endsColumn) beginParagraph();  // also when nothing follows
  }

  void addCharacter(const Part& part) {
    constexpr wchar_t kReplacement = 0xFFFD;
    const bool isEscaped =
        part.source.size() == 2 && part.source[0] == L'\\' && part.source[1] == part.character;
    const bool isUnicode = part.source.size() == 7 && part.source[0] == L'\\' && part.character;
    const bool isItself = isEscaped || isUnicode || part.character == L'\t';
    const wchar_t shown = part.character ? part.character : kReplacement;
    // The item's text is the character itself for \{ and \U+00B0, but the code for \~, whose
    // character differs from its letter.
    add(Fragment::kCharacter, isItself ? std::wstring_view(&part.character, 1) : part.source, shown);
  }

  void addStack(std::wstring_view argument, const std::optional<Scaling>& scaling) {
    StackTexts stack = StackReader(fields_).read(argument);
    // The reference holds only as long as no further item is added to the paragraph.
    TextItem& item = add(Fragment::kStack, {}, 0xFFFC);
    // If a code has brought the height from 10 to 7, the stack gets the scale 0.7, and its item a
    // format with the height 10 of the text around it.
    if (scaling) {
      stack.scale = scaling->factor;
      CharacterFormat around = format_;
      around.height = scaling->height;
      item.format = numberOf(around);
    }
    item.stack = static_cast<int>(text_.stacks.size());
    text_.stacks.push_back(std::move(stack));
  }

  void addField(std::wstring_view placeholder) {
    const std::wstring_view value = fields_.take(leadingPlaceholder(placeholder).child);
    // The value abc gives a head a and the continuations b and c; a single character is a kField,
    // and an empty value still leaves one item, without room, in its place.
    add(value.size() > 1 ? Fragment::kFieldHead : Fragment::kField, value.substr(0, 1),
        value.empty() ? kNoRoom : shownInField(value[0]));
    for (std::size_t i = 1; i < value.size(); ++i)
      add(Fragment::kFieldContinuation, value.substr(i, 1), shownInField(value[i]));
  }

  static wchar_t shownInField(wchar_t character) { return character < L' ' ? L' ' : character; }

  void changeFormat(const Part& part) {
    // A scaling counts only right before a stack; a further code or brace ends it.
    scaling_.reset();
    if (part.kind == Part::kGroupStart) {
      groups_.push_back(format_);
    } else if (part.kind == Part::kGroupEnd) {
      // A closing brace without an open group leaves the format as it is.
      if (groups_.empty()) return;
      setFormat(groups_.back());
      groups_.pop_back();
    } else if (part.character == L'p') {
      changeParagraph(part.argument);
    } else {
      const double height = format_.height;
      CharacterFormat changed = format_;
      applyCode(changed, part.character, part.argument);
      setFormat(changed);
      if (part.character == L'H' && part.argument.ends_with(L'x') && format_.height != height)
        scaling_ = {format_.height / height, height};
    }
  }

  void changeParagraph(std::wstring_view argument) {
    applyParagraphCode(paragraphFormat_, argument, start_.textHeight, start_.lineSpacingFactor);
    // A code in the middle of a paragraph changes all of it; after its end, the code takes effect
    // with the next one.
    if (!isOver_) text_.paragraphs.back().format = paragraphFormat_;
  }

  const ReadingStart& start_;
  FieldTexts fields_;
  ReadText text_;
  CharacterFormat format_;
  int number_ = 0;
  std::map<CharacterFormat, int> numbers_;
  std::vector<CharacterFormat> groups_;
  std::optional<Scaling> scaling_;
  ParagraphFormat paragraphFormat_;
  bool isOver_ = false;  // the last paragraph; a further one begins with the next fragment
};

}  // namespace

ReadText readContents(std::wstring_view contents, const ReadingStart& start) {
  return Reader(start).read(contents);
}
