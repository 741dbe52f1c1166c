/*
 * Turns selected text into stacks and stacks back into text. To stack, the plain text is split at
 * its first free separator, the selection is deleted and a stack fragment is put in its place. To
 * unstack, StackContents takes the characters and fields out of the stack and they replace it in
 * the line. Superscript and subscript go the same way, as stacks with the separator ^ and one
 * empty half. Both directions record an undo step, and the toggles end in finish.
 */
#include "text/editor/stacks.h"

#include "access/variables.h"
#include "text/editor/text_change.h"
#include "text/model/codes.h"
#include "text/model/contents_text.h"
#include "text/model/selection_walk.h"
#include "win/window.h"

void makeStack(TextEditorFragment& fragment, const StackTexts& texts) {
  TextEditorStack& stack = *fragment.makeStack();
  stack.setUpper(texts.upper);
  stack.setLower(texts.lower);
  stack.setSeparator(texts.separator);
  stack.setDecimalChar(texts.decimal);
  // The variable is a percentage: 70 gives a scale of 0.7. If it can't be read, the stack keeps
  // the scale it was made with.
  if (const auto size = integerVariable(L"TSTACKSIZE")) stack.setScale(*size / 100.0);
}

void insertStack(TextEditor& model, const TextEditorCharAttributes* attributes, const StackTexts& texts) {
  const TextEditorLocation at = model.anchor();
  TextEditorFragment& fragment = *at.getLine()->insertFragment(at.fragment);
  fragment.setAttributes(attributes);
  makeStack(fragment, texts);
  if (const auto alignment = integerVariable(L"TSTACKALIGN")) model.setVerticalAlignment(*alignment);
}

namespace {

// A backslash takes the character behind it, so that a separator can stand in the text.
std::size_t lengthAt(std::wstring_view text, std::size_t at) {
  // A backslash at the very end has nothing to take along and counts as one character.
  return text[at] == L'\\' && at + 1 < text.size() ? 2 : 1;
}

constexpr std::wstring_view kSeparators = L"/#^~";

std::wstring withPlainSeparators(std::wstring_view text) {
  std::wstring plain;
  for (std::size_t at = 0, length; at < text.size(); at += length) {
    length = lengthAt(text, at);
    // Only the backslash before a separator is dropped. Other pairs are copied whole, so that
    // their meaning isn't lost.
    const bool isSeparator = length == 2 && kSeparators.find(text[at + 1]) != text.npos;
    plain += isSeparator ? text.substr(at + 1, 1) : text.substr(at, length);
  }
  return plain;
}

std::optional<StackTexts> split(std::wstring_view text) {
  std::size_t middle = 0;
  // Steps over escaped pairs, so their separators don't split. In 1\/2/3 the search passes \/ and
  // stops at the second slash, which gives 1/2 above and 3 below.
  while (middle < text.size() && kSeparators.find(text[middle]) == text.npos)
    middle += lengthAt(text, middle);
  if (middle >= text.size()) return std::nullopt;
  StackTexts texts;
  texts.upper = escapedStackText(withPlainSeparators(text.substr(0, middle)));
  texts.separator = text[middle];
  std::wstring_view rest = text.substr(middle + 1);
  // The character behind ~ names the decimal sign and is no part of the lower text: 1.5~.2.25
  // gives a decimal point and 2.25 below.
  if (texts.separator == L'~' && !rest.empty()) {
    const bool isCode =
        rest[0] == L';' || rest[0] == L'\\';  // it would end the stack, or escape what follows
    texts.decimal = isCode ? L'\0' : rest[0];
    if (!isCode) rest.remove_prefix(1);
  }
  texts.lower = escapedStackText(withPlainSeparators(rest));
  return texts;
}

// The characters and fields of a stack as they stand in a line.
class StackContents {
 public:
  explicit StackContents(TextEditorFragment& stacked)
      : stacked_(stacked), attributes_(stacked.attributes()) {}

  OwnedList<TextEditorFragment> take() {
    TextEditorStack& stack = *stacked_.stack();
    addText(*stack.texts()[0]);
    // With one half empty, ^ only marks a superscript or subscript and was never meant to be read,
    // so x^ comes back as x. Other separators return to the line, with # written as a slash.
    const bool isScript = stack.separator() == L'^' && (stack.upper().isEmpty() || stack.lower().isEmpty());
    if (!isScript) addCharacters(stack.separator() == L'#' ? L"/" : stack.separatorText().view());
    addText(*stack.texts()[1]);
    return std::move(fragments_);
  }

 private:
  void addText(StackText& text) {
    text.converted([&](const KxString& part, StackText::Value* value) {
      // The field is released from the stack and goes on to the new fragment. The stack has lost
      // it after this, so it must be removed from the line, as unstackSelection does.
      if (value && value->field)
        addField(value->field.release());
      else
        addCharacters(part.view());
      return KxString();
    });
  }

  void addCharacters(std::wstring_view text) {
    while (!text.empty()) {
      const bool isCode = text.size() > 2 && drawnCharacter(text.substr(0, 3));
      const std::size_t length = isCode ? 3 : lengthAt(text, 0);
      // A code of three characters stays together in one fragment. Otherwise the last character of
      // the step is taken, which drops an escaping backslash: \; becomes a plain semicolon.
      const std::wstring_view character = isCode ? text.substr(0, 3) : text.substr(length - 1, 1);
      fragments_.append(std::make_unique<TextEditorFragment>(character, attributes_));
      text.remove_prefix(length);
    }
  }

  void addField(KxDbField* field) {
    auto fragment = std::make_unique<TextEditorFragment>(KxString(), attributes_);
    fragment->setKind(TextEditorFragment::kField);
    fragment->setField(field);
    fragments_.append(std::move(fragment));
  }

  TextEditorFragment& stacked_;
  const TextEditorCharAttributes* attributes_;
  OwnedList<TextEditorFragment> fragments_;
};

void unstackSelection(InplaceSession& session) {
  changeText(session, InplaceUndo::Stack, InplaceUndoScope::Around, [&] {
    const std::vector<TextEditorLocation> places = selectedPlaces(*session.model, ListLabels::Skip);
    // Goes from back to front, because a stack may become several fragments. With stacks at 2 and
    // 5 in a line, replacing the one at 5 first leaves index 2 valid.
    for (auto at = places.rbegin(); at != places.rend(); ++at) {
      if (!at->getFragment()->stack()) continue;
      // The contents have to be taken before the fragment is removed, since the stack goes with
      // it.
      OwnedList<TextEditorFragment> contents = StackContents(*at->getFragment()).take();
      OwnedList<TextEditorFragment>& line = at->getLine()->fragments;
      line.remove(at->fragment);
      line.insertFrom(at->fragment, contents);
    }
  });
}

// The caret comes behind the stack, or the next letter would take its place.
void stackSelection(InplaceSession& session, const StackTexts& texts) {
  TextEditor& model = *session.model;
  const TextEditorLocation end = model.selection()->end();
  // A selection may begin ahead of the paragraph's start location; what stands there is not
  // deleted.
  const TextEditorLocation start = std::max(
      model.selection()->start(), model.paragraphStartLocation(model.selection()->start().paragraph));
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Stack);
  // Read before the deletion, which removes the fragment that the attributes are taken from.
  const TextEditorCharAttributes* attributes = start.getFragment()->attributes();
  model.setSelectionRange(start, end);
  model.deleteSelection();
  const InplaceUndoScope scope(session, InplaceUndoScope::FromEnd, true);
  insertStack(model, attributes, texts);
  model.commitContents();
}

void finish(InplaceSession& session) {
  session.notifyObservers(kEverythingChanged);
  // Gives the keyboard back to the drawing, so that the user can go on typing after using a
  // control elsewhere.
  SetFocus(session.drawingView);
}

std::wstring scriptText(const TextEditor& model) {
  std::wstring text;
  for (const TextEditorLocation& at : selectedPlaces(model, ListLabels::Skip)) {
    const TextEditorFragment& fragment = *at.getFragment();
    // A stack adds both halves without its separator: x followed by 1/2 gives x12. Its halves are
    // already escaped, so only other text is escaped here.
    if (const TextEditorStack* stack = fragment.stack())
      text += std::wstring(stack->upper().view()) + std::wstring(stack->lower().view());
    else
      text += escapedStackText(fragmentPlainText(&fragment, false).view());
  }
  return text;
}

void toggleScript(InplaceSession& session, std::wstring StackTexts::*place, bool isScript) {
  const TextEditor& model = *session.model;
  if (!model.canToggleSuperSubscript()) return;
  if (isScript) {
    unstackSelection(session);
  } else {
    StackTexts texts{.upper = {}, .lower = {}, .separator = L'^'};
    // The other half stays empty, which together with ^ makes this a script. Separators in the
    // text don't split it here, unlike in toggleStack.
    texts.*place = scriptText(model);
    stackSelection(session, texts);
    // It stays selected, so that the same command takes it back.
    const TextEditorLocation behind = session.model->anchor();
    session.model->setSelectionRange(behind.previous(LineEnds::Skip), behind,
                                     SelectionNotice::RefreshAndSyncAttributes);
  }
  finish(session);
}

}  // namespace

TextEditorStack* selectedStack(const InplaceSession& session) {
  const TextEditorSelection* selection = session.model->selection();
  return selection && selection->isSingleStack() ? selection->start().getFragment()->stack() : nullptr;
}

void toggleStack(InplaceSession& session) {
  const TextEditor& model = *session.model;
  TextEditorSelection* selection = session.model->selection();
  if (!selection) return;
  if (selection->isSingleStack()) {
    unstackSelection(session);
  } else if (selection->canStack()) {
    std::wstring text;
    for (const TextEditorLocation& at : selectedPlaces(model, ListLabels::Skip))
      text += fragmentPlainText(at.getFragment(), false).view();
    // Text without a free separator can't be split and is left as it was.
    if (const auto texts = split(text)) stackSelection(session, *texts);
  }
  finish(session);
}

void toggleSuperscript(InplaceSession& session) {
  toggleScript(session, &StackTexts::upper, session.model->isSuperscriptSelected());
}

void toggleSubscript(InplaceSession& session) {
  toggleScript(session, &StackTexts::lower, session.model->isSubscriptSelected());
}
