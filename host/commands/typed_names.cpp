/*
 * Turns a typed line into the objects that it means. The whole line is tried as one name first; if
 * that fails, it is split, and each part is tried as a name and then as a pattern.
 */
#include "host/commands/typed_names.h"

#include <algorithm>
#include <iterator>

#include "host/kxcore/complain.h"
#include "host/kxcore/object_set.h"
#include "host/kxdb/named_objects.h"
#include "kxbase/status.h"
#include "kxbase/wildcards.h"
#include "strings/composed.h"
#include "strings/name_list.h"

namespace {

bool isNamed(KxDbObjectId id, const KxString& name) {
  return nameInDrawing(id).compareNoCase(name.view()) == 0;
}

bool isNamedInOtherLetters(KxDbObjectId id, const KxString& name) {
  return text::readSame(nameInDrawing(id).view(), name.view());
}

// Names from elsewhere may have commas or signs of patterns in them, so that a name comes before a pattern.
std::vector<KxDbObjectId> findOneNamed(const KxString& typed, const KxArray<KxDbObjectId>& all) {
  // The outer loop puts a match that differs in case at most before one in other letters. Within
  // each, the line as typed comes before the trimmed one, so "Wall " finds an object of just that
  // name before "Wall". The first hit ends the search.
  for (const auto& isMeant : {isNamed, isNamedInOtherLetters})
    for (const KxString& name : {typed, withoutOuterBlanks(typed)})
      for (const KxDbObjectId& id : all)
        if (isMeant(id, name)) return {id};
  return {};
}

std::vector<KxDbObjectId> findMeant(const KxString& typed, const KxArray<KxDbObjectId>& all) {
  std::vector<KxDbObjectId> meant = findOneNamed(typed, all);
  if (!meant.empty()) return meant;
  const KxString pattern = withoutOuterBlanks(typed);
  std::copy_if(all.begin(), all.end(), std::back_inserter(meant), [&](const KxDbObjectId& id) {
    return kxutWcMatchEx(nameInDrawing(id), pattern, true) == RTNORM;
  });
  return meant;
}

}  // namespace

std::vector<KxDbObjectId> findListed(const KxString& typed, const KxArray<KxDbObjectId>& all,
                                     const wchar_t* kind) {
  std::vector<KxDbObjectId> whole = findOneNamed(typed, all);
  if (!whole.empty()) return whole;
  ObjectSet meant;
  for (const KxString part : text::splitNames(typed.view())) {
    const KxString name = withoutOuterBlanks(part);
    // In "A,,B" the middle part is empty and is passed over without a complaint.
    if (name.isEmpty()) continue;
    // The part goes in with its blanks, since they may belong to the name; the trimmed one serves
    // for the message.
    const std::vector<KxDbObjectId> found = findMeant(part, all);
    for (const KxDbObjectId& id : found) meant.add(id);
    if (found.empty()) kxutComplain(L"No %s is named \"%s\".\n", kind, name);
  }
  return meant.ids();
}
