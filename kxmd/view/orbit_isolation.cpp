/*
 * Either opens a transaction, during grip editing, or hides all but the preselection; the
 * destructor takes back whichever was done.
 */
#include "view/orbit_isolation.h"

#include "access/host_access.h"
#include "access/local_message.h"
#include "access/preselection.h"
#include "kxcore/documents.h"
#include "kxcore/print.h"
#include "kxcore/selection_sets.h"
#include "kxdb/database.h"
#include "kxdb/transaction.h"

OrbitIsolation::OrbitIsolation() {
  const CVrDocContext* context = documentViewContext();
  if (context && context->isGripEditing()) {
    kxutPrintf(messageText(31577, L"Transparent rotations will not be applied during grip edits.\n"));
    gripEdit_ = kxDocManagerPtr()->currentDocument()->documentDatabase()->transactionManager();
    gripEdit_->startTransaction();
    return;
  }
  pickfirst_ = takePreselection();
  if (!hasPreselection()) return;
  others_.hideAllBut(pickfirst_.name);
  // The set itself lives on in pickfirst_, from which the destructor selects it again.
  kxedSSSetFirst(nullptr, nullptr);
}

OrbitIsolation::~OrbitIsolation() {
  if (gripEdit_) gripEdit_->abortTransaction();
  // The hidden entities come back after this body, when others_ is destroyed.
  if (hasPreselection()) kxedSSSetFirst(&pickfirst_.name, &pickfirst_.name);
}
