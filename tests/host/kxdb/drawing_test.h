/*
 * Gives tests a drawing database of their own and adds lines and layers to its model space and
 * layer table, handing back their ids.
 */
#pragma once

#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/layer.h"
#include "tests/support/host_test.h"

class DrawingTest : public HostTest {
 protected:
  KxDbObjectId addLine(const KxGePoint3d& to, KxDbObjectId layer = {}) {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbLine> line(new KxDbLine);
    line->setEndPoint(to);
    /* Without a layer given, this passes a null id. */
    line->setLayer(layer);
    EXPECT_EQ(space->appendKxDbEntity(line.get()), Kstx::eOk);
    /* Asked for after the append, which is what puts the line into the database. */
    return line->objectId();
  }

  KxDbObjectId addLayer(const wchar_t* name) {
    const KxDbObjectPointer<KxDbLayerTable> layers(drawing.symbolTableId(KxDbLayerTable::desc()),
                                                   KxDb::kForWrite);
    const KxDbObjectPointer<KxDbLayerTableRecord> layer(new KxDbLayerTableRecord);
    layer->setName(name);
    EXPECT_EQ(layers->add(layer.get()), Kstx::eOk);
    /* The id can go straight to addLine, as the layer is in its table by now. */
    return layer->objectId();
  }

  KxDbDatabase drawing;
};
