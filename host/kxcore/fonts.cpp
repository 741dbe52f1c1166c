/*
 * Completes font file names and keeps the alternate font file for the host's text drawing.
 */
#include "kxcore/fonts.h"

#include "host/host.h"
#include "host/text/fonts.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

void kxrxGetFontFilename(const wchar_t* font, KxString& file) {
  const std::wstring_view name = font;
  // "txt" becomes "txt.shx", while "txt.shx" and the empty name stay as they are.
  file = name.empty() || name.find(L'.') != std::wstring_view::npos ? std::wstring(name)
                                                                    : std::wstring(name) + L".shx";
}

void kxdbSetFontTableData(const wchar_t* alternateFont, const wchar_t* file) {
  // Null clears the alternate. The font's name goes into the log only.
  Host::current().fonts.alternate = file ? file : L"";
  Machine::current().calls.add(L"kxdbSetFontTableData", L"%s, %s", alternateFont, file);
}
