#include "host/kxdb/file/value_limits.h"

#include "host/kxdb/drawings.h"
#include "kxdb/mtext.h"
#include "kxdb/open.h"
#include "kxdb/text_style.h"

namespace {

template <typename Class>
struct Limit {
  int (Class::*get)() const;
  Kstx::ErrorStatus (Class::*set)(const int&);
  int least, most, instead;
};

constexpr Limit<KxDbMText> kTextLimits[] = {
    {&KxDbMText::attachment, &KxDbMText::setAttachment, 1, 9, 1},
    {&KxDbMText::getColumnCount, &KxDbMText::setColumnCount, 1, 10'000, 1},
};
constexpr Limit<KxDbTextStyleTableRecord> kStyleLimits[] = {
    {&KxDbTextStyleTableRecord::family, &KxDbTextStyleTableRecord::setFamily, 0, 15, 0},
    {&KxDbTextStyleTableRecord::pitch, &KxDbTextStyleTableRecord::setPitch, 0, 15, 0},
};

template <typename Class, std::size_t count>
void keep(KxDbObjectId id, const Limit<Class> (&limits)[count]) {
  const auto* object = liveObject<Class>(id);
  if (!object) return;
  for (const Limit<Class>& limit : limits)
    if (const int value = (object->*limit.get)(); value < limit.least || value > limit.most)
      (KxDbObjectPointer<Class>(id, KxDb::kForWrite).get()->*limit.set)(limit.instead);
}

}  // namespace

void keepValuesInLimits(KxDbObjectId id) {
  keep(id, kTextLimits);
  keep(id, kStyleLimits);
}
