#include "kxcore/text_window.h"

#include "kxbase/status.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

namespace {

int write(const wchar_t* call) {
  Machine::current().calls.add(call);
  return RTNORM;
}

}  // namespace

int kxedTextScr() { return write(L"kxedTextScr"); }
int kxedGraphScr() { return write(L"kxedGraphScr"); }
int kxedCopyHistToClip() { return write(L"kxedCopyHistToClip"); }
