/*
 * Changes layers and named dictionary entries at random, with undo and redo in between, and after
 * each round checks that lookup by name gives the same object as a plain search through the table
 * or dictionary. The searches in layerOf and entryOf are the yardstick, so they must stay free of
 * the lookup they judge.
 */
#include "host/kxdb/drawing_state.h"
#include "tests/host/kxdb/drawing_test.h"
#include "tests/support/random_numbers.h"

namespace {

class NamesTest : public DrawingTest {
 protected:
  int below(int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit)); }
  // In either case, which makes no difference.
  KxString someName() { return text::format(below(2) ? L"name%d" : L"NAME%d", below(8)); }

  void changeLayers() {
    const KxDbObjectPointer<KxDbLayerTable> layers(drawing.symbolTableId(KxDbLayerTable::desc()),
                                                   KxDb::kForWrite);
    const KxArray<KxDbObjectId> all = layers->recordIds();
    // 0 erases a layer and 1 renames one; 2 and 3 add one, as does an empty table. Results are
    // ignored, because a name already taken is refused and that is part of the mix.
    if (const int kind = below(4); kind < 2 && !all.isEmpty()) {
      const KxDbObjectPointer<KxDbLayerTableRecord> some(all[below(all.length())], KxDb::kForWrite);
      kind == 0 ? some->erase() : some->setName(someName());
      return;
    }
    const KxDbObjectPointer<KxDbLayerTableRecord> layer(new KxDbLayerTableRecord);
    layer->setName(someName());
    layers->add(layer.get());
  }

  void changeDictionary() {
    const KxDbObjectPointer<KxDbDictionary> named(drawing.namedObjectsDictionaryId(), KxDb::kForWrite);
    if (below(3) == 0) {
      named->remove(someName());
      return;
    }
    const KxDbObjectPointer<KxDbDictionary> added(new KxDbDictionary);
    named->setAt(someName(), added.get());
  }

  // Looked for one by one.
  KxDbObjectId layerOf(const KxString& name) {
    for (const KxDbObjectId id :
         KxDbObjectPointer<KxDbLayerTable>(drawing.symbolTableId(KxDbLayerTable::desc()))->recordIds())
      if (KxDbObjectPointer<KxDbLayerTableRecord>(id)->getName().compareNoCase(name.view()) == 0) return id;
    return {};
  }
  KxDbObjectId entryOf(const KxString& name) {
    for (const KxDbDictionaryEntry& entry :
         KxDbObjectPointer<KxDbDictionary>(drawing.namedObjectsDictionaryId())->entries())
      if (entry.name.compareNoCase(name.view()) == 0) return entry.id;
    return {};
  }

  RandomNumbers random;
};

TEST_F(NamesTest, LeadToTheirObjectsAfterAnyChange) {
  Journal& journal = drawing.state().journal;
  addLayer(L"0 too");
  // Eight names in two cases collide often, so lookups meet taken, freed and reused names. Two
  // kinds in six undo or redo; the other four wrap one change in a step of its own.
  for (int i = 0; i < 2000; ++i) {
    const int kind = below(6);
    if (kind == 0) journal.undo();
    if (kind == 1) journal.redo();
    if (kind > 1) {
      journal.beginStep(L"");
      below(2) ? changeLayers() : changeDictionary();
      journal.endStep();
    }
    const KxString name = someName();
    // Fresh ids each round: a name not found must leave them null, which is what the searches
    // return then.
    KxDbObjectId layer, entry;
    KxDbObjectPointer<KxDbLayerTable>(drawing.symbolTableId(KxDbLayerTable::desc()))->getIdAt(name, layer);
    KxDbObjectPointer<KxDbDictionary>(drawing.namedObjectsDictionaryId())->getAt(name, entry);
    ASSERT_EQ(layer, layerOf(name)) << i;
    ASSERT_EQ(entry, entryOf(name)) << i;
  }
}

}  // namespace
