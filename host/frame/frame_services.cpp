#include "host/frame/frame_services.h"

#include <algorithm>

#include "host/applications/applications.h"
#include "host/files/drawing_list.h"
#include "host/files/file_choice.h"
#include "host/files/recovery.h"
#include "host/frame/object_menus.h"
#include "host/frame/pasted_text.h"
#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/table_service.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawings.h"
#include "host/vba/manager.h"
#include "host/view/drawing_view.h"
#include "kstx/message_box.h"
#include "kxbase/status.h"
#include "kxcore/main_frame.h"
#include "kxcore/print.h"
#include "kxcore/system.h"
#include "kxcore/text_editor.h"
#include "kxdb/table.h"
#include "platform/machine/accelerators.h"
#include "platform/machine/call_log.h"
#include "platform/machine/clock.h"
#include "platform/machine/faults.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/machine/transcript.h"
#include "platform/user/input.h"
#include "platform/user/open_windows.h"
#include "platform/user/wait.h"

CVrFrameServices::~CVrFrameServices() = default;

namespace {

constexpr const wchar_t *kAccelerators = L"accelerators of the frame", *kDeferredCall = L"deferred call";

template <typename Callback>
void replace(Callback& present, Callback next, const wchar_t* kind) {
  Ledger& ledger = Machine::current().ledger;
  if (present) ledger.give(kind, present);
  if (next) ledger.take(kind, next);
  present = next;
}

}  // namespace

void FrameServices::setFrameQueryCallback(QueryCallback callback) {
  replace(frameQuery, callback, L"frame callback");
}

void FrameServices::setPushInformationCallback(PushInformationCallback callback) {
  replace(pushInformation, callback, L"push-information callback");
}

KxApDocument* FrameServices::documentOfWindow(HWND window) {
  for (const auto& document : Host::current().documents.all())
    if (const HWND own = document->view.viewWindow(); window == own || IsChild(own, window))
      return document.get();
  return nullptr;
}

void FrameServices::holdFrameUpdates(bool hold) {
  Ledger& ledger = Machine::current().ledger;
  hold ? ledger.take(L"hold on the frame") : ledger.give(L"hold on the frame");
}

int FrameServices::trackPopupMenu(HMENU menu, int x, int y, int, int) { return TrackPopupMenu(menu, x, y); }
CWnd* FrameServices::mainFrame() { return kxedGetKstxFrame(); }

void FrameServices::showCommandLine(bool show, int) { commandLineShown = show; }

void FrameServices::showWindowManager() { chooseOpenDrawing(); }

KxApDocument* FrameServices::inputDocument() const { return Host::current().documents.current(); }
void FrameServices::setInputDocument(KxApDocument* document) {
  Host::current().documents.activateDocument(document, false, false);
}

void FrameServices::setTypingStartsCommands(bool on) {
  Ledger& ledger = Machine::current().ledger;
  on ? ledger.give(L"keys taken from the command line") : ledger.take(L"keys taken from the command line");
}

void FrameServices::setAccelerators(HACCEL table, AcceleratorCommand command) {
  Machine::current().ledger.take(kAccelerators, command);
  accelerated_ = command;
  Machine::current().pump.accelerators = [table, command](const MSG& message) {
    const auto id = acceleratorCommand(table, message);
    return id && command(*id);
  };
}

void FrameServices::releaseAccelerators(HACCEL) {
  Machine::current().ledger.give(kAccelerators, accelerated_);
  Machine::current().pump.accelerators = nullptr;
}

namespace {

// Whether the user goes on from line to line, and doesn't only change one.
bool writesLines() {
  constexpr std::wstring_view kCommands[] = {L"TEXT", L"DTEXT", L"-TEXT"};
  const auto names = std::get<std::wstring>(*Host::current().variables.get(L"CMDNAMES"));
  return std::find(std::begin(kCommands), std::end(kCommands), names) != std::end(kCommands);
}

// The table whose cell is edited; null when none is.
const KxDbTable* editedTable() {
  KxDbObjectId table;
  if (const CVrTextEditor* editor = CVrSystem::instance()->textEditor()) editor->editedTable(table);
  return liveObject<KxDbTable>(table);
}

bool isLastRowEdited(const KxDbTable& table) {
  const auto cell = Host::current().tableService.editedCell();
  if (!cell) return false;
  int first = cell->topRow, last = cell->topRow;
  table.isMergedCell(cell->topRow, cell->leftColumn, &first, &last);
  return table.flowDirection() == KxDbTable::kRowsRunUp ? first == 0 : last == table.numRows() - 1;
}

bool isOneLine() { return Host::current().variables.integer(L"TEXTEDITOR") == 0; }

// Whether Enter leaves what is edited.
bool endsWithEnter() { return editedTable() || (isOneLine() && !writesLines()); }

// In other texts they look for earlier lines behind letters.
bool leadsOutOfCell(std::wstring_view key) { return (key == L"up" || key == L"down") && editedTable(); }

std::wstring shownEdit() {
  const Document* document = Host::current().documents.current();
  return document ? document->view.surface.editLook : std::wstring();
}

// Whether the edit shows just these letters, wherever its caret stands and its lines end.
bool showsOnly(const std::wstring& look, std::wstring_view typed) {
  const auto letters = [](std::wstring_view text) {
    std::wstring all;
    std::copy_if(text.begin(), text.end(), std::back_inserter(all), [](wchar_t c) {
      return std::wstring_view(L" \t\n|~[]").find(c) == std::wstring_view::npos;
    });
    return all;
  };
  return letters(look) == letters(typed);
}

// A person at a terminal reads what the keys do.
std::wstring editPrompt() {
  const KxDbTable* table = editedTable();
  const bool isNewLine = isOneLine() && writesLines();
  const wchar_t* enter = table         ? isLastRowEdited(*table) ? L"Enter = done, Tab = next cell"
                                                                 : L"Enter = cell below, Tab = next cell"
                         : isNewLine   ? L"Enter = end of the line, an empty line ends the text"
                         : isOneLine() ? L"Enter = done"
                                       : L"Enter = next line";
  return text::format(L"Text (%s, Ctrl+D = done, behind letters it only puts them in, Esc = %s): ", enter,
                      isNewLine ? L"drop the line" : L"leave");
}

// A long text fills no screen with what the user doesn't look at.
std::wstring aroundCaret(const std::wstring& look) {
  constexpr int kReach = 20;  // in lines
  const std::size_t caret = std::min(look.find(L'|'), look.size());
  std::size_t from = caret, to = caret;
  for (int i = 0; i <= kReach && from != look.npos && from > 0; ++i) from = look.rfind(L'\n', from - 1);
  for (int i = 0; i <= kReach && to != look.npos; ++i) to = look.find(L'\n', to + 1);
  const bool isCutAbove = from != look.npos && from > 0, isCutBelow = to != look.npos && to + 1 < look.size();
  const std::size_t start = isCutAbove ? from + 1 : 0, end = isCutBelow ? to + 1 : look.size();
  return (isCutAbove ? L"  ...\n" : L"") + look.substr(start, end - start) + (isCutBelow ? L"  ...\n" : L"");
}

// While one stands open that searches the text, its edit goes on.
void closeWindowBeside() { useOpenWindow({L"click", L"cancel"}); }

class EditWait : public Wait {
 public:
  explicit EditWait(std::function<bool()> hasEnded) : hasEnded_(std::move(hasEnded)) {}

  std::wstring name() const override { return L"the edit of a text"; }
  Wanted wanted() const override { return {.isText = true, .takesKey = leadsOutOfCell}; }
  bool isOver() const override { return hasEnded_() || Host::current().commandLine.isCancelling(); }
  bool mayEnd() const override { return true; }
  // The caret doesn't blink away while the machine works.
  bool letsTimePass() const override { return false; }

  void show() override {
    Host& host = Host::current();
    host.automaticSave.step();
    const std::wstring look = shownEdit();
    if (look != std::exchange(shown_, look)) host.machine.transcript.show(Channel::Window, aroundCaret(look));
    if (isPerson()) host.machine.transcript.show(Channel::Prompt, editPrompt());
  }

  // At a terminal all keys go where the prompt says, whatever window beside the text has the focus.
  Taken take(const Step& step) override {
    // The caret has blinked while the user thought, and stands still at his key.
    Machine& machine = Machine::current();
    machine.clock.follow();
    machine.pump.run();
    const bool isEnd = step.verb == L"key" && step.argument == L"ctrl+enter";
    if (isEnd && typesWholeLines(machine.user.typist)) {
      finish();
      return Taken::Yes;
    }
    if (step.verb == kCellStep) {
      goTo(CellInTable::of(step));
      return Taken::Yes;
    }
    if (step.verb == kRowEnd) {
      endRow(CellInTable::of(step));
      return Taken::Yes;
    }
    if (const auto first = std::exchange(rowBegan_, std::nullopt)) {
      goOnBelow(step, *first);
      return Taken::Yes;
    }
    const bool isKey = step.verb == L"key" || step.verb == L"type";
    if (!step.isTyped() && step.verb != L"paste" && !(isKey && isPerson())) return Taken::No;
    if (isPerson()) {
      SetFocus(kdsw_kstxDocWnd());
      machine.pump.run();
      if (step.verb == L"esc") closeWindowBeside();
    }
    use(step);
    return Taken::Yes;
  }

  // As if the user had finished it, so that what he typed is kept.
  void finish() {
    constexpr int kMostTries = 3;  // a field that is left may have its entry refused, and keep the keys
    constexpr int kMostMessages = 3;
    Machine& machine = Machine::current();
    for (int i = 0; i < kMostTries && !hasEnded_(); ++i) {
      if (isAway(machine.user.typist)) machine.user.escapes = kMostMessages;
      closeWindowBeside();
      SetFocus(kdsw_kstxDocWnd());
      machine.input.take({L"key", L"ctrl+ENTER"});
      machine.pump.run();
      machine.user.escapes = 0;
    }
  }

 private:
  static bool isPerson() { return Machine::current().user.typist == Typist::Person; }

  void goTo(const CellInTable& cell) {
    TableService& service = Host::current().tableService;
    const auto edited = service.editedCell();
    if (!edited || CellInTable{edited->topRow, edited->leftColumn} == cell) return;
    finish();
    if (hasEnded_()) service.goOnIn(cell.row, cell.column);
  }

  // The next line says where it goes on. A person who has started a script finds it done.
  void endRow(const CellInTable& first) {
    const auto& script = Machine::current().user.script;
    if (isPerson() && !(script && script->hasWork())) return leaveRow(first);
    rowBegan_ = first;
  }

  // Behind the last row only a line with tabs is another one: there Enter ends the edit.
  void goOnBelow(const Step& step, const CellInTable& first) {
    const bool isLine = step.verb == L"text",
               hasCells = isLine && step.argument.find(L'\t') != step.argument.npos;
    if (hasCells || (isLine && hasRowBelow(*editedTable(), first))) {
      if (!typeRow(step.argument, first)) rowBegan_ = first;
      return;
    }
    Machine::current().user.giveBack(step);
    leaveRow(first);
  }

  // A typed line ends with Enter, as it does everywhere.
  void use(const Step& step) {
    Input& input = Machine::current().input;
    // Who goes on from line to line has written the last one as well.
    const bool isLineOpen = step.verb == L"paste" && writesLines() && !step.argument.ends_with(L'\n');
    if (step.verb == L"paste") return pasteIntoEdit(step.argument + (isLineOpen ? L"\n" : L""));
    if (step.verb != L"text") {
      if (!input.takeTyped(step)) input.take(step);
      return;
    }
    if (editedTable() && step.argument.find(L'\t') != step.argument.npos) {
      typeRow(step.argument);
      return;
    }
    input.type(step.argument);
    if (endsWithEnter()) showMixed(step.argument);
    input.key(VK_RETURN);
    // In a job, the line of the command has the whole text, and the next one another command.
    if (!step.isRest || !writesLines() || !isAway(Machine::current().user.typist)) return;
    Machine::current().pump.run();
    show();
    finish();
  }

  // Another text or cell comes up then, or none: nobody would see what has become of this one when the
  // letters stand beside others.
  void showMixed(const std::wstring& typed) {
    Machine& machine = Machine::current();
    machine.pump.run();
    const std::wstring look = shownEdit();
    if (look == shown_ || showsOnly(look, typed)) return;
    machine.transcript.show(Channel::Window, aroundCaret(look));
    shown_ = look;
  }

  const std::function<bool()> hasEnded_;
  std::wstring shown_;
  std::optional<CellInTable> rowBegan_;  // the first cell of the row of a job that has ended here
};

}  // namespace

// An edit that nobody can end any more is finished for the user.
void FrameServices::runModalInput() {
  Machine& machine = Machine::current();
  const int own = ++modalInputs_;
  const auto isOver = [&] { return modalInputs_ < own; };
  EditWait edit(isOver);
  while (!isOver()) {
    machine.pump.await(edit);
    if (!isOver()) edit.finish();
    if (isOver()) break;
    machine.faults.add(L"the edit of a text can't be ended");
    --modalInputs_;
  }
}

void FrameServices::endModalInput() {
  if (modalInputs_ > 0) --modalInputs_;
}

int FrameServices::messageBox(const wchar_t* caption, const wchar_t* text, UINT style) {
  return KxUiMessageBox(text, caption, style);
}

void FrameServices::loadApplications(KxArray<KxString>& paths) { Host::current().applications.load(paths); }
void FrameServices::unloadApplications(KxArray<KxString>& paths) {
  Host::current().applications.unload(paths);
}

void FrameServices::postDeferredCall(DeferredCall callback, void* data) {
  deferred_.push_back({callback, data});
  Machine::current().ledger.own(kDeferredCall, callback);
}

void FrameServices::runDeferredCalls() {
  while (!deferred_.empty() && !Host::current().commandLine.isCommandActive()) {
    const auto [callback, data] = deferred_.front();
    deferred_.pop_front();
    Machine::current().ledger.disown(kDeferredCall, callback);
    callback(data);
  }
}

void FrameServices::exitApplication() {
  if (Host::current().vba.mayEnd()) Host::current().commandLine.end();
}

void FrameServices::refreshFrame() { Machine::current().calls.add(L"refreshFrame"); }
void FrameServices::updateFrame() { Machine::current().calls.add(L"updateFrame"); }
void FrameServices::afterUndoRedo(KxApDocument* document) {
  Machine::current().calls.add(L"afterUndoRedo", L"%s", document ? document->documentName() : L"");
}
int FrameServices::chooseDrawingFiles(KxArray<KxString>& names, bool& readOnly, int,
                                      const wchar_t* initialName) {
  FileQuestion question{.caption = L"Open drawing", .extension = L".dwg", .offered = initialName};
  const auto file = chooseFile(question);
  if (!file) return RTCAN;
  names.append(*file);
  readOnly = question.readOnly;
  return 0;
}

void FrameServices::showRecoveryPane(bool show) {
  if (!show) return;
  if (!showLeftDrawings()) kxutPrintf(L"No drawings are waiting to be recovered.\n");
  dropLeftDrawings();
}

void FrameServices::showLayoutControl() { Machine::current().calls.add(L"showLayoutControl"); }

CVrObjectMenus* FrameServices::objectMenus() { return &Host::current().part<ObjectMenus>(); }
