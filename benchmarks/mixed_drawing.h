/*
 * Builds the drawing that several benchmarks share: a grid of objects in a fixed mix, and a table
 * beside it. The constructor fills the drawing, zooms to its extents and clicks once, so a
 * benchmark starts with a drawing that has already been picked in. The host comes from the base
 * class and therefore exists before the first object is drawn.
 */
#pragma once

#include <benchmark/benchmark.h>

#include <cstdlib>

#include "benchmarks/typed_host.h"
#include "host/commands/new_entity.h"
#include "host/kxcore/selection.h"
#include "host/view/picking.h"
#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "kxdb/linear_dimensions.h"
#include "kxdb/table.h"
#include "kxdb/text.h"

// Rows of 300 places, 10 apart. Object 605 stands at 50,20, since the whole division by 300 comes
// before the scaling.
inline KxGePoint3d place(std::int64_t i) {
  return {static_cast<double>(i % 300 * 10), static_cast<double>(i / 300 * 10), 0};
}

inline KxDbObjectId addPart(KxDbDatabase& drawing) {
  const KxDbObjectPointer<KxDbSymbolTable> blocks(drawing.symbolTableId(KxDbBlockTable::desc()),
                                                  KxDb::kForWrite);
  const KxDbObjectPointer<KxDbBlockTableRecord> part(new KxDbBlockTableRecord);
  part->setName(L"part");
  if (blocks->add(part.get()) != Kstx::eOk) std::abort();
  const KxDbObjectPointer<KxDbCircle> circle(new KxDbCircle);
  circle->setRadius(2);
  part->appendKxDbEntity(circle.get());
  return part->objectId();
}

inline void addMixed(KxDbDatabase& drawing, std::int64_t count) {
  // Made first, because the references in the loop need its id.
  const KxDbObjectId part = addPart(drawing);
  for (std::int64_t i = 0; i < count; ++i) {
    const KxGePoint3d at = place(i);
    // Of ten objects in a row, five are lines, three are texts, one is a block reference and one a
    // dimension. A count of 1,000 gives 500, 300, 100 and 100.
    if (i % 10 < 5) {
      const auto line = draw<KxDbLine>();
      line->setStartPoint(at);
      line->setEndPoint(at + KxGeVector3d{8, 3, 0});
    } else if (i % 10 < 8) {
      const auto text = draw<KxDbText>();
      text->setPosition(at);
      text->setHeight(2.5);
      text->setTextString(text::format(L"No. %d", static_cast<int>(i)));
    } else if (i % 10 == 8) {
      const auto reference = draw<KxDbBlockReference>();
      reference->setBlockTableRecord(part);
      reference->setPosition(at);
    } else {
      const auto dimension = draw<KxDbAlignedDimension>();
      dimension->setXLine1Point(at);
      dimension->setXLine2Point(at + KxGeVector3d{8, 0, 0});
      dimension->setDimLinePoint(at + KxGeVector3d{4, 3, 0});
    }
  }
  const auto table = draw<KxDbTable>();
  table->setPosition({-500, 0, 0});
  // Grows with the drawing: 10 rows for 1,000 objects and 1,000 rows for 100,000.
  table->setNumRows(static_cast<int>(count / 100));
  table->setNumColumns(10);
  for (int row = 0; row < table->numRows(); ++row) table->setValue(row, 0, 0, L"Bolt");
}

// Of everything that a user draws.
struct MixedDrawing : TypedHost {
  explicit MixedDrawing(std::int64_t count) {
    addMixed(drawing(), count);
    does({L"zoom e"});
    click();
  }
  void click() {
    // Object 0 is a line that starts here. A count of 0 puts nothing of the grid at this place.
    if (entityAt(drawing(), place(0)).isNull()) std::abort();
  }
};
