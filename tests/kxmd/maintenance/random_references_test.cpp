/*
 * Edits a block in place through its references, at random, and compares the drawing with a model
 * after each step. Each act picks something, runs the commands and records the state that should
 * follow; acts that are refused or cancelled record none. The model keeps the circles in space and
 * in the block, and on which side of the edit each one is, from which ended() works out what a
 * save or a discard leaves. Recorded steps must match the host's undo steps, or undo and redo
 * drift apart.
 */
#include <algorithm>

#include "host/kxcore/choice.h"
#include "host/kxcore/document_context.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawings.h"
#include "host/view/drawing_view.h"
#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "tests/support/random_history.h"

namespace {

// Copy came from the block when the edit began, TakenIn was in the drawing and was added to the
// edit, and New was made during it. Outside is all that does not belong to the edit.
enum class Side { Outside, Copy, TakenIn, New };

// A circle, known by its colour.
struct Thing {
  unsigned color;
  KxGePoint3d at;
  Side side = Side::Outside;
  int original = -1;                              // of a copy: its place in the block
  bool wasCopy() const { return original >= 0; }  // also when it was passed out
};

struct State {
  // The order in space is free, but that in block must match the drawing.
  std::vector<Thing> space, block;
  bool isEditing = false, locksOthers = true;
  KxGeMatrix3d toWorld;  // of the reference that is edited
};

class RandomReferences : public RandomHistory<State> {
 protected:
  std::vector<std::pair<const KxDbCircle*, KxDbObjectId>> circles(KxDbObjectId owner) {
    std::vector<std::pair<const KxDbCircle*, KxDbObjectId>> found;
    const KxDbObjectPointer<KxDbBlockTableRecord> block(owner);
    for (const KxDbObjectId& id : block->entityIds())
      if (const auto* circle = liveObject<KxDbCircle>(id)) found.emplace_back(circle, id);
    return found;
  }
  // Looked up each time, since save() may close the drawing and open it again.
  KxDbObjectId blockId() {
    const KxDbObjectPointer<KxDbBlockTable> blocks(open().symbolTableId(KxDbBlockTable::desc()));
    KxDbObjectId id;
    blocks->getIdAt(L"part", id);
    return id;
  }

  void expectModel() {
    const auto inSpace = circles(open().modelSpaceId()), inBlock = circles(blockId());
    std::vector<Thing> space = now().space;
    ASSERT_EQ(inSpace.size(), space.size()) << log;
    for (const auto& [circle, id] : inSpace) {
      const auto same = std::find_if(space.begin(), space.end(), [c = circle](const Thing& thing) {
        return thing.color == c->color().getRGBM() && thing.at.distanceTo(c->center()) < 1e-6;
      });
      ASSERT_NE(same, space.end()) << log;
      // Each match is used up, so with equal counts every circle has a thing of its own, even
      // where two are alike.
      space.erase(same);
    }
    ASSERT_EQ(inBlock.size(), now().block.size()) << log;
    // Compared place by place, so a save must also keep the order within the block.
    for (std::size_t i = 0; i < inBlock.size(); ++i) {
      ASSERT_EQ(inBlock[i].first->color().getRGBM(), now().block[i].color) << log;
      ASSERT_LT(inBlock[i].first->center().distanceTo(now().block[i].at), 1e-6) << log;
    }
  }

  // Has the object chosen that stands for a thing of the model.
  void choose(const Thing& thing) {
    // Copies share their colour, so the place has to decide as well.
    for (const auto& [circle, id] : circles(open().modelSpaceId()))
      if (circle->color().getRGBM() == thing.color && circle->center().distanceTo(thing.at) < 1e-6)
        return host.documents.current()->context.choice.set({id});
  }
  static bool isLocked(const State& state, const Thing& thing) {
    return state.isEditing && state.locksOthers && thing.side == Side::Outside;
  }

  void draw() {
    // The number is spread over two parts of the colour in base 250: 503 becomes 1,2,3.
    const int color = ++lastColor, x = below(100), y = below(100);
    host.variables.set(L"CECOLOR", text::format(L"%d,%d,%d", 1, color / 250, color % 250));
    run({text::format(L"circle %d,%d 1", x, y)});
    KxCmColor own;
    own.setRGB(1, static_cast<std::uint8_t>(color / 250), static_cast<std::uint8_t>(color % 250));
    change(now());  // the variable is a step of its own
    State next = now();
    next.space.push_back(
        {own.getRGBM(), {double(x), double(y), 0}, next.isEditing ? Side::New : Side::Outside});
    change(next);
  }

  void edit(int what) {
    if (now().space.empty()) return;
    State next = now();
    const auto place = static_cast<std::size_t>(below(next.space.size()));
    const Thing thing = next.space[place];
    choose(thing);
    // So fine that no copy comes to lie on another.
    const KxGeVector3d way{1 + below(20'000) / 1000.0, below(20'000) / 1000.0, 0};
    const std::wstring shift = text::format(L"0,0 %g,%g", way.x, way.y);
    if (what == 0) {
      run({L"move", shift});
      next.space[place].at = thing.at + way;
    } else if (what == 1) {
      run({L"erase"});
      next.space.erase(next.space.begin() + static_cast<std::ptrdiff_t>(place));
    } else {
      run({L"copy", shift});
      // A copy of a copy does not take over the original, so it counts as new and a discard
      // removes it.
      next.space.push_back({thing.color, thing.at + way, next.isEditing ? Side::New : Side::Outside});
      return change(next);
    }
    // Objects outside a locking edit refuse to be moved or erased, and the model stays as it was.
    // Copying them is allowed, which is why that branch returns earlier.
    if (!isLocked(now(), thing)) change(next);
  }

  KxDbObjectId chooseReference() {
    std::vector<KxDbObjectId> references;
    for (const KxDbObjectId& id : liveObject<KxDbBlockTableRecord>(open().modelSpaceId())->entityIds())
      if (liveObject<KxDbBlockReference>(id)) references.push_back(id);
    // Needs at least one reference in the drawing. The test makes them at the start, and edit()
    // chooses only circles to erase.
    const KxDbObjectId chosen = references[static_cast<std::size_t>(below(references.size()))];
    host.documents.current()->context.choice.set({chosen});
    return chosen;
  }

  void moveReference() {
    chooseReference();
    run({L"move", text::format(L"0,0 %d,%d", 1 + below(20), below(20))});
    // The model does not hold where references are, so a move only adds a step with the same
    // content, and toWorld stays as it was when the edit began.
    if (!now().isEditing || !now().locksOthers) change(now());
  }

  // Answers whether the edit has begun.
  bool beginInDialog() {
    std::vector<std::wstring> steps{L"refedit"};
    const bool changes = below(2), accepts = below(4);
    if (changes) steps.insert(steps.end(), {L"!set 42853 设置", L"!click 42861"});
    steps.push_back(accepts ? L"!click ok" : L"!click cancel");
    run(steps);
    // The changed setting is kept only if the dialog is accepted. It is not part of State, so undo
    // leaves it alone.
    if (accepts && changes) dialogLocks = !dialogLocks;
    return accepts;
  }

  bool beginOnCommandLine() {
    const std::vector<std::wstring> answers{L"next", L"ok", L"", L""};
    // Draws 0 to 5. With 4 or 5 all answers are given and the edit begins; with fewer, the command
    // is broken off after that many.
    const auto given = static_cast<std::ptrdiff_t>(below(6));
    std::vector<std::wstring> steps(answers.begin(), answers.begin() + std::min<std::ptrdiff_t>(given, 4));
    steps.insert(steps.begin(), L"-refedit");
    if (given < 4) steps.push_back(L"!esc");
    run(steps);
    return given >= 4;
  }

  void begin() {
    if (now().isEditing || now().block.empty()) return run({L"-refedit", L"!esc"});
    // Read before the command runs, as the model places its copies with the transform the
    // reference had then.
    const KxGeMatrix3d toWorld = liveObject<KxDbBlockReference>(chooseReference())->blockTransform();
    const bool inDialog = below(2);
    if (!(inDialog ? beginInDialog() : beginOnCommandLine())) return;
    State next = now();
    next.isEditing = true;
    // The command line always locks the others; the dialog does so as it was last set.
    next.locksOthers = !inDialog || dialogLocks;
    next.toWorld = toWorld;
    for (int i = 0; i < static_cast<int>(next.block.size()); ++i) {
      const Thing& thing = next.block[static_cast<std::size_t>(i)];
      next.space.push_back({thing.color, toWorld * thing.at, Side::Copy, i});
    }
    change(next);
  }

  void pass() {
    if (!now().isEditing || now().space.empty()) return run({L"refset", L"!esc"});
    State next = now();
    Thing& thing = next.space[static_cast<std::size_t>(below(next.space.size()))];
    const bool adds = below(2);
    choose(thing);
    run({L"refset", adds ? L"add" : L"remove"});
    // Adding what is in the edit already, or removing what is not, changes nothing and makes no
    // step.
    if (adds == (thing.side != Side::Outside)) return;
    // A copy that was passed out keeps its original and becomes a Copy again when it returns. A
    // New one passed out and back becomes TakenIn, so a later discard leaves it in the drawing.
    thing.side = !adds ? Side::Outside : thing.wasCopy() ? Side::Copy : Side::TakenIn;
    change(next);
  }

  // What the drawing is like when the edit is over.
  static State ended(State state, bool saves) {
    if (!state.isEditing) return state;
    state.isEditing = false;
    std::vector<Thing> left, back;
    for (Thing& thing : state.space) {
      // A save takes into the block all that is in the edit, and a copy passed out stays in the
      // drawing. A discard drops new objects and every former copy, even one passed out, since the
      // block still has it.
      const bool goes = saves ? thing.side != Side::Outside : thing.wasCopy() || thing.side == Side::New;
      (goes ? back : left).push_back(thing);
    }
    state.space = left;
    // With the edit over, everything is Outside again and forgets its original, so that the next
    // edit does not mistake it for a copy.
    for (Thing& thing : state.space) thing = {thing.color, thing.at};
    if (!saves) return state;
    std::vector<Thing> block;
    const KxGeMatrix3d toBlock = state.toWorld.inverse();
    const auto take = [&](const Thing& thing) { block.push_back({thing.color, toBlock * thing.at}); };
    // Copies go back first and in their old order, the rest behind them. From a block A, B, C with
    // B passed out and D drawn comes A, C, D.
    for (int i = 0; i < static_cast<int>(state.block.size()); ++i)
      for (const Thing& thing : back)
        if (thing.side == Side::Copy && thing.original == i) take(thing);
    for (const Thing& thing : back)
      if (thing.side != Side::Copy) take(thing);
    state.block = block;
    return state;
  }

  void close() {
    const bool saves = below(3) > 0;
    if (!now().isEditing) return run({L"refclose"});
    // When cancelled, the edit stays open and the model unchanged.
    if (below(4) == 0) return run({L"refclose", saves ? L"save" : L"discard", L"!click cancel"});
    run({L"refclose", saves ? L"save" : L"discard", L"!click ok"});
    change(ended(now(), saves));
  }

  void save() {
    run({L"qsave"});
    if (below(2)) return;
    run({L"close", L"open", L"part", L""});
    // Closing with an edit open counts as saving that edit. The opened drawing has nothing to
    // undo, so the history starts again with this one state.
    states = {ended(now(), true)};
    at = 0;
  }

  // Draws, closes an edit and undoes in another drawing. None of it may reach the one under test,
  // so the model records nothing.
  void visitAnotherDrawing() { run({L"new", L"circle 0,0 1", L"refclose", L"u", L"close"}); }

  void act() {
    switch (below(16)) {
      case 0:
      case 1:
        return draw();
      case 2:
      case 3:
      case 4:
        return edit(below(3));
      case 5:
      case 6:
        return begin();
      case 7:
      case 8:
      case 9:
        return pass();
      case 10:
        return close();
      case 11:
        return undo();
      case 12:
        return redo();
      case 13:
        return moveReference();
      case 14:
        return visitAnotherDrawing();
      default:
        // Saving is kept rare, at one act in 64, because reopening throws away the history that
        // undo and redo need.
        return below(4) ? draw() : save();
    }
  }

  int lastColor = 0;
  bool dialogLocks = true;  // as it was accepted last
};

TEST_F(RandomReferences, KeepEachObjectOnceAndInItsPlace) {
  constexpr int kSteps = 150;
  host.variables.set(L"CECOLOR", std::wstring(L"1,0,1"));
  // Makes one block and references to it that are turned, scaled and mirrored, so that a wrong
  // transform shows up as a wrong place.
  run({L"circle 0,0 1",
       L"block",
       L"part",
       L"0,0",
       L"all",
       L"",
       L"copy last",
       L"",
       L"0,0 200,0",
       L"rotate last",
       L"",
       L"200,0 90",
       L"scale last",
       L"",
       L"200,0 2",
       L"copy last",
       L"",
       L"0,0 200,0",
       L"mirror last",
       L"",
       L"300,0 300,9 yes",
       L"saveas",
       L"part",
       L"",
       L"close",
       L"open",
       L"part",
       L""});
  KxCmColor first;
  first.setRGB(1, 0, 1);
  // The circle went into the block, so space starts empty. It has colour number 1, and draw() goes
  // on from 2.
  states[0].block = {{first.getRGBM(), {}}};
  lastColor = 1;
  for (int i = 0; i < kSteps && !HasFatalFailure(); ++i) {
    act();
    expectModel();
  }
  tellFailure();
}

}  // namespace
