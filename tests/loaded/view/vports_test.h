/*
 * Reads viewport configurations back from the drawing, so that tests can compare them as short
 * texts. A configuration is the set of table records with one name; records collects them, and
 * viewports writes their numbers and corners in the same order. The database is the working one,
 * asked for at each call, so the answers follow a change of document.
 */
#pragma once

#include "host/kxcore/variables.h"
#include "kxdb/database.h"
#include "kxdb/view_records.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/loaded/view/view_test.h"

// Viewports of model space by what the drawing, the screen and the command line tell of them.
class VportsTest : public ViewTest {
 protected:
  std::vector<KxDbObjectId> records(const wchar_t* name) const {
    std::vector<KxDbObjectId> found;
    const KxDbObjectPointer<KxDbViewportTable> table(database()->symbolTableId(KxDbViewportTable::desc()));
    for (const KxDbObjectId& id : table->recordIds())
      if (KxDbObjectPointer<KxDbViewportTableRecord>(id)->getName().compareNoCase(name) == 0)
        found.push_back(id);
    return found;
  }
  // The number and the corners of each.
  std::wstring viewports(const wchar_t* name = viewportActiveNameStr) const {
    std::wstring shown;
    for (const KxDbObjectId& id : records(name)) {
      const KxDbObjectPointer<KxDbViewportTableRecord> record(id);
      const KxGePoint2d low = record->lowerLeftCorner(), high = record->upperRightCorner();
      shown += text::format(L"%d: %.4g,%.4g %.4g,%.4g; ", record->number(), low.x, low.y, high.x, high.y);
    }
    return shown;
  }
  short cvport() const { return std::get<short>(*host.variables.get(L"CVPORT")); }
  std::wstring shownBy(std::initializer_list<const wchar_t*> steps) {
    // Drops what earlier commands said, so that a message found in the result comes from these
    // steps.
    host.machine.transcript.clear();
    type(steps);
    return shown();
  }
  static KxDbDatabase* database() { return kxdbHostApplicationServices()->workingDatabase(); }
};
