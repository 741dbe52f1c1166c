/*
 * Recovers as much as it can of a single object from its part of a damaged file. A part that can't
 * be read to its end is tried with other codes at the place where reading stopped, and missing
 * classes are filled in from a new object of the same class. A Trial then writes the members into
 * such an object and reads them back, which shows what the class accepts. From that the
 * constructor decides whether the members stay as they are or give way to what the trial object
 * made of them.
 */
#include "host/kxdb/file/object_remains.h"

#include <algorithm>
#include <iterator>
#include <memory>
#include <optional>
#include <string>

#include "host/kxdb/file/group_codes.h"
#include "host/kxdb/file/value_limits.h"
#include "kxdb/object.h"

namespace {

constexpr int kMemberCodes[] = {kText,    kX,           kY,           kZ,         kReal,
                                kInteger, kClass,       kStruct,      kFlag,      kLongInteger,
                                kBytes,   kSoftPointer, kHardPointer, kSoftOwner, kHardOwner};

std::unique_ptr<KxDbObject> newObject(const StoredDrawing::Object& object) {
  const KxRxClass* record = objectClassNamed(object.className);
  return std::unique_ptr<KxDbObject>(record ? static_cast<KxDbObject*>(record->create()) : nullptr);
}

// What an object of the class makes of the members.
struct Trial {
  explicit Trial(const StoredDrawing::Object& object) {
    constexpr std::uint64_t kNobody = std::uint64_t{1} << 62;  // ids mustn't lead into an open drawing
    const std::unique_ptr<KxDbObject> made = newObject(object);
    if (!made) return;
    const auto changeIds = [](ObjectRecord& record) {
      // Flipping one high bit leads each id away from real objects, and flipping it again restores
      // it: 0x2F gets bit 62 for the trial and is 0x2F again in the members read back. Null stays
      // null.
      record.translate([](const StoredId& reference) {
        return reference.id.isNull() ? reference.id : KxDbObjectId(reference.id.number() ^ kNobody);
      });
    };
    ObjectRecord given = object.members;
    changeIds(given);
    isTaken = given.writeTo(*made) == Kstx::eOk;
    // Read back even when the members weren't taken, since the constructor falls back on what the
    // object has then.
    members = ObjectRecord(*made);
    changeIds(members);
  }

  bool isTaken = false;
  ObjectRecord members;
};

bool takesExactly(const StoredDrawing::Object& object) {
  const Trial trial(object);
  return trial.isTaken && trial.members == object.members;
}

// The last class in the members is the object's own, and that tells all of them.
void completeClasses(StoredDrawing::Object& object) {
  // Points into the member list, so that gaps can be filled in place; the list mustn't grow or
  // shrink meanwhile.
  std::vector<const KxRxClass**> classes;
  for (StoredValue& value : object.members.values)
    if (auto* record = std::get_if<const KxRxClass*>(&value)) classes.push_back(record);
  if (!objectClassNamed(object.className) && !classes.empty() && *classes.back())
    object.className = (*classes.back())->name();
  const std::unique_ptr<KxDbObject> made = newObject(object);
  if (!made) return;
  std::vector<const KxRxClass*> right;
  for (const StoredValue& value : ObjectRecord(*made).values)
    if (auto* record = std::get_if<const KxRxClass*>(&value)) right.push_back(*record);
  // Classes are matched by position, which means nothing when their numbers differ.
  if (right.size() != classes.size()) return;
  for (std::size_t i = 0; i < right.size(); ++i)
    if (!*classes[i]) *classes[i] = right[i];
}

const KxRxClass* lastClass(const ObjectRecord& members) {
  const KxRxClass* last = nullptr;
  for (const StoredValue& value : members.values)
    if (const auto* record = std::get_if<const KxRxClass*>(&value)) last = *record;
  return last;
}

// The code in front of a value only says what kind that is, and the class of the object has just one for it.
std::optional<RemainingObject> withRightCode(std::string_view part, std::size_t place) {
  // The rest of the line on which reading stopped, or of the whole part if no line end follows.
  const std::string_view wrong = part.substr(place, part.find('\n', place) - place);
  const auto isWrong = [&](int code) { return wrong != std::to_string(code); };
  // A code that is valid by itself isn't the damage, so nothing is tried in its place.
  if (wrong.empty() || !isWrong(kStart) ||
      !std::all_of(std::begin(kMemberCodes), std::end(kMemberCodes), isWrong))
    return {};
  std::optional<RemainingObject> right;
  for (const int code : kMemberCodes) {
    std::string changed(part);
    RemainingObject read = remainingObject(changed.replace(place, wrong.size(), std::to_string(code)));
    if (!read.isWhole || !read.unread.empty() || !takesExactly(read.object)) continue;
    // A second code that fits just as well makes the choice a guess, so neither is taken. One that
    // leaves values unread or changes them on the way through the object doesn't count as fitting.
    if (right) return {};
    right = std::move(read);
  }
  return right;
}

}  // namespace

const KxRxClass* objectClassNamed(const std::wstring& name) {
  const KxRxClass* record = kxrxFindKxRxClass(name.c_str());
  return record && record->isDerivedFrom(KxDbObject::desc()) ? record : nullptr;
}

ObjectRemains::ObjectRemains(std::string_view part) {
  RemainingObject read = remainingObject(part);
  if (!read.isWhole)
    if (auto right = withRightCode(part, read.end)) read = std::move(*right);
  handle = read.handle;
  object = std::move(read.object);
  if (read.isWhole) completeClasses(object);
  // Without a known class no member can be judged, so only the handle is kept.
  if (!newObject(object)) {
    object = {};
    return;
  }
  resetMembers(*objectClassNamed(object.className), object.members, read.unread);
  Trial trial(object);
  const bool isReset = !read.unread.empty();
  // Without its last class it would be taken for one of a time when that had no members.
  const bool isWhole = read.isWhole && trial.isTaken &&
                       lastClass(object.members) == lastClass(trial.members) &&
                       (!isReset || trial.members == object.members);
  // Otherwise the object gets the members of the trial object, which suit its class by origin, and
  // state keeps its initial value.
  if (isWhole)
    state = isReset ? State::Reset : State::Sound;
  else
    object.members = std::move(trial.members);
}
