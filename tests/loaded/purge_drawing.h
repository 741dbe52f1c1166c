/*
 * Builds a random drawing for purge tests and works out from the stored form of a drawing what is
 * still in use there. fill() makes records, dictionary entries and entities, keeps their ids by
 * kind and lets later objects refer to kept ones, so the order of its loops decides what can refer
 * to what. The choices come from the RandomNumbers passed in, so the same sequence gives the same
 * drawing. reachedFrom() follows stored references from given roots; what it returns is what a
 * purge has to leave.
 */
#pragma once

#include <set>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/file/drawing_file.h"
#include "host/kxdb/named_objects.h"
#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/dimension_style.h"
#include "kxdb/group.h"
#include "kxdb/layer.h"
#include "kxdb/linetype.h"
#include "kxdb/material.h"
#include "kxdb/multileader_style.h"
#include "kxdb/multiline_style.h"
#include "kxdb/registered_application.h"
#include "kxdb/table_style.h"
#include "kxdb/text.h"
#include "kxdb/text_style.h"
#include "tests/support/random_numbers.h"

// Fills a drawing with named objects that use each other at random; some of them end up in use.
class RandomNames {
 public:
  // Both are kept by reference and must outlive this object.
  RandomNames(KxDbDatabase& drawing, RandomNumbers& random) : drawing_(drawing), random_(random) {}

  // Each loop draws its count once: below(4) gives 0 to 3 objects, so a kind can be missing
  // altogether. pick() sees only the ids stored so far, which is why layers come after linetypes,
  // dimension styles after text styles, and multileader styles and model space entities after
  // blocks.
  void fill() {
    for (int i = below(4); i > 0; --i)
      add<KxDbLinetypeTable, KxDbLinetypeTableRecord>(linetypes_, [&](auto& type) {
        KxArray<KxDbHardPointerId> shapes;
        if (const KxDbObjectId shape = pick(textStyles_); !shape.isNull()) shapes.append(shape);
        type.setShapeStyles(shapes);
      });
    for (int i = below(4); i > 0; --i)
      add<KxDbTextStyleTable, KxDbTextStyleTableRecord>(textStyles_, [&](auto& style) {
        style.setIsShapeFile(below(3) == 0);
        // newName() has just raised number_, so the style called Own 5 gets font5 and no two
        // styles share a file name.
        style.setFileName(KxString().format(L"font%d", number_));
      });
    for (int i = below(4); i > 0; --i)
      add<KxDbLayerTable, KxDbLayerTableRecord>(layers_, [&](auto& layer) {
        layer.setLinetypeObjectId(pick(linetypes_));
        layer.setMaterialId(pick(materials_));
      });
    for (int i = below(3); i > 0; --i) addEntry<KxDbMaterial>(kMaterials, materials_, [](auto&) {});
    for (int i = below(3); i > 0; --i)
      add<KxDbDimStyleTable, KxDbDimStyleTableRecord>(
          dimensionStyles_, [&](auto& style) { style.setDimtxsty(pick(textStyles_)); });
    for (int i = below(3); i > 0; --i) add<KxDbRegAppTable, KxDbRegAppTableRecord>(others_, [](auto&) {});
    for (int i = below(6); i > 0; --i) addBlock();
    for (int i = below(3); i > 0; --i)
      addEntry<KxDbMlineStyle>(kMlineStyles, others_, [&](auto& style) {
        KxArray<KxDbMlineElement> elements;
        elements.append({.offset = 1, .linetype = pick(linetypes_)});
        style.setElements(elements);
      });
    for (int i = below(3); i > 0; --i)
      addEntry<KxDbMLeaderStyle>(kMLeaderStyles, others_,
                                 [&](auto& style) { style.setBlockId(pick(blocks_)); });
    for (int i = below(3); i > 0; --i) addEntry<KxDbTableStyle>(kTableStyles, others_, [](auto&) {});
    for (int i = below(4); i > 0; --i) addEntity(drawing_.modelSpaceId());
    for (int i = below(3); i > 0; --i)
      addEntry<KxDbGroup>(kGroups, others_, [&](auto& group) {
        const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing_.modelSpaceId());
        // About half of the groups take all that model space holds by now and the others stay
        // empty. The entity loop has to come first for that.
        if (below(2))
          for (const KxDbObjectId& id : space->entityIds()) group.append(id);
      });
    if (below(3) == 0 && !layers_.empty()) drawing_.setClayer(pick(layers_));
    if (below(3) == 0 && !dimensionStyles_.empty()) drawing_.setDimstyle(pick(dimensionStyles_));
  }

 private:
  using Ids = std::vector<KxDbObjectId>;

  // Gives 0 to limit - 1. The limit must be above zero, as it divides.
  int below(int limit) { return static_cast<int>(random_() % static_cast<unsigned>(limit)); }
  // Null as often as not.
  KxDbObjectId pick(const Ids& ids) {
    // An empty list ends the test before below(2) is called, so it uses up no random number and
    // never gets to a remainder by zero.
    return ids.empty() || below(2) ? KxDbObjectId()
                                   : ids[static_cast<std::size_t>(below(static_cast<int>(ids.size())))];
  }
  // One counter serves all kinds, so a name is unique in the whole drawing and not just in its
  // table.
  KxString newName() { return KxString().format(L"Own %d", ++number_); }

  template <typename Table, typename Record, typename Change>
  void add(Ids& ids, Change change) {
    // change runs when the record is already in the table and has its object id, which addBlock()
    // reads there. The id joins ids only after that, so a record can't pick itself.
    const KxDbObjectPointer<KxDbSymbolTable> table(drawing_.symbolTableId(Table::desc()), KxDb::kForWrite);
    const KxDbObjectPointer<Record> record(new Record);
    record->setName(newName());
    table->add(record.get());
    change(*record);
    ids.push_back(record->objectId());
  }
  template <typename Class, typename Change>
  void addEntry(const wchar_t* dictionaryName, Ids& ids, Change change) {
    const KxDbObjectPointer<KxDbDictionary> dictionary(namedDictionary(drawing_, dictionaryName),
                                                       KxDb::kForWrite);
    const KxDbObjectPointer<Class> entry(new Class);
    dictionary->setAt(newName(), entry.get());
    change(*entry);
    ids.push_back(entry->objectId());
  }

  void addBlock() {
    KxDbObjectId id;
    // The id goes into blocks_ only after the entities are made. A block can therefore show
    // earlier blocks but not itself, and no circle of blocks arises.
    add<KxDbBlockTable, KxDbBlockTableRecord>(others_, [&](auto& block) { id = block.objectId(); });
    for (int i = below(3); i > 0; --i) addEntity(id);
    blocks_.push_back(id);
  }
  void addEntity(KxDbObjectId owner) {
    const KxDbObjectPointer<KxDbBlockTableRecord> block(owner, KxDb::kForWrite);
    // The draw also settles the class: null gives a text, an id gives a reference to that block.
    const KxDbObjectId shown = pick(blocks_);
    KxDbObjectPointer<KxDbEntity> entity(shown.isNull() ? static_cast<KxDbEntity*>(new KxDbText)
                                                        : new KxDbBlockReference);
    entity->setLayer(pick(layers_));
    entity->setLinetype(pick(linetypes_));
    block->appendKxDbEntity(entity.get());
    // cast() gives null for the other class, so just one of the two branches runs.
    if (auto* reference = KxDbBlockReference::cast(entity.get())) reference->setBlockTableRecord(shown);
    if (auto* text = KxDbText::cast(entity.get())) {
      text->setTextString(L"text");
      text->setTextStyle(pick(textStyles_));
    }
  }

  KxDbDatabase& drawing_;
  RandomNumbers& random_;
  int number_ = 0;
  Ids linetypes_, textStyles_, layers_, materials_, dimensionStyles_, blocks_, others_;
};

// What the header, the two spaces and the defaults lead to by any reference, other than by the list of a
// table or a dictionary: handles of a stored drawing.
inline std::set<KxDbHandle> reachedFrom(const StoredDrawing& drawing, std::vector<KxDbHandle> roots) {
  // roots is a copy and serves as the stack of handles still to visit.
  std::set<KxDbHandle> reached;
  roots.push_back(drawing.header);
  while (!roots.empty()) {
    const KxDbHandle at = roots.back();
    roots.pop_back();
    const auto object = drawing.objects.find(at);
    // Skips handles that have no object in this drawing and those met before. The second test is
    // what ends the walk when objects refer to each other in a circle.
    if (object == drawing.objects.end() || !reached.insert(at).second) continue;
    int place = 0;
    for (const StoredValue& value : object->second.members.values) {
      const auto* reference = std::get_if<StoredId>(&value);
      if (!reference) continue;
      // place counts references only, so values of other types ahead of the owner don't matter.
      // Owners aren't followed: a thing isn't in use because something inside it is.
      const bool isOwner = place++ == 0;  // comes first
      // Of an owner 1, a soft owner reference to 5 and a pointer to 7, only 7 is pushed.
      if (!isOwner && reference->kind != KxDbReference::SoftOwner) roots.push_back(reference->id.number());
    }
  }
  return reached;
}
