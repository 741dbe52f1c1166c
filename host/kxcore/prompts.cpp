/*
 * Asks the user for keywords, texts, numbers, distances, angles and points. The functions for
 * commands describe a Question and pass it to keyword(), string() or value(), which repeat ask()
 * until an answer fits; askOnce() waits on the pump with a QuestionWait that turns steps and
 * picked points into one answer. Flags and keywords set by initGet() hold for a single question.
 * Parsers return an empty text when they have taken the answer, or else the complaint that is
 * shown before asking again.
 */
#include "host/kxcore/prompts.h"

#include <algorithm>
#include <cerrno>
#include <cmath>
#include <cwchar>
#include <limits>
#include <optional>

#include "host/host.h"
#include "host/kxcore/angles.h"
#include "host/kxcore/choice.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/first_word.h"
#include "host/kxcore/lasting_prompt.h"
#include "host/kxcore/scripts.h"
#include "host/kxcore/selection.h"
#include "host/kxcore/short_number.h"
#include "host/kxcore/system.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/user_axes.h"
#include "host/view/point_snap.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxcore/table_editor.h"
#include "kxcore/units.h"
#include "kxdb/database.h"
#include "kxdb/services.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/machine/transcript.h"
#include "platform/user/input.h"
#include "platform/user/wait.h"
#include "strings/one_of.h"

// Clears flags and keywords when the question is over, on every way out, so that what initGet()
// set for one question can't leak into the next. It must live as long as the loop that reads them.
class Prompts::Rules {
 public:
  explicit Rules(Prompts& prompts) : prompts_(prompts) {}
  ~Rules() { prompts_.initGet(0, nullptr); }
  Rules(const Rules&) = delete;
  Rules& operator=(const Rules&) = delete;

 private:
  Prompts& prompts_;
};

void Prompts::initGet(int flags, const wchar_t* keywords) {
  flags_ = flags;
  keywords_ = Keywords(keywords ? keywords : L"");
}

// An answer with a leading apostrophe is a command to run in between: "'ZOOM" runs "ZOOM", then
// the same question is asked again. Other answers, and questions that don't take commands, return
// at once.
Prompts::Answer Prompts::ask(const Question& question) {
  for (;;) {
    Answer answer = askOnce(question);
    lastStatus = answer.status;
    // Reset with each question; keyword() sets it again afterwards, and kxedEatCommandThroat()
    // reads it.
    hasUnknownKeyword = false;
    ++asked;
    if (!question.takesCommands || answer.status != RTNORM || !answer.text.starts_with(L'\'')) return answer;
    // The command in between may ask questions of its own, whose Rules clear both fields. Copies
    // bring the rules of the outer question back.
    const int flags = flags_;
    const Keywords keywords = keywords_;
    Host::current().commandLine.runTransparently(answer.text.substr(1));
    flags_ = flags;
    keywords_ = keywords;
  }
}

namespace {
bool isTableEdited() {
  const CVrTableEditor* editor = Host::current().system.tableEditor();
  // There may be no table editor at all, which counts as nothing being edited.
  return editor && editor->isEditing();
}

bool movesChoice(std::wstring_view key) {
  constexpr std::wstring_view kKeys[] = {L"ctrl+left", L"ctrl+right", L"ctrl+up", L"ctrl+down"};
  return std::find(std::begin(kKeys), std::end(kKeys), key) != std::end(kKeys);
}

std::wstring promptOf(const Prompts::Question& question) { return question.prompt ? question.prompt : L""; }

// Where a command is asked for, keys go to a table whose cells are chosen, and move what is chosen.
bool takesKey(std::wstring_view key) {
  return isTableEdited() || (movesChoice(key) && !Host::current().selection.choice().forCommand().empty());
}

// With its height where that isn't the one that points without a height have.
std::wstring written(const KxGePoint3d& picked) {
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  // Heights are compared as written, so a difference that the short form doesn't show isn't
  // written either. Without a drawing the height is always added.
  const std::wstring height = shortNumber(picked.z);
  const std::wstring place = shortNumber(picked.x) + L"," + shortNumber(picked.y);
  return drawing && height == shortNumber(elevationInWork(*drawing)) ? place : place + L"," + height;
}
}  // namespace

// One asking of a question. It ends when a point is picked, a step is taken as the answer, or the
// command line is cancelling, in which case both results stay empty. It holds references to the
// question, so it must not outlive askOnce().
class Prompts::QuestionWait : public Wait {
 public:
  QuestionWait(const Prompts& prompts, const Question& question)
      : prompts_(prompts),
        question_(question),
        points_(
            Host::current().system.input,
            [this](const KxGePoint3d& point, bool isPicked) {
              // The input also reports points that aren't picked; those don't answer anything.
              if (isPicked) pick(point);
            },
            question.drags) {
    if (!question.isQuiet) prompt_.emplace(promptOf(question));
  }

  // In user coordinates, as pick() converts it.
  std::optional<KxGePoint3d> picked;
  std::optional<Step> answer;

  std::wstring name() const override {
    return text::format(L"the prompt for %s \"%s\"", question_.what, promptOf(question_));
  }
  Wanted wanted() const override {
    // Where a question may end without an answer, typed text is taken as commands, and keys may go
    // to a table or to the chosen objects. Elsewhere text is typed for this prompt, and no key is
    // passed on.
    return {
        .takes = question_.mayEnd ? Wanted::Takes::Commands : Wanted::Takes::TypedForHim,
        .asksText = question_.spaces,
        .takesKey = [this](std::wstring_view key) { return question_.mayEnd && takesKey(key); },
        .completions = [this](std::wstring_view begun) { return prompts_.completions(question_, begun); }};
  }
  bool isOver() const override { return picked || answer || Host::current().commandLine.isCancelling(); }
  void show() override {
    if (prompt_) prompt_->show();
  }
  bool mayEnd() const override { return question_.mayEnd; }

  Taken take(const Step& given) override {
    // Remembered before the step is carried out, because the step itself may end the editing;
    // pick() compares the two states.
    wasInTable_ = isTableEdited();
    // Input has three possible receivers: a table being edited, a field with the focus, or the
    // command line. A table comes into question only where the question may end.
    const bool isForTable = question_.mayEnd && wasInTable_;
    const bool isForLine = !isForTable && !hasFieldWithFocus();
    // Enter on the command line is answered here as an empty line, before the general handling
    // below.
    if (question_.mayEnd && isForLine && given.isEnter()) {
      answer = Step{L"enter"};
      return Taken::Yes;
    }
    // This verb needs a field or a table to type into, so it is refused when only the command line
    // would get it.
    if (given.verb == L"type" && isForLine) return Taken::Refused;
    // Esc leaves the editing of the table first, and doesn't answer the prompt with a cancel.
    if (given.verb == L"esc" && isForTable)
      return Machine::current().input.takeTyped(given) ? Taken::Yes : Taken::No;
    if (given.verb == L"pick" && question_.picks) {
      // The point doesn't come back as a result: it arrives through the callback of points_, and
      // picked shows whether there was one.
      pickPoint(given.argument);
      return picked ? Taken::Yes : Taken::Refused;
    }
    // Also ends a text that is asked for line by line.
    const bool isTextEnd = question_.spaces && given.verb == L"key" && given.argument == L"ctrl+enter";
    // Where no command is expected, the step is first translated into an answer. Ctrl+Enter on a
    // text with blanks counts as Enter.
    const Step step = isTextEnd ? Step{L"enter"} : question_.mayEnd ? given : asAnswer(given);
    // What is neither typed nor a status isn't for this prompt and is left to others.
    if (!step.isTyped() && step.verb != L"status") return Taken::No;
    answer = step;
    return Taken::Yes;
  }

 private:
  void pick(const KxGePoint3d& point) {
    // Only the first point counts, and only if the question wants one.
    if (!question_.picks || picked) return;
    // Snapping works on the point as it came in, and the result is then converted to user
    // coordinates.
    picked = kxdbWcs2Ucs(question_.snaps ? snapped(point) : point);
    if (!question_.isQuiet) Machine::current().transcript.show(Channel::Typed, written(*picked) + L"\n");
    // The second argument is true when the pick ended the editing of a table, that is, when a
    // table was being edited before the step and no longer is.
    if (question_.onPick) question_.onPick(*picked, wasInTable_ && !isTableEdited());
  }

  const Prompts& prompts_;
  const Question& question_;
  std::optional<LastingPrompt> prompt_;
  bool wasInTable_ = false;  // before the last step
  // Declared last, so that it is made after, and destroyed before, the members that its callback
  // uses.
  const PointInput points_;
};

// Turns what the wait ended with into a status: a picked point gives RTNORM with an empty text, a
// cancel RTCAN, an empty line RTNONE, and any other text RTNORM.
Prompts::Answer Prompts::askOnce(const Question& question) {
  QuestionWait wait(*this, question);
  Machine& machine = Machine::current();
  machine.pump.await(wait);
  if (wait.picked) return {RTNORM, L"", wait.picked};
  const std::optional<Step>& step = wait.answer;
  // A question that may end without an answer does so silently; others show that they were
  // cancelled.
  if (!step && question.mayEnd) return {RTCAN, L""};
  if (!step || step->verb == L"esc") {
    machine.transcript.show(Channel::Typed, kCancelled);
    return {RTCAN, L""};
  }
  // A status step carries the number to return: the argument "7" gives the status 7, with no text.
  if (step->verb == L"status")
    return {static_cast<int>(std::wcstol(step->argument.c_str(), nullptr, 10)), L""};
  // Only a question that allows blanks gets the whole line. Others get the first name or the first
  // word.
  const std::wstring typed = question.spaces   ? step->argument
                             : question.quotes ? firstNameOf(step->argument)
                                               : firstWordOf(step->argument);
  machine.transcript.show(step->byScript ? Channel::Script : Channel::Typed, typed + L"\n");
  return {typed.empty() ? RTNONE : RTNORM, typed};
}

std::optional<std::wstring> Prompts::keywordIn(std::wstring_view typed, const wchar_t* prompt) const {
  // The width is narrowed first, so that the shown word or its letter can be recognised; then a
  // shown word becomes its letter, and the letter is matched with the keywords. At "[高度(H)]" both
  // "高度" and a wide "Ｈ" reach the keywords as "H".
  return keywords_.match(letterOfOption(prompt ? prompt : L"", halfWidth(typed)));
}

// An empty line that was written behind a wrong answer didn't mean what Enter stands for here.
Prompts::Answer Prompts::askAgain(const Question& question) {
  const Answer answer = ask(question);
  // A "<" in the prompt is taken as the start of a default value, as in "<10>", which Enter would
  // accept.
  const bool offersOwn = promptOf(question).find(L'<') != std::wstring::npos;
  if (answer.status != RTNONE || !offersOwn || !Machine::current().user.isUnseen()) return answer;
  Machine::current().transcript.show(Channel::Typed, kCancelled);
  // ask() has already stored RTNONE, so the status must be corrected here as well.
  lastStatus = RTCAN;
  return {RTCAN, L""};
}

Prompts::Answer Prompts::keyword(const wchar_t* prompt) {
  // Keeps flags and keywords valid through all repetitions and clears them at the return.
  const Rules rules(*this);
  // Where any text is accepted it may be a name in quotes, so it is read as a name and not only up
  // to the first blank.
  const Question question{.what = L"a keyword", .prompt = prompt, .quotes = (flags_ & RSG_OTHER) != 0};
  for (bool isAgain = false;; isAgain = true) {
    Answer answer = isAgain ? askAgain(question) : ask(question);
    // Enter is no answer here; the question is asked again without dropping the rest of the line.
    if (answer.status == RTNONE && (flags_ & RSG_NONULL)) {
      kxedComplain(L"An option keyword is required.\n");
      continue;
    }
    // A cancel, an allowed empty line or a status of a step goes to the caller as it is.
    if (answer.status != RTNORM) return answer;
    if (const auto global = keywordIn(answer.text, prompt)) return {RTNORM, *global};
    // A text that is no keyword is handed over as typed, and the flag tells later that the last
    // answer was such a text.
    if (flags_ & RSG_OTHER) {
      hasUnknownKeyword = true;
      return answer;
    }
    refuse(L"Invalid option keyword.");
  }
}

Prompts::Answer Prompts::string(const wchar_t* prompt, bool spaces) {
  const Rules rules(*this);
  // A leading apostrophe is part of the text here and doesn't start a command.
  Answer answer = ask({.what = L"text", .prompt = prompt, .spaces = spaces, .takesCommands = false});
  // An empty text is a valid answer, so Enter doesn't count as no answer.
  if (answer.status == RTNONE) answer.status = RTNORM;
  return answer;
}

// Tries an answer as a keyword first, then with the parser, and last as arbitrary text if the
// flags allow it. A keyword thus wins over a number that is written the same way. The caller's
// result is written by the parser alone.
int Prompts::value(const Question& question, const Parser& parser) {
  const Rules rules(*this);
  for (bool isAgain = false;; isAgain = true) {
    const Answer answer = isAgain ? askAgain(question) : ask(question);
    if (answer.status == RTNONE && (flags_ & RSG_NONULL)) {
      kxutComplain(L"A value is required. Esc gives up.\n");
      continue;
    }
    if (answer.status != RTNORM) return answer.status;
    // A picked point has an empty text, which matches no keyword, so it goes on to the parser.
    if (const auto global = keywordIn(answer.text, question.prompt)) {
      lastInput = *global;
      return RTKWORD;
    }
    // The parser sees digits and signs in plain width, while arbitrary text below is passed on as
    // it was typed.
    const Answer value{answer.status, halfWidth(answer.text), answer.picked};
    const std::wstring complaint = parser(value);
    if (complaint.empty()) {
      // A picked point has no text of its own, so a fixed one stands for it in lastInput.
      lastInput = value.picked ? kPickedPoint : value.text;
      return RTNORM;
    }
    // A picked point that the parser refuses isn't text, so it is refused even where any text is
    // accepted.
    if (flags_ & RSG_OTHER && !answer.picked) {
      lastInput = answer.text;
      return RTKWORD;
    }
    refuse(complaint);
  }
}

void Prompts::refuse(std::wstring_view complaint) {
  kxutComplain(L"%s\n", complaint);
  // What follows on the line was written for an accepted answer; left in place, it would answer
  // the repeated question.
  dropRestOfLine();
}

void Prompts::dropRestOfLine() {
  User& user = Machine::current().user;
  // Blanks alone are dropped without a word.
  if (!text::trim(user.rest().value_or(L"")).empty()) kxutPrintf(L"The rest of the line was not done.\n");
  user.dropRest();
}

namespace {

Prompts& prompts() { return Host::current().prompts; }

// The text is copied whatever the status is, so after a cancel the result is empty.
int give(const Prompts::Answer& answer, KxString& result) {
  result = answer.text;
  return answer.status;
}

// An empty text means that the flags allow the value.
std::wstring refusedBySign(double value, int flags) {
  if ((flags & RSG_NOZERO) && value == 0) return L"The value must not be zero.";
  if ((flags & RSG_NONEG) && value < 0) return L"The value must not be negative.";
  return L"";
}

// A blank ends the typed word, so "@ 5,3" arrives as "@" with "5,3" still waiting. Alone, "@"
// would mean the base itself.
bool isCutBehindSign(const std::wstring& typed) {
  return typed == L"@" && !text::trim(Machine::current().user.rest().value_or(L"")).empty();
}

std::optional<KxGePoint3d> pointOf(const Prompts::Answer& answer, const KxGePoint3d* base) {
  // A picked point needs no parsing and goes before the text.
  return answer.picked ? answer.picked : parseAnsweredPoint(answer.text, base);
}

// Who writes commas in numbers hasn't meant a point, and sees here what was taken.
void tellMeasured(const wchar_t* what, const Prompts::Answer& answer, const KxString& value) {
  const bool mayBeNumber = answer.text.find(L',') != std::wstring::npos && !answer.text.starts_with(L'@');
  if (mayBeNumber) kxutPrintf(L"%s to the point %s: %s\n", what, answer.text, value);
}

std::optional<long> wholeNumber(const std::wstring& text) {
  wchar_t* end = nullptr;
  // wcstol sets errno only when the number overflows and never clears it, so an old error would
  // spoil a good number.
  errno = 0;
  const long value = std::wcstol(text.c_str(), &end, 10);
  // The whole text must be a number: "12a", an empty text and a number too large for long all give
  // none.
  return errno || end == text.c_str() || *end ? std::nullopt : std::optional(value);
}

}  // namespace

// Where a point lies whose height isn't given.
static double elevation() {
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  return drawing ? elevationInWork(*drawing) : 0;
}

KxGePoint3d lastPoint() {
  // The origin stands in when the variable has no value.
  return std::get<KxGePoint3d>(Host::current().variables.get(L"LASTPOINT").value_or(KxGePoint3d()));
}

std::optional<KxGePoint3d> parseAnsweredPoint(const std::wstring& typed, const KxGePoint3d* base) {
  // A cut "@" gives none where there is a base, so that the question is asked again instead of
  // taking the base as the answer.
  return base && isCutBehindSign(typed) ? std::nullopt : parsePoint(typed, base);
}

// Reads "x,y", "x,y,z" or "distance<angle", each also behind "@" as an offset from the base. With
// the base (1,1,0), "@3,4" gives (4,5,0). None for anything else.
std::optional<KxGePoint3d> parsePoint(std::wstring_view typed, const KxGePoint3d* base) {
  const bool relative = typed.starts_with(L'@');
  if (relative) typed.remove_prefix(1);
  // An offset without a base counts from the last point; other points count from zero.
  KxGePoint3d origin = !relative ? KxGePoint3d() : base ? *base : lastPoint();
  // "@" alone is the point that offsets count from.
  if (relative && typed.empty()) return origin;
  double parts[3] = {0, 0, 0};
  Direction towards{};
  int count = 0;
  const wchar_t separator = typed.find(L'<') == std::wstring_view::npos ? L',' : L'<';
  for (bool more = true; more; ++count) {
    // Checked before the next part is read, which keeps count inside parts: "1,2,3,4" is given up
    // at the fourth part.
    if (count == (separator == L',' ? 3 : 2)) return std::nullopt;
    const std::size_t end = typed.find(separator);
    more = end != std::wstring_view::npos;
    const std::wstring part(typed.substr(0, end));
    // Behind "<" stands a direction, which has its own way of being read; the part before it is a
    // distance.
    if (separator == L'<' && count == 1) {
      const std::optional<Direction> direction = readDirection(part);
      if (!direction) return std::nullopt;
      towards = *direction;
    } else if (kxdbDisToF(part.c_str(), -1, &parts[count]) != RTNORM) {
      return std::nullopt;
    }
    if (more) typed.remove_prefix(end + 1);
  }
  // A single number is no point.
  if (count < 2) return std::nullopt;
  // Two parts say nothing about the height. A point of its own gets the current elevation, while
  // an offset keeps the height of its base.
  if (!relative && count == 2) origin.z = elevation();
  if (separator == L',') return origin + KxGeVector3d{parts[0], parts[1], parts[2]};
  // The distance is laid off in the plane, so the height stays that of the origin.
  return origin + KxGeVector3d{std::cos(towards.angle), std::sin(towards.angle), 0} * parts[0];
}

// Holds for the next question only, and must be called again before each one that needs it.
int kxedInitGet(int flags, const wchar_t* keywords) {
  prompts().initGet(flags, keywords);
  return RTNORM;
}

int kxedGetKword(const wchar_t* prompt, KxString& result) { return give(prompts().keyword(prompt), result); }

int kxedGetString(int allowSpaces, const wchar_t* prompt, KxString& result) {
  return give(prompts().string(prompt, allowSpaces != 0), result);
}

int kxedGetInput(KxString& result) {
  // Set by value(): the global name of a keyword, the text of an accepted answer, or the fixed
  // text for a picked point. Questions for a keyword or a string don't change it.
  result = prompts().lastInput;
  return RTNORM;
}

// The result is written only when the answer passes both the range and the sign check; on any
// other status it keeps what it had.
int kxedGetIntInRange(const wchar_t* prompt, int least, int most, int& result) {
  return prompts().value({.what = L"a whole number", .prompt = prompt},
                         [&, flags = prompts().flags()](const Prompts::Answer& answer) -> std::wstring {
                           const auto value = wholeNumber(answer.text);
                           if (!value) return L"Requires an integer value.";
                           // Compared while still a long, so that the cast to int below can't cut
                           // anything off.
                           if (*value < least || *value > most)
                             return text::format(L"Value must be between %d and %d.", least, most);
                           const std::wstring refused = refusedBySign(static_cast<double>(*value), flags);
                           if (refused.empty()) result = static_cast<int>(*value);
                           return refused;
                         });
}

int kxedGetShort(const wchar_t* prompt, short& result) {
  using Limits = std::numeric_limits<short>;
  // Asked for as an int within the limits of short, which makes the cast below exact.
  int value = 0;
  const int status = kxedGetIntInRange(prompt, Limits::min(), Limits::max(), value);
  if (status == RTNORM) result = static_cast<short>(value);
  return status;
}

int kxedGetReal(const wchar_t* prompt, double& result) {
  return prompts().value({.what = L"a number", .prompt = prompt},
                         [&, flags = prompts().flags()](const Prompts::Answer& answer) -> std::wstring {
                           double value = 0;
                           if (kxdbDisToF(answer.text.c_str(), -1, &value) != RTNORM)
                             return L"Requires a numeric value.";
                           // The number is judged by the flags only after it was read, so text
                           // that is no number gets its own complaint.
                           const std::wstring refused = refusedBySign(value, flags);
                           if (refused.empty()) result = value;
                           return refused;
                         });
}

// Takes a number, or with a base also a point, whose distance from the base counts. From (0,0,0)
// the answer "@3,4" gives 5. Without a base nothing can be picked.
int kxedGetDist(const KxGePoint3d* base, const wchar_t* prompt, double& result) {
  return prompts().value({.what = L"a distance", .prompt = prompt, .picks = base != nullptr, .snaps = true},
                         [&, flags = prompts().flags()](const Prompts::Answer& answer) -> std::wstring {
                           double value = 0;
                           const bool isNumber = kxdbDisToF(answer.text.c_str(), -1, &value) == RTNORM;
                           if (!isNumber) {
                             // A number is tried first, so a point is looked for only when the
                             // text is none.
                             const auto to = base ? pointOf(answer, base) : std::nullopt;
                             if (!to) return L"Requires numeric distance or point.";
                             value = base->distanceTo(*to);
                           }
                           const std::wstring refused = refusedBySign(value, flags);
                           if (!refused.empty()) return refused;
                           result = value;
                           KxString length;
                           kxdbRToS3(value, -1, -1, length);
                           // A plain number needs no echo; only a length that was measured to a
                           // typed point is told.
                           if (!isNumber) tellMeasured(L"Distance", answer, length);
                           return L"";
                         });
}

// Takes an angle as a number, or with a base the direction from there to a point. Only x and y
// count: from (0,0) to (0,5) atan2 gives a quarter turn, which turnTo() then converts into the
// turn to return.
int kxedGetAngle(const KxGePoint3d* base, const wchar_t* prompt, double& result) {
  return prompts().value({.what = L"an angle", .prompt = prompt, .picks = base != nullptr, .snaps = true},
                         [&](const Prompts::Answer& answer) -> std::wstring {
                           std::optional<Turn> turn = readTurn(answer.text);
                           const bool isNumber = turn.has_value();
                           if (const auto to = !turn && base ? pointOf(answer, base) : std::nullopt)
                             turn = turnTo({std::atan2(to->y - base->y, to->x - base->x)});
                           if (!turn) return L"Requires valid numeric angle or second point.";
                           result = turn->angle;
                           if (!isNumber) tellMeasured(L"Angle", answer, shown(*turn));
                           return L"";
                         });
}

// Asks like kxedGetAngle(), then converts the turn into the direction it leads to. On any status
// but RTNORM nothing is converted.
int kxedGetOrient(const KxGePoint3d* base, const wchar_t* prompt, double& result) {
  const int status = kxedGetAngle(base, prompt, result);
  if (status == RTNORM) result = directionAfter({result}).angle;
  return status;
}

namespace {

// The common way of all questions for a point; they differ only in the Question they pass.
int askPoint(const KxGePoint3d* base, const Prompts::Question& question, KxGePoint3d& result) {
  return prompts().value(question, [&](const Prompts::Answer& answer) -> std::wstring {
    const auto given = pointOf(answer, base);
    if (!given) return L"Invalid point.";
    result = *given;
    Host& host = Host::current();
    // A command that runs inside another, or a question without a prompt, leaves LASTPOINT alone,
    // so that "@" in the outer command still counts from its own last point.
    if (!host.commandLine.isInsideAnother() && !question.isQuiet) host.variables.set(L"LASTPOINT", *given);
    return L"";
  });
}

}  // namespace

int kxedGetPoint(const KxGePoint3d* base, const wchar_t* prompt, KxGePoint3d& result) {
  return askPoint(base, {.what = L"a point", .prompt = prompt, .picks = true, .snaps = true}, result);
}

int askForObjectAt(const wchar_t* prompt, KxGePoint3d& point) {
  // Without snapping, so that the object is looked for where the user pointed and not at a point
  // nearby.
  return askPoint(nullptr, {.what = L"a point", .prompt = prompt, .picks = true}, point);
}

int askForCorner(const KxGePoint3d& corner, KxGePoint3d& opposite) {
  return askPoint(&corner,
                  {.what = L"a corner", .prompt = L"Specify opposite corner: ", .picks = true, .drags = true},
                  opposite);
}

// Without a prompt the user drags.
int kxedGetCorner(const KxGePoint3d& corner, const wchar_t* prompt, KxGePoint3d& result) {
  // A null prompt makes the question quiet: no prompt and no point are shown, nothing snaps, and
  // LASTPOINT stays.
  return askPoint(
      &corner,
      {.what = L"a corner", .prompt = prompt, .picks = true, .snaps = prompt != nullptr, .isQuiet = !prompt},
      result);
}

namespace {

bool isRunning(std::initializer_list<const wchar_t*> commands) {
  return text::isOneOf(std::get<std::wstring>(*Host::current().variables.get(L"CMDNAMES")), commands);
}

// Whether what follows was written for a drawing that isn't there: one that the command leads to, or this one
// with what has become an answer.
bool isOfDrawing(bool isAnswerOfOther) {
  // The second group counts only when the last answer was a text that matched no keyword.
  return isRunning({L"END", L"EXPORTLAYOUT", L"FILEOPEN"}) ||
         (isAnswerOfOther && isRunning({L"MSLIDE", L"MSNAPSHOT"}));
}

}  // namespace

int kxedEatCommandThroat() {
  // Still speaks of the latest question, because ask() resets it each time. It decides both where
  // typing goes on and what the failure belongs to.
  const bool isAnswerOfOther = prompts().hasUnknownKeyword;
  stopTyping(isAnswerOfOther ? GoesOn::WithTheAnswer : GoesOn::BehindTheLine,
             isOfDrawing(isAnswerOfOther) ? Failure::OfDrawing : Failure::OfCommand);
  return RTNORM;
}

int kxedUsrBrk() { return Machine::current().user.breaks(); }

int kxedPrompt(const wchar_t* text) {
  if (text) Machine::current().transcript.show(Channel::Print, text);
  return RTNORM;
}

int kxedComplain(const wchar_t* text) {
  // Marks the input as failed before anything is shown, even when the text is null and nothing is
  // printed.
  Machine::current().user.hasFailed = true;
  return kxedPrompt(text);
}

int kxedAlert(const wchar_t* text) {
  Machine::current().user.hasFailed = true;
  // Null is shown as an empty alert, while kxedPrompt() shows nothing for it.
  Machine::current().transcript.show(Channel::Alert, std::wstring(text ? text : L"") + L"\n");
  return RTNORM;
}
