/*
 * Finds values that can't be worked with and replaces them. keepValuesInLimits does so on live
 * objects, by tables of getters, setters and limits. resetMembers and replaceEndlessNumbers work
 * on stored members, and take what a new object of the class has in the same place.
 * hasMadeEndlessNumbers changes nothing: it files the objects that the command at work has changed
 * into EndlessNumbers and looks whether such a number came by.
 */
#include "host/kxdb/file/value_limits.h"

#include <algorithm>
#include <cmath>
#include <memory>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/file/written_members.h"
#include "kxdb/database.h"
#include "kxdb/mtext.h"
#include "kxdb/open.h"
#include "kxdb/text_style.h"

namespace {

template <typename Class>
struct Limit {
  int (Class::*get)() const;
  Kstx::ErrorStatus (Class::*set)(const int&);
  // Both least and most are allowed. A value outside becomes instead, not the nearer limit: 20000
  // columns become 1, not 10000.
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
  // Each id is tried with both tables, so an object of another class has to come out as null here
  // and is passed over.
  const auto* object = liveObject<Class>(id);
  if (!object) return;
  for (const Limit<Class>& limit : limits)
    if (const int value = (object->*limit.get)(); value < limit.least || value > limit.most)
      (KxDbObjectPointer<Class>(id, KxDb::kForWrite).get()->*limit.set)(limit.instead);
}

// Besides both infinities, isfinite is also false for NaN, which a comparison with limits would
// miss.
bool isEndless(double number) { return !std::isfinite(number); }
bool isEndless(const KxGePoint3d& point) {
  return isEndless(point.x) || isEndless(point.y) || isEndless(point.z);
}
bool isEndless(const StoredValue& value) {
  const auto* number = std::get_if<double>(&value);
  const auto* point = std::get_if<KxGePoint3d>(&value);
  return (number && isEndless(*number)) || (point && isEndless(*point));
}

// Hears of such numbers.
class EndlessNumbers : public WrittenMembers {
 public:
  bool found = false;

 private:
  Kstx::ErrorStatus writeDouble(double value) override { return see(value); }
  Kstx::ErrorStatus writePoint(const KxGePoint3d& value) override { return see(value); }
  void writeId(KxDbReference, KxDbObjectId) override {}

  template <typename Value>
  Kstx::ErrorStatus see(const Value& value) {
    // Once true it stays so, whatever ordinary numbers follow.
    found = found || isEndless(value);
    return Kstx::eOk;
  }
};

// The value that a new object of the class has in this place, where it has one.
StoredValue usual(const std::vector<StoredValue>& fresh, std::size_t place, const StoredValue& value) {
  // Lists of different length may have another member at the same place, so the types are compared
  // before the fresh value is taken. Otherwise a usable value stays, and an endless one becomes 0
  // or a default point.
  const bool isThere = place < fresh.size() && fresh[place].index() == value.index();
  if (isThere && !isEndless(fresh[place])) return fresh[place];
  if (!isEndless(value)) return value;
  // Only a double or a point gets here, as isEndless is false for the other types.
  return std::holds_alternative<double>(value) ? StoredValue(0.0) : StoredValue(KxGePoint3d());
}

}  // namespace

void keepValuesInLimits(KxDbObjectId id) {
  keep(id, kTextLimits);
  keep(id, kStyleLimits);
}

bool hasMadeEndlessNumbers(const KxDbDatabase& drawing) {
  const Journal::Step* work = drawing.state().journal.stepAtWork();
  // An object that is no longer live has nothing to file and counts as one without such numbers.
  return work && std::any_of(work->changes.begin(), work->changes.end(), [](const Journal::Change& change) {
           EndlessNumbers numbers;
           if (const auto* object = liveObject<KxDbObject>(change.id)) ObjectAccess::write(*object, numbers);
           return numbers.found;
         });
}

void resetMembers(const KxRxClass& record, ObjectRecord& members, const std::vector<std::size_t>& which) {
  if (which.empty()) return;
  const std::unique_ptr<KxDbObject> made(static_cast<KxDbObject*>(record.create()));
  // If the class makes no object, fresh is empty, and usual then does without it. The indexes in
  // which must lie within members.values, as they aren't tested.
  const std::vector<StoredValue> fresh = made ? ObjectRecord(*made).values : std::vector<StoredValue>();
  for (const std::size_t i : which) members.values[i] = usual(fresh, i, members.values[i]);
}

bool replaceEndlessNumbers(const KxRxClass& record, ObjectRecord& members) {
  std::vector<std::size_t> endless;
  // The places are gathered first, so that one new object serves for them all and none is made
  // where nothing is wrong.
  for (std::size_t i = 0; i < members.values.size(); ++i)
    if (isEndless(members.values[i])) endless.push_back(i);
  resetMembers(record, members, endless);
  return !endless.empty();
}
