/*
 * Tests an entity against a linked chain of conditions in a single walk. The place in the chain,
 * next_, is shared by nested calls: fits reads up to the closing mark of its group, calls itself
 * at an opening one and leaves plain conditions to fitsOne. The whole chain is run as an "and"
 * group, so a null filter fits every entity.
 */
#include "host/kxcore/selection_filter.h"

#include <string_view>

#include "host/host.h"
#include "host/kxdb/drawings.h"
#include "kxcore/paths.h"
#include "kxdb/layer.h"
#include "platform/machine/faults.h"
#include "platform/machine/machine.h"

namespace {

constexpr int kGroup = -4, kType = 0, kTypeInList = 5020, kLayer = 8;

class Filter {
 public:
  Filter(const KxDbEntity& entity, const KxResBuf* first) : entity_(entity), next_(first) {}

  // The conditions up to the end of their group.
  bool fits(std::wstring_view kind) {
    int held = 0, all = 0;
    while (next_) {
      // Moves on before the condition is judged, so a nested call starts inside its group and
      // comes back just behind the closing mark.
      const KxResBuf& condition = *std::exchange(next_, next_->next);
      const std::wstring_view name = condition.text ? condition.text : L"";
      if (condition.type == kGroup && !name.starts_with(L'<')) break;
      // Judged even when the outcome is settled already, as a nested group has to be read to its
      // end.
      const bool holds = condition.type == kGroup ? fits(name.substr(1)) : fitsOne(condition.type, name);
      held += holds;
      ++all;
    }
    if (text::equalNoCase(kind, L"or")) return held > 0;
    if (text::equalNoCase(kind, L"not")) return held == 0;
    if (text::equalNoCase(kind, L"xor")) return held == 1;
    // Two layers of which one fits give held 1 and all 2: "or" and "xor" hold, "and" and "not"
    // don't. An empty "and" holds, an empty "or" doesn't.
    return held == all;
  }

 private:
  bool fitsOne(int code, std::wstring_view names) const {
    const KxString own = valueOf(code);
    // A name must match as a whole, without regard to case; "*" is a wildcard only when it stands
    // alone.
    for (const KxString& name : kxutSplitString(std::wstring(names).c_str(), L','))
      if (name == L"*" || own.compareNoCase(name.view()) == 0) return true;
    return false;
  }

  KxString valueOf(int code) const {
    if (code == kType || code == kTypeInList) return entity_.isA()->dxfName();
    const auto* layer = code == kLayer ? liveObject<KxDbLayerTableRecord>(entity_.layerId()) : nullptr;
    if (code != kLayer)
      Host::current().machine.faults.add(text::format(L"objects can't be selected by their group %d", code));
    return layer ? layer->getName() : KxString();
  }

  const KxDbEntity& entity_;
  const KxResBuf* next_;
};

}  // namespace

bool fitsFilter(const KxDbEntity& entity, const KxResBuf* filter) {
  return Filter(entity, filter).fits(L"and");
}
