/*
 * Owns the one service object and links it to the running edit. It is made on first use,
 * registered with the host by number, and must be withdrawn before it is deleted, or the host
 * would keep a dangling pointer. The lookups here answer null without an edit, and the service's
 * other methods build on them.
 */
#include "text/commands/service/editor_service.h"

#include "kxbase/registry.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/view/input_session.h"

namespace {
std::unique_ptr<KxTextEditorService> ownService;
}

KxTextEditorService& KxTextEditorService::instance() {
  if (!ownService) ownService = std::make_unique<KxTextEditorService>();
  return *ownService;
}

void installTextEditorService() {
  kxrxSetService(IKxTextEditorService::kNumber, &KxTextEditorService::instance());
}
void withdrawTextEditorService() { kxrxSetService(IKxTextEditorService::kNumber, nullptr); }
void deleteTextEditorService() { ownService.reset(); }

// A session without its inputSession counts as no edit at all.
InplaceSession* KxTextEditorService::session() {
  const KxEdInplaceTextEditor* editor = KxEdInplaceTextEditor::existing();
  InplaceSession* running = editor ? editor->session() : nullptr;
  return running && running->inputSession ? running : nullptr;
}

InplaceSession* KxTextEditorService::formattedSession() {
  InplaceSession* running = session();
  return running && running->kind != InplaceSession::SingleLine ? running : nullptr;
}

const TextEditorSelectionBase* KxTextEditorService::typingAttributes() {
  InplaceSession* running = session();
  return running ? running->model->activeSelectionBase() : nullptr;
}

void KxTextEditorService::command(unsigned id) {
  if (InplaceSession* running = session()) running->onCommand(id);
}

void KxTextEditorService::beginSession() {
  isChanged_ = true;
  withdrawClaims();
}

void KxTextEditorService::withdrawClaims() { isActive_ = isRequested_ = false; }

// Whatever the kind of change, the flag is set, but only while a text is edited.
void KxTextEditorService::update(unsigned) {
  if (session()) isChanged_ = true;
}

void KxTextEditorService::setInterfaceActive(bool active, bool setBoth) {
  if (!session()) return;
  isRequested_ = active;
  // Giving up with setBoth false clears only the request; isActive_ holds until afterCharInput
  // copies the request into it.
  if (setBoth || active) isActive_ = active;
}
