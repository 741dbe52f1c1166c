#include "kxcore/selection_sets.h"

#include <string_view>

#include "host/host.h"
#include "kxbase/status.h"
#include "kxdb/entity_name.h"

namespace {

constexpr const wchar_t* kSet = L"selection set";

const std::vector<KxDbObjectId>* find(const KxGdsName& set) {
  const auto& sets = Host::current().selection.sets;
  const auto found = sets.find(set.words[0]);
  return found == sets.end() ? nullptr : &found->second;
}

}  // namespace

int kxedSSGet(const wchar_t* mode, const KxGePoint3d*, const KxGePoint3d*, const KxResBuf*, KxGdsName& set) {
  const std::wstring_view wanted = mode ? mode : L"";
  if (!wanted.empty() && !wanted.starts_with(L':')) return RTERROR;
  Selection& selection = Host::current().selection;
  const std::vector<KxDbObjectId> chosen = selection.ask();
  if (chosen.empty()) return RTERROR;
  const long long name = selection.sets.empty() ? 1 : selection.sets.rbegin()->first + 1;
  selection.sets[name] = chosen;
  set = {{name, 0}};
  Machine::current().ledger.take(kSet);
  return RTNORM;
}

int kxedSSLength(const KxGdsName& set, int& length) {
  const auto* objects = find(set);
  if (objects) length = static_cast<int>(objects->size());
  return objects ? RTNORM : RTERROR;
}

int kxedSSName(const KxGdsName& set, int index, KxGdsName& object) {
  const auto* objects = find(set);
  if (!objects || index < 0 || static_cast<std::size_t>(index) >= objects->size()) return RTERROR;
  return kxdbGetGdsName(object, (*objects)[static_cast<std::size_t>(index)]) == Kstx::eOk ? RTNORM : RTERROR;
}

int kxedSSFree(const KxGdsName& set) {
  if (!Host::current().selection.sets.erase(set.words[0])) return RTERROR;
  Machine::current().ledger.give(kSet);
  return RTNORM;
}
