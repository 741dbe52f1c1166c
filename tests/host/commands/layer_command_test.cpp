/*
 * These tests send whole dialogues to the layer command, in which an empty answer ends either a
 * question or the command. They then look at the layer records, at the layer of what is drawn
 * next, at what can be picked and at the messages. The layers and the transcript stay from step to
 * step within a test, so later steps build on earlier ones.
 */
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawing_state.h"
#include "host/view/picking.h"
#include "kxdb/curves.h"
#include "kxdb/layer.h"
#include "kxdb/linetype.h"
#include "tests/support/host_test.h"

namespace {

class LayerCommand : public DocumentTest {
 protected:
  KxDbObjectPointer<KxDbLayerTableRecord> layer(const wchar_t* name) const {
    // If no layer has the name, the id keeps its starting value and the pointer opens nothing.
    // Where that may happen, the result is tested before it is used.
    KxDbObjectId id;
    KxDbObjectPointer<KxDbLayerTable>(drawing.database->symbolTableId(KxDbLayerTable::desc()))
        ->getIdAt(name, id);
    return KxDbObjectPointer<KxDbLayerTableRecord>(id);
  }
  bool isPicked(const KxGePoint3d& point) const { return !entityPathAt(*drawing.database, point).empty(); }
  // The transcript only grows here, so a start taken before a step leaves out what was said
  // earlier; 0 searches all of it.
  bool saysSince(std::size_t start, std::wstring_view wanted) const {
    return shown().find(wanted, start) != std::wstring::npos;
  }
};

TEST_F(LayerCommand, MakesLayersAndChangesThem) {
  // Making a layer also makes it current, whereas a new one is only added, so the line lands on
  // Walls. Names are found in any case and by pattern.
  type({L"layer", L"new", L"Grid 1", L"make", L"Walls", L"color", L"red", L"walls", L"color", L"10,20,30",
        L"Grid*", L"ltype", L"continuous", L"*", L"lock", L"grid 1", L"", L"line 0,0 60,0", L""});
  EXPECT_EQ(layer(L"Walls")->color().colorIndex(), 1);
  EXPECT_EQ(layer(L"Grid 1")->color().green(), 20);
  EXPECT_TRUE(layer(L"Grid 1")->isLocked());
  EXPECT_FALSE(layer(L"Walls")->isLocked());
  EXPECT_EQ(layer(L"0")->linetypeObjectId(), drawing.database->continuousLinetype());
  EXPECT_EQ(newest<KxDbLine>()->layerId(), layer(L"Walls")->objectId());

  // What can't be seen can't be picked either; the current layer may be off, but not frozen.
  type({L"-layer freeze", L"*", L""});
  EXPECT_FALSE(layer(L"Walls")->isFrozen());
  EXPECT_TRUE(layer(L"Grid 1")->isFrozen());
  EXPECT_TRUE(isPicked({30, 0, 0}));
  // Grid 1 is frozen and can't be set, so Walls stays current and is then turned off.
  type({L"layer set", L"Grid 1", L"off", L"Walls", L""});
  EXPECT_EQ(drawing.database->clayer(), layer(L"Walls")->objectId());
  EXPECT_FALSE(isPicked({30, 0, 0}));
  // A layer can't take its colour or linetype from a layer, and 1,2 is no colour. After all of
  // these Walls must still be red.
  type({L"layer color", L"bylayer", L"color", L"1,2", L"ltype", L"bylayer", L"on", L"none", L""});
  EXPECT_EQ(layer(L"Walls")->color().colorIndex(), 1);
}

TEST_F(LayerCommand, SaysWhenNothingDrawnCanBeSeen) {
  // The cases go on from one another: the second turns off what the first made current, and the
  // last turns all on again.
  const struct {
    std::initializer_list<const wchar_t*> steps;
    const wchar_t* told;
  } cases[] = {{{L"-layer make", L"Walls", L"off", L"0", L""}, L""},
               {{L"-layer off", L"0,walls", L""}, L"can't be seen: the current layer \"Walls\" is off."},
               {{L"-layer set", L"0", L""}, L"can't be seen: the current layer \"0\" is off."},
               {{L"-layer on", L"*", L"set", L"Walls", L""}, L""}};
  for (const auto& c : cases) {
    const std::size_t start = shown().size();
    type(c.steps);
    EXPECT_TRUE(saysSince(start, c.told)) << shown();
    // An empty text is found anywhere, so the line before says nothing for silent cases. This one
    // asks for silence there.
    EXPECT_EQ(saysSince(start, L"can't be seen"), *c.told != 0) << shown();
  }
}

TEST_F(LayerCommand, NoFrozenLayerIsEverCurrent) {
  type({L"layer new", L"Walls", L"", L"layer freeze", L"Walls", L""});
  EXPECT_FALSE(host.variables.set(L"CLAYER", std::wstring(L"Walls")));
  EXPECT_TRUE(saysSince(0, L"A frozen layer can't be current.")) << shown();
  Journal& journal = drawing.database->state().journal;
  // Undoing thaws the layer, which lets it become current. Redoing would then freeze the current
  // layer, so the freezing must not come back.
  journal.undo();
  EXPECT_TRUE(host.variables.set(L"CLAYER", std::wstring(L"Walls")));
  journal.redo();
  EXPECT_FALSE(layer(L"Walls")->isFrozen());
  EXPECT_EQ(drawing.database->clayer(), layer(L"Walls")->objectId());
}

TEST_F(LayerCommand, SettingsAreForTheCurrentLayerWithoutAName) {
  // The blank behind the name is dropped, and the empty name after red means the current layer.
  // Other keeps colour 7.
  type({L"layer new", L"Other", L"make", L"New ", L"color", L"red", L"", L"ltype", L"continuous", L"", L""});
  ASSERT_TRUE(layer(L"New")) << shown();
  EXPECT_EQ(layer(L"New")->color().colorIndex(), 1) << shown();
  EXPECT_EQ(layer(L"Other")->color().colorIndex(), 7);
}

TEST_F(LayerCommand, WorksInsideAnotherCommand) {
  // The line has begun before the layer is made and still ends up on it, because the layer counts
  // when the line is added.
  type({L"line 0,0", L"'layer make", L"Inside", L"", L"60,0", L""});
  EXPECT_EQ(newest<KxDbLine>()->layerId(), layer(L"Inside")->objectId());
  // What the tray sends to show new layers.
  type({L"'_.-layer _filter _Set New ones", L"", L"line 0,0 1,1", L""});
  EXPECT_EQ(entityCount(), 2);
}

TEST_F(LayerCommand, UcsMovesAndTurnsTheAxes) {
  // The second step turns about the moved origin, so the user's 5,0 lies at 10,25. Going back one
  // step undoes only the turn and gives 15,20.
  type({L"ucs 10,20", L"ucs z 90", L"line 0,0 5,0", L""});
  EXPECT_TRUE(newest<KxDbLine>()->startPoint().isEqualTo({10, 20, 0}, {1e-9, 1e-9}));
  EXPECT_TRUE(newest<KxDbLine>()->endPoint().isEqualTo({10, 25, 0}, {1e-9, 1e-9}));
  type({L"ucs previous", L"line 0,0 5,0", L""});
  EXPECT_TRUE(newest<KxDbLine>()->endPoint().isEqualTo({15, 20, 0}, {1e-9, 1e-9}));
  type({L"ucs", L"", L"line 0,0 5,0", L""});
  EXPECT_EQ(newest<KxDbLine>()->endPoint(), (KxGePoint3d{5, 0, 0}));
}

TEST_F(LayerCommand, WhatIsOffIsNeverTheLastObject) {
  // The circle at 9,9 was drawn later but is off, so the last object is the one at 0,0.
  type({L"circle 0,0 1", L"layer make", L"Notes", L"", L"circle 9,9 1", L"layer set", L"0", L"off", L"Notes",
        L"", L"erase last", L""});
  EXPECT_FALSE(newest().isErased());
  EXPECT_EQ(newest<KxDbCircle>()->center(), (KxGePoint3d{9, 9, 0}));
  EXPECT_EQ(entityCount(), 1);
}

TEST_F(LayerCommand, KnowsNamesInWhicheverLettersTheyCame) {
  // The first has the letter as one character, the second as an a with a combining mark. Both must
  // lead to one layer, and making it again must add none.
  const wchar_t *typed = L"W\u00E4nde", *brought = L"Wa\u0308nde";
  type({L"named layer", brought, L"layer lock", typed, L"set", typed, L"make", typed, L""});
  EXPECT_TRUE(layer(brought)->isLocked());
  EXPECT_EQ(drawing.database->clayer(), layer(brought)->objectId());
  type({L"named layer", typed});
  EXPECT_TRUE(saysSince(0, L"The drawing has an object of this kind and name already."));
}

TEST_F(LayerCommand, TakesListsWithBlanksAndTellsOfEachNameThatFindsNothing) {
  // The pattern takes Paths and Ponds, although the misspelt name before it finds nothing and is
  // told.
  type({L"layer new", L"Trees", L"new", L"Paths", L"new", L"Ponds", L"lock", L"trees, Pahts , p*s", L""});
  for (const wchar_t* name : {L"Trees", L"Paths", L"Ponds"}) EXPECT_TRUE(layer(name)->isLocked()) << name;
  EXPECT_FALSE(layer(L"0")->isLocked());
  EXPECT_TRUE(saysSince(0, L"No layer is named \"Pahts\".")) << shown();
}

TEST_F(LayerCommand, ANameInAListIsThatLayer) {
  // As a pattern the dot would also match the blank of "1 OG", and comparing without case could
  // make the two spellings of the street equal. An exact name must take only its own layer.
  for (const wchar_t* name : {L"1.OG", L"1 OG", L"Stra\u00DFe", L"Strasse", L"Walls"})
    type({L"named layer", name});
  type({L"layer freeze", L"1.og, walls,stra\u00DFe", L""});
  for (const wchar_t* name : {L"1.OG", L"Walls", L"Stra\u00DFe"}) EXPECT_TRUE(layer(name)->isFrozen());
  for (const wchar_t* name : {L"1 OG", L"Strasse"}) EXPECT_FALSE(layer(name)->isFrozen());
}

TEST_F(LayerCommand, AProtectedCommaInAListBelongsToItsName) {
  for (const wchar_t* name : {L"A", L"B", L"C"}) type({L"named layer", name});
  const KxDbObjectId brought = layer(L"A")->objectId();
  // The comma is put in behind the commands. The layer B is the trap: a list split at each comma
  // would turn it off too.
  KxDbObjectPointer<KxDbLayerTableRecord>(brought, KxDb::kForWrite)->setName(L"A,B");
  type({L"layer off", L"A`,B,C", L""});
  EXPECT_TRUE(layer(L"A,B")->isOff() && layer(L"C")->isOff());
  EXPECT_FALSE(layer(L"B")->isOff());
  EXPECT_FALSE(saysSince(0, L"No layer is named")) << shown();
}

}  // namespace
