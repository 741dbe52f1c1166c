#pragma once

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <filesystem>
#include <vector>

#include "host/commands/new_entity.h"
#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/selection.h"
#include "host/kxdb/drawing_state.h"
#include "host/loaded_module.h"
#include "host/view/picking.h"
#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "kxdb/linear_dimensions.h"
#include "kxdb/table.h"
#include "kxdb/text.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"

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
  const KxDbObjectId part = addPart(drawing);
  for (std::int64_t i = 0; i < count; ++i) {
    const KxGePoint3d at = place(i);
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
  table->setNumRows(static_cast<int>(count / 100));
  table->setNumColumns(10);
  for (int row = 0; row < table->numRows(); ++row) table->setValue(row, 0, 0, L"Bolt");
}

// Of everything that a user draws, in a host of its own with all commands.
struct MixedDrawing {
  explicit MixedDrawing(std::int64_t count) {
    addMixed(*document.database, count);
    does({L"zoom e"});
    click();
  }
  void does(const std::vector<const wchar_t*>& steps) {
    for (const wchar_t* step : steps) host.machine.user.does(step);
    host.commandLine.run();
  }
  void click() {
    if (entityAt(*document.database, place(0)).isNull()) std::abort();
  }
  void undo() { document.database->state().journal.undo(); }
  KxDbDatabase& drawing() { return *document.database; }

  Host host;
  Document& document = host.documents.create();
  // It lies beside the program.
  const LoadedModule module{host,
                            std::filesystem::read_symlink("/proc/self/exe").replace_filename("kxmd.so")};
};
