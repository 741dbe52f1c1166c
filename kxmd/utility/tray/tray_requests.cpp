/*
 * Holds back what the user asks of the tray until no command or script is active. Each request is
 * stored with the document that was current when it was added, and run() discards it when another
 * document is current by then.
 */
#include "utility/tray/tray_requests.h"

#include "access/current_document.h"
#include "access/host_access.h"
#include "access/variables.h"
#include "kxcore/documents.h"
#include "kxcore/script_runner.h"

namespace {

// A script's next line would answer what the request starts.
bool isSomethingRunning() {
  const CVrDocContext* context = defaultViewContext();
  return integerVariable(L"CMDACTIVE").value_or(0) != 0 || (context && defaultViewChild()->activeScript());
}

}  // namespace

void TrayRequests::add(const KxTrayItem* item, Request request) {
  waiting_.push_back({item, currentDocument(), std::move(request)});
}

void TrayRequests::drop(const KxTrayItem* item) {
  std::erase_if(waiting_, [&](const Waiting& waiting) { return waiting.item == item; });
}

void TrayRequests::drop(const KxApDocument* document) {
  std::erase_if(waiting_, [&](const Waiting& waiting) { return waiting.document == document; });
}

void TrayRequests::run() {
  while (!waiting_.empty() && !isSomethingRunning()) {
    const KxApDocument* current = currentDocument();
    std::erase_if(waiting_, [&](const Waiting& waiting) { return waiting.document != current; });
    if (waiting_.empty()) return;
    // Taken out of the queue before the call, so that a request which adds or drops entries can't
    // destroy itself while it runs.
    const Waiting next = std::move(waiting_.front());
    waiting_.pop_front();
    if (next.request()) return;
  }
}
