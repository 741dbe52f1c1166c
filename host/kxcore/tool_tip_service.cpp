/*
 * Shows tool tips as lines of the transcript and provides the input point manager, whose preview
 * clearing is only recorded.
 */
#include "host/kxcore/tool_tip_service.h"

#include <utility>

#include "host/host.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"

KXRX_DEFINE_ABSTRACT(KxEdToolTipService, KxRxObject)
KxEdImpInputPointManager::~KxEdImpInputPointManager() = default;

void ToolTipService::show(const wchar_t* text, const KxGePoint3d&, int) {
  // The new text is stored in either case. A repeated text isn't shown twice, but an empty one in
  // between resets this, so the same tip can appear again.
  if (std::exchange(shown, text) == text || shown.empty()) return;
  Machine::current().transcript.endLine();
  Machine::current().transcript.show(Channel::Window, shown + L"\n");
}

namespace {

class InputPointManager : public KxEdImpInputPointManager {
  void clearSelectedPreview() override { Machine::current().calls.add(L"clearSelectedPreview"); }
};

}  // namespace

KxEdImpInputPointManager* kxedGetInputPointMgr(CVrDocContext* context) {
  return context ? &Host::current().part<InputPointManager>() : nullptr;
}
