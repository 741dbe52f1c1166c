/*
 * Keeps the history of the session's lines within bounds and copies it to the clipboard; switching
 * between text and graphics is only recorded.
 */
#include "kxcore/text_window.h"

#include "host/frame/host_window.h"
#include "host/host.h"
#include "host/kxcore/session_lines.h"
#include "kxbase/status.h"
#include "platform/machine/call_log.h"
#include "platform/machine/clipboard.h"
#include "platform/machine/machine.h"
#include "platform/strings/utf16_bytes.h"
#include "strings/characters.h"
#include "win/clipboard_formats.h"

namespace {

int write(const wchar_t* call) {
  Machine::current().calls.add(call);
  return RTNORM;
}

}  // namespace

void SessionLines::add(std::wstring_view text) {
  all_ += text;
  // Trimming waits for twice kMost, so it is rare, and cuts just behind a line break to keep whole
  // lines. Without a break, npos + 1 is 0 and nothing is erased.
  if (all_.size() > 2 * kMost) all_.erase(0, all_.find(L'\n', all_.size() - kMost) + 1);
}

int kxedTextScr() { return write(L"kxedTextScr"); }
int kxedGraphScr() { return write(L"kxedGraphScr"); }

int kxedCopyHistToClip() {
  if (!OpenClipboard(Host::current().frame.handle())) return RTERROR;
  EmptyClipboard();
  putOnClipboard(CF_UNICODETEXT, text::toUtf16Bytes(Host::current().part<SessionLines>().all()));
  CloseClipboard();
  return RTNORM;
}
