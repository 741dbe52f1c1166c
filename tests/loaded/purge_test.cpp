/*
 * Drives purging through the command line, the dialog and the functions that the module exports,
 * and checks what goes, what stays and what the user is told. A test usually makes named objects,
 * types a list of steps and then looks at the tables, the entity count or the transcript.
 * Comparing the contents from before and after shows that undo and oops restore a drawing whole.
 * The steps of a list answer the questions in order, so a question more or less shifts the answers
 * that follow. Some tests set purgeAnswer in the database state to have the host refuse.
 */
#include <algorithm>

#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/named_objects.h"
#include "host/loaded_module.h"
#include "kxdb/block_reference.h"
#include "kxdb/dgn_linetypes.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/loaded/purge_drawing.h"
#include "tests/support/command_test.h"
#include "tests/support/contents.h"
#include "tests/support/random_numbers.h"

namespace {

// made is the keyword for the named command, purged the one for -purge. An entry without a third
// value is called spare.
const struct {
  const wchar_t* made;
  const wchar_t* purged;
  const wchar_t* name = L"spare";
} kKinds[] = {{L"block", L"blocks"},
              {L"dimstyle", L"dimstyles"},
              {L"layer", L"layers"},
              {L"ltype", L"ltypes"},
              {L"shape", L"shapes", L"signs"},
              {L"textstyle", L"textstyles"},
              {L"mlinestyle", L"mlinestyles"},
              {L"plotstyle", L"plotstyles"},
              {L"tablestyle", L"tablestyles"},
              {L"regapp", L"regapps"},
              {L"material", L"materials"},
              {L"visualstyle", L"visualstyles"},
              {L"multileaderstyle", L"multileaderstyles"},
              {L"group", L"groups"}};

class Purge : public CommandTest {
 protected:
  KxDbDatabase& database() { return *drawing.database; }
  std::string contents() { return contentsOf(database()); }
  std::wstring after(std::initializer_list<const wchar_t*> steps) {
    // Clearing first makes the result hold only what these steps brought up.
    host.machine.transcript.clear();
    type(steps);
    return shown();
  }
  void make(const wchar_t* kind, std::initializer_list<const wchar_t*> names) {
    for (const wchar_t* name : names) type({L"named", kind, name});
  }
  // Under these very letters: a table finds a name also by others that read the same.
  template <typename Table>
  bool has(const wchar_t* name) {
    // Going through all records compares the letters themselves, which a lookup by name in the
    // table would not.
    const KxDbObjectPointer<KxDbSymbolTable> table(database().symbolTableId(Table::desc()));
    return std::ranges::any_of(KxArray<KxDbObjectId>(table->recordIds()), [&](const KxDbObjectId& id) {
      return KxDbObjectPointer<KxDbSymbolTableRecord>(id)->getName() == name;
    });
  }
  template <typename Function>
  Function* exported(const char* name) {
    // The signature given as Function isn't checked against the module, so it must match the
    // exported function exactly.
    return reinterpret_cast<Function*>(module->symbol(name));
  }
  bool batPurgeAll(std::uint32_t flags) {
    return exported<bool(KxDbDatabase*, std::uint32_t)>("batPurgeAll")(&database(), flags);
  }
  bool purgeAll() { return exported<bool(KxDbDatabase*)>("purgeAll")(&database()); }
};

TEST_F(Purge, TakesEveryKindButNoDefaultAndBringsItBack) {
  const std::string bare = contents();
  for (const auto& kind : kKinds) {
    // A group also asks for its members; the empty line answers with none.
    if (std::wstring_view(kind.made) == L"group")
      type({L"named", kind.made, kind.name, L""});
    else
      make(kind.made, {kind.name});
  }
  const std::string full = contents();
  for (const auto& kind : kKinds)
    EXPECT_NE(after({L"-purge", kind.purged, kind.name, L"no"}).find(L"已删除 1 个"), std::wstring::npos)
        << text::toUtf8(shown());
  EXPECT_EQ(contents(), bare);
  // Each purge above was a command of its own, so it takes one undo per kind to get back.
  for ([[maybe_unused]] const auto& kind : kKinds) type({L"u"});
  EXPECT_EQ(contents(), full);
  // The registered applications get their own purge after all, and the two together must reach the
  // bare drawing.
  type({L"-purge", L"all", L"*", L"no", L"-purge", L"regapps", L"*", L"no"});
  EXPECT_EQ(contents(), bare);
  EXPECT_EQ(after({L"-purge", L"all", L"*", L"no"}).find(L"已删除"), std::wstring::npos);
  // Two undos reach the full drawing only if the purge that deleted nothing left no step of its
  // own: one is for regapps, one for all.
  type({L"u", L"u"});
  EXPECT_EQ(contents(), full);
}

TEST_F(Purge, LeavesWholeWhatOopsBringsBack) {
  type({L"-layer make", L"Walls", L"", L"circle 0,0 1", L"block", L"Mark", L"0,0", L"all", L"",
        L"line 5,0 9,0", L""});
  // Makes 0 the current layer again, since a current layer can't be purged and Walls has to go.
  // The second line lies on 0 and needs nothing restored but itself.
  type({L"-layer set", L"0", L"", L"line 5,5 9,5", L""});
  const std::string before = contents();
  const auto purged = [&] { type({L"erase", L"all", L"", L"-purge", L"all", L"*", L"no"}); };
  purged();
  EXPECT_FALSE(has<KxDbLayerTable>(L"Walls") || has<KxDbBlockTable>(L"Mark"));
  type({L"oops"});
  EXPECT_EQ(contents(), before);
  // Undoing oops has to take away again the layer and the block that came back with the entities.
  type({L"u"});
  EXPECT_FALSE(has<KxDbLayerTable>(L"Walls") || has<KxDbBlockTable>(L"Mark"));

  // Names that others have got since are theirs.
  make(L"layer", {L"Walls"});
  // This is a new record with the old name. The next oops must tie its entities to it instead of
  // bringing back a second Walls.
  const KxDbObjectId walls = recordNamed(database(), KxDbLayerTable::desc(), L"Walls");
  type({L"oops"});
  // Opening an id as a block reference fails for the lines, so they are passed over. The layer is
  // checked on the reference and also on the entity inside its block.
  for (const KxDbObjectId& id :
       KxDbObjectPointer<KxDbBlockTableRecord>(database().modelSpaceId())->entityIds())
    if (const KxDbObjectPointer<KxDbBlockReference> mark(id); mark) {
      EXPECT_EQ(mark->layerId(), walls);
      const KxDbObjectPointer<KxDbBlockTableRecord> block(mark->blockTableRecord());
      ASSERT_TRUE(block);
      EXPECT_EQ(KxDbObjectPointer<KxDbEntity>(block->entityIds()[0])->layerId(), walls);
    }
  EXPECT_EQ(entityCount(), 3);
  type({L"u", L"redo"});
  EXPECT_EQ(entityCount(), 3);
}

TEST_F(Purge, LeavesTogetherWhatOopsBringsBack) {
  type({L"circle 0,0 1", L"circle 9,0 1", L"named group", L"Pair", L"all", L"", L"erase", L"all", L"",
        L"-purge", L"groups", L"*", L"no"});
  // The point 8,0 lies on the second circle alone, whose centre is 9,0 and radius 1. The first
  // circle goes with it only if oops has also brought back the group that ties them.
  type({L"oops", L"erase", L"8,0", L""});
  EXPECT_EQ(entityCount(), 0);
}

// Purges random drawings in four ways and compares the result with reachedFrom(). The check runs
// one way: what is reached must stay, while something out of reach may stay or go.
TEST_F(Purge, ErasesOnlyWhatIsOutOfReach) {
  host.machine.user.typist =
      Typist::Person;  // some drawings have nothing to purge, and the button is disabled
  // Lives outside the loop, so each round goes on in the sequence and gets another drawing.
  RandomNumbers random;
  for (int round = 0; round < 30 && !HasFailure(); ++round) {
    KxDbDatabase made;
    // What an empty drawing holds from the start are the defaults. They must survive, and they are
    // the roots for the walk below.
    const StoredDrawing bare = storedDrawing(made);
    RandomNames(made, random).fill();
    const StoredDrawing before = storedDrawing(made);
    // The purge becomes one step of the journal, closed below, so that a single undo can take it
    // back whichever way it was done.
    made.state().journal.beginStep(L"purge");
    kxdbHostApplicationServices()->setWorkingDatabase(&made);
    const auto purgeOnce = [&] {
      // The round picks the way: rounds 0, 4, 8 and so on type the command, 1, 5, 9 call purgeAll,
      // 2, 6, 10 use the dialog and 3, 7, 11 call batPurgeAll.
      switch (round % 4) {
        case 0:
          return type({L"-purge", L"all", L"*", L"no"});
        case 1:
          EXPECT_TRUE(exported<bool(KxDbDatabase*)>("purgeAll")(&made));
          return;
        case 2:
          return type({L"purge", L"!set 40025 0", L"!set 40026 1", L"!click 40029", L"!click 40030"});
        default:
          EXPECT_TRUE(exported<bool(KxDbDatabase*, std::uint32_t)>("batPurgeAll")(&made, 3));
      }
    };
    purgeOnce();
    made.state().journal.endStep();
    const StoredDrawing left = storedDrawing(made);
    std::vector<KxDbHandle> roots;
    for (const auto& [handle, object] : bare.objects) {
      EXPECT_TRUE(left.objects.contains(handle)) << text::toUtf8(object.className);
      roots.push_back(handle);
    }
    // Walks the drawing as it was before the purge, since references of objects that are gone
    // can't be read from what is left.
    const std::set<KxDbHandle> reached = reachedFrom(before, roots);
    for (const auto& [handle, object] : before.objects)
      EXPECT_TRUE(left.objects.contains(handle) || !reached.contains(handle))
          << round << text::toUtf8(object.className) << handle;
    // One typed purge has to finish the job, including names that fell out of use only when others
    // went. A second one must find nothing to change.
    if (round % 4 == 0) {
      purgeOnce();
      EXPECT_EQ(toText(storedDrawing(made)), toText(left));
    }
    // Undo runs only if objects went. Otherwise there is nothing to take back, and the drawing has
    // to equal its former state as it is.
    if (left.objects.size() < before.objects.size()) made.state().journal.undo();
    EXPECT_EQ(toText(storedDrawing(made)), toText(before));
  }
  // The last made is gone with its round, so the host gets the test's own drawing back before
  // anything else uses it.
  kxdbHostApplicationServices()->setWorkingDatabase(&database());
}

TEST_F(Purge, AsksForEachNameOnTheCommandLine) {
  make(L"layer", {L"A1", L"A2", L"A3", L"B1"});
  // The first empty answer accepts being asked for each name. Then yes takes A1, the empty answer
  // keeps A2, as no is the default there, and yes takes A3.
  type({L"-purge", L"layers", L"A*", L"", L"yes", L"", L"yes"});
  EXPECT_FALSE(has<KxDbLayerTable>(L"A1"));
  EXPECT_TRUE(has<KxDbLayerTable>(L"A2"));
  EXPECT_FALSE(has<KxDbLayerTable>(L"A3"));
  // Yes to being asked, yes for A2, then escape at B1. What was erased before the escape stays
  // erased.
  type({L"-purge", L"layers", L"*", L"yes", L"yes", L"!esc"});
  EXPECT_FALSE(has<KxDbLayerTable>(L"A2"));
  EXPECT_TRUE(has<KxDbLayerTable>(L"B1"));
}

TEST_F(Purge, TakesListsWithBlanksAndTellsOfEachNameThatFindsNothing) {
  make(L"layer", {L"Trees", L"Paths", L"Ponds"});
  // trees finds Trees as a name in spite of its small letter, and P*s takes Paths and Ponds. Pahts
  // finds nothing and is reported without the blanks around it. t* finds nothing either, as a
  // pattern heeds capitals.
  const std::wstring told = after({L"-purge", L"layers", L"trees, Pahts , P*s, t*", L"no"});
  for (const wchar_t* name : {L"Trees", L"Paths", L"Ponds"}) EXPECT_FALSE(has<KxDbLayerTable>(name)) << name;
  EXPECT_NE(told.find(L"\n找不到未参照的\"Pahts\"。"), std::wstring::npos) << text::toUtf8(told);
  EXPECT_EQ(told.find(L"\"P*s\""), std::wstring::npos);
  EXPECT_NE(told.find(L"\"t*\""), std::wstring::npos) << "patterns tell capitals";
}

TEST_F(Purge, TakesANameThatIsThereForNoPattern) {
  make(L"layer", {L"Post #3", L"Post 13", L"~x", L"[a]b", L"ab"});
  // Read as patterns these would take too much: # stands for any digit and fits Post 13, ~x fits
  // everything but x, and [a]b fits ab.
  for (const wchar_t* name : {L"post #3", L"~x", L"[a]b"}) {
    type({L"-purge", L"layers", name, L"no"});
    EXPECT_FALSE(has<KxDbLayerTable>(name)) << name;
  }
  for (const wchar_t* name : {L"Post 13", L"ab"}) EXPECT_TRUE(has<KxDbLayerTable>(name)) << name;
  // The layer called Post #3 is gone by now, so the same text is a pattern and finds Post 13.
  type({L"-purge", L"all", L"Post #3", L"no"});
  EXPECT_FALSE(has<KxDbLayerTable>(L"Post 13")) << "a pattern again";
}

TEST_F(Purge, TakesNamesInAListForNoPatterns) {
  make(L"layer", {L"1.OG", L"1 OG", L"Walls"});
  // The empty items, one before the first comma and one between the two in the middle, count for
  // nothing. 1 OG differs from 1.OG just where the dot stands, which in a pattern would also fit a
  // blank.
  type({L"-purge", L"layers", L",1.og,, walls", L"no"});
  EXPECT_FALSE(has<KxDbLayerTable>(L"1.OG") || has<KxDbLayerTable>(L"Walls"));
  EXPECT_TRUE(has<KxDbLayerTable>(L"1 OG"));
}

TEST_F(Purge, AProtectedCommaInAListBelongsToItsName) {
  make(L"layer", {L"A", L"B", L"C"});
  // The comma gets into the name through the record, where no command can take it for a separator.
  KxDbObjectPointer<KxDbSymbolTableRecord>(recordNamed(database(), KxDbLayerTable::desc(), L"A"),
                                           KxDb::kForWrite)
      ->setName(L"A,B");
  // The backquote makes this two names, A,B and C. Split at each comma it would be three, and B
  // would go as well.
  EXPECT_EQ(after({L"-purge", L"layers", L"A`,B,C", L"no"}).find(L"找不到"), std::wstring::npos) << shown();
  EXPECT_FALSE(has<KxDbLayerTable>(L"A,B") || has<KxDbLayerTable>(L"C"));
  EXPECT_TRUE(has<KxDbLayerTable>(L"B"));
}

TEST_F(Purge, KeepsWhatVariablesNameButNotWhatViewportsHide) {
  make(L"layer", {L"Dimensions", L"Hidden"});
  make(L"block", {L"Arrow"});
  make(L"ltype", {L"Dashed"});
  // No entity uses Dimensions, Arrow or Dashed; only the dimension variables name them, and that
  // has to be enough. Hidden is merely frozen in a viewport, which must not keep it.
  type({L"dimlayer Dimensions", L"dimblk1 Arrow", L"dimltype Dashed", L"layout", L"mview 0,0 100,100",
        L"mspace", L"-layer vpfreeze", L"Hidden", L"", L"model", L"-purge", L"all", L"*", L"no"});
  EXPECT_TRUE(has<KxDbLayerTable>(L"Dimensions") && has<KxDbBlockTable>(L"Arrow") &&
              has<KxDbLinetypeTable>(L"Dashed"));
  EXPECT_FALSE(has<KxDbLayerTable>(L"Hidden"));
}

TEST_F(Purge, KnowsNamesInWhicheverLettersTheyCame) {
  // Both read Wände: the first has one letter for the ä, the second an a followed by a combining
  // mark.
  const wchar_t *typed = L"W\u00E4nde", *brought = L"Wa\u0308nde";
  make(L"layer", {brought});
  type({L"-purge", L"layers", typed, L"no"});
  EXPECT_FALSE(has<KxDbLayerTable>(brought));
  // Two that read the same are told apart by their letters.
  for (const auto& [wanted, other] : {std::pair(typed, brought), std::pair(brought, typed)}) {
    for (const wchar_t* name : {brought, typed}) {
      // The records are added through the table itself, and the eOk below shows that it accepts
      // both spellings side by side. The table is closed again at the end of each pass, ahead of
      // the purge.
      const KxDbObjectPointer<KxDbLayerTable> layers(database().symbolTableId(KxDbLayerTable::desc()),
                                                     KxDb::kForWrite);
      const KxDbObjectPointer<KxDbLayerTableRecord> layer(new KxDbLayerTableRecord);
      layer->setName(name);
      ASSERT_EQ(layers->add(layer.get()), Kstx::eOk);
    }
    type({L"-purge", L"layers", wanted, L"no"});
    EXPECT_FALSE(has<KxDbLayerTable>(wanted));
    EXPECT_TRUE(has<KxDbLayerTable>(other));
    // Clears the second one too, so that the next round can add both names anew.
    type({L"-purge", L"layers", other, L"no"});
  }
}

TEST_F(Purge, FindsUselessGeometryBeforeItAsksForNames) {
  type({L"line", L"1,1", L"1,1", L"", L"line", L"0,0", L"5,0", L"", L"circle", L"0,0", L"3"});
  // The escape comes at the question for names. By then the line from 1,1 to 1,1 is gone, and
  // giving up doesn't bring it back.
  const std::wstring told = after({L"-purge", L"all", L"!esc"});
  EXPECT_NE(told.find(L"已删除 1 个零长度几何对象。"), std::wstring::npos) << text::toUtf8(told);
  EXPECT_EQ(entityCount(), 2);
}

TEST_F(Purge, ServesTheHostWithoutQuestions) {
  make(L"layer", {L"spare"});
  type({L"line", L"1,1", L"1,1", L""});
  // With this answer from the host both functions must return false and leave the layer alone.
  database().state().purgeAnswer = Kstx::eInvalidContext;
  EXPECT_FALSE(purgeAll());
  EXPECT_FALSE(batPurgeAll(1));
  database().state().purgeAnswer = Kstx::eOk;
  EXPECT_TRUE(has<KxDbLayerTable>(L"spare"));
  // Drops what the setup brought up, so the empty transcript expected below speaks for purgeAll
  // alone.
  host.machine.transcript.clear();
  EXPECT_TRUE(purgeAll());
  EXPECT_EQ(shown(), L"");
  EXPECT_FALSE(has<KxDbLayerTable>(L"spare"));
  // purgeAll takes names but leaves the line without length. batPurgeAll(4) then takes that line,
  // and it does write messages.
  EXPECT_EQ(entityCount(), 1);
  EXPECT_TRUE(batPurgeAll(4));
  EXPECT_EQ(entityCount(), 0);
  EXPECT_NE(shown().find(L"找不到未参照的注册应用程序。"), std::wstring::npos);
}

// Linetypes as someone's import of DGN files leaves them: each entry is a record that points to a material.
class DgnLinetypes : public KxDbDgnLSModifiersPE {
 public:
  // Gives null once the dictionary is gone, which the end of the test below relies on.
  KxDbObjectId dictionaryId(KxDbDatabase* database, bool) override {
    return namedDictionary(*database, L"DGN");
  }
  // Reports the block that an entry points to, so that it can go along with the entry. A
  // multileader style serves as the entry because it holds such an id; without one the answer is
  // false.
  bool usedObject(const KxDbObject* entry, KxDbObjectId& id) override {
    const auto* layer = KxDbMLeaderStyle::cast(const_cast<KxDbObject*>(entry));
    if (layer) id = layer->blockId();
    return layer && !id.isNull();
  }
};

// Two entries each point to a block of their own, and layer 0 refers to the first. The second must
// go together with its block, and the first only when the layer lets go of it.
TEST_F(Purge, KeepsDgnLinetypesThatAreInUse) {
  DgnLinetypes extension;
  // The class description outlives this local object, so delX() at the end must be reached. An
  // ASSERT in between could return early and leave a pointer to an object that is gone.
  KxDbEntity::desc()->addX(KxDbDgnLSModifiersPE::desc(), &extension);
  make(L"block", {L"used part", L"spare part"});
  KxDbObjectId entries[2];
  {
    const KxDbObjectPointer<KxDbDictionary> named(database().namedObjectsDictionaryId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbDictionary> dgn(new KxDbDictionary);
    named->setAt(L"DGN", dgn.get());
    for (int i = 0; i < 2; ++i) {
      const KxDbObjectPointer<KxDbMLeaderStyle> entry(new KxDbMLeaderStyle);
      dgn->setAt(i ? L"spare" : L"used", entry.get());
      const KxDbObjectPointer<KxDbSymbolTable> blocks(database().symbolTableId(KxDbBlockTable::desc()));
      KxDbObjectId part;
      blocks->getIdAt(i ? L"spare part" : L"used part", part);
      entry->setBlockId(part);
      entries[i] = entry->objectId();
    }
  }
  // Any id fits this property; it is just a reference from outside that puts the first entry in
  // use.
  KxDbObjectPointer<KxDbLayerTableRecord>(database().layerZero(), KxDb::kForWrite)->setMaterialId(entries[0]);
  // A refusal by the host must erase neither entry, and the user is told that nothing was found.
  database().state().purgeAnswer = Kstx::eInvalidContext;
  EXPECT_NE(after({L"-purge", L"orphaned"}).find(L"No Orphaned data found."), std::wstring::npos);
  EXPECT_FALSE(entries[0].isErased() || entries[1].isErased());
  database().state().purgeAnswer = Kstx::eOk;
  EXPECT_NE(after({L"-purge", L"orphaned"}).find(L"Orphaned DGN linetype data have been deleted"),
            std::wstring::npos);
  EXPECT_TRUE(!entries[0].isErased() && entries[1].isErased());
  EXPECT_TRUE(has<KxDbBlockTable>(L"used part") && !has<KxDbBlockTable>(L"spare part"));
  // Now nothing refers to the first entry. With it goes its block and, as it was the last one, the
  // dictionary too.
  KxDbObjectPointer<KxDbLayerTableRecord>(database().layerZero(), KxDb::kForWrite)->setMaterialId({});
  type({L"-purge", L"orphaned"});
  EXPECT_TRUE(namedDictionary(database(), L"DGN").isNull() && !has<KxDbBlockTable>(L"used part"));
  KxDbEntity::desc()->delX(KxDbDgnLSModifiersPE::desc());
}

// --- the dialog

TEST_F(Purge, TakesExactlyWhatIsSelected) {
  // As patterns the selected names would take others: PART#1 fits PART11 and PART21, and ~TEMP
  // fits OTHER.
  make(L"block", {L"PART#1", L"PART11", L"PART21"});
  make(L"layer", {L"~TEMP", L"TEMP", L"OTHER"});
  type({L"purge", L"!click 40025", L"!set 40024 所有项目/块/PART#1; 所有项目/图层/~TEMP", L"!click 40028",
        L"!click 40030"});
  EXPECT_FALSE(has<KxDbBlockTable>(L"PART#1") || has<KxDbLayerTable>(L"~TEMP")) << text::toUtf8(shown());
  EXPECT_TRUE(has<KxDbBlockTable>(L"PART11") && has<KxDbBlockTable>(L"PART21"));
  EXPECT_TRUE(has<KxDbLayerTable>(L"TEMP") && has<KxDbLayerTable>(L"OTHER"));
  // Selecting the node of a kind takes all its names, here both layers that are left, and the
  // block under its own node stays.
  type({L"purge", L"!set 40024 所有项目/图层", L"!click 40028", L"!click 40030"});
  EXPECT_FALSE(has<KxDbLayerTable>(L"TEMP") || has<KxDbLayerTable>(L"OTHER"));
  EXPECT_TRUE(has<KxDbBlockTable>(L"PART11"));
}

TEST_F(Purge, AsksInADialogUntilToldNotTo) {
  make(L"layer", {L"A", L"B", L"C", L"D"});
  // The three answers go to A, B and C in turn: 11 keeps A, 1 takes B, and the escape ends the
  // questions with C still there.
  type({L"purge", L"!set 40037 1", L"!click 40029", L"!click 11", L"!click 1", L"!esc", L"!click 40030"});
  EXPECT_EQ(shown().find(L"Orphaned data found"), std::wstring::npos) << "the user gave up";
  EXPECT_TRUE(has<KxDbLayerTable>(L"A") && !has<KxDbLayerTable>(L"B") && has<KxDbLayerTable>(L"C"));
  // A single answer of 4 covers A, C and D, so no further click is needed before the dialog
  // closes.
  type({L"purge", L"!click 40029", L"!click 4", L"!click 40030"});
  EXPECT_FALSE(has<KxDbLayerTable>(L"A") || has<KxDbLayerTable>(L"C") || has<KxDbLayerTable>(L"D"));
}

TEST_F(Purge, AsksOnceForWhatCantBeErased) {
  make(L"layer", {L"held"});
  KxDbObjectId id;
  KxDbObjectPointer<KxDbSymbolTable>(database().symbolTableId(KxDbLayerTable::desc()))->getIdAt(L"held", id);
  // Stays open until the test ends, so the layer can't be opened for writing and erasing it fails.
  const KxDbObjectPointer<KxDbObject> held(id);
  // A second question would take the click on Close.
  type({L"purge", L"!click 40026", L"!click 40029", L"!click 1", L"!click 40030"});
  EXPECT_FALSE(id.isErased());
  EXPECT_FALSE(host.commandLine.isCommandActive());
}

TEST_F(Purge, TakesARangeButNoneFromWhatIsGone) {
  make(L"layer", {L"A", L"B", L"C", L"D", L"E"});
  // Shift extends the selection from B to D, so C goes as well though it was never clicked.
  type({L"purge", L"!click 40025", L"!set 40024 所有项目/图层/B", L"!keydown shift",
        L"!set 40024 所有项目/图层/D", L"!keyup shift", L"!click 40028", L"!click 40030"});
  EXPECT_TRUE(has<KxDbLayerTable>(L"A") && has<KxDbLayerTable>(L"E"));
  EXPECT_FALSE(has<KxDbLayerTable>(L"B") || has<KxDbLayerTable>(L"C") || has<KxDbLayerTable>(L"D"));
  // Then it starts at the top again, which stands for everything.
  make(L"block", {L"part"});
  // The first purge removes A, where the range would have begun. It then runs from the top node
  // down to E, and that is why the block goes too.
  type({L"purge", L"!set 40024 所有项目/图层/A", L"!click 40028", L"!keydown shift",
        L"!set 40024 所有项目/图层/E", L"!keyup shift", L"!click 40028", L"!click 40030"});
  EXPECT_FALSE(has<KxDbLayerTable>(L"E") || has<KxDbBlockTable>(L"part"));
}

TEST_F(Purge, SaysWhySomethingStays) {
  make(L"layer", {L"walls"});
  const struct {
    const wchar_t* item;
    const wchar_t* reason;
  } cases[] = {
      {L"!set 40032 所有项目", L"提示: "},
      {L"!set 40032 所有项目/图层", L"A layer cannot be purged if:"},
      {L"!set 40032 所有项目/图层/0", L"Layers 0 and DEFPOINTS cannot be purged."},
      {L"!set 40032 所有项目/线型/Continuous", L"The default linetypes, BYBLOCK, BYLAYER, and CONTINUOUS"},
      {L"!set 40032 所有项目/打印样式/Normal", L"The default 打印样式, NORMAL, cannot be purged."},
  };
  // Each item gets a fresh dialog and a cleared transcript, so a reason left from the item before
  // can't satisfy the check.
  for (const auto& [item, reason] : cases)
    EXPECT_NE(after({L"purge", L"!click 40023", item, L"!click 40030"}).find(reason), std::wstring::npos)
        << text::toUtf8(shown());
}

// Of a spline the points count, whatever its parameters are.
TEST_F(Purge, TakesSplinesWithoutLength) {
  // The points of the first spline all coincide. The second begins and ends at 5,5 but runs
  // through 9,9, so it has length and must stay.
  type({L"spline 5,5 5,5 5,5 5,5", L"", L"spline 5,5 5,5 9,9 5,5", L""});
  const auto count = [&] {
    return KxDbObjectPointer<KxDbBlockTableRecord>(database().modelSpaceId())->entityIds().length();
  };
  ASSERT_EQ(count(), 2);
  type({L"-purge", L"zero"});
  EXPECT_EQ(count(), 1);
}

}  // namespace
