/*
 * Reads, sets and restores the user coordinate system of the current document. Setting puts the
 * axes in force so far on a list in the journal, and restoring takes them off again. Without a
 * current document each call answers RTERROR.
 */
#include "kxcore/ucs.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/user_axes.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"

int kxedGetCurrentUCS(KxGeMatrix3d& ucsToWorld) {
  const Document* document = Host::current().documents.current();
  return document && kxdbUcsMatrix(ucsToWorld, document->database.get()) ? RTNORM : RTERROR;
}

int kxedSetCurrentUCS(const KxGeMatrix3d& ucsToWorld) {
  Document* document = Host::current().documents.current();
  if (!document) return RTERROR;
  UserAxes axes(*document->database);
  Journal& journal = document->database->state().journal;
  std::vector<UserAxes> earlier = journal.earlierUcs();
  // Stored before the new axes are filled in, so the list gets the old ones.
  earlier.push_back(axes);
  axes.origin = ucsToWorld * KxGePoint3d::kOrigin;
  axes.x = ucsToWorld * KxGeVector3d::kXAxis;
  axes.y = ucsToWorld * KxGeVector3d::kYAxis;
  axes.applyTo(*document->database);
  journal.setEarlierUcs(std::move(earlier));
  return RTNORM;
}

int kxedRestorePreviousUCS() {
  Document* document = Host::current().documents.current();
  if (!document) return RTERROR;
  Journal& journal = document->database->state().journal;
  std::vector<UserAxes> earlier = journal.earlierUcs();
  const bool isOnPaper = UserAxes(*document->database).isOfPaper;
  // Searches from the newest entry back for one of the same kind of space. With model A, paper B,
  // model C and paper current, B is restored and A and C stay.
  const auto last = std::find_if(earlier.rbegin(), earlier.rend(),
                                 [&](const UserAxes& axes) { return axes.isOfPaper == isOnPaper; });
  if (last == earlier.rend()) return RTERROR;
  last->applyTo(*document->database);
  // base() of a reverse iterator points one element further on, so stepping once more gives the
  // very element that was found.
  earlier.erase(std::next(last).base());
  journal.setEarlierUcs(std::move(earlier));
  return RTNORM;
}
