/*
 * Tests the tray's icons and balloons for data links, external references, new layers and graphics
 * acceleration, and what clicks on them do to the drawings. Most tests change a file or a setting,
 * let the machine's clock run on, and then look at the transcript, the icon's picture or the
 * drawing itself. The length of a wait matters: a changed table file is expected to be noticed
 * after a wait of 1, while references get 300000. File times count in seconds and waits in
 * thousandths, so a file saved at 100 lies in the past after a wait of 200000.
 */
#include "tests/loaded/utility/tray_test.h"

#include "host/kxcore/system.h"
#include "host/view/drawing_view.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "kxdb/data_link.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/layer_states.h"
#include "kxdb/mtext.h"
#include "kxdb/table.h"
#include "tests/support/module.h"

namespace {

constexpr const wchar_t *kLinks = L"KxSbDataLink", *kXrefs = L"KxSbXrefTray",
                        *kLayers = L"KxSbNewLayerNotify", *kPerformance = L"KxSbPerformance";

class LinkedTable : public TrayTest {
 protected:
  LinkedTable() {
    save(L"C:\\prices.csv", "7\n", 0);
    // The first wait makes the update later than the file's time 0, so the tests start with a
    // table that is up to date.
    type({L"!wait 1000", L"table 0,0", L"3", L"2", L"table link", L"last", L"A3:A3", L"Prices",
          L"C:\\prices.csv", L"datalinkupdate", L"", L"linKs"});
    table = newest();
  }
  std::wstring price() const {
    return std::wstring(KxDbObjectPointer<KxDbTable>(table)->textString(2, 0).view());
  }

  KxDbObjectId table;
};

TEST_F(LinkedTable, IsBroughtUpToDateByTheBalloonAndTakenBackByU) {
  EXPECT_EQ(price(), L"7");
  EXPECT_EQ(pictureOf(kLinks), L"DATALINKTRAY");
  save(L"C:\\prices.csv", "9\n", 100);
  EXPECT_TRUE(has(seen({L"!wait 1"}), L"Update tables using the data link: Prices"));
  EXPECT_EQ(pictureOf(kLinks), L"DATALINKTRAYMOD");
  // The long wait carries the clock past the file's time of 100, so the update counts as the later
  // of the two.
  type({L"!wait 200000", L"!click 1000", L"!wait 1"});
  EXPECT_EQ(price(), L"9");
  EXPECT_EQ(pictureOf(kLinks), L"DATALINKTRAY");
  type({L"u"});
  EXPECT_EQ(price(), L"7");

  // U brings back the old price, but the file of time 100 was reported already. The save at 300 is
  // newer than that notice, so it is reported.
  EXPECT_FALSE(has(seen({L"!wait 1"}), L"Update tables")) << "of a file that was reported";
  save(L"C:\\prices.csv", "11\n", 300);
  EXPECT_TRUE(has(seen({L"!wait 1"}), L"Update tables"));
}

TEST_F(LinkedTable, IsWatchedWhateverItsFileIsCalled) {
  save(L"C:\\new! prices!.csv", "7\n", 0);
  type({L"table 0,50", L"3", L"2", L"table link", L"last", L"A3:A3", L"New", L"C:\\new! prices!.csv",
        L"datalinkupdate", L"", L"linKs"});
  save(L"C:\\new! prices!.csv", "9\n", 100);
  EXPECT_TRUE(has(seen({L"!wait 1"}), L"Update tables using the data link: New")) << shown();
}

TEST_F(LinkedTable, IsLeftAloneWhileACommandAsks) {
  save(L"C:\\prices.csv", "9\n", 100);
  const int before = entityCount();
  // Both clicks come while LINE asks for a point. They must neither end it nor answer it, so the
  // three points give two segments, and the update follows when LINE is done.
  type({L"!wait 200000", L"line 0,0", L"!click 1000", L"5,0", L"!rclick KxSbDataLink", L"!click 50001",
        L"5,5", L""});
  EXPECT_EQ(entityCount(), before + 2);
  EXPECT_EQ(price(), L"9") << "once the line was drawn";

  save(L"C:\\prices.csv", "11\n", 300);
  // C closes the first figure, and the rest of that input starts another LINE at once. Three
  // segments and one more make the four that are counted, and the update must not get lost between
  // the two commands.
  type({L"!wait 200000", L"line 0,0", L"!click 1000", L"5,0", L"5,5", L"c line 0,50", L"5,50", L""});
  EXPECT_EQ(entityCount(), before + 2 + 4) << "the second command was typed before the first had ended";
  EXPECT_EQ(price(), L"11");
}

TEST_F(LinkedTable, HasABalloonBesideWhatTheUserWorksOn) {
  save(L"C:\\prices.csv", "9\n", 100);
  EXPECT_TRUE(has(seen({L"!wait 1"}), L"Update tables"));
  // The typed one becomes ONE only if the click reaches the editor's menu while the balloon is
  // open.
  type({L"mtext", L"10,10", L"90,0", L"!type one", L"!key ctrl+a", L"!rpress 5 5", L"!click 64498",
        L"!key ctrl+enter"});
  EXPECT_EQ(newest<KxDbMText>()->contents(), L"ONE") << shown();
}

TEST_F(LinkedTable, HasABalloonThatLeavesTheKeysToADialog) {
  save(L"C:\\prices.csv", "9\n", 100);
  EXPECT_TRUE(has(seen({L"!wait 1"}), L"Update tables"));
  type({L"appload", L"!click cancel", L"!esc", L"line 0,0 5,0", L""});
  // If the keys had gone astray, the newest object would still be the table.
  EXPECT_EQ(KxDbObjectPointer<KxDbObject>(newest())->isA(), KxDbLine::desc());
}

TEST_F(LinkedTable, IsUpdatedRightAfterAReferenceIsReadAgain) {
  std::string part;
  type({L"saveas", L"C:\\part.dwg", L"", L"saveas", L"C:\\plan.dwg", L"", L"xattach", L"C:\\part.dwg", L"",
        L"0,0", L"qsave", L"!wait 300000"});
  host.machine.files.read(L"C:\\plan.dwg", part);
  host.machine.files.replace(L"C:\\part.dwg", part);
  save(L"C:\\prices.csv", "9\n", 100);
  host.machine.transcript.clear();
  // Two updates are ordered while LINE is open. Both have to run, one after the other, when the
  // empty answer ends it.
  type({L"!wait 300000", L"line 0,0", L"!rclick KxSbXrefTray", L"!click 50001", L"!rclick KxSbDataLink",
        L"!click 50001", L"5,5", L""});
  EXPECT_TRUE(has(shown(), L"part was reloaded")) << text::toUtf8(shown());
  EXPECT_EQ(price(), L"9") << "before the user types anything else";
}

TEST_F(LinkedTable, IsUpdatedWithAllOthersWhenItsLinkHasANameThatCantBeTyped) {
  // Line breaks, semicolons, ^C and a leading dash have a meaning on a command line or in a menu
  // macro. If the first name were typed out, ERASE would run on everything, and the count of
  // entities would show it.
  for (const wchar_t* name : {L"Prices\nERASE\nall\n\n", L"^C^CERASE;all;;", L"-x;QUIT"}) {
    const KxDbObjectId link = KxDbObjectPointer<KxDbTable>(table)->getDataLink(2, 0);
    KxDbObjectPointer<KxDbDataLink>(link, KxDb::kForWrite)->setName(name);
    // The number serves as time and as price: with the clock at 201 seconds the file gets the time
    // 301 and the content 301. So each round has a later file than the one before, and another
    // price.
    const int later = static_cast<int>(host.machine.clock.now() / 1000) + 100;
    save(L"C:\\prices.csv", std::to_string(later), later);
    const int before = entityCount();
    type({L"!wait 200000", L"!click 1000", L"!wait 1"});
    EXPECT_EQ(entityCount(), before);
    EXPECT_EQ(price(), std::to_wstring(later));
  }
}

TEST_F(LinkedTable, IsUpdatedAloneWhateverScriptItsLinkIsNamedIn) {
  for (const wchar_t* name :
       {L"Preise 1", L"価格", L"データ・リンク", L"ราคาที่ดิน", L"أسعار", L"מחירים", L"कीमतें"}) {
    const KxDbObjectId link = KxDbObjectPointer<KxDbTable>(table)->getDataLink(2, 0);
    KxDbObjectPointer<KxDbDataLink>(link, KxDb::kForWrite)->setName(name);
    const int later = static_cast<int>(host.machine.clock.now() / 1000) + 100;
    save(L"C:\\prices.csv", std::to_string(later), later);
    type({L"!wait 200000"});
    host.machine.transcript.clear();
    type({L"!click 1000", L"!wait 1"});
    // The price would also be right after an update of all links, so the transcript has to show by
    // its _D that this one was chosen.
    EXPECT_TRUE(has(shown(), L"_D\n")) << text::toUtf8(shown());
    EXPECT_EQ(price(), std::to_wstring(later));
  }
}

TEST_F(LinkedTable, IsToldOfAsMuchAsTheUserWants) {
  save(L"C:\\prices.csv", "9\n", 100);
  host.variables.set(L"DATALINKNOTIFY", short{1});
  EXPECT_FALSE(has(seen({L"!wait 1"}), L"Update tables"));
  EXPECT_EQ(pictureOf(kLinks), L"DATALINKTRAYMOD");
  host.variables.set(L"DATALINKNOTIFY", short{0});
  type({L"!wait 1"});
  EXPECT_FALSE(item(kLinks));
  host.variables.set(L"DATALINKNOTIFY", short{2});
  // The same file is reported again, since the lower levels made the tray forget that it had told
  // of it.
  EXPECT_TRUE(has(seen({L"!wait 1"}), L"Update tables"));
  type({L"erase last", L"", L"!wait 1"});
  EXPECT_FALSE(item(kLinks));
}

TEST_F(TrayTest, ReloadsOnlyReferencesOfTheDrawingThatTheUserSees) {
  type({L"line 0,0 1,0", L"", L"saveas", L"C:\\part.dwg", L"", L"new", L"line 0,0 2,0", L"", L"saveas",
        L"C:\\other.dwg", L"", L"new", L"xattach", L"C:\\part.dwg", L"", L"0,0", L"!wait 300000"});
  EXPECT_EQ(pictureOf(kXrefs), L"XREFTRAY");
  std::string other;
  host.machine.files.read(L"C:\\other.dwg", other);
  host.machine.files.replace(L"C:\\part.dwg", other);
  const std::wstring balloon = seen({L"!wait 300000"});
  EXPECT_TRUE(has(balloon, L"重载 part")) << text::toUtf8(balloon);
  EXPECT_EQ(pictureOf(kXrefs), L"XREFTRAYMOD");

  // Another drawing is opened and closed before the user comes back to it.
  type({L"new", L"close", L"n"});
  // Opening the menu and leaving it reloads nothing. The choice does, and a second choice finds
  // nothing left to reload.
  EXPECT_FALSE(has(seen({L"!rclick KxSbXrefTray", L"!esc"}), L"was reloaded"));
  EXPECT_TRUE(has(seen({L"!rclick KxSbXrefTray", L"!click 50001", L"!wait 1"}), L"part was reloaded"));
  EXPECT_FALSE(has(seen({L"!rclick KxSbXrefTray", L"!click 50001", L"!wait 1"}), L"was reloaded"));
  type({L"!wait 300000"});
  EXPECT_EQ(pictureOf(kXrefs), L"XREFTRAY");
}

TEST_F(TrayTest, TellsOfAReferenceThatChangesAgainSoonAfterItWasReloaded) {
  std::string part, other;
  type({L"line 0,0 1,0", L"", L"saveas", L"C:\\part.dwg", L"", L"line 0,0 2,0", L"", L"saveas",
        L"C:\\other.dwg", L"", L"new", L"xattach", L"C:\\part.dwg", L"", L"0,0", L"!wait 300000"});
  host.machine.files.read(L"C:\\part.dwg", part);
  host.machine.files.read(L"C:\\other.dwg", other);
  // Ways to read the reference again: by the tray, by another command, by editing it in place, and
  // last not at all.
  const std::initializer_list<const wchar_t*> reloads[] = {
      {L"!rclick KxSbXrefTray", L"!click 50001", L"!wait 1"},
      {L"externalreferences", L"*"},
      {L"refedit 1,0", L"!click ok", L"!click ok", L"refclose discard", L"!click ok"},
      {}};
  const std::string* next = &other;
  for (const auto& reload : reloads) {
    host.machine.files.replace(L"C:\\part.dwg", *next);
    EXPECT_TRUE(has(seen({L"!wait 300000"}), L"重载 part"));
    EXPECT_FALSE(has(seen({L"!wait 300000"}), L"重载 part")) << "once is enough";
    type(reload);
    // The two contents take turns, so in each round the file differs from what the drawing shows.
    // The last round saves part and reloads nothing, which leaves the drawing with other.
    next = next == &other ? &part : &other;
  }
  // Between its looks the tray asks for nothing, since each question may wait for a server.
  host.machine.files.replace(L"C:\\part.dwg", part);
  type({L"!wait 1"});
  // This is what the drawing still shows, so the next look finds no difference to tell of.
  host.machine.files.replace(L"C:\\part.dwg", other);
  EXPECT_FALSE(has(seen({L"!wait 300000"}), L"重载 part")) << "which was back for a moment only";
}

TEST_F(TrayTest, TellsOfAttachedDrawingsThatAreMissing) {
  type({L"line 0,0 1,0", L"", L"saveas", L"C:\\part.dwg", L"", L"new", L"xattach", L"C:\\part.dwg", L"",
        L"0,0", L"saveas", L"C:\\plan.dwg", L"", L"close"});
  host.machine.files.move(L"C:\\part.dwg", L"C:\\away.dwg");
  type({L"open", L"C:\\plan.dwg", L""});
  const std::wstring balloon = seen({L"!wait 300000"});
  EXPECT_TRUE(has(balloon, L"重载 part")) << text::toUtf8(balloon);
  EXPECT_EQ(pictureOf(kXrefs), L"XREFTRAYMOD");
  host.machine.files.move(L"C:\\away.dwg", L"C:\\part.dwg");
  type({L"!wait 300000"});
  EXPECT_EQ(pictureOf(kXrefs), L"XREFTRAY");
}

TEST_F(TrayTest, LeadsToLayersThatCameWithAnInsertedDrawing) {
  type({L"-layer make Walls", L"", L"line 0,0 1,0", L"", L"saveas", L"C:\\house.dwg", L"", L"new"});
  EXPECT_FALSE(item(kLayers));
  const std::wstring inserted = seen({L"insert", L"C:\\house.dwg", L"0,0"});
  EXPECT_TRUE(has(inserted, L"New layers were found")) << text::toUtf8(inserted);
  const std::wstring list = seen({L"!click 1000", L"!wait 1", L""});
  EXPECT_TRUE(has(list, L"\"Walls\"")) << text::toUtf8(list);
  // Layer 0 was in the new drawing already, so it is not among those that came with the house.
  EXPECT_FALSE(has(list, L"\"0\""));
  type({L"layer reconcile Walls", L""});
  EXPECT_FALSE(item(kLayers));

  host.variables.set(L"XREFNOTIFY", short{0});
  type({L"new", L"insert", L"C:\\house.dwg", L"0,0", L"!wait 1"});
  EXPECT_FALSE(item(kLayers)) << "the same switch is for it";
}

TEST_F(TrayTest, TellsOfNewLayersOnTheChosenOccasions) {
  type({L"-layer make Walls", L"", L"line 0,0 1,0", L"", L"saveas", L"C:\\part.dwg", L"", L"saveas",
        L"C:\\house.dwg", L"", L"new", L"insert", L"C:\\house.dwg", L"0,0", L"saveas", L"C:\\plan.dwg", L""});
  const struct {
    short occasion;
    std::initializer_list<const wchar_t*> steps;
  } cases[] = {{4, {L"xattach", L"C:\\part.dwg", L"", L"0,0"}},
               {4, {L"externalreferences", L"*"}},
               {8, {}},
               {16, {L"qsave"}},
               {2, {L"close", L"open", L"C:\\plan.dwg", L""}}};
  // Each occasion is tried alone and then with the other five bits: 4 first, then 63 - 4 = 59. The
  // notice may come only in the first case. Walls is not reconciled in between, so there is
  // something to tell of in each round.
  for (const auto& known : cases)
    for (const short occasions : {known.occasion, static_cast<short>(63 - known.occasion)}) {
      host.variables.set(L"LAYERNOTIFY", occasions);
      // With nothing left unsaved, CLOSE in the last case has no changes to ask about. A notice
      // caused by this save goes away with the transcript on the next line.
      type({L"qsave"});
      host.machine.transcript.clear();
      if (known.occasion == 8)
        host.documents.current()->database->getLayerStateManager()->restoreLayerState(L"Day");
      type(known.steps);
      EXPECT_EQ(has(shown(), L"New layers were found"), occasions == known.occasion)
          << known.occasion << " " << text::toUtf8(shown());
    }
}

TEST_F(TrayTest, ShowsTheAccelerationOfADrawingThatWasOpenBefore) {
  EXPECT_EQ(pictureOf(kPerformance), L"STATUS_PERFORMANCE");
  type({L"graphicsconfig", L"!click 43020", L"ok"});
  EXPECT_TRUE(host.system.ui.accelerated);
  EXPECT_TRUE(drawing.view.accelerated);
  EXPECT_EQ(pictureOf(kPerformance), L"STATUS_PERFORMANCE_ON");
  EXPECT_FALSE(host.applicationStatusBar.pane(host.applicationStatusBar.findPane(53))->isVisible);
  // The click on 43020 turned acceleration on above, so here it turns it off. Line smoothing has
  // to be on afterwards although acceleration is not.
  type({L"!click KxSbPerformance", L"!click 50000", L"!click 43020", L"!click 43019", L"ok"});
  EXPECT_FALSE(host.system.ui.accelerated);
  EXPECT_EQ(host.variables.integer(L"LINESMOOTHING"), 1);
}

TEST_F(TrayTest, SaysWhyAccelerationIsImpossible) {
  // Reasons 4 and 6 share one text, and a reason such as 77 gets a general one.
  const struct {
    int reason;
    const wchar_t *text, *tip;
  } cases[] = {{2, L"operating system does not", L"Windows 7"},
               {3, L"not detected", L"upgrading your drivers"},
               {4, L"driver version is not supported", L"latest version"},
               {5, L"model does not meet", L"fails launch"},
               {6, L"driver version is not supported", L"latest version"},
               {77, L"current hardware environment", L"current hardware environment"}};
  for (const auto& known : cases) {
    host.system.ui.obstacle = known.reason;
    const std::wstring dialog = seen({L"graphicsconfig", L"!tip 43103", L"ok"});
    EXPECT_TRUE(has(dialog, known.text) && has(dialog, known.tip)) << text::toUtf8(dialog);
    EXPECT_TRUE(has(dialog, L"(disabled)"));
  }
}

TEST_F(TrayTest, KeepsTheOccasionsForNoticesWhileThereAreNone) {
  type({L"-layer make Walls", L"", L"line 0,0 1,0", L"", L"saveas", L"C:\\house.dwg", L"", L"new", L"insert",
        L"C:\\house.dwg", L"0,0"});
  // The minus sign switches the notices off but keeps the occasions, 6 = 2 + 4. Leaving the dialog
  // by OK without a change must write back -6, not 6 or 0.
  host.variables.set(L"LAYERNOTIFY", short{-6});
  type({L"!rclick KxSbNewLayerNotify", L"!click 50003", L"ok"});
  EXPECT_EQ(host.variables.integer(L"LAYERNOTIFY"), -6);
  type({L"!rclick KxSbNewLayerNotify", L"!click 50003", L"!click 42741", L"!click 42747", L"!click 42740",
        L"ok"});
  // The occasions kept as 6 are in force again, and 1 has been added to them.
  EXPECT_EQ(host.variables.integer(L"LAYERNOTIFY"), 7);
  EXPECT_EQ(host.variables.integer(L"LAYEREVAL"), 2);
  type({L"!rclick KxSbNewLayerNotify", L"!click 50003", L"!click 42737", L"ok"});
  EXPECT_EQ(host.variables.integer(L"LAYEREVAL"), 0);
}

}  // namespace
