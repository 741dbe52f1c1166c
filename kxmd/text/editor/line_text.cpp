/*
 * Joins the fragments of a line into one string and writes the codes for its lines where these
 * change.
 */
#include "text/editor/line_text.h"

KxString singleLineString(const TextEditorLine& line,
                          const std::function<KxString(const TextEditorFragment& field)>& fieldText) {
  std::wstring text;
  bool isUnderlined = false, isOverlined = false, isStruckOut = false;
  const auto toggle = [&](bool& state, bool on, const wchar_t* code) {
    // A code switches its line on or off, so it is written only at a change: "ab" with just the b
    // underlined gives "a%%Ub".
    if (state != on) text += code;
    state = on;
  };
  for (int i = 0; i < line.fragmentCount() - 1; ++i) {  // without the end mark
    const TextEditorFragment& fragment = *line.fragmentAt(i);
    // The field's first fragment already stands for all of it.
    if (fragment.kind() == TextEditorFragment::kFieldContinuation) continue;
    if (const TextEditorCharAttributes* attributes = fragment.attributes()) {
      toggle(isUnderlined, attributes->isUnderline(), L"%%U");
      toggle(isOverlined, attributes->isOverline(), L"%%O");
      toggle(isStruckOut, attributes->isStrikethrough(), L"%%K");
    }
    text += (fragment.isField() ? fieldText(fragment) : fragment.text()).view();
  }
  return text;
}

KxString singleLineString(const TextEditorLine& line) {
  return singleLineString(line, [](const TextEditorFragment& field) { return field.text(); });
}
