/*
 * Asks for commands in a loop and runs them until the user or end() finishes it. Typed, called,
 * inner and transparent commands have their own ways in, but all meet in call, which opens the
 * undo step, runs the handler and then compares what is held and what variables say with the state
 * before. Around call, objects on the stack tell the reactors and set CMDACTIVE and CMDNAMES; they
 * nest, so each command gives back what the one around it had set.
 */
#include "host/kxcore/command_line.h"

#include <new>

#include "host/applications/thrown.h"
#include "host/clipboard/drag_manager.h"
#include "host/clipboard/own_copies.h"
#include "host/commands/known_commands.h"
#include "host/files/log_file.h"
#include "host/files/recovery.h"
#include "host/frame/status_bar.h"
#include "host/host.h"
#include "host/kxcore/choice.h"
#include "host/kxcore/commands.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/dialog_wish.h"
#include "host/kxcore/document_context.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/editor.h"
#include "host/kxcore/keywords.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/selection.h"
#include "host/kxcore/short_number.h"
#include "host/kxcore/stoppable_work.h"
#include "host/kxcore/undo_step.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/entities/lost_outlines.h"
#include "host/kxdb/file/value_limits.h"
#include "host/view/drawing_view.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxcore/table_editor.h"
#include "kxcore/variables.h"
#include "kxcore/zoom.h"
#include "platform/machine/call_log.h"
#include "platform/machine/clipboard.h"
#include "platform/machine/faults.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "platform/user/yes_or_no.h"
#include "strings/one_of.h"

using namespace KxCommandFlags;

CVrCommandLine::~CVrCommandLine() = default;
CVrCommandRepeater::~CVrCommandRepeater() = default;

namespace {

// What a command may leave at work, or end.
constexpr const wchar_t* kLasting[] = {
    L"database reactor", L"icon",   L"message hook", L"object reactor",
    L"tray item",        L"window", kDropTarget,     kOfferedData,
};
constexpr short kInside = 2;  // of CMDACTIVE: a command runs inside another
// In scripts they take a single line, behind which the next one may also be meant as a text.
constexpr const wchar_t* kWritingTexts[] = {L"TEXT", L"DTEXT", L"-TEXT", L"MTEXT", L"-MTEXT"};

template <typename Names>
bool isOneOf(const HostCommand* command, const Names& names) {
  return command && text::isOneOf(command->global, names);
}

bool isInModelSpace(const Document* document) { return document && document->database->tilemode(); }

// Shows the running command in the variables that tell of it.
class Running {
 public:
  // The old values are copied before the body overwrites them. Both variables have to exist, as
  // the results of get are used unchecked.
  Running(Variables& variables, const std::wstring& name, short active)
      : variables_(variables), active_(*variables.get(L"CMDACTIVE")), names_(*variables.get(L"CMDNAMES")) {
    variables_.set(L"CMDACTIVE", active);
    variables_.set(L"CMDNAMES", name);
  }
  ~Running() {
    variables_.set(L"CMDACTIVE", active_);
    variables_.set(L"CMDNAMES", names_);
  }
  Running(const Running&) = delete;
  Running& operator=(const Running&) = delete;

 private:
  Variables& variables_;
  const DialogWish dialog_{variables_};
  Variables::Value active_;
  Variables::Value names_;
};

// A command may need a drawing, and one of its spaces.
bool hasItsPlace(const HostCommand& command) {
  Document* document = Host::current().documents.current();
  const wchar_t* refusal = nullptr;
  if (!document && !worksWithoutDrawing(command))
    refusal = L"%s needs an open drawing. NEW and OPEN give one.\n";
  else if (command.flags & kOnlyInLayouts && isInModelSpace(document))
    refusal = L"%s only works in a layout. LAYOUT leads there.\n";
  else if (document && command.flags & kNotOnPaper && document->view.surface.views.isOnPaper())
    refusal = L"%s doesn't work on the paper of a layout. MSPACE leads into a viewport.\n";
  if (!refusal) return true;
  kxutPrintf(refusal, command.global);
  Variables& variables = Host::current().variables;
  // CMDNAMES gives the refused command while the throat is emptied. CMDACTIVE is set to the value
  // it has already, so the refusal doesn't count as a command at work.
  const Running refused(variables, command.global, variables.integer(L"CMDACTIVE"));
  kxedEatCommandThroat();
  return false;
}

class RunningHandler {
 public:
  // The handlers form a stack, and its size tells runToItsEnd whether a command is the outermost.
  // The end takes off the last one, whichever it is, so these objects must go in reverse order.
  RunningHandler(std::vector<KxCommandHandler>& all, KxCommandHandler handler) : all_(all) {
    all.push_back(handler);
  }
  ~RunningHandler() { all_.pop_back(); }
  RunningHandler(const RunningHandler&) = delete;
  RunningHandler& operator=(const RunningHandler&) = delete;

 private:
  std::vector<KxCommandHandler>& all_;
};

}  // namespace

// Tells of a command from before it is active until all it changed can still be added to.
class CommandEvents {
 public:
  CommandEvents(Host& host, std::wstring command) : host_(host), command_(std::move(command)) {
    tell(&KxEditorReactor::onCommandStart);
  }
  // Whoever leaves without end(), by an exception or because runToItsEnd gave false, has failed.
  // An exception that got out of a destructor would end the program, so lack of memory is
  // swallowed here.
  ~CommandEvents() {
    if (isOver_) return;
    try {
      tell(&KxEditorReactor::onCommandFail);
    } catch (const std::bad_alloc&) {  // what the command has failed of
    }
  }
  CommandEvents(const CommandEvents&) = delete;
  CommandEvents& operator=(const CommandEvents&) = delete;

  // It was cancelled when its last prompt was.
  void end() {
    // Set before the reactors are told: if one of them throws, the destructor doesn't report a
    // failure on top of the end.
    isOver_ = true;
    // The count of questions has to have changed, because lastStatus may be older than the
    // command. runTyped even sets it to RTCAN beforehand, and a command that asks nothing would
    // otherwise pass for cancelled.
    const bool isCancelled = host_.prompts.asked != askedBefore_ && host_.prompts.lastStatus == RTCAN;
    tell(isCancelled ? &KxEditorReactor::onCommandCancel : &KxEditorReactor::onCommandEnd);
  }

 private:
  void tell(void (KxEditorReactor::*event)(const wchar_t*)) {
    host_.editor.reactors.walk([&](KxEditorReactor* reactor) { (reactor->*event)(command_.c_str()); });
  }

  Host& host_;
  const std::wstring command_;
  const int askedBefore_ = host_.prompts.asked;
  bool isOver_ = false;
};

// Each round brings the surroundings up to date, asks once and runs at most one typed name. end()
// only sets a flag, so the round at work is finished first.
void CommandLine::run() {
  isEnding_ = isCancelling_ = false;
  while (!isEnding_) {
    host_.automaticSave.step();
    host_.machine.transcript.endLine();
    host_.documents.showCurrent();
    tellOfLogFile(host_);
    host_.applicationStatusBar.showTray();
    if (host_.machine.user.typist == Typist::Person) showView();
    auto typed =
        host_.prompts.ask({.what = L"a command",
                           .prompt = L"Command: ",
                           .picks = true,
                           .onPick = [&](const KxGePoint3d& at,
                                         bool hasLeftTable) { host_.selection.chooseAt(at, hasLeftTable); },
                           .mayEnd = true,
                           .takesCommands = false});
    if (typed.status == RTCAN && host_.machine.user.ended()) return tellOfOthersCopy();
    // A cancel with no command at work drops what the user has chosen.
    if (typed.status == RTCAN) host_.selection.choice().clear();
    if (typed.status == RTCAN || typed.picked) continue;
    typed.text = halfWidth(typed.text);
    if (typed.status == RTNORM && isSpareAnswer(typed.text)) {
      host_.machine.pump.passOver(typed.text);
      continue;
    }
    User& user = host_.machine.user;
    // An answer without text means the last command again, but not where the user is that of a
    // job.
    if (typed.status != RTNORM && user.isOfJob()) continue;
    // What a script has typed last is repeated behind it, and not the command that went on with it.
    const bool isResume = text::equalNoCase(typed.text, L"RESUME");
    if (typed.status == RTNORM && !isResume && isKnown(typed.text)) last_ = typed.text;
    // Only known names get into last_. After SETVAR and a mistyped SETVRA, an empty answer still
    // repeats SETVAR.
    const std::wstring name = typed.status == RTNORM ? typed.text : last_;
    // Cleared so that the test after the command sees only its own failure; the earlier one is
    // added again at the end of the round.
    const bool hadFailed = std::exchange(user.hasFailed, false);
    if (!name.empty()) runTyped(name);
    tellOfOthersCopy();
    // It may have been meant for this command.
    if (user.hasFailed && user.rest()) host_.prompts.dropRestOfLine();
    user.hasFailed |= hadFailed;
  }
  host_.machine.pump.leave();
}

// Names of variables count too, since find turns them into a call of SETVAR.
bool CommandLine::isKnown(const std::wstring& name) const {
  return host_.commands.find(name) || kxedHasVar(name.c_str());
}

// With more behind it, it is a command that nobody knows.
bool CommandLine::isSpareAnswer(const std::wstring& typed) const {
  const User& user = host_.machine.user;
  return text::trim(user.rest().value_or(L"")).empty() && !isKnown(typed) && user.isSpareAnswer(typed) &&
         !isOneOf(host_.commands.find(last_), kWritingTexts);
}

bool CommandLine::isFarewell(std::wstring_view line) const {
  line = text::trim(line, User::kBlanks);
  // Without a blank the search gives npos, which min cuts down to the length; the answer is then
  // empty instead of substr throwing.
  const std::size_t end = std::min(line.find_first_of(User::kBlanks), line.size());
  const HostCommand* command = host_.commands.find(halfWidth(std::wstring(line.substr(0, end))));
  const std::wstring_view answer = text::trim(line.substr(end), User::kBlanks);
  return command && command->global == L"QUIT" && (answer.empty() || yesOrNo(answer));
}

// A person at a terminal has no picture that would show him where he is.
void CommandLine::showView() {
  Document* document = host_.documents.current();
  KxGsView* view = document ? document->view.surface.gsView() : nullptr;
  if (!view) return;
  KxGePoint3d lowerLeft, upperRight;
  kxedGetCurExtents(view, lowerLeft, upperRight);
  // Two corners describe the part only when it is seen flat from above, at one height. Otherwise
  // height and target have to do.
  const std::wstring part =
      view->isPerspective() || lowerLeft.z != upperRight.z
          ? text::format(L"The view is %s units high, around %s,%s,%s.\n", shortNumber(view->fieldHeight()),
                         shortNumber(view->target().x), shortNumber(view->target().y),
                         shortNumber(view->target().z))
          : text::format(L"The view shows %s,%s to %s,%s.\n", shortNumber(lowerLeft.x),
                         shortNumber(lowerLeft.y), shortNumber(upperRight.x), shortNumber(upperRight.y));
  const bool isSameDrawing = std::exchange(viewedDrawing_, document->name) == document->name;
  // The exchange stands first so that the new part is remembered in any case. After a change of
  // drawing it is kept without a word, and only a later change within that drawing is printed.
  if (std::exchange(view_, part) != part && isSameDrawing) kxutPrintf(L"%s", part);
}

void CommandLine::end() {
  isEnding_ = true;
  // With a command active this stays false, and only the user's own cancel, seen in isCancelling,
  // counts.
  isCancelling_ = !isCommandActive();
}

bool CommandLine::isCommandActive() const { return host_.variables.integer(L"CMDACTIVE") != 0; }

bool CommandLine::isInsideAnother() const { return host_.variables.integer(L"CMDACTIVE") & kInside; }

bool CommandLine::isCancelling() const {
  return isCancelling_ || (isCommandActive() && host_.machine.user.sent.isCancelling());
}

void CommandLine::discardPendingInput(int) { host_.machine.user.dropRest(); }

void CommandLine::resumeCommand() { host_.machine.calls.add(L"resumeCommand"); }

// A repeated command goes on until the user cancels it; one that asks nothing runs once.
void CommandLine::runTyped(const std::wstring& name) {
  if (Document* document = host_.documents.current()) document->context.typed.add(name);
  // The wish to repeat holds for one typed name and is used up here, before the command can set it
  // for the next.
  const bool repeats = std::exchange(repeatsNext_, false);
  do {
    // A command that asks nothing leaves this as it is, which ends the loop after one round. An
    // unknown name, a stop by the user or a failure ends it the same way.
    host_.prompts.lastStatus = RTCAN;
    runCommand(name, starter());
  } while (repeats && host_.prompts.lastStatus != RTCAN);
}

// Runs a command by name, with the refusals first: an unknown name or a wrong place ends it before
// any reactor hears of it.
void CommandLine::runCommand(std::wstring_view name, StartedBy by) {
  const HostCommand* command = find(name);
  if (!command) return;
  if (!hasItsPlace(*command)) return;
  noteCopying(command->global);
  if (Document* document = host_.documents.current(); document && !isCommandActive())
    host_.machine.pump.notify(document->view.viewWindow(), kBeforeCommandMessage, 0, 0);
  {
    // Made first, while CMDACTIVE still tells of the surroundings, and gone last, after the
    // reactors have heard of the end. A command called by an application leaves the choice alone.
    const ChoiceForCommand choice(command->flags, !isCommandActive() && by != StartedBy::Application);
    CommandEvents events(host_, command->global);
    const Running running(host_.variables, command->global, static_cast<short>(by));
    call(*command, events);
  }
  // The block has put CMDACTIVE back by now. Inside another command it isn't 0, and the cancelling
  // goes on for the outer one.
  if (!isCommandActive()) isCancelling_ = false;
}

// For a command that the caller has already found: neither its place nor the user's choice is
// looked at. CMDACTIVE keeps its value, and CMDNAMES shows the inner name alone until the end.
void CommandLine::runInside(const HostCommand& command) {
  CommandEvents events(host_, command.global);
  const Running running(host_.variables, command.global, host_.variables.integer(L"CMDACTIVE"));
  call(command, events);
}

void CommandLine::runTransparently(std::wstring_view name) {
  const HostCommand* command = find(name);
  if (!command) return;
  if (!(command->flags & kTransparent)) {
    kxutComplain(L"%s can't run inside another command.\n", command->global);
    return;
  }
  if (!hasItsPlace(*command)) return;
  // A copy, because Running overwrites the variable and the name is needed again for the message
  // at the end.
  const std::wstring outer = std::get<std::wstring>(*host_.variables.get(L"CMDNAMES"));
  // The bits of the outer command stay and the one for inside is added: 1 becomes 3, with the bits
  // of the starter on top.
  const short active = host_.variables.integer(L"CMDACTIVE") | kInside | static_cast<short>(starter());
  {
    const ChoiceForCommand choice(command->flags, false);
    CommandEvents events(host_, command->global);
    const Running running(host_.variables, outer + L"'" + command->global, active);
    call(*command, events);
  }
  host_.machine.transcript.endLine();
  kxutPrintf(L"Resuming %s command.\n", outer);
}

// A script at work comes before whatever startedBy says, also for lines that kxedCommandS types.
StartedBy CommandLine::starter() const { return host_.machine.user.script ? StartedBy::Script : startedBy; }

// Commands come before variables of the same name. The name of a variable leads to SETVAR, which
// is told through kxedSetLastVar which one was meant. Null comes back only after the complaint has
// been made, so callers just return.
const HostCommand* CommandLine::find(std::wstring_view name) {
  if (name.starts_with(L'\'')) name.remove_prefix(1);
  host_.variables.isLastTyped = false;
  const HostCommand* command = host_.commands.find(name);
  if (command) return command;
  if (kxedHasVar(std::wstring(name).c_str())) command = host_.commands.find(L"SETVAR");
  if (command) {
    kxedSetLastVar(std::wstring(name).c_str(), true);
    return command;
  }
  kxutComplain(L"Unknown command \"%s\". HELP lists the commands.\n", name);
  return nullptr;
}

// Where the command at work has changed the drawing that the user has in front of him.
static const wchar_t* toldOfWayBack() {
  // Asks the journal for the step at work, so it tells something only while the UndoStep in call
  // is still open.
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  const Journal::Step* work = drawing ? drawing->state().journal.stepAtWork() : nullptr;
  return work && !work->isEmpty() ? L" U takes back what it has done." : L"";
}

// False when the user has stopped it, or when it has failed in a program of his own.
bool CommandLine::runToItsEnd(const HostCommand& command) {
  try {
    command.handler();
    KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
    // Only the outermost command is checked, when everything that inner ones did is there too. Its
    // work is dropped as a whole, yet it counts as ended and not as failed.
    if (running_.size() == 1 && drawing && hasMadeEndlessNumbers(*drawing)) {
      drawing->state().journal.dropWork();
      kxutComplain(L"The numbers of the result would be too large.\n");
    }
    if (running_.size() == 1 && drawing) tellOfLostOutlines(*drawing);
    return true;
  } catch (const StoppedByUser&) {
    if (KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase())
      drawing->state().journal.dropWork();
    // Ends the loop in runTyped, so that a repeated command doesn't start again after a stop.
    host_.prompts.lastStatus = RTCAN;
    kxutComplain(L"%s was stopped, and has changed nothing.\n", command.global);
    return false;
  } catch (const std::bad_alloc&) {
    // Left to call, which reports it once the undo step is closed. Without this clause the next
    // one would take it for a failure of the handler's program.
    throw;
  } catch (...) {
    // Only what a handler from a loaded program throws becomes a message; anything from another
    // handler goes on to the callers.
    if (!host_.machine.ledger.isOfProgram(command.handler)) throw;
    host_.prompts.lastStatus = RTCAN;
    kxutComplain(L"%s has failed: %s.%s\n", command.global, text::fromUtf8(describeThrown()),
                 toldOfWayBack());
    return false;
  }
}

void CommandLine::call(const HostCommand& command, CommandEvents& events) {
  const std::wstring name = command.global;
  // Counts and variables are taken before the step opens, so the comparison at the end covers all
  // that happens in between.
  Ledger::Counts before = host_.machine.ledger.counts();
  std::vector<std::optional<Variables::Value>> kept;
  for (const std::wstring& variable : keptVariables) kept.push_back(host_.variables.get(variable));

  const wchar_t* wayBack = L"";
  try {
    const UndoStep step(kxdbHostApplicationServices()->workingDatabase(), name,
                        command.flags & kNoOwnStep ? UndoStep::Kind::Joining : UndoStep::Kind::Own);
    const RunningHandler running(running_, command.handler);
    try {
      if (runToItsEnd(command)) events.end();
    } catch (const std::bad_alloc&) {
      // Asked here because the step is still open; in the outer catch it is already closed, and
      // the hint about U would be missing.
      wayBack = toldOfWayBack();
      throw;
    }
  } catch (const std::bad_alloc&) {
    kxedAlert(text::format(L"There is not enough memory for %s.%s", name, wayBack).c_str());
    kxedEatCommandThroat();
  }

  // For these kinds the present count becomes the one to compare with, so nothing of them is taken
  // for left behind.
  for (const wchar_t* kind : kLasting) before[kind] = host_.machine.ledger.count(kind);
  // What was begun earlier may end meanwhile: what another command below it shows, or a timer that has run.
  for (auto& [kind, held] : before) held = std::clamp(host_.machine.ledger.count(kind), 0L, held);
  const std::wstring held = host_.machine.ledger.heldSince(before);
  if (tellsOfLeaks && !held.empty())
    host_.machine.faults.add(text::format(L"%s left behind: %s", name, held));
  for (std::size_t i = 0; i < kept.size(); ++i)
    if (host_.variables.get(keptVariables[i]) != kept[i])
      host_.machine.faults.add(text::format(L"%s left %s changed", name, keptVariables[i]));
}
