/*
 * Gives the edited MText another text style and fits the attributes of its fragments to it.
 * setTextStyle asks the user where needed, announces the undo step, changes the MText, and then
 * lets Restyling go through all fragments. Restyling takes the new look from the MText's defaults,
 * so it can only start once style and height are set. The new layout and the news to the observers
 * come last.
 */
#include "text/editor/text_style.h"

#include <map>

#include "access/annotation.h"
#include "access/local_message.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/questions.h"
#include "text/editor/session.h"
#include "text/model/codes.h"
#include "text/model/default_attributes.h"
#include "text/model/fonts.h"
#include "text/model/text_styles.h"
#include "text/model/tolerance.h"
#include "win/window.h"

namespace {

using Attributes = TextEditorCharAttributes;

bool mayChange(InplaceSession& session) {
  const TextEditor& model = *session.model;
  InplaceOptions& options = session.editor.options;
  const bool isEmpty = model.startLocation() == model.lastParagraphEnd();
  // The question is about characters outside the selection. It is left out when the option is off,
  // when there is no text, and when all of it is selected.
  if (!options.promptTextStyle || isEmpty || session.isWholeTextSelected()) return true;
  return isConfirmed(session,
                     {messageText(32745, L"Multiline Text - Text Style Change"),
                      messageText(32746,
                                  L"This change will affect all text objects using this style, not just the "
                                  L"selection. Do you want to change the text style?"),
                      messageText(32747, L"Always change the text style"), true},
                     options.promptTextStyle);
}

// Gives characters the look of the text's style. Those that its font lacks keep theirs, and so do bullets.
// What looked alike still does.
class Restyling {
 public:
  explicit Restyling(TextEditor& model) : model_(model), style_(defaultAttributesOf(*model.mtext())) {}

  void run() {
    // Without a font in the defaults there is no look to hand on, so all fragments stay as they
    // are.
    if (style_.font().isEmpty()) return;
    for (const auto& paragraph : model_.paragraphs()) {
      const ListNumberingState& list = paragraph->listState;
      // The bullet is the first fragment of the paragraph's first line, so that one alone is
      // marked as such below.
      const bool isBulleted = list.isInList() && list.levels[0].numberingType == kBullet;
      for (const auto& line : paragraph->lines)
        for (const auto& fragment : line->fragments)
          restyle(*fragment, isBulleted && fragment.get() == paragraph->lineAt(0)->fragmentAt(0));
    }
    // Comes last, because restyle compares each fragment with the first interned attributes.
    // Fragments that share these and take the new font are passed over there and get their look
    // from this line.
    model_.setDefaultAttributes(restyled(*model_.firstInternedAttributes(), false));
  }

 private:
  void restyle(TextEditorFragment& fragment, bool isBullet) {
    const Attributes* present = fragment.attributes();
    const bool keepsFont = isBullet || !isInFont(fragment);
    if (!present || (present == model_.firstInternedAttributes() && !keepsFont)) return;
    // One set of attributes can be needed in two versions. If an A and a sign missing from the
    // font share theirs, the A gets a set with the new font and the sign one with the old. Further
    // fragments of either kind reuse the pointer found here.
    const Attributes*& changed = restyled_[{present, keepsFont}];
    if (!changed) changed = model_.addAttributes(restyled(*present, keepsFont));
    fragment.setAttributes(changed);
  }

  bool isInFont(const TextEditorFragment& fragment) {
    // What isn't a character has no glyph to look for and counts as present, and so do blanks and
    // control characters further down.
    if (fragment.kind() != TextEditorFragment::kCharacter) return true;
    const std::optional<wchar_t> character = drawnCharacter(fragment.text());
    if (!character || *character <= L' ') return true;
    // The font is asked once for each character, however often it occurs.
    const auto [known, isNew] = isInFont_.try_emplace(*character, false);
    if (isNew) known->second = fontHasCharacter(style_, *character);
    return known->second;
  }

  // Works on a copy, so whatever isn't set here, such as a colour, stays. A fragment that keeps
  // its font still takes the height, width, slant and weight of the style.
  Attributes restyled(Attributes attributes, bool keepsFont) const {
    if (!keepsFont) {
      attributes.setFontOf(style_);
      attributes.setBigFont(style_.bigFont());
    }
    attributes.setBold(style_.isBold());
    attributes.setItalic(style_.isItalic());
    attributes.setHeight(style_.height());
    attributes.setWidthFactor(style_.widthFactor());
    attributes.setOblique(style_.oblique());
    return attributes;
  }

  TextEditor& model_;
  const Attributes style_;
  std::map<std::pair<const Attributes*, bool>, const Attributes*> restyled_;
  std::map<wchar_t, bool> isInFont_;
};

}  // namespace

bool setTextStyle(InplaceSession& session, const KxString& name) {
  const OpenTextStyle style = openTextStyle(name);
  if (!style) return false;
  // Asked before the undo step is pushed, so a refusal leaves no step behind.
  if (!mayChange(session)) {
    session.notifyObservers(kTextStyleChanged);  // shows the present one again
    SetFocus(session.drawingView);
    return false;
  }
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::TextStyle);
  TextEditor& model = *session.model;
  KxDbMText& text = *model.mtext();
  setAnnotative(&text, isAnnotative(style.get()));
  text.setTextStyle(style->objectId());
  // Has to follow the change of style and come before the height, which is multiplied by the
  // factor: a text size of 2.5 at a factor of 50 gives 125.
  session.updateAnnotationFactor();
  // A style with a text size of 0 sets no height, and the text keeps its own.
  if (!isZero(style->textSize())) text.setTextHeight(style->textSize() * session.annotationFactor);

  Restyling(model).run();
  model.setCaret(model.paragraphStartLocation(0));
  model.commitContents();
  model.cursor().syncInsertionAttributes();
  session.notifyObservers(kEverythingChanged);
  return true;
}
