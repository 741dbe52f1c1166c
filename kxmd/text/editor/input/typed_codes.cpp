#include "text/editor/input/typed_codes.h"

#include "text/editor/session.h"
#include "text/editor/undo_scope.h"
#include "text/model/codes.h"
#include "text/model/contents_text.h"
#include "text/model/fonts.h"

namespace {

bool isDigit(std::wstring_view text) { return text.size() == 1 && text[0] >= L'0' && text[0] <= L'9'; }

// Percent signs and the first digits of a character's number.
bool isOpenCode(std::wstring_view text) {
  return (text.size() == 3 || text.size() == 4) && text.starts_with(L"%%") && isDigit(text.substr(2, 1));
}

// Another digit behind it is text.
bool isWholeCode(std::wstring_view text) { return text.size() == 4 && text.substr(2) >= L"32"; }

std::wstring asFragment(wchar_t character) {
  return character == L'%' ? kPercentSign : std::wstring(1, character);
}

// The character with a number, or its code where that is none that can be seen.
std::wstring numberedCharacter(const std::wstring& digits) {
  const long number = std::wcstol(digits.c_str(), nullptr, 10);
  const bool isSeen = (number >= 33 && number <= 126) || number >= 161;
  return isSeen ? asFragment(static_cast<wchar_t>(number)) : L"%%" + digits;
}

// What was typed before the caret on its line.
class TypedText {
 public:
  explicit TypedText(TextEditor& model) : model_(model), caret_(model.anchor()) {}

  // The fragment so many places before the caret, empty for anything but a character or a code.
  std::wstring before(int distance) const {
    const TextEditorFragment* fragment = caret_.getLine()->fragmentAt(caret_.fragment - distance);
    const bool isCharacter = fragment && fragment->kind() == TextEditorFragment::kCharacter;
    return isCharacter ? std::wstring(fragment->text().view()) : std::wstring();
  }
  bool arePercentSigns(int distance) const {
    return before(distance) == kPercentSign && before(distance - 1) == kPercentSign;
  }

  // Puts one fragment in the place of several, the last of which stands so many places before the caret.
  void replace(int first, int last, const std::wstring& text) {
    TextEditorLine& line = *caret_.getLine();
    const int start = caret_.fragment - first, end = caret_.fragment - last + 1;
    setSign(model_, *line.fragmentAt(start), text);
    line.fragments.remove(start + 1, end);
    moveCaret(-(end - start - 1));
  }
  void remove(int count) {
    caret_.getLine()->fragments.remove(caret_.fragment - count, caret_.fragment);
    moveCaret(-count);
  }

  bool foldSign();
  bool foldLineMark();
  bool foldUnicodeEscape();
  bool foldLineCode();
  bool foldNumber();
  bool foldShortNumber();

 private:
  void moveCaret(int by) {
    caret_.fragment += by;
    model_.setCaret(caret_);
  }

  TextEditor& model_;
  TextEditorLocation caret_;
};

bool TypedText::foldSign() {
  const std::wstring typed = before(1);
  if (typed.size() != 1 || std::wstring_view(L"CDPcdp").find(typed[0]) == std::wstring_view::npos ||
      !arePercentSigns(3))
    return false;
  replace(3, 1, L"%%" + typed);
  return true;
}

// Parts a dimension's text at its line. The first one counts, and what follows it is text.
bool TypedText::foldLineMark() {
  if (before(1) != L"X" || before(2) != L"\\") return false;
  TextEditorFragment* later = nullptr;
  for (const auto& paragraph : model_.paragraphs())
    for (const auto& line : paragraph->lines)
      for (const auto& fragment : line->fragments)
        if (fragment->isCharacter(kMaskBreak)) later = fragment.get();
  if (later) {
    for (TextEditorLocation at = caret_; at.getFragment() != later; at = at.next(LineEnds::Skip))
      if (at == at.next(LineEnds::Skip)) return false;
    later->setText(L"\\\\X");
  }
  replace(2, 1, kMaskBreak);
  return true;
}

// A character beyond U+FFFF has two numbers.
bool TypedText::foldUnicodeEscape() {
  for (const int length : {14, 7}) {
    std::wstring typed;
    for (int i = length; i > 0; --i) {
      const std::wstring character = before(i);
      typed += character.size() == 1 ? character[0] : L'\uFFFF';
    }
    const auto escape = readUnicodeEscape(typed);
    if (!escape || escape->length != length) continue;
    replace(length, 1, asFragment(escape->character));
    return true;
  }
  return false;
}

// From the caret to the end of the line, and for what is typed next.
bool TypedText::foldLineCode() {
  using Attributes = TextEditorCharAttributes;
  constexpr struct {
    wchar_t letter;
    bool (Attributes::*isOn)() const;
    void (Attributes::*set)(bool);
  } kLines[] = {{L'u', &Attributes::isUnderline, &Attributes::setUnderline},
                {L'o', &Attributes::isOverline, &Attributes::setOverline},
                {L'k', &Attributes::isStrikethrough, &Attributes::setStrikethrough}};
  const std::wstring typed = before(1);
  const auto line = std::find_if(std::begin(kLines), std::end(kLines), [&](const auto& one) {
    return typed.size() == 1 && (typed[0] | 0x20) == one.letter;
  });
  if (line == std::end(kLines) || !arePercentSigns(3)) return false;
  remove(3);
  const auto toggle = [&](Attributes& attributes) { (attributes.*line->set)(!(attributes.*line->isOn)()); };
  toggle(model_.cursor().insertionAttributes);
  const TextEditorLine& rest = *caret_.getLine();
  for (int i = caret_.fragment; i < rest.fragmentCount() - 1; ++i) {
    TextEditorFragment& fragment = *rest.fragmentAt(i);
    if (!fragment.attributes()) continue;
    Attributes changed = *fragment.attributes();
    toggle(changed);
    fragment.setAttributes(model_.addAttributes(changed));
  }
  return true;
}

bool TypedText::foldNumber() {
  if (!isDigit(before(1))) return false;
  if (isDigit(before(2)) && isDigit(before(3)) && arePercentSigns(5)) {
    replace(5, 1, numberedCharacter(before(3) + before(2) + before(1)));
    return true;
  }
  if (!isOpenCode(before(2))) return false;
  if (isWholeCode(before(2))) return replace(2, 2, numberedCharacter(L"0" + before(2).substr(2))), true;
  replace(2, 1, numberedCharacter(before(2).substr(2) + before(1)));
  return true;
}

// A number of two digits ends where anything else follows.
bool TypedText::foldShortNumber() {
  const std::wstring number = before(3) + before(2);
  if (before(1).empty() || isDigit(before(1)) || !isDigit(before(2)) || !isDigit(before(3)) ||
      !arePercentSigns(5) || number < L"32")
    return false;
  replace(5, 2, numberedCharacter(number));
  return true;
}

}  // namespace

void foldTypedCode(InplaceSession& session) {
  TextEditor& model = *session.model;
  if (!model.isSelectionEmpty() || !model.anchor().getLine()) return;
  TypedText typed(model);
  if (session.kind == InplaceSession::Dimension && typed.foldLineMark()) return;
  if (typed.foldSign() || typed.foldUnicodeEscape() || session.kind != InplaceSession::SingleLine) return;
  if (typed.before(1) == kPercentSign && typed.arePercentSigns(3))
    typed.replace(3, 1, kPercentSign);
  else if (!typed.foldLineCode() && !typed.foldNumber())
    typed.foldShortNumber();
}

void refoldNumericCode(InplaceSession& session, InplaceUndoScope& scope) {
  TextEditor& model = *session.model;
  const TextEditorLocation caret = model.anchor();
  if (session.kind != InplaceSession::SingleLine || !model.isSelectionEmpty() || !caret.getLine()) return;
  std::wstring code = TypedText(model).before(1);
  if (!isOpenCode(code)) return;
  TextEditorLine& line = *caret.getLine();
  if (isWholeCode(code))
    return setSign(model, *line.fragmentAt(caret.fragment - 1), numberedCharacter(L"0" + code.substr(2)));
  int taken = 0;
  while (code.size() < 5 && caret.fragment < line.fragmentCount() - 1) {
    const TextEditorFragment& next = *line.fragmentAt(caret.fragment);
    const KxString digit = next.text();
    if (next.kind() != TextEditorFragment::kCharacter || !isDigit(digit.view())) break;
    code += digit.view();
    line.fragments.remove(caret.fragment);
    ++taken;
  }
  if (taken == 0) return;
  setSign(model, *line.fragmentAt(caret.fragment - 1), numberedCharacter(code.substr(2)));
  scope.removedBehind(taken);
}
