#include <algorithm>

#include "host/files/file_choice.h"
#include "host/files/recovery.h"
#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/scripts.h"
#include "host/kxcore/system.h"
#include "host/kxdb/references/reference_edit.h"
#include "host/vba/manager.h"
#include "platform/machine/machine.h"
#include "platform/machine/may_stay_open.h"
#include "platform/user/user.h"
#include "win/dialog.h"

namespace {

// What is edited of another drawing is in no file yet, and doesn't go into this drawing's.
bool givesUpReferenceEdit(const Document& document) {
  const KxDbReferenceEdit* edit = referenceEditOf(*document.database);
  return !edit || !edit->isOfOtherDrawing() ||
         confirm(
             L"An attached drawing is being edited, and closing loses its changes. REFCLOSE saves them. Do "
             L"you want to close?");
}

int askWhetherToSave(const Document& document, bool isMissed) {
  const MayStayOpen question(Machine::current().pump, !isMissed);
  return askYesNoCancel(text::format(L"Save changes to %s?", document.name));
}

}  // namespace

Kstx::ErrorStatus Documents::agreeToClose(Document& document) {
  const bool goesOn = givesUpReferenceEdit(document);
  const bool isMissed = !isOnlyLookedAt(document);
  const int answer = !goesOn ? IDCANCEL : document.isModified() ? askWhetherToSave(document, isMissed) : IDNO;
  if (answer == IDYES) return saveDocument(&document, KxAp::kQuickSave);
  if (answer == IDNO) return Kstx::eOk;
  if (!isMissed && Machine::current().user.ended()) return Kstx::eUserCancelled;
  stopTyping(GoesOn::WithTheCommand);
  return Kstx::eUserCancelled;
}

bool Documents::agreeToCloseAll(const KxApDocument* kept, bool endsApplication) {
  if (Host::current().system.frameServices.hasModalInput()) return false;
  std::vector<Document*> closing;
  if (current_ && current_ != kept) closing.push_back(current_);
  for (auto document = documents_.rbegin(); document != documents_.rend(); ++document)
    if (document->get() != current_ && document->get() != kept) closing.push_back(document->get());
  for (Document* document : closing)
    if (agreeToClose(*document) != Kstx::eOk) return false;
  if (endsApplication && !Host::current().vba.mayEnd()) {
    stopTyping(GoesOn::WithTheCommand);
    return false;
  }
  agreed_.assign(closing.begin(), closing.end());
  return true;
}

void Documents::clearStateFlags(int bits) {
  stateFlags_ &= ~bits;
  if (bits & KxAp::kClosingSeveral) agreed_.clear();
}

Kstx::ErrorStatus Documents::closeDocument(KxApDocument* which) {
  Document* document = find(which);
  if (!document) return Kstx::eNoDocument;
  if (document == current_ && Host::current().system.frameServices.hasModalInput())
    return Kstx::eNotApplicable;
  const bool isAgreed = std::find(agreed_.begin(), agreed_.end(), document) != agreed_.end();
  const Kstx::ErrorStatus status = isAgreed ? Kstx::eOk : agreeToClose(*document);
  if (status == Kstx::eOk) close(*document);
  return status;
}

Kstx::ErrorStatus Documents::endDocument(KxApDocument* document) {
  const Kstx::ErrorStatus status = closeDocument(document);
  if (status == Kstx::eOk && documents_.empty()) Host::current().system.frameServices.exitApplication();
  return status;
}
