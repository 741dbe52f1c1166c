/*
 * Lists clipboard formats by kind: the three plain texts, or else the drawing formats, which are
 * registered by name.
 */
#include "host/clipboard/data_manager.h"

#include "kxcore/clipboard_drawing.h"
#include "win/clipboard_formats.h"

KxArray<UINT> HostDataManager::formats(Kind kind) const {
  if (kind == kTexts) return {CF_TEXT, CF_OEMTEXT, CF_UNICODETEXT};
  KxArray<UINT> drawings;
  for (const wchar_t* name : kClipboardDrawingFormats) drawings.append(RegisterClipboardFormatW(name));
  return drawings;
}
