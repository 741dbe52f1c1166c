/*
 * Simple commands that draw, choose, list, order and erase objects. Points are asked for in the
 * user's coordinates and turned into world coordinates only when they are put into an entity.
 * ERASE, LIST and SELECT share one way of asking for objects, in which words typed on the
 * command's line replace an earlier choice. LINE keeps its own record of segments for undoing and
 * closing.
 */
#include "host/commands/drawing_commands.h"

#include <vector>

#include "host/commands/choose_for_more.h"
#include "host/commands/moving_commands.h"
#include "host/commands/new_entity.h"
#include "host/commands/own_commands.h"
#include "host/commands/point_input.h"
#include "host/host.h"
#include "host/kxcore/choice.h"
#include "host/kxcore/edit_services.h"
#include "host/kxcore/first_word.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/selection.h"
#include "host/kxcore/stoppable_work.h"
#include "kxcore/print.h"
#include "kxdb/curves.h"

namespace {

void eraseObject(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbEntity> entity(id, KxDb::kForWrite);
  // Either status is passed on: that of erasing, or that of opening when the object couldn't be
  // opened.
  complainOfChange(entity ? entity->erase() : entity.status());
}

void line() {
  KxGePoint3d from, to;
  if (kxedGetPoint(nullptr, L"Specify first point: ", from) != RTNORM) return;
  struct Drawn {
    KxDbObjectId id;
    KxGePoint3d from;
  };
  // Each segment is kept with its start, so that Undo can go back to it and Close can find the
  // very first point.
  std::vector<Drawn> drawn;
  for (;;) {
    kxedInitGet(0, L"Close Undo");
    const int status = kxedGetPoint(&from, L"Specify next point or [Close/Undo]: ", to);
    const std::wstring keyword = status == RTKWORD ? Host::current().prompts.lastInput : L"";
    if (keyword == L"Undo" && !drawn.empty()) {
      eraseObject(drawn.back().id);
      from = drawn.back().from;
      drawn.pop_back();
      continue;
    }
    // Closing needs two segments, as with one it would only run back over it. Close given too
    // early, like Undo with nothing drawn, falls to the next line and the question is asked again.
    const bool closing = keyword == L"Close" && drawn.size() > 1;
    if (status == RTKWORD && !closing) continue;
    if (status != RTNORM && !closing) return;
    if (closing) to = drawn.front().from;
    const auto segment = draw<KxDbLine>();
    if (!segment) return;
    segment->setStartPoint(kxdbUcs2Wcs(from));
    segment->setEndPoint(kxdbUcs2Wcs(to));
    // The start has to be recorded before it moves on to the end of this segment.
    drawn.push_back({segment->objectId(), from});
    if (closing) return;
    from = to;
  }
}

void circle() {
  KxGePoint3d center;
  double radius = 0;
  if (kxedGetPoint(nullptr, L"Specify center point for circle: ", center) != RTNORM) return;
  // Holds for the next prompt only, so it stands right before the radius: Enter, zero and negative
  // values are refused there.
  kxedInitGet(RSG_NONULL | RSG_NOZERO | RSG_NONEG, nullptr);
  if (kxedGetDist(&center, L"Specify radius of circle: ", radius) != RTNORM) return;
  const auto entity = draw<KxDbCircle>();
  if (!entity) return;
  entity->setCenter(kxdbUcs2Wcs(center));
  entity->setRadius(radius);
  entity->setNormal(planeNormal());
}

// For commands that ask for nothing else. What is typed on their line is meant, not what was chosen before.
std::vector<KxDbObjectId> askForObjectsOnly() {
  Selection& selection = Host::current().selection;
  // The offered choice has to be cleared before asking, or it would be taken instead of the typed
  // words.
  if (!text::trim(restOfLine()).empty()) selection.offered.clear();
  return selection.ask();
}

void erase() {
  KxArray<KxDbObjectId> chosen;
  for (const KxDbObjectId& id : askForObjectsOnly()) chosen.append(id);
  withEach(withoutTornViewports(chosen), eraseObject);
}

void select() { Host::current().selection.choice().add(askForObjectsOnly()); }

void drawOrder() {
  const auto chosen = chooseForMore();
  if (!chosen) return;
  KxString order;
  kxedInitGet(0, L"Front Back");
  const int status = kxedGetKword(L"Enter object ordering option [Front/Back] <Back>: ", order);
  // Enter answers RTNONE and leaves the order empty, which counts as Back below. The test for an
  // empty choice also guards the access to its first object.
  if (chosen->isEmpty() || (status != RTNORM && status != RTNONE)) return;
  const KxDbObjectPointer<KxDbBlockTableRecord> space((*chosen)[0].database()->currentSpaceId(),
                                                      KxDb::kForWrite);
  if (space) space->moveInOrder(*chosen, order == L"Front");
}

void list() {
  withEach(askForObjectsOnly(), [](KxDbObjectId id) {
    const KxDbObjectPointer<KxDbEntity> entity(id);
    if (!entity) return;
    entity->list();
    if (const auto link = hyperlinkOf(*entity)) kxutPrintf(L"  hyperlink: %s (%s)\n", link->text, link->url);
  });
}

}  // namespace

void addDrawingCommands(Commands& commands) {
  // SELECT alone carries the flag that keeps the choice, since the choice is all it leaves behind.
  addOwnCommands(commands, {{L"LINE", line},
                            {L"CIRCLE", circle},
                            {L"ERASE", erase},
                            {L"LIST", list},
                            {L"DRAWORDER", drawOrder},
                            {L"SELECT", select, KxCommandFlags::kKeepsChoice}});
}
