/*
 * Changes character attributes on the selected fragments, and alignment and line spacing on whole
 * paragraphs. Attributes are shared through the editor's table, so changeFragment() doesn't alter
 * those that a fragment has but gives it an altered copy by way of addAttributes(). The places are
 * collected in full before the first change. The templates differ in whether they take in list
 * labels, pass over some fonts or refresh the label afterwards.
 */
#include "text/model/codes.h"
#include "text/model/fonts.h"
#include "text/model/selection_walk.h"
#include "text/model/tolerance.h"

// Changes of the selected text. Each fragment that changes gets attributes of its own.

namespace {

using Attributes = TextEditorCharAttributes;

// A list label follows the first character behind it.
void refreshLabelBefore(TextEditor& editor, const TextEditorLocation& at) {
  // Only a fragment at the paragraph's start matters, so a change further in leaves the label as
  // it is.
  if (at == editor.paragraphStartLocation(at.paragraph)) editor.refreshListLabelAttributes(at.paragraph);
}

template <auto get, auto set, typename Value>
bool changeFragment(TextEditor& editor, TextEditorFragment& fragment, const Value& value) {
  // Equal values end here, so they add nothing to the table and callers refresh a label only after
  // a real change. Fragments without attributes are passed over.
  if (!fragment.attributes() || isSame((fragment.attributes()->*get)(), value)) return false;
  Attributes changed = *fragment.attributes();
  (changed.*set)(value);
  // Fragments that end up alike share one entry, since the table answers equal attributes that it
  // has already.
  fragment.setAttributes(editor.addAttributes(changed));
  return true;
}

// Labels are skipped here because refreshLabelBefore() brings them in line with the first
// character.
template <auto get, auto set, typename Value>
void changeText(TextEditor& editor, const Value& value) {
  for (const TextEditorLocation& at : selectedPlaces(editor, ListLabels::Skip))
    if (changeFragment<get, set>(editor, *at.getFragment(), value)) refreshLabelBefore(editor, at);
}

// Fonts of the host's own are never bold or italic.
template <auto get, auto set>
void changeStyle(TextEditor& editor, bool on) {
  // A selection with both kinds of fonts changes only in part, as fragments in a host font keep
  // their attributes and cause no refresh of the label.
  for (const TextEditorLocation& at : selectedPlaces(editor, ListLabels::Skip))
    if (const Attributes* present = at.getFragment()->attributes(); present && !present->isShxFont())
      if (changeFragment<get, set>(editor, *at.getFragment(), on)) refreshLabelBefore(editor, at);
}

// Unlike changeStyle() this takes fragments in any font, and it leaves the label alone even when
// the first character changes.
template <auto get, auto set>
void changeLine(TextEditor& editor, bool on) {
  for (const TextEditorLocation& at : selectedPlaces(editor, ListLabels::Skip))
    changeFragment<get, set>(editor, *at.getFragment(), on);
}

// With an empty ofFont each selected fragment that has attributes is changed, otherwise only those
// whose font has that name. Labels are walked like the text, so none has to be refreshed
// afterwards.
template <auto get, auto set>
void changeFontDetail(TextEditor& editor, int value, const KxString& ofFont) {
  for (const TextEditorLocation& at : selectedPlaces(editor, ListLabels::Include))
    if (const Attributes* present = at.getFragment()->attributes();
        present && (ofFont.isEmpty() || present->font() == ofFont))
      changeFragment<get, set>(editor, *at.getFragment(), value);
}

bool canShow(const Attributes& attributes, const TextEditorFragment& fragment) {
  // Anything but a plain character takes the new font without a test.
  if (fragment.kind() != TextEditorFragment::kCharacter) return true;
  // No answer or a zero from drawnCharacter() counts as not shown, so setFont() leaves such a
  // fragment in its old font.
  const std::optional<wchar_t> character = drawnCharacter(fragment.text());
  return character && *character && fontHasCharacter(attributes, *character);
}

}  // namespace

// The selection can end up in several fonts, since characters that the new font lacks keep theirs.
// A fragment is passed over only when both the name and the kind of font match, so a font of the
// same name but the other kind still counts as a change.
void TextEditorSelection::setFont(const KxString& name, bool shxFont) {
  for (const TextEditorLocation& at : selectedPlaces(owner_, ListLabels::Skip)) {
    TextEditorFragment& fragment = *at.getFragment();
    const Attributes* present = fragment.attributes();
    if (!present || (present->font() == name && present->isShxFont() == shxFont)) continue;
    // The font is tried on a copy, since canShow() has to ask the new font while the fragment
    // still has the old one.
    Attributes changed = *present;
    changed.setFont(name, shxFont);
    if (canShow(changed, fragment)) fragment.setAttributes(owner_.addAttributes(changed));
    refreshLabelBefore(owner_, at);
  }
}

void TextEditorSelection::setCharset(int charset, const KxString& ofFont) {
  changeFontDetail<&Attributes::charset, &Attributes::setCharset>(owner_, charset, ofFont);
}

void TextEditorSelection::setPitchAndFamily(int pitchAndFamily, const KxString& ofFont) {
  changeFontDetail<&Attributes::pitchAndFamily, &Attributes::setPitchAndFamily>(owner_, pitchAndFamily,
                                                                                ofFont);
}

void TextEditorSelection::setBigFont(const KxString& name) {
  changeText<&Attributes::bigFont, &Attributes::setBigFont>(owner_, name);
}

void TextEditorSelection::setHeight(double height) {
  changeText<&Attributes::height, &Attributes::setHeight>(owner_, height);
}

void TextEditorSelection::setBold(bool on) {
  changeStyle<&Attributes::isBold, &Attributes::setBold>(owner_, on);
}

void TextEditorSelection::setItalic(bool on) {
  changeStyle<&Attributes::isItalic, &Attributes::setItalic>(owner_, on);
}

void TextEditorSelection::setStrikethrough(bool on) {
  changeLine<&Attributes::isStrikethrough, &Attributes::setStrikethrough>(owner_, on);
}

void TextEditorSelection::setUnderline(bool on) {
  changeLine<&Attributes::isUnderline, &Attributes::setUnderline>(owner_, on);
}

void TextEditorSelection::setOverline(bool on) {
  changeLine<&Attributes::isOverline, &Attributes::setOverline>(owner_, on);
}

void TextEditorSelection::setColor(const KxCmEntityColor& color) {
  changeText<&Attributes::color, &Attributes::setColor>(owner_, color);
}

void TextEditorSelection::setOblique(double degrees) {
  changeText<&Attributes::oblique, &Attributes::setOblique>(owner_, degrees);
}

void TextEditorSelection::setTracking(double factor) {
  changeText<&Attributes::tracking, &Attributes::setTracking>(owner_, factor);
}

void TextEditorSelection::setWidthFactor(double factor) {
  changeText<&Attributes::widthFactor, &Attributes::setWidthFactor>(owner_, factor);
}

// Takes each paragraph that the selection touches, however little of it is selected. From the
// middle of paragraph 2 to the middle of paragraph 4 it changes 2, 3 and 4.
void TextEditorSelection::setAlignment(int alignment) {
  for (int i = start().paragraph; i <= end().paragraph; ++i)
    owner_.paragraphAt(i)->format.alignment = alignment;
}

void TextEditorSelection::setLineSpacing(const TextEditorLineSpacing& spacing) {
  for (int i = start().paragraph; i <= end().paragraph; ++i)
    owner_.paragraphAt(i)->format.lineSpacing = spacing;
}
