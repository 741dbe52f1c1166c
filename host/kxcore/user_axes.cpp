/*
 * Reads, replaces and restores the user coordinate system of the host's current document. Setting
 * first pushes the axes in force onto the document's earlierUcs, and restoring applies and pops
 * the last entry, so systems come back in reverse order. Without a current document these calls
 * return RTERROR and change nothing.
 */
#include "host/kxcore/user_axes.h"

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/ucs.h"

UserAxes::UserAxes(const KxDbDatabase& drawing)
    : origin(drawing.ucsorg()), x(drawing.ucsxdir()), y(drawing.ucsydir()) {}

void UserAxes::applyTo(KxDbDatabase& drawing) const {
  drawing.setUcsorg(origin);
  drawing.setUcsxdir(x);
  drawing.setUcsydir(y);
}

int kxedGetCurrentUCS(KxGeMatrix3d& ucsToWorld) {
  const Document* document = Host::current().documents.current();
  return document && kxdbUcsMatrix(ucsToWorld, document->database.get()) ? RTNORM : RTERROR;
}

int kxedSetCurrentUCS(const KxGeMatrix3d& ucsToWorld) {
  Document* document = Host::current().documents.current();
  if (!document) return RTERROR;
  UserAxes axes(*document->database);
  // Pushed before the fields of axes are overwritten, or the stack would get the new system.
  document->earlierUcs.push_back(axes);
  axes.origin = ucsToWorld * KxGePoint3d::kOrigin;
  axes.x = ucsToWorld * KxGeVector3d::kXAxis;
  axes.y = ucsToWorld * KxGeVector3d::kYAxis;
  axes.applyTo(*document->database);
  return RTNORM;
}

int kxedRestorePreviousUCS() {
  Document* document = Host::current().documents.current();
  if (!document || document->earlierUcs.empty()) return RTERROR;
  document->earlierUcs.back().applyTo(*document->database);
  document->earlierUcs.pop_back();
  return RTNORM;
}
