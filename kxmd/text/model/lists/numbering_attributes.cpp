/*
 * Copies, compares and applies the attributes of a list label through one table of function pairs,
 * so that the same loops serve fonts, flags and measures alike. What a label has of its own is
 * found by comparing it with the text behind it. When the label is drawn up again, those
 * attributes are laid over the text's current ones, and the others come from the text.
 */
#include "text/model/lists/numbering_attributes.h"

#include "text/model/tolerance.h"

namespace {

using Attributes = TextEditorCharAttributes;

struct AttributeAccess {
  bool (*isSame)(const Attributes& a, const Attributes& b);
  void (*copy)(const Attributes& from, Attributes& to);
};

template <auto get, auto set>
constexpr AttributeAccess valueAccess() {
  return {[](const Attributes& a, const Attributes& b) { return (a.*get)() == (b.*get)(); },
          [](const Attributes& from, Attributes& to) { (to.*set)((from.*get)()); }};
}

// Equality is decided by the isSame of tolerance.h here, not by ==.
template <auto get, auto set>
constexpr AttributeAccess measureAccess() {
  return {[](const Attributes& a, const Attributes& b) { return ::isSame((a.*get)(), (b.*get)()); },
          [](const Attributes& from, Attributes& to) { (to.*set)((from.*get)()); }};
}

// The order has to be that of the enum Attribute, since one index serves this table and follows.
// An entry missing at the end would still compile, as null pointers that the loops then call.
constexpr AttributeAccess kAccess[TextEditorNumberingAttributes::kCount] = {
    {[](const Attributes& a, const Attributes& b) { return a.font() == b.font(); },
     [](const Attributes& from, Attributes& to) { to.setFontOf(from); }},
    valueAccess<&Attributes::bigFont, &Attributes::setBigFont>(),
    measureAccess<&Attributes::height, &Attributes::setHeight>(),
    valueAccess<&Attributes::isBold, &Attributes::setBold>(),
    valueAccess<&Attributes::isItalic, &Attributes::setItalic>(),
    valueAccess<&Attributes::color, &Attributes::setColor>(),
    measureAccess<&Attributes::oblique, &Attributes::setOblique>(),
    measureAccess<&Attributes::tracking, &Attributes::setTracking>(),
    measureAccess<&Attributes::widthFactor, &Attributes::setWidthFactor>(),
};

}  // namespace

void TextEditorNumberingAttributes::initFromText(const TextEditorCharAttributes& label,
                                                 const TextEditorCharAttributes& text) {
  for (const AttributeAccess& access : kAccess) access.copy(label, *this);
  clearLines();
  stopFollowing(text);
}

// Only clears flags. An attribute that has stopped following stays the label's own, even if the
// text later gets the same value.
void TextEditorNumberingAttributes::stopFollowing(const TextEditorCharAttributes& text) {
  for (int i = 0; i < kCount; ++i)
    if (!kAccess[i].isSame(*this, text)) follows[i] = false;
}

TextEditorCharAttributes TextEditorNumberingAttributes::applyTo(const TextEditorCharAttributes& text) const {
  TextEditorCharAttributes result = text;
  for (int i = 0; i < kCount; ++i)
    if (!follows[i]) kAccess[i].copy(*this, result);
  result.clearLines();
  return result;
}
