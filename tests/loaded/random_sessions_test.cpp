/*
 * Lets a user do up to 300 random things in several drawings and checks after each that the
 * drawing holds and shows what a model expects. act() picks a step, which goes through run() to
 * the command line and then changes the Work of the current document. Each Work keeps its states
 * in a row for UNDO and REDO, while files remembers what was saved under each name. check()
 * compares the contents and then counts the elements drawn. The model must follow each command in
 * the same step, or the next check fails.
 */
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/selection.h"
#include "host/kxgi/replay.h"
#include "host/view/drawing_view.h"
#include "kxdb/block.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/loaded/drawing_model.h"
#include "tests/support/command_test.h"
#include "tests/support/random_numbers.h"

namespace {

// A drawing that is open, with all that can be undone and redone.
struct Work {
  struct State {
    Contents contents;
    bool mark = false;  // whether only a mark lies between it and the one before
    int zoomRow = 0;    // of zooms that follow each other, which go back together
  };
  // One empty state, so that now() is valid from the start; work() fills it.
  std::vector<State> states{1};
  std::size_t at = 0;
  std::wstring file;
  std::map<std::wstring, Contents> externals;  // as they were when they were first shown
  std::set<std::wstring> inside;               // that are being counted

  const Contents& now() const { return states[at].contents; }
  // Contents that stay the same make no state unless a mark is set. They come by value because
  // callers pass now(), which lies in the row that changes here. At state 2 of 5, resize keeps 0
  // to 2 and the new one becomes 3.
  void change(Contents contents, bool mark = false, int zoomRow = 0) {
    if (contents == now() && !mark) return;
    states.resize(++at);
    states.push_back({.contents = std::move(contents), .mark = mark, .zoomRow = zoomRow});
  }
  // Needs at above 0. Says whether the step taken back was a mark, where callers stop. If states 3
  // to 5 share a zoom row, undoing from 5 leads to 2; state 0 has no zoom row, so the loop ends
  // there at the latest.
  bool undo() {
    const State& last = states[at--];
    while (last.zoomRow > 0 && states[at].zoomRow == last.zoomRow) --at;
    return last.mark;
  }
  bool canRedo() const { return at + 1 < states.size(); }
  void redo() {
    if (!canRedo()) return;
    // The other way round from undo(): from 2 it goes on to 5 when 3 to 5 share a row.
    ++at;
    while (canRedo() && states[at].zoomRow > 0 && states[at + 1].zoomRow == states[at].zoomRow) ++at;
  }
};

// A user who does whatever comes to mind, beside a model of what should come of it.
class RandomSessions : public CommandTest {
 protected:
  // The limit must be above 0.
  int below(int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit)); }
  std::wstring point() { return text::format(L"%d,%d", below(100), below(100)); }

  void run(const std::vector<std::wstring>& steps) {
    for (const std::wstring& step : steps) {
      log += step + L"|";
      host.machine.user.does(step);
    }
    log += L"\n";
    // Zooms and pans that follow each other keep the number and so go back together. Anything else
    // between them, even a command that is cancelled, starts a new row.
    if (!steps[0].starts_with(L"zoom") && !steps[0].starts_with(L"-pan")) ++zoomRow;
    host.commandLine.run();
  }

  const KxDbDatabase& open() const { return *host.documents.current()->database; }
  // A document met for the first time gets its present contents as state 0. So this has to be
  // called before a step changes the drawing, as act() does with its first line.
  Work& work() {
    const auto [entry, isNew] = works.try_emplace(host.documents.current());
    if (isNew) entry->second.states[0].contents = modelOf(open());
    return entry->second;
  }

  void act() {
    // A copy, since the steps below change the row of states that now() refers to.
    const Contents now = work().now();
    const Things& things = now.at(L"");
    switch (below(20)) {
      case 0:
      case 1:
        return draw(L"circle " + point() + L" " + std::to_wstring(1 + below(9)));
      case 2:
        return drawLines();
      case 3:
        return run({L"circle", point(), L"!esc"});
      case 4:
        // One time in four everything goes, otherwise the newest object, or nothing in an empty
        // drawing.
        return erase(below(4) == 0 ? things.size() : std::min<std::size_t>(things.size(), 1));
      case 5:
        return things.empty() ? run({L"draworder", L"!esc"}) : sendBack();
      case 6:
      case 7:
        return files.empty() ? drawLines() : insert();
      case 8:
        return files.empty() ? drawLines() : attach();
      case 9:
      case 10:
        return undo(1 + below(3));
      case 11:
        run({L"redo"});
        return work().redo();
      case 12:
        return group();
      case 13:
        return markOrBack();
      case 14:
        return save();
      case 15:
        return look();
      case 18:
        // At most 4 drawings are opened by NEW; after that a saved one is opened instead.
        return host.documents.documentCount() < 4 ? run({L"new"}) : reopen();
      case 16:
        return runScript();
      case 17:
        return files.empty() ? save() : recover();
      default:
        return files.empty() ? save() : reopen();
    }
  }

  void add(const std::vector<Thing>& added) {
    Contents contents = work().now();
    contents[L""].insert(contents[L""].end(), added.begin(), added.end());
    work().change(std::move(contents));
  }
  // The command serves as the object's text in the model, so it must be written exactly as
  // modelOf() describes the object.
  void draw(const std::wstring& command) {
    run({command});
    add({{command, L""}});
  }

  void drawLines() {
    const std::wstring a = point(), b = point(), c = point();
    const bool takesBack = below(3) == 0;
    // Either u takes back the second line and one is left, or repeating c adds a third line
    // without length. The whole command is one state.
    run({L"line", a, b, c, takesBack ? L"u" : c, L""});
    Things lines{{L"line " + a + L" " + b, L""}};
    if (!takesBack)
      lines.push_back({L"line " + b + L" " + c, L""}), lines.push_back({L"line " + c + L" " + c, L""});
    add(lines);
  }

  // Where the newest object lies between the others, which has a test of its own.
  int placeOfNewest() {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(open().modelSpaceId());
    return space->entityIds().find(newestEntity(open()));
  }

  void erase(std::size_t count) {
    // Asked before the command runs, since afterwards the object has left its place.
    const int newest = placeOfNewest();
    run({L"erase", count > 1 ? L"all" : L"last", L""});
    Contents contents = work().now();
    Things& things = contents[L""];
    // Here count is the number of all things, so none are left.
    if (count > 1)
      things.resize(things.size() - count);
    else if (newest >= 0)
      things.erase(things.begin() + newest);
    work().change(std::move(contents));
  }

  void sendBack() {
    const int newest = placeOfNewest();
    run({L"draworder", L"last", L"", L"back"});
    Contents contents = work().now();
    const auto first = contents[L""].begin();
    // Moves the newest to the front and the others up by one: A B C with newest 2 becomes C A B.
    std::rotate(first, first + newest, first + newest + 1);
    work().change(std::move(contents));
  }

  // Needs at least one saved file.
  std::wstring someFile() { return std::next(files.begin(), below(static_cast<int>(files.size())))->first; }

  static std::vector<std::wstring> textsOf(const Things& things) {
    std::vector<std::wstring> texts;
    for (const Thing& thing : things) texts.push_back(thing.text);
    return texts;
  }

  void insert() {
    const std::wstring name = someFile(), at = point();
    const bool places = below(4) > 0;
    run({L"insert", name + L".dwg", places ? at : L"!esc"});
    if (!places) return;
    // What names the blocks get has tests of its own. Those that were shown stay.
    Contents contents = modelOf(open());
    const Contents before = work().now();
    const std::wstring block = contents.at(L"").back().block;
    // Texts alone are compared, because blocks inside may have been given other names than in the
    // file.
    EXPECT_EQ(textsOf(contents.at(block)), textsOf(files.at(name).at(L""))) << name;
    for (const Thing& thing : before.at(L""))
      EXPECT_TRUE(thing.block.empty() || contents.at(thing.block) == before.at(thing.block));
    // The blocks come from the drawing, but the list of objects comes from the model, so check()
    // still notices an object that was lost or added.
    contents[L""] = before.at(L"");
    contents[L""].push_back({L"insert " + at, block});
    work().change(std::move(contents));
  }

  void attach() {
    const std::wstring name = someFile(), at = point();
    // A drawing can't be attached to itself, so no point is asked for and the model stays.
    if (name == work().file) return run({L"xattach", name, L""});
    run({L"xattach", name, L"", at});
    // Something else may have the name.
    const std::wstring block = modelOf(open()).at(L"").back().block;
    const Things attached{{L"=" + name, L""}};
    Contents contents = work().now();
    // If the block is there already, it must be the same attached file.
    EXPECT_EQ(contents.try_emplace(block, attached).first->second, attached);
    contents[L""].push_back({L"insert " + at, block});
    work().change(std::move(contents));
  }

  void undo(int count) {
    run({L"undo", std::to_wstring(count)});
    // Stops at the first state or right after going back over a mark.
    for (int i = 0; i < count && work().at > 0; ++i)
      if (work().undo()) return;
  }

  void group() {
    run({L"undo", L"begin"});
    const Work before = work();
    for (int i = below(3); i >= 0; --i) draw(L"circle " + point() + L" 5");
    run({L"undo", L"end"});
    const Contents after = work().now();
    // Each circle made a state of its own, but the group goes back in one step. So the old Work
    // returns and gets a single change with the result.
    work() = before;
    work().change(after);
  }

  void markOrBack() {
    if (below(2) == 0) {
      if (work().canRedo()) return;
      run({L"undo", L"mark"});
      return work().change(work().now(), true);
    }
    const auto first = work().states.begin() + 1;
    const bool hasMark = std::any_of(first, first + static_cast<std::ptrdiff_t>(work().at),
                                     [](const Work::State& state) { return state.mark; });
    // Without a mark, going back would undo everything, and the program asks first.
    hasMark ? run({L"undo", L"back"}) : run({L"undo", L"back", L"yes"});
    while (work().at > 0)
      if (work().undo()) return;
  }

  // REDO outlasts views and marks, which has tests of its own.
  void look() {
    if (work().canRedo()) return;
    const std::vector<std::wstring> ways[] = {{L"zoom e"},
                                              {L"zoom a"},
                                              {L"zoom p"},
                                              {L"zoom 2x"},
                                              {L"zoom", point(), L"@9,9"},
                                              {L"-pan", point(), point()}};
    run(ways[below(6)]);
    Contents contents = work().now();
    // The view is taken from the drawing rather than worked out, so what is tested is that it
    // comes back with UNDO and REDO.
    contents[kView] = modelOf(open()).at(kView);
    work().change(std::move(contents), false, zoomRow);
  }

  void runScript() {
    std::vector<std::wstring> circles;
    std::wstring lines;
    for (int i = below(4); i >= 0; --i) lines += circles.emplace_back(L"circle " + point() + L" 3") + L"\n";
    host.machine.files.replace(L"C:\\work.scr", text::toUtf8(lines));
    log += lines;
    run({L"script", L"work", L""});
    // Unlike group(), each circle from the script can be taken back alone.
    for (const std::wstring& circle : circles) add({{circle, L""}});
  }

  // Whatever is left of a damaged drawing can be worked on and saved.
  void recover() {
    std::string text;
    host.machine.files.read(L"C:\\" + someFile() + L".dwg", text);
    // Damages the file in 1 to 3 places: mostly some bytes give way to a single one, otherwise a
    // piece from its beginning is put in between.
    for (int i = below(3); i >= 0; --i) {
      const auto at = static_cast<std::size_t>(below(static_cast<int>(text.size())));
      const auto length = static_cast<std::size_t>(below(3) ? 1 : below(200));
      below(4) ? text.replace(at, length, 1, static_cast<char>(below(128)))
               : text.insert(at, text, 0, length);
    }
    host.machine.files.replace(L"C:\\damaged.dwg", text);
    const int before = host.documents.documentCount();
    run({L"recover", L"damaged", L""});
    // Too much was damaged and no drawing opened, so there is nothing to work on or close.
    if (host.documents.documentCount() == before) return;
    // work() isn't called while this drawing is open, so none of these steps needs a model.
    run({L"zoom", L"e", L"circle 1,1 1", L"erase", L"1,2", L"", L"u", L"u", L"redo", L"audit", L"y"});
    run({L"saveas", L"recovered", L""});
    KxDbDatabase saved(false);
    EXPECT_EQ(saved.readDwgFile(L"C:\\recovered.dwg"), Kstx::eOk);
    run({L"close"});
    EXPECT_EQ(host.documents.documentCount(), before);
    host.machine.files.remove(L"C:\\recovered.dwg");
  }

  void save() {
    if (work().file.empty() || below(8) == 0) {
      // Has to come before the new name, because count() leaves out what has the drawing's own
      // name.
      readAttached();
      work().file = text::format(L"part%d", files.size());
      run({L"saveas", work().file, L""});
    } else {
      run({L"qsave"});
    }
    files[work().file] = asRead(work().now());
  }

  // An attached drawing that nothing shows any more doesn't come back.
  static Contents asRead(Contents contents) {
    std::set<std::wstring> shown;
    for (const auto& [name, things] : contents)
      for (const Thing& thing : things) shown.insert(thing.block);
    // A block with an attached file stays if some thing in any block refers to it.
    std::erase_if(contents, [&](const auto& block) {
      return !attachedTo(block.second).empty() && !shown.contains(block.first);
    });
    return contents;
  }

  void reopen() {
    save();
    if (below(2) == 0) {
      // Another document may later get the same address and would otherwise take over this model.
      works.erase(host.documents.current());
      run({L"close"});
    }
    const std::wstring name = someFile();
    run({L"open", name, L""});
    if (work().file == name) return;
    // Replaces what work() read from the drawing with what was saved, so that check() compares the
    // two.
    work().states = {{files.at(name)}};
    work().file = name;
  }

  // How many lines and circles some things show.
  int count(const Things& things, const Contents& contents, const std::wstring& place) {
    int all = 0;
    for (const Thing& thing : things) {
      if (thing.block.empty()) {
        ++all;
        continue;
      }
      const Things& shown = contents.at(thing.block);
      const bool isExternal = !shown.empty() && shown[0].text.starts_with(L"=");
      const std::wstring file = isExternal ? shown[0].text.substr(1) : L"";
      // A drawing that comes back to itself through attached files isn't shown again.
      if (isExternal && file == work().file) continue;
      // Blocks in different files can share a name, so the key holds the place too. A key already
      // inside means a circle of references, which counts nothing; it is erased afterwards so that
      // the next insert of the same block counts again.
      const std::wstring key = isExternal ? file + L"|" : place + L"|" + thing.block;
      if (!work().inside.insert(key).second) continue;
      if (isExternal) {
        // Stays as first shown, even if that file is saved again later.
        const Contents& external = work().externals.try_emplace(file, files.at(file)).first->second;
        all += count(external.at(L""), external, file);
      } else {
        all += count(shown, contents, place);
      }
      work().inside.erase(key);
    }
    return all;
  }

  // SAVEAS looks for the file that it would replace, also behind blocks that nothing uses.
  void readAttached() {
    const Contents& now = work().now();
    // The count itself isn't used: the call fills externals with the files as they are now.
    for (const auto& [name, things] : asRead(now))
      if (!attachedTo(things).empty()) count({{L"", name}}, now, L"");
  }

  void check() {
    ASSERT_EQ(modelOf(open()), work().now());
    Picture picture(host.documents.current()->view.surface.views.ofModel());
    drawSpace(picture, open());
    // Blocks count as often as they are shown, so this also finds things that are stored but not
    // drawn.
    shownThings = count(work().now().at(L""), work().now(), L"");
    ASSERT_EQ(picture.elements().size(), static_cast<std::size_t>(shownThings));
  }

  RandomNumbers random;
  std::map<const Document*, Work> works;
  std::map<std::wstring, Contents> files;
  int shownThings = 0;
  std::wstring log;
  // Starts at 1 because 0 means that a state is no zoom.
  int zoomRow = 1;
};

TEST_F(RandomSessions, LeaveWhatTheUserDrew) {
  constexpr int kMostShown = 5000;  // blocks in blocks grow fast
  // A failed ASSERT ends the session, while a failed EXPECT lets it go on; the log is written in
  // both cases.
  for (int i = 0; i < 300 && shownThings < kMostShown && !HasFatalFailure(); ++i) {
    act();
    check();
  }
  if (HasFailure()) std::cerr << text::toUtf8(log) << text::toUtf8(shown());
}

}  // namespace
