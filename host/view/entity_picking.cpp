/*
 * Lets the user choose an object by a point, or by the word for the newest one, and hands back its
 * name, the point and the block references around it. A point becomes a path that starts with the
 * innermost object and runs outwards. Where an asked point finds no path, a table there is tried,
 * and after that the miss is told and ERRNO set. The plain selection runs on the nested one and
 * keeps the outermost container.
 */
#include "kxcore/entity_picking.h"

#include <algorithm>

#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/selection.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/viewports_at.h"
#include "host/view/picking.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxdb/block.h"
#include "kxdb/block_reference.h"
#include "kxdb/database.h"
#include "kxdb/entity_name.h"
#include "kxdb/services.h"

namespace {

constexpr short kMissed = 7, kEnter = 52;  // of ERRNO

int fail(short error) {
  Host::current().variables.set(L"ERRNO", error);
  return RTERROR;
}

// A point on the object, or the word that names the newest one.
int askObject(const wchar_t* prompt, KxGePoint3d& point, KxDbObjectId& named) {
  const Prompts::Question question{
      .what = L"an object", .prompt = prompt ? prompt : L"Select object: ", .picks = true, .snaps = false};
  // The callback gives an empty string once it has set the point or the name, and otherwise the
  // message for the user.
  return Host::current().prompts.value(question, [&](const Prompts::Answer& answer) -> std::wstring {
    const auto given = answer.picked ? answer.picked : parsePoint(answer.text);
    if (given) {
      point = *given;
      Host::current().variables.set(L"LASTPOINT", point);
      return L"";
    }
    const bool isNewest = text::equalNoCase(answer.text, L"last") || text::equalNoCase(answer.text, L"l");
    if (!isNewest) return L"Pick a point on the object, or type last.";
    const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
    // The point keeps the caller's value here, and LASTPOINT isn't touched.
    named = drawing ? newestEntity(*drawing) : KxDbObjectId();
    return named.isNull() ? L"Nothing here can be chosen." : L"";
  });
}

// Looks first for a path that holds the wanted class and, failing that, takes whatever is there. A
// caller can therefore get a path without that class.
std::vector<KxDbObjectId> pathAt(const KxDbDatabase& drawing, const KxGePoint3d& point, Aim aim,
                                 const KxRxClass* wanted) {
  std::vector<KxDbObjectId> path;
  if (wanted)
    path = entityPathAt(
        drawing, point,
        [&](const std::vector<KxDbObjectId>& found) {
          // One match at any level is enough: a line within a block reference answers a search for
          // block references.
          return std::any_of(found.begin(), found.end(),
                             [&](KxDbObjectId id) { return liveObject<KxDbEntity>(id)->isKindOf(wanted); });
        },
        aim);
  return path.empty() ? entityPathAt(drawing, point, {}, aim) : path;
}

// On a sheet he may mean what a viewport shows there.
void tellOfMiss(const KxDbDatabase& drawing) {
  kxutComplain(L"There is no object at this point.\n");
  const auto* space = liveObject<KxDbBlockTableRecord>(drawing.currentSpaceId());
  if (space && space->objectId() == drawing.paperSpaceId() && !openViewports(*space).empty())
    kxutPrintf(L"MSPACE leads to those of the model.\n");
}

}  // namespace

int kxedNEntSelP(const wchar_t* prompt, KxGdsName& object, KxGePoint3d& point, bool pointGiven,
                 KxGeMatrix3d& toWorld, KxResBuf*& containers, const KxRxClass* wanted) {
  containers = nullptr;
  toWorld = {};
  KxDbObjectId named;
  const int status = pointGiven ? RTNORM : askObject(prompt, point, named);
  if (status == RTNONE) return fail(kEnter);
  if (status != RTNORM) return status;
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  const Aim aim = drawing && !pointGiven ? lastAim(*drawing, point) : Aim::View;
  std::vector<KxDbObjectId> path;
  if (!named.isNull())
    path = {named};
  else if (drawing)
    path = pathAt(*drawing, point, aim, wanted);
  if (path.empty() && drawing && !pointGiven) {
    const auto isWanted = [&](const KxDbEntity& entity) { return !wanted || entity.isKindOf(wanted); };
    if (const KxDbObjectId table = entityOrTableAt(*drawing, point, isWanted, aim); !table.isNull())
      path = {table};
  }
  if (path.empty() && !pointGiven && drawing) tellOfMiss(*drawing);
  if (path.empty()) return fail(kMissed);
  kxdbGetGdsName(object, path.front());
  // Points at the link to be filled next, so the list keeps the order of the path, innermost
  // container first. The caller has to release it.
  KxResBuf** end = &containers;
  for (auto container = path.begin() + 1; container != path.end(); ++container) {
    *end = kxutNewRb(RTENAME);
    kxdbGetGdsName((*end)->name, *container);
    end = &(*end)->next;
    // Outer transforms go on the left. For a line in A, which is in B, the result is B * A; an
    // object outside any block keeps the identity.
    toWorld = KxDbObjectPointer<KxDbBlockReference>(*container)->blockTransform() * toWorld;
  }
  return RTNORM;
}

int kxedEntSel(const wchar_t* prompt, KxGdsName& object, KxGePoint3d& point, const KxRxClass* wanted) {
  KxGeMatrix3d toWorld;
  KxResBuf* containers = nullptr;
  const int status = kxedNEntSelP(prompt, object, point, false, toWorld, containers, wanted);
  // The last name in the chain is the outermost: for a line in A in B the object ends as B.
  // Without containers it stays as it was found.
  for (const KxResBuf* container = containers; container; container = container->next)
    object = container->name;
  kxutRelRb(containers);
  return status;
}
