#include "kxcore/entity_picking.h"

#include "host/host.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/variables.h"
#include "host/view/picking.h"
#include "kxbase/status.h"
#include "kxdb/block_reference.h"
#include "kxdb/entity_name.h"
#include "kxdb/services.h"

namespace {

constexpr short kMissed = 7, kEnter = 52;  // of ERRNO

int fail(short error) {
  Host::current().variables.set(L"ERRNO", error);
  return RTERROR;
}

}  // namespace

int kxedNEntSelP(const wchar_t* prompt, KxGdsName& object, KxGePoint3d& point, bool pointGiven,
                 KxGeMatrix3d& toWorld, KxResBuf*& containers) {
  containers = nullptr;
  toWorld = {};
  const int status = pointGiven ? RTNORM : askForObjectAt(prompt, point);
  if (status == RTNONE) return fail(kEnter);
  if (status != RTNORM) return status;
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  const auto path = drawing ? entityPathAt(*drawing, point) : std::vector<KxDbObjectId>();
  if (path.empty()) return fail(kMissed);
  kxdbGetGdsName(object, path.front());
  KxResBuf** end = &containers;
  for (auto container = path.begin() + 1; container != path.end(); ++container) {
    *end = kxutNewRb(RTENAME);
    kxdbGetGdsName((*end)->name, *container);
    end = &(*end)->next;
    toWorld = KxDbObjectPointer<KxDbBlockReference>(*container)->blockTransform() * toWorld;
  }
  return RTNORM;
}

int kxedEntSel(const wchar_t* prompt, KxGdsName& object, KxGePoint3d& point) {
  KxGeMatrix3d toWorld;
  KxResBuf* containers = nullptr;
  const int status = kxedNEntSelP(prompt, object, point, false, toWorld, containers);
  for (const KxResBuf* container = containers; container; container = container->next)
    object = container->name;
  kxutRelRb(containers);
  return status;
}
