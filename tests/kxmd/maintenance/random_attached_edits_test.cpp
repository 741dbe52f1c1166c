/*
 * Runs random edits of attached drawings and compares the open drawing and the files on disk with
 * a model after each step. Each act sends commands to the host and makes the same change to the
 * model. What undo and redo bring back is in AttachedState; files, edits and savings stand outside
 * that history, because undoing a save in the drawing does not by itself rewrite the file. Circles
 * are told apart by radius alone, so a radius is never given out again, even after an undo.
 */
#include <algorithm>
#include <set>

#include "host/kxcore/choice.h"
#include "host/kxcore/document_context.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/references/reference_edit.h"
#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "kxdb/layer.h"
#include "tests/support/memory_limit.h"
#include "tests/support/random_history.h"

namespace {

using Circles = std::set<int>;  // by their radii, of which none is used twice

Circles circlesIn(KxDbObjectId owner) {
  Circles found;
  for (const KxDbObjectId& id : KxDbObjectPointer<KxDbBlockTableRecord>(owner)->entityIds())
    if (const auto* circle = liveObject<KxDbCircle>(id)) found.insert(static_cast<int>(circle->radius()));
  return found;
}

struct AttachedState {
  Circles space;
  // 0 means that no edit is open; otherwise the edit is edits[edit - 1].
  std::size_t edit = 0;  // counted from 1
  bool isLocked = false;
};

// A drawing that shows others, beside a model of what should be in them and in their files.
class RandomAttachedEdits : public RandomHistory<AttachedState> {
 protected:
  static constexpr const wchar_t* kFiles[] = {L"eye", L"nose", L"ear"};

  struct Edit {
    std::size_t file;
    Circles begun, own;  // what there was of it, and all that it has ever held
  };
  // Lets a discard restore the file: before is what the file held just ahead of this save.
  struct Saving {
    std::size_t edit, file;
    Circles before;
    bool isOld = false;  // the file was read again since
  };

  RandomAttachedEdits() {
    for (std::size_t i = 0; i < std::size(kFiles); ++i) {
      // The files start with one circle each, of radius 1, 2 and 3, and are attached 10,000 apart
      // so that their circles cannot meet.
      files.push_back({++last});
      run({text::format(L"circle 0,0 %d", last), std::wstring(L"saveas ") + kFiles[i], L"", L"close",
           L"new"});
    }
    for (std::size_t i = 0; i < std::size(kFiles); ++i)
      run({text::format(L"xattach %s", kFiles[i]), L"", text::format(L"%d,0", 10'000 * i)});
  }

  // Points into a vector that begin() extends, so it must be asked for again rather than kept.
  Edit* edit() { return now().edit ? &edits[now().edit - 1] : nullptr; }

  void begin() {
    const auto file = static_cast<std::size_t>(below(std::size(kFiles)));
    // With an edit open, or a file without a circle to pick, there is nothing to begin.
    if (edit() || files[file].empty()) return run({L"regen"});
    // Picks the point where the smallest circle crosses the axis: file 1 with radius 2 is picked
    // at 10002,0.
    run({text::format(L"-refedit %d,0", 10'000 * file + static_cast<std::size_t>(*files[file].begin())),
         L"ok", L"", L""});
    edits.push_back({file, files[file], files[file]});
    AttachedState next = now();
    next.edit = edits.size();
    next.space.insert(files[file].begin(), files[file].end());
    change(next);
  }

  void draw() {
    run({text::format(L"circle %d,0 %d", edit() ? 10'000 * edit()->file : 90'000, ++last)});
    AttachedState next = now();
    next.space.insert(last);
    change(next);
  }

  void erase() {
    std::vector<KxDbObjectId> circles;
    for (const KxDbObjectId& id : KxDbObjectPointer<KxDbBlockTableRecord>(open().modelSpaceId())->entityIds())
      if (liveObject<KxDbCircle>(id)) circles.push_back(id);
    if (circles.empty()) return draw();
    const KxDbObjectId one = circles[static_cast<std::size_t>(below(circles.size()))];
    AttachedState next = now();
    next.space.erase(static_cast<int>(liveObject<KxDbCircle>(one)->radius()));
    host.documents.current()->context.choice.set({one});
    run({L"erase"});
    // Objects may refuse to be erased while the layer is locked or an edit is open, so the model
    // follows what really happened. In all other cases a refusal is a failure.
    if (one.isErased()) change(next);
    EXPECT_TRUE(one.isErased() || now().isLocked || edit()) << log;
  }

  void save() {
    if (!edit()) return run({L"refclose"});
    run({L"refclose save", L"!click ok"});
    Circles held;
    AttachedState next = now();
    split(next, held);
    // An edit can be saved twice when the first save was undone. The file then has to be written
    // even if the edit is back to what it began with, since the first save changed it.
    const bool wasSaved = std::any_of(savings.begin(), savings.end(),
                                      [&](const Saving& saving) { return saving.edit == now().edit; });
    if (wasSaved || held != edit()->begun) {
      Circles& file = files[edit()->file];
      savings.push_back({now().edit, edit()->file, file});
      // Only what this edit ever held is replaced; circles from other edits stay. If it first
      // saved {1, 4} and after an undo holds {1, 5}, then 1 and 4 go out and 1 and 5 come in.
      for (const int circle : edit()->own) file.erase(circle);
      file.insert(held.begin(), held.end());
      edit()->own.insert(held.begin(), held.end());
    }
    // Comes last, because edit() reads the current state and finds nothing once this is 0.
    next.edit = 0;
    change(next);
  }

  // Takes what belongs to the edit out of the drawing.
  void split(AttachedState& state, Circles& held) {
    const AttachedState before = outside();
    std::set_difference(state.space.begin(), state.space.end(), before.space.begin(), before.space.end(),
                        std::inserter(held, held.end()));
    for (const int circle : held) state.space.erase(circle);
  }
  // As the drawing was when the edit began.
  const AttachedState& outside() {
    // Goes back to the last state before the edit. An edit must be open: without one the number is
    // 0, which the earliest states share, and the walk would not stop.
    std::size_t start = at;
    while (states[start].edit == now().edit) --start;
    return states[start];
  }

  void discard() {
    if (!edit()) return run({L"refclose"});
    run({L"refclose discard", L"!click ok"});
    // Needs the edit still open in the model, so it runs before the change.
    takeBackFromFile();
    Circles held;
    AttachedState next = now();
    split(next, held);
    next.edit = 0;
    change(next);
  }
  // Undoes in the file what an undone save left there. A file {1} saved as {1, 4} becomes {1}
  // again when the save is undone and the edit discarded. If the file was read again after that
  // save, it keeps {1, 4}.
  void takeBackFromFile() {
    const auto first = std::find_if(savings.begin(), savings.end(),
                                    [&](const Saving& saving) { return saving.edit == now().edit; });
    const auto isOfFile = [&](const Saving& saving) { return saving.file == edit()->file; };
    if (first == savings.end() || std::any_of(first, savings.end(), [&](const Saving& saving) {
          return isOfFile(saving) && saving.isOld;
        }))
      return;
    files[edit()->file] = first->before;
    // The later savings of this file go too, as what they recorded builds on the one taken back.
    savings.erase(std::remove_if(first, savings.end(), isOfFile), savings.end());
    edit()->own = edit()->begun;
  }

  // Plays in one act the sequence that random choice would seldom hit: save, undo the save, then
  // discard.
  void thinkBetterOfIt() {
    if (!edit()) return begin();
    draw();
    save();
    undo();
    discard();
    readAgain();
  }

  void readAgain() {
    run({L"externalreferences *"});
    for (Saving& saving : savings) saving.isOld = true;
  }

  void lock() {
    AttachedState next = now();
    next.isLocked = !next.isLocked;
    run({next.isLocked ? L"-layer lock 0" : L"-layer unlock 0", L""});
    change(next);
  }

  void act() {
    switch (below(std::size_t{16})) {
      case 0:
      case 1:
      case 2:
        return begin();
      case 3:
      case 4:
        return draw();
      case 5:
        return erase();
      case 6:
      case 7:
        return save();
      case 8:
        return discard();
      case 9:
      case 10:
        return undo();
      case 11:
        return thinkBetterOfIt();
      case 12:
        return redo();
      case 13:
      case 14:
        return readAgain();
      default:
        return lock();
    }
  }

  void check() {
    ASSERT_EQ(referenceEditOf(open()) != nullptr, edit() != nullptr) << text::toUtf8(log);
    ASSERT_EQ(circlesIn(open().modelSpaceId()), now().space) << text::toUtf8(log);
    for (std::size_t i = 0; i < std::size(kFiles); ++i) {
      // Reads the file from disk into a database of its own, so that the check does not rest on
      // what the host holds in memory.
      KxDbDatabase file(false);
      ASSERT_EQ(file.readDwgFile((std::wstring(L"C:\\") + kFiles[i] + L".dwg").c_str()), Kstx::eOk);
      ASSERT_EQ(circlesIn(file.modelSpaceId()), files[i]) << text::toUtf8(kFiles[i] + (L"\n" + log));
    }
  }

  std::vector<Circles> files;
  std::vector<Edit> edits;
  std::vector<Saving> savings;
  int last = 0;
};

TEST_F(RandomAttachedEdits, LoseNothing) {
  constexpr int kSteps = 120;
  const MemoryLimit limit(2000);
  open().state().journal.discard();  // what was attached stays so
  // A failed ASSERT in check() only leaves check(), so the loop has to ask for it.
  for (int i = 0; i < kSteps && !HasFatalFailure(); ++i) {
    act();
    check();
  }
  tellFailure();
}

}  // namespace
