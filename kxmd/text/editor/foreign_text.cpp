/*
 * Turns text from outside the editor into paragraphs and loose fragments for pasting at the caret.
 * ForeignText gathers characters and, beside them, runs that say up to where a look holds;
 * toPastedText() hands both to a Converter that is used once. It walks the characters with at_ and
 * the runs with run_, and each step takes a character, a sign code or a whole field and says how
 * many characters it used up. Fragments collect in result_.loose until one ends a paragraph, so
 * what is left there at the end is a last line without a break.
 */
#include "text/editor/foreign_text.h"

#include "text/editor/stacks.h"
#include "text/model/codes.h"
#include "text/model/contents_text.h"
#include "text/model/inplace_text_editor.h"
#include "text/model/pasted_field.h"
#include "text/model/text_editor.h"

// Run ends are places behind the last character, counted from the start of the whole text: "ab"
// and then "c" with another look give the ends 2 and 3. Empty text never starts a run, so each run
// holds at least one character and the last one ends where the text does; convert() relies on
// both.
void ForeignText::append(std::wstring_view more, const TextEditorCharAttributes* look, Script script) {
  characters += more;
  if (!runs.empty() && runs.back().look == look && runs.back().script == script)
    runs.back().end = characters.size();
  else if (!more.empty())
    runs.push_back({characters.size(), look, script});
}

// Pairs work like brackets: a ">%" closes the latest "%<" that is still open. In "%<a>%" the entry
// at 0 becomes 5 and the others stay npos.
std::vector<std::size_t> findFieldCodes(std::wstring_view text) {
  std::vector<std::size_t> ends(text.size(), text.npos), open;
  for (std::size_t i = 0; i + 1 < text.size(); ++i) {
    if (text[i] == L'%' && text[i + 1] == L'<') {
      // Steps over the second character of the mark too, here and below, so that no character
      // counts for two marks.
      open.push_back(i++);
    } else if (text[i] == L'>' && text[i + 1] == L'%' && !open.empty()) {
      ends[open.back()] = ++i + 1;
      open.pop_back();
    }
  }
  return ends;
}

namespace {

bool isAnyOf(wchar_t c, std::wstring_view characters) { return characters.find(c) != characters.npos; }

class Converter {
 public:
  Converter(TextEditor& target, ForeignText text, const ForeignTextUse& use)
      : target_(target),
        text_(std::move(text)),
        use_(use),
        objects_(use.mayNameObjects),
        isSingleLine_(use.mode == PasteMode::SingleLine || use.mode == PasteMode::SingleLineEntry),
        isPercentPlain_(target.editorCallback && !target.editorCallback->isMultilineKind()) {
    // Reads the member, as the parameter has been moved from by now.
    if (use.readsFields) fieldEnds_ = findFieldCodes(text_.characters);
  }

  PastedText convert() {
    const std::wstring& text = text_.characters;
    for (at_ = 0; at_ < text.size();) {
      while (text_.runs[run_].end <= at_) ++run_;
      const std::size_t length = text[at_] == L'%' ? takePercentSign() : takeCharacter();
      at_ += length;
    }
    // Fragments can point to these looks, so their owner has to go along with the result.
    result_.attributes.appendFrom(text_.attributes);
    return std::move(result_);
  }

 private:
  std::wstring_view rest() const { return std::wstring_view(text_.characters).substr(at_); }

  const TextEditorCharAttributes* ownLook() const { return text_.runs[run_].look; }

  // In a single-line text, everything looks like what is typed there, but for lines under and over the text.
  // Codes for these count from their place on.
  const TextEditorCharAttributes* look() {
    const TextEditorCharAttributes* own = ownLook();
    if (use_.mode == PasteMode::WithoutCharacterFormat || use_.mode == PasteMode::WithoutFormat)
      return target_.firstInternedAttributes();
    // As long as the run's own look stays the same, a single-line text reuses the copy made
    // before, so that equal characters share one.
    if (!isSingleLine_ || own == lookOf_) return isSingleLine_ ? look_ : own;
    auto look = std::make_unique<TextEditorCharAttributes>(target_.cursor().insertionAttributes);
    // A switch turns the run's own state around: underlined text behind one %%u comes out without
    // the line.
    look->setUnderline(own->isUnderline() != isUnderlineSwitched_);
    look->setOverline(own->isOverline() != isOverlineSwitched_);
    lookOf_ = own;
    return look_ = result_.attributes.append(std::move(look));
  }

  void add(const KxString& text) {
    // A script character can be refused after keepApart() has put a sign before it; it then goes
    // on from here as plain text.
    if (text_.runs[run_].script != ForeignText::Script::None && addToScript(text)) return;
    result_.loose.append(std::make_unique<TextEditorFragment>(text, look()));
    if (!result_.loose.last()->endsParagraph()) return;
    // The break itself is already among the loose fragments, so it moves into the paragraph that
    // it closes.
    auto paragraph = std::make_unique<TextEditorParagraph>(target_);
    paragraph->copyFormat(*target_.anchor().getParagraph());
    paragraph->appendLine()->fragments.appendFrom(result_.loose);
    result_.paragraphs.append(std::move(paragraph));
  }

  // Raised and lowered characters are stacks with one empty side. White space and breaks stay what they are.
  bool addToScript(const KxString& text) {
    const bool isUpper = text_.runs[run_].script == ForeignText::Script::Upper;
    if (isSingleLine_) {
      keepApart(isUpper ? L"^" : L"_");
      return false;
    }
    if (text == L" " || text == L"\t" || text == kParagraphBreak) return false;
    // A new stack begins when something came between or the run is another one: a raised "a b"
    // gives two stacks with a space between them.
    if (!script_ || script_ != result_.loose.last() || scriptRun_ != run_) {
      script_ = result_.loose.append(std::make_unique<TextEditorFragment>(KxString(), look()));
      scriptRun_ = run_;
      makeStack(*script_, {.upper = {}, .lower = {}, .separator = L'^'});
    }
    TextEditorStack& stack = *script_->stack();
    const std::wstring more = escapedStackText(text.view());
    if (isUpper)
      stack.setUpper(std::wstring(stack.upper().view()) + more);
    else
      stack.setLower(std::wstring(stack.lower().view()) + more);
    return true;
  }

  // Or 10 to the power of 3 would read as 103.
  void keepApart(const wchar_t* sign) {
    // Run ends are exclusive, so the run before ends at at_ just for the first character of this
    // one. No run is empty, which also makes at_ - 1 a valid place.
    const bool isFirst = run_ > 0 && text_.runs[run_ - 1].end == at_;
    constexpr std::wstring_view kDigits = L"0123456789", kStarts = L"0123456789+-\u2212";
    // 10 and a raised 3 give 10^3, while x and a raised 2 give x2.
    if (isFirst && isAnyOf(text_.characters[at_ - 1], kDigits) && isAnyOf(text_.characters[at_], kStarts))
      result_.loose.append(std::make_unique<TextEditorFragment>(sign, look()));
  }

  std::size_t takeCharacter() {
    constexpr wchar_t kPageBreak = L'\f', kObject = L'\uFFFC';
    const wchar_t c = text_.characters[at_];
    // Control characters that are neither breaks nor tabs match no branch below and vanish, as
    // does the object placeholder.
    const bool isBreak = isAnyOf(c, L"\r\n\v") || c == kPageBreak;
    // SingleLineEntry still gets real breaks, though its tabs become spaces.
    if (isBreak)
      add(use_.mode == PasteMode::SingleLine ? L" " : kParagraphBreak);
    else if (c == L'\t')
      add(isSingleLine_ ? L" " : L"\t");
    else if (c >= L' ' && c != kObject)
      add(std::wstring(1, c));
    // The pair is one break, so both characters are used up at once.
    return rest().starts_with(L"\r\n") ? 2 : 1;
  }

  std::size_t takePercentSign() {
    constexpr std::size_t kCode = 3;
    const std::wstring_view rest = this->rest();
    if (rest.size() >= kCode && rest[1] == L'%') {
      // A sign code can have just one look. If its characters differ in theirs, they are taken one
      // by one as text.
      if (isAnyOf(rest[2], L"cdpCDP") && looksAlike(kCode)) return add(rest.substr(0, kCode)), kCode;
      if (isSingleLine_ && isAnyOf(rest[2], L"uoUO")) {
        bool& isSwitched = isAnyOf(rest[2], L"uU") ? isUnderlineSwitched_ : isOverlineSwitched_;
        isSwitched = !isSwitched;
        // Drops the cached copy, so that look() builds one with the new state even inside the same
        // run.
        lookOf_ = nullptr;
        return kCode;
      }
    }
    // 0 means that no field was made and nothing was added, so the percent sign is still to be
    // taken.
    if (const std::size_t length = takeField()) return length;
    // Beside another one it could become a code.
    const bool isAlone =
        !(rest.size() > 1 && rest[1] == L'%') && !(at_ > 0 && text_.characters[at_ - 1] == L'%');
    add(isPercentPlain_ && isAlone ? L"%" : kPercentSign);
    return 1;
  }

  bool looksAlike(std::size_t length) const {
    const TextEditorCharAttributes& first = *ownLook();
    // A run that ends before the piece does has a follower, as the piece lies within the text; so
    // run + 1 exists.
    for (std::size_t run = run_; text_.runs[run].end < at_ + length; ++run)
      if (!text_.runs[run + 1].look->isEqual(first)) return false;
    return true;
  }

  // What can't be worked out stays as text.
  std::size_t takeField() {
    constexpr std::size_t kMark = 2;
    if (fieldEnds_.empty() || fieldEnds_[at_] == std::wstring::npos) return 0;
    const std::size_t length = fieldEnds_[at_] - at_;
    // %<\AcVar Date>% is 15 characters long, and 11 remain without the two marks. The length is at
    // least 4, as an opening and a closing mark never overlap.
    const std::wstring_view code = rest().substr(kMark, length - 2 * kMark);
    if (!code.starts_with(L'\\') || code.find(L"_FldPtr") != code.npos) return 0;
    KxDbObjectPointer<KxDbField> field = makePastedField(code, objects_);
    if (field->getFieldCode(KxDbField::kEvaluatedText).isEmpty()) return 0;
    auto fragment = std::make_unique<TextEditorFragment>();
    fragment->setKind(TextEditorFragment::kField);
    fragment->setField(field.release());
    fragment->setAttributes(look());
    result_.loose.append(std::move(fragment));
    // Passes the whole code, nested ones included; convert() then moves run_ on over as many runs
    // as that takes.
    return length;
  }

  TextEditor& target_;
  ForeignText text_;
  const ForeignTextUse use_;
  CopiedObjects objects_;
  const bool isSingleLine_;
  const bool isPercentPlain_;
  // One entry for each character, or none at all when fields aren't to be read.
  std::vector<std::size_t> fieldEnds_;
  std::size_t at_ = 0;
  std::size_t run_ = 0;
  bool isUnderlineSwitched_ = false;
  bool isOverlineSwitched_ = false;
  const TextEditorCharAttributes* lookOf_ = nullptr;  // the own one that became the other
  const TextEditorCharAttributes* look_ = nullptr;
  TextEditorFragment* script_ = nullptr;  // that was begun last, in this run
  std::size_t scriptRun_ = 0;
  PastedText result_;
};

}  // namespace

PastedText toPastedText(TextEditor& target, ForeignText text, const ForeignTextUse& use) {
  return Converter(target, std::move(text), use).convert();
}
