#include "host/commands/typed_names.h"

#include "host/kxcore/object_set.h"
#include "host/kxdb/named_objects.h"
#include "kxbase/status.h"
#include "kxbase/wildcards.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "strings/composed.h"

namespace {

bool isNamed(KxDbObjectId id, const KxString& name) {
  return nameInDrawing(id).compareNoCase(name.view()) == 0;
}

bool isNamedInOtherLetters(KxDbObjectId id, const KxString& name) {
  return text::readSame(nameInDrawing(id).view(), name.view());
}

}  // namespace

std::vector<KxDbObjectId> findListed(const KxString& typed, const KxArray<KxDbObjectId>& all,
                                     const wchar_t* kind) {
  // Names from elsewhere may have commas or signs of patterns in them.
  for (const auto& isMeant : {isNamed, isNamedInOtherLetters})
    for (const KxString& whole : {typed, withoutOuterBlanks(typed)})
      for (const KxDbObjectId& id : all)
        if (isMeant(id, whole)) return {id};
  ObjectSet meant;
  for (const KxString& part : kxutSplitString(typed, L',')) {
    const KxString name = withoutOuterBlanks(part);
    bool isFound = name.isEmpty();
    for (const KxDbObjectId& id : all) {
      if (!isNamedInOtherLetters(id, name) && kxutWcMatchEx(nameInDrawing(id), name, true) != RTNORM)
        continue;
      isFound = true;
      meant.add(id);
    }
    if (!isFound) kxutComplain(L"No %s is named \"%s\".\n", kind, name);
  }
  return meant.ids();
}
