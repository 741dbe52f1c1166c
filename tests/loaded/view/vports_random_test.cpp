/*
 * Plays 2000 random steps on the viewports and does each a second time on a plain list of
 * rectangles, which says what must be seen. The test calls step, note and expectShown in this
 * order: step changes program and list together, note keeps the list under the number of journal
 * steps done, and expectShown compares the two. Undo and redo fetch the list that was kept for the
 * place they lead to. All choices come from one source of random numbers, so the order of the
 * calls to it decides the whole run.
 */
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/view/drawing_view.h"
#include "tests/loaded/view/vports_divisions.h"
#include "tests/loaded/view/vports_test.h"
#include "tests/support/random_numbers.h"

namespace {

// A viewport as a plain rectangle in the display, with what is seen in it.
struct Tile {
  // Edges are fractions of the display from 0 to 1, with y counted upwards from the bottom.
  double left, low, right, high;
  KxGePoint3d target;
  KxGeVector3d from, up;
  double width, height;  // that are to be seen at least
  bool isPerspective = false;

  bool contains(double x, double y) const { return x > left && x < right && y > low && y < high; }
  void lookFrom(const KxGeVector3d& direction) {
    from = direction.normal();
    // Up is the part of the Z axis that stands across the sight: from (1, -1, 1) this gives the
    // direction (-1, 1, 2). When one looks straight down or up, nothing is left of Z to normalize,
    // so Y takes its place.
    up = from.x == 0 && from.y == 0 ? KxGeVector3d::kYAxis : (KxGeVector3d::kZAxis - from * from.z).normal();
  }
};
using Tiles = std::vector<Tile>;

// Edges come from repeated halves and thirds, so equal ones may differ in their last digits.
bool isSame(double a, double b) { return std::abs(a - b) < 1e-9; }

bool isSame(const RECT& a, const RECT& b) {
  return a.left == b.left && a.top == b.top && a.right == b.right && a.bottom == b.bottom;
}

// What two tiles fill together, when that is a rectangle.
std::optional<Tile> joined(const Tile& dominant, const Tile& other) {
  // Two tiles side by side need the same low and high edge and one edge in common. 0,0 0.5,1 and
  // 0.5,0 1,1 give 0,0 1,1, while a quarter beside a half gives nothing.
  const bool inRow = isSame(dominant.low, other.low) && isSame(dominant.high, other.high) &&
                     (isSame(dominant.left, other.right) || isSame(dominant.right, other.left));
  const bool inColumn = isSame(dominant.left, other.left) && isSame(dominant.right, other.right) &&
                        (isSame(dominant.low, other.high) || isSame(dominant.high, other.low));
  if (!inRow && !inColumn) return std::nullopt;
  // The copy keeps the target, direction and size of the dominant tile; the other one gives its
  // area alone.
  Tile both = dominant;
  both.left = std::min(dominant.left, other.left);
  both.right = std::max(dominant.right, other.right);
  both.low = std::min(dominant.low, other.low);
  both.high = std::max(dominant.high, other.high);
  return both;
}

struct State {
  Tiles tiles;
  std::map<std::wstring, Tiles> saved;
};

class RandomVports : public VportsTest {
 protected:
  RandomVports() {
    // Target and size are taken from the view as the fixture left it, and the direction is filled
    // in by lookFrom before the list is kept.
    Tile whole{0, 0, 1, 1, view.target(), {}, {}, view.fieldWidth(), view.fieldHeight()};
    whole.lookFrom(kTop);
    state.tiles = {whole};
    note();
  }

  // Gives 0 to limit - 1. The limit must not be 0.
  unsigned below(unsigned limit) { return random() % limit; }
  // Goes through the document at hand, because reopen puts another one in the place of the
  // fixture's drawing.
  SurfaceViews& views() const { return document->view.surface.views; }
  std::size_t stepsDone() const { return document->database->state().journal.done(); }
  // After each step, so that undo and redo find it.
  void note() {
    const std::size_t done = stepsDone();
    // A step that left the journal where it was has nothing new to keep. Undo and redo set
    // doneBefore themselves and end here too, which spares the lists that a later redo needs.
    if (history.size() > done && done == doneBefore) return;
    // The index is the number of steps done. A new step after an undo cuts off what could have
    // been redone: from 5 of 8 steps to a new sixth leaves the lists 0 to 6.
    history.resize(done + 1);
    history[done] = state;
    doneBefore = done;
  }

  static RECT pixels(const Tile& tile) {
    // Pixels count downwards, so the upper edge is 800 less the high one: the upper left quarter
    // is 0,0 to 600,400. Each edge is rounded by itself, so neighbours with a common edge meet
    // without a gap.
    const auto round = [](double value) { return static_cast<LONG>(std::lround(value)); };
    return {round(tile.left * 1200), round(800 - tile.high * 800), round(tile.right * 1200),
            round(800 - tile.low * 800)};
  }
  static RECT pixels(const GsView& shown) {
    KxGsPixelRect place;
    shown.getViewport(place);
    return {place.lowerLeft.x, place.upperRight.y, place.upperRight.x, place.lowerLeft.y};
  }
  std::size_t current() const {
    const RECT place = pixels(views().current());
    // Finds the tile that has the pixels of the current view. The result is the number of tiles
    // when none has, which expectShown refuses before the next step uses it as an index.
    std::size_t at = 0;
    while (at < state.tiles.size() && !isSame(pixels(state.tiles[at]), place)) ++at;
    return at;
  }
  std::wstring pressIn(const Tile& tile) const {
    const RECT place = pixels(tile);
    return text::format(L"!press %d %d", (place.left + place.right) / 2, (place.top + place.bottom) / 2);
  }

  void divide(const PlainDivision& division, bool inDialog);
  void join();
  void changeView();
  void changeSaved();
  void rename(const std::wstring& before, const std::wstring& after);
  void reopen();
  void step();
  void expectShown();

  RandomNumbers random;
  Document* document = &drawing;
  State state;
  std::vector<State> history;
  std::size_t doneBefore = 0;
};

void RandomVports::divide(const PlainDivision& division, bool inDialog) {
  // Has to be read before the command runs, since the division moves the current viewport.
  const std::size_t at = current();
  const Tile divided = state.tiles[at];
  // At the command line the current viewport is always the one divided. In the dialog chance
  // decides, but rows 12 and 13 are applied to the whole display.
  const bool onlyCurrent = !inDialog || (division.row <= 11 && below(2) == 0), is3D = inDialog && below(2);
  if (inDialog) {
    const std::wstring row = text::format(L"!set 40459 #%d", division.row);
    type({L"vports", L"!set 40431 #1", row.c_str(), is3D ? L"!set 40465 三维" : L"!set 40465 二维",
          onlyCurrent ? L"!set 40464 当前视口" : L"!focus 40459", L"!click 40432"});
  } else {
    type({(std::wstring(L"-vports ") + division.option).c_str()});
  }
  Tile area = divided;
  if (!onlyCurrent) area.left = area.low = 0, area.right = area.high = 1;
  const double width = area.right - area.left, height = area.high - area.low;
  // The command has run by now and is expected to have refused. A quarter of the display can still
  // be divided; an eighth or a sixth can't.
  if (width < 0.24 || height < 0.24) return;
  if (onlyCurrent)
    state.tiles.erase(state.tiles.begin() + static_cast<std::ptrdiff_t>(at));
  else
    state.tiles.clear();
  for (const auto& place : division.places) {
    // Each part starts as a copy of the divided tile and so keeps its view; the 3D setup changes
    // just the direction. With an area from 0.5 to 1, a place from 0.5 to 1 becomes 0.75 to 1.
    Tile tile = divided;
    tile.left = area.left + width * place.left;
    tile.right = area.left + width * place.right;
    tile.low = area.low + height * place.low;
    tile.high = area.low + height * place.high;
    if (is3D) tile.lookFrom(place.from);
    state.tiles.push_back(tile);
  }
}

void RandomVports::join() {
  const std::size_t count = state.tiles.size(), first = below(count), second = below(count);
  if (count < 2) return;
  const std::wstring a = pressIn(state.tiles[first]), b = pressIn(state.tiles[second]);
  // The first press names the dominant viewport, the second the one to join. After a refusal the
  // command asks again, and esc ends it.
  type({L"-vports j", a.c_str(), L"!release 1 1", b.c_str(), L"!release 1 1", L"!esc"});
  const auto both = joined(state.tiles[first], state.tiles[second]);
  if (first == second || !both) return;
  // The joined tile is written before the other is erased, because erasing would move it when the
  // second stands earlier in the list.
  state.tiles[first] = *both;
  state.tiles.erase(state.tiles.begin() + static_cast<std::ptrdiff_t>(second));
}

void RandomVports::changeView() {
  const std::wstring press = pressIn(state.tiles[below(state.tiles.size())]);
  // The press makes a tile the current one, so the tile to change is looked up after it.
  type({press.c_str(), L"!release 1 1"});
  Tile& changed = state.tiles[current()];
  const GsView& shown = views().current();
  const std::size_t before = stepsDone();
  // 0 looks from the south-east in perspective, 1 the same in parallel, and 2 and 3 zoom to a
  // centre and height in parallel.
  const unsigned way = below(4);
  changed.isPerspective = way == 0;
  Journal& journal = document->database->state().journal;
  // The variable and the command are put into one step of the journal, so that one undo takes back
  // both and the kept lists have no place between them.
  journal.beginStep(L"look");
  host.variables.set(L"PERSPECTIVE", static_cast<short>(changed.isPerspective));
  if (way < 2) {
    type({L"-view seiso"});
    changed.lookFrom(kSouthEast);
  } else {
    const double height = 10 + below(500);
    const std::wstring zoom = text::format(L"zoom c %d,%d %g", below(500), below(400), height);
    type({zoom.c_str()});
    EXPECT_NEAR(shown.fieldHeight(), height, 1e-9);
    changed.target = shown.target();
  }
  journal.endStep();
  // No step was added, so the sizes in the list still hold. Otherwise they are read from the
  // screen, and later divisions are measured against them.
  if (stepsDone() == before) return;
  changed.width = shown.fieldWidth();
  changed.height = shown.fieldHeight();
}

void RandomVports::changeSaved() {
  // Four names are few enough that saving over, renaming to a taken name and restoring come up
  // often.
  const std::wstring name(1, static_cast<wchar_t>(L'A' + below(4)));
  const std::wstring other(1, static_cast<wchar_t>(L'A' + below(4)));
  const bool isThere = state.saved.contains(name);
  // A name that isn't saved yet can just be saved. The cases from 2 on need a saved one, and
  // restoring would otherwise put an empty list in its place.
  switch (below(isThere ? 6 : 2)) {
    case 0:
    case 1:
      type({L"-vports s", name.c_str(), isThere ? L"y" : L"!esc"});
      state.saved[name] = state.tiles;
      break;
    case 2:
      type({L"-vports d", name.c_str()});
      state.saved.erase(name);
      break;
    case 3:
      rename(name, other);
      break;
    default:
      type({L"-vports r", name.c_str()});
      state.tiles = state.saved[name];
  }
}

void RandomVports::rename(const std::wstring& before, const std::wstring& after) {
  const std::wstring choose = L"!set 40485 " + before;
  const bool isTaken = state.saved.contains(after);
  // A message comes when another configuration has the name, not when the name stays the same; a
  // focus fills the place of the ok then. Row 1 is chosen before accepting, and the tiles are
  // expected to stay as they are.
  type({L"vports", L"!set 40431 #2", choose.c_str(), L"!key f2", after.c_str(), L"!enter",
        isTaken && before != after ? L"!click ok" : L"!focus 40485", L"!set 40485 #1", L"!click 40432"});
  // This also ends the renaming to the same name, for which the erasing below would lose the
  // entry.
  if (isTaken) return;
  state.saved[after] = state.saved[before];
  state.saved.erase(before);
}

void RandomVports::reopen() {
  // The list isn't touched here: tiles, views and saved configurations must all come back from the
  // file.
  ASSERT_EQ(document->database->saveAs(L"C:\\kept.kxd"), Kstx::eOk);
  auto again = std::make_unique<KxDbDatabase>(false);
  ASSERT_EQ(again->readDwgFile(L"C:\\kept.kxd"), Kstx::eOk);
  Document& opened = host.documents.add(L"kept.kxd", std::move(again));
  // The fixture's drawing stays open, as the fixture still refers to it and its view. A document
  // opened by an earlier call is closed once the new one is there.
  if (document != &drawing) host.documents.close(*document);
  document = &opened;
  // The kept lists belong to the journal of the former document. The empty history makes note
  // start afresh at the place where the new journal stands.
  history.clear();
  doneBefore = 0;
}

void RandomVports::step() {
  const unsigned kind = below(40);
  const Journal& journal = document->database->state().journal;
  if (kind == 0) return reopen();
  // When nothing can be undone, the step falls through to redo, and from there to a division.
  if (kind < 6 && journal.canUndo()) {
    type({L"u"});
    state = history[doneBefore = stepsDone()];
  } else if (kind < 10 && journal.canRedo() && history.size() > stepsDone() + 1) {
    type({L"redo"});
    state = history[doneBefore = stepsDone()];
  } else if (kind == 10) {
    // The single viewport keeps the view of the current tile and fills the display.
    Tile whole = state.tiles[current()];
    whole.left = whole.low = 0, whole.right = whole.high = 1;
    type({L"-vports si"});
    state.tiles = {whole};
  } else if (kind < 16) {
    const PlainDivision& division = kDivisions[below(kDivisions.size())];
    // Rows without an option can be reached through the dialog alone; the others go there one time
    // in three.
    divide(division, !division.option || below(3) == 0);
  } else if (kind < 22) {
    join();
  } else if (kind < 30) {
    changeSaved();
  } else {
    changeView();
  }
}

// Screen, drawing, CVPORT and listing agree with the plain list.
void RandomVports::expectShown() {
  const std::vector<GsView*> shown = views().shown();
  ASSERT_EQ(shown.size(), state.tiles.size());
  ASSERT_LT(current(), state.tiles.size());
  LONG covered = 0;
  const std::wstring listed = shownBy({L"-vports ?", L"*"});
  for (const Tile& tile : state.tiles) {
    const RECT place = pixels(tile);
    covered += (place.right - place.left) * (place.bottom - place.top);
    const auto found = std::find_if(shown.begin(), shown.end(),
                                    [&](const GsView* one) { return isSame(pixels(*one), place); });
    ASSERT_NE(found, shown.end()) << tile.left << ' ' << tile.low;
    const GsView& seen = **found;
    const double proportions = double(place.right - place.left) / (place.bottom - place.top);
    // The tile's width and height must both fit into its proportions. A view of 600 x 400 in a
    // tile of 600 x 800 pixels has to be 600 / 0.75 = 800 high.
    const double height = std::max(tile.height, tile.width / proportions), near = height * 1e-9;
    EXPECT_LT(seen.target().distanceTo(tile.target), near);
    EXPECT_LT(((seen.position() - seen.target()).normal() - tile.from).length(), 1e-9);
    EXPECT_LT((seen.upVector() - tile.up).length(), 1e-9);
    EXPECT_EQ(seen.isPerspective(), tile.isPerspective);
    EXPECT_NEAR(seen.fieldHeight(), height, near);
    EXPECT_NEAR(seen.fieldWidth(), height * proportions, near);

    KxGsClientViewInfo info;
    seen.getClientViewInfo(info);
    const int number = KxDbObjectPointer<KxDbViewportTableRecord>(info.viewportObjectId)->number();
    // The number in CVPORT belongs to the current view and to no other.
    EXPECT_EQ(number == cvport(), &seen == &views().current());
    const std::wstring line = text::format(L"id# %d\n   角点: %.4f,%.4f %.4f,%.4f", number, tile.left,
                                           tile.low, tile.right, tile.high);
    EXPECT_NE(listed.find(line), std::wstring::npos) << line << listed;
  }
  // Together with the equal counts above, the sum of the areas tells gaps and overlaps that no
  // single tile would show.
  EXPECT_EQ(covered, 1200 * 800);
  for (const wchar_t* name : {L"A", L"B", L"C", L"D"})
    EXPECT_EQ(listed.find(text::format(L"配置“%s”", name)) != std::wstring::npos, state.saved.contains(name));
}

TEST_F(RandomVports, AreAsAPlainListOfRectanglesHasThem) {
  // Ends at the first failure, because program and list have parted and later steps would say
  // nothing new.
  for (int i = 0; i < 2000 && !HasFailure(); ++i) {
    SCOPED_TRACE(i);
    step();
    note();
    expectShown();
  }
}

}  // namespace
