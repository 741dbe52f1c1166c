/*
 * Reads and writes the user's axes for the model or for paper, whichever is current when they are
 * read.
 */
#include "host/kxdb/user_axes.h"

#include "kxdb/database.h"

// The other initializers read isOfPaper, so it must stay the first member declared.
UserAxes::UserAxes(const KxDbDatabase& drawing)
    : isOfPaper(drawing.currentSpaceId() == drawing.paperSpaceId()),
      origin(isOfPaper ? drawing.pucsorg() : drawing.ucsorg()),
      x(isOfPaper ? drawing.pucsxdir() : drawing.ucsxdir()),
      y(isOfPaper ? drawing.pucsydir() : drawing.ucsydir()) {}

// Goes by the space remembered, not the current one.
void UserAxes::applyTo(KxDbDatabase& drawing) const {
  isOfPaper ? drawing.setPucsorg(origin) : drawing.setUcsorg(origin);
  isOfPaper ? drawing.setPucsxdir(x) : drawing.setUcsxdir(x);
  isOfPaper ? drawing.setPucsydir(y) : drawing.setUcsydir(y);
}

double elevationInWork(const KxDbDatabase& drawing) {
  return drawing.currentSpaceId() == drawing.paperSpaceId() ? 0 : drawing.elevation();
}
