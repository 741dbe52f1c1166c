/*
 * Finds an object's texts by letting it draw into a context that records each element, and returns
 * those that aren't empty, in the order drawn.
 */
#include "host/kxdb/entities/ole_text.h"

#include "afx/ole_item.h"
#include "platform/machine/device_context.h"

// It doesn't tell them, but draws them.
std::vector<std::wstring> textsShownBy(COleClientItem& item) {
  HDC__ drawing;
  CDC context;
  context.m_hDC = &drawing;
  item.Draw(&context, {0, 0, 1000, 1000});
  std::vector<std::wstring> texts;
  for (const Drawn& element : drawing.drawn)
    if (!element.text.empty()) texts.push_back(element.text);
  return texts;
}
