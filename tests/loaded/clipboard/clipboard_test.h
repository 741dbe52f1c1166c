/*
 * Gives clipboard tests a way to read what stands in the current space of the working database,
 * either as objects of one class or as a short text of its lines that can be compared at once.
 */
#pragma once

#include "host/kxcore/documents.h"
#include "host/kxdb/drawings.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "kxdb/database.h"
#include "kxdb/services.h"
#include "tests/support/command_test.h"

// A test that copies and pastes.
class ClipboardTest : public CommandTest {
 protected:
  static KxDbDatabase& open() { return *kxdbHostApplicationServices()->workingDatabase(); }

  template <typename Class>
  std::vector<const Class*> all() const {
    std::vector<const Class*> found;
    const KxDbObjectPointer<KxDbBlockTableRecord> space(open().currentSpaceId());
    for (const KxDbObjectId& id : space->entityIds())
      if (const auto* object = liveObject<Class>(id)) found.push_back(object);
    return found;
  }

  // From where to where, in their drawing order.
  std::wstring lines() const {
    // A line from 0,0 to 10,0 gives "0,0-10,0 ", with a space after the last one too.
    std::wstring all;
    for (const auto* line : this->all<KxDbLine>())
      all += text::format(L"%s-%s ", place(line->startPoint()), place(line->endPoint()));
    return all;
  }
  static std::wstring place(const KxGePoint3d& point) {
    // Rounds to thousandths, so tiny errors don't show. Adding 0.0 turns a negative zero into a
    // plain one: -0.0001 would otherwise be printed as -0.
    const auto rounded = [](double value) { return std::round(value * 1000) / 1000 + 0.0; };
    return text::format(L"%g,%g", rounded(point.x), rounded(point.y));
  }
};
