/*
 * Gives the associativity tests their common ground: typing steps, finding what was drawn and
 * reading which points of a dimension hang on something. Objects are looked up anew in the working
 * database on each call, so the helpers go on working after a drawing is closed and another one
 * opened.
 */
#pragma once

#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/dimensions/following.h"
#include "host/kxdb/drawings.h"
#include "kxdb/angular_dimensions.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/dimension_association.h"
#include "kxdb/layer.h"
#include "kxdb/leader.h"
#include "kxdb/round_dimensions.h"
#include "kxdb/services.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"

// 17 significant digits bring a double back exactly when the text is read, so typed points equal
// the computed ones.
inline std::wstring written(const KxGePoint3d& point) {
  return text::format(L"%.17g,%.17g,%.17g", point.x, point.y, point.z);
}

inline void expectPoint(const KxGePoint3d& actual, const KxGePoint3d& expected, const char* what = "") {
  EXPECT_LE(actual.distanceTo(expected), 1e-7)
      << what << " " << text::toUtf8(written(actual)) << " isn't " << text::toUtf8(written(expected));
}

constexpr const wchar_t* kNoLongerAssociative = L"标注已解除关联。";

// A test that measures what is drawn and then changes it.
class DimensionTest : public CommandTest {
 protected:
  KxDbDatabase& open() const {
    return *host.documents.find(kxdbHostApplicationServices()->workingDatabase())->database;
  }

  // Of the current space.
  KxArray<KxDbObjectId> entities() const {
    return KxDbObjectPointer<KxDbBlockTableRecord>(open().currentSpaceId())->entityIds();
  }

  // What was drawn last of a class, in the current space.
  template <typename Class>
  const Class& last() const {
    // Later finds replace earlier ones, so after a copy this is the copy. If there is none, it
    // throws, as there is no object to refer to.
    const Class* found = nullptr;
    for (const KxDbObjectId& id : entities())
      if (const auto* object = liveObject<Class>(id)) found = object;
    if (!found) throw std::runtime_error("nothing of this class was drawn");
    return *found;
  }

  // Steps that stand between bars, each as the user types it at once.
  void typeSteps(std::wstring_view steps) {
    // "a||b" gives "a", an empty step and "b". Because the end itself still counts, a closing bar
    // adds an empty step too.
    for (std::size_t at = 0; at <= steps.size();) {
      const std::size_t end = std::min(steps.find(L'|', at), steps.size());
      host.machine.user.does(std::wstring(steps.substr(at, end - at)));
      at = end + 1;
    }
    host.commandLine.run();
  }

  // Which points follow other objects, as a sum of 1, 2, 4 and 8.
  static int following(const KxDbEntity& entity) {
    const KxDbDimAssoc* association = associationOf(entity);
    int points = 0;
    for (int i = 0; association && i < KxDbDimAssoc::kMaxPointRefs; ++i)
      if (association->pointRef(i)) points |= 1 << i;
    return points;
  }

  bool isShown(std::wstring_view wanted) const { return shown().find(wanted) != std::wstring::npos; }
  int timesShown(std::wstring_view wanted) const {
    int times = 0;
    const std::wstring all = shown();
    for (std::size_t at = all.find(wanted); at != std::wstring::npos; at = all.find(wanted, at + 1)) ++times;
    return times;
  }
};
