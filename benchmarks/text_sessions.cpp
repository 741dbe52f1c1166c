/*
 * Times keys, undo and list commands inside a running edit of a text. One helper opens the editor
 * and does the benchmark's work at the moment the editor asks the user for the next step, so the
 * timed loops run within the editor's own call. Keys go through the machine's input and message
 * pump, while commands and undo are called on the session directly. The benchmarks of numbered
 * text share a second helper that builds the list and selects it before each change.
 */
#include <benchmark/benchmark.h>

#include <functional>

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/text/spell_checker.h"
#include "kxdb/mtext.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/user/input.h"
#include "text/editor/command_numbers.h"
#include "text/editor/find_replace.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/editor/spelling.h"

// What a person waits for who writes in a text of the drawing.

namespace {

std::wstring wordsOfText(std::int64_t length) {
  // The length is a lower bound, as 14 characters are added at a time: 1,000 gives 72 pieces, or
  // 1,008 characters.
  std::wstring contents;
  while (static_cast<std::int64_t>(contents.size()) < length) contents += L"words of text ";
  return contents;
}

// Runs inside an edit of a text, behind its middle.
void duringEdit(const std::wstring& contents, const std::function<void(Machine& machine)>& work,
                bool checksSpelling = false) {
  Host host;
  if (checksSpelling) {
    // The word list has to exist before the checker starts with it.
    host.machine.files.replace(L"C:\\words.txt", "word\n");
    SpellChecker::start(L"C:\\words.txt");
  }
  const Document& document = host.documents.create();
  KxDbMText text;
  text.setTextHeight(2.5);
  text.setWidth(400);
  text.setTextStyle(document.database->textstyle());
  text.setContents(contents);
  KxEdInplaceTextEditor& editor = KxEdInplaceTextEditor::instance();
  bool isWorking = false;
  host.machine.user.more = [&]() -> std::optional<std::wstring> {
    // False only on the first call. If the work itself brings up a message, the user is asked
    // again in the middle of it, and this answers the message instead of starting the work a
    // second time.
    if (std::exchange(isWorking, true)) return L"!click ok";  // a message
    TextEditor& model = *editor.session()->model;
    TextEditorLocation middle(model);
    // Counted from the raw contents, so in the numbered text the format codes count as well.
    middle.setCharOffset(static_cast<int>(contents.size() / 2), TextSide::Start);
    model.setCaret(middle);
    work(host.machine);
    return std::nullopt;
  };
  // The work is done by the time this returns, so the function above may refer to locals.
  editor.editMText(&text, true, false, false);
  // Done here, while the host still exists.
  KxEdInplaceTextEditor::withdraw();
}

void press(Machine& machine, const wchar_t* step) {
  machine.input.take(Step::parse(step));
  // Handles the key before returning, so what it sets off belongs to the time of the key.
  machine.pump.run();
}

void typeInSession(benchmark::State& state) {
  duringEdit(wordsOfText(state.range(0)), [&](Machine& machine) {
    for (auto _ : state) press(machine, L"!key x");
  });
  state.SetComplexityN(state.range(0));
}

void undoInSession(benchmark::State& state) {
  duringEdit(wordsOfText(state.range(0)), [&](Machine& machine) {
    for (auto _ : state) {
      state.PauseTiming();
      // Each undo gets a new \"x\" to take back, so the text has the same length in every pass.
      press(machine, L"!key x");
      state.ResumeTiming();
      KxEdInplaceTextEditor::instance().session()->undo();
    }
  });
  state.SetComplexityN(state.range(0));
}

// All words are different, and none was checked before the key.
void typeAmongNewWords(benchmark::State& state) {
  std::wstring contents;
  for (int i = 0; i < state.range(0); ++i) {
    contents += L"word";
    // Writes i + 26 in base 26 with the lowest digit first: 0 gives \"wordab\", 1 \"wordbb\" and
    // 100 \"wordwe\". Adding 26 makes sure of at least two letters, so none of them is the plain
    // \"word\" of the word list.
    for (int rest = i + 26; rest > 0; rest /= 26) contents += static_cast<wchar_t>(L'a' + rest % 26);
    contents += L' ';
  }
  duringEdit(
      contents,
      [&](Machine& machine) {
        for (auto _ : state) {
          state.PauseTiming();
          checkAllSpelling(*KxEdInplaceTextEditor::instance().session());
          state.ResumeTiming();
          press(machine, L"!key x");
        }
      },
      true);
  state.SetComplexityN(state.range(0));
}

// Each item has ten letters, and "beam" once.
void changeNumberedText(benchmark::State& state, const std::function<void(InplaceSession&)>& change) {
  std::wstring contents = L"\\pxi-3,l3,t3;";
  for (int i = 1; i <= state.range(0); ++i)
    contents += text::format(L"%s%d.\tbeam of %s", i > 1 ? L"\\P" : L"", i, i % 2 ? L"oak" : L"ash");
  duringEdit(contents, [&](Machine&) {
    InplaceSession& session = *KxEdInplaceTextEditor::instance().session();
    for (auto _ : state) {
      // Needed by the changes that work on the selection, and part of the time.
      session.onCommand(TextCommand::SelectAll);
      change(session);
    }
  });
  state.SetComplexityN(state.range(0));
}

void replaceInNumberedText(benchmark::State& state) {
  changeNumberedText(state,
                     [](InplaceSession& session) { session.findReplace->replaceAll(0, L"beam", L"joist"); });
}
void undoReplacedWord(benchmark::State& state) {
  changeNumberedText(state, [&](InplaceSession& session) {
    // The change is called while the clock runs, so it is stopped for the replacing and only the
    // undo is added.
    state.PauseTiming();
    session.findReplace->replaceAll(0, L"beam", L"joist");
    state.ResumeTiming();
    session.undo();
  });
}
void combineItems(benchmark::State& state) {
  changeNumberedText(state,
                     [](InplaceSession& session) { session.onCommand(TextCommand::CombineParagraphs); });
}
void removeFormatOfItems(benchmark::State& state) {
  changeNumberedText(state, [](InplaceSession& session) { session.onCommand(TextCommand::RemoveAllFormat); });
}

BENCHMARK(typeInSession)->Arg(1'000)->Arg(10'000)->Arg(100'000)->Unit(benchmark::kMillisecond)->Complexity();
// A fixed count, since the library would otherwise repeat until the undo alone fills its minimum
// time, with untimed typing in each pass.
BENCHMARK(undoInSession)
    ->Iterations(20)
    ->Arg(1'000)
    ->Arg(10'000)
    ->Arg(100'000)
    ->Unit(benchmark::kMillisecond)
    ->Complexity();

// Once, since then nothing is left to change.
void onceInNumberedText(benchmark::internal::Benchmark* benchmark) {
  // The list has to be built anew for every run, so each size gives a single sample.
  benchmark->Iterations(1)->Arg(200)->Arg(2'000)->Arg(3'200)->Unit(benchmark::kMillisecond)->Complexity();
}
BENCHMARK(replaceInNumberedText)->Apply(onceInNumberedText);
BENCHMARK(undoReplacedWord)->Apply(onceInNumberedText);
BENCHMARK(combineItems)->Apply(onceInNumberedText);
BENCHMARK(removeFormatOfItems)->Apply(onceInNumberedText);

BENCHMARK(typeAmongNewWords)->Arg(100)->Arg(1'000)->Arg(10'000)->Unit(benchmark::kMillisecond)->Complexity();

}  // namespace
