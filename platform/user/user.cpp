/*
 * Finds the user's next step for whatever waits, and keeps account of what was typed ahead.
 * Leaving, interrupts and pending escapes go first, then a ready step, the script, sent text and
 * at last the user's own lines. Lines stay unread until their turn comes, because what waits then
 * decides how they are parsed. The source of the last step is remembered, so that a rest or a step
 * that is given back returns to where it belongs. Whatever is thrown away is first searched for
 * lines that would be missed, which sets hasDropped_.
 */
#include "platform/user/user.h"

#include <algorithm>
#include <sstream>
#include <utility>

namespace {

// The order matters: a field that may also take any text is read as Texts, the strictest about
// what is a step.
Step::Reading readingOf(const Wanted& wait) {
  return wait.isText || wait.asksText ? Step::Reading::Texts
         : wait.hasField              ? Step::Reading::Entries
                                      : Step::Reading::Steps;
}

// Blanks part the answers on a line, and are none themselves.
std::wstring_view withoutFirstBlanks(std::wstring_view line) {
  // For a line of blanks the search gives npos, with which substr would throw; the minimum makes
  // the result empty.
  return line.substr(std::min(line.find_first_not_of(User::kBlanks), line.size()));
}

}  // namespace

std::optional<Step> User::next(const Wanted& wait) {
  std::optional<Step> step = nextOfAll(wait);
  if (step) noteAnswer(*step, wait);
  return step;
}

std::optional<Step> User::nextOfAll(const Wanted& wait) {
  last_ = Source::Own;
  ended_ = hasLeft && hasLeft();
  if (ended_) {
    // Has to come before dropAll, which empties what hasMore looks through.
    hasDropped_ |= isAway(typist) && hasMore();
    dropAll();
    return std::nullopt;
  }
  if (hasInterrupted && hasInterrupted()) {
    dropAll();
    return Step{L"esc"};
  }
  if (escapes > 0) {
    --escapes;
    return Step{L"esc"};
  }
  if (auto step = takeStep()) return step;
  if (auto step = nextOfScript(wait)) return step;
  if (auto step = nextSent(wait)) return step;
  auto step = nextOwn(wait);
  ended_ = !step;
  return step;
}

// None for a comment. Where any line may be a text, none is one.
std::optional<Step> User::read(std::wstring_view line, bool beginsLine, const Wanted& wait) const {
  const Step::Reading reading = readingOf(wait);
  if (reading == Step::Reading::Steps) line = withoutFirstBlanks(line);
  // Behind an answer on the same line, ";" begins no comment.
  if (beginsLine && reading == Step::Reading::Steps && line.starts_with(L';')) return std::nullopt;
  return Step::parse(line, reading, knowsBeside);
}

std::optional<Step> User::nextOfScript(const Wanted& wait) {
  while (script) {
    // Has to be asked before the line is taken, as in nextOwn, where takeGiven empties rest_.
    const bool beginsLine = !script->rest;
    if (wait.isCommand()) script->beginCommand();
    const auto line = script->take();
    if (!line) {
      script.reset();
      break;
    }
    auto step = read(*line, beginsLine, wait);
    if (!step) continue;
    last_ = Source::Script;
    step->byScript = true;
    return step;
  }
  return std::nullopt;
}

// What programs type for him, which is for prompts only.
std::optional<Step> User::nextSent(const Wanted& wait) {
  // While the user's own line has a rest, sent text waits, so that it can't get between two
  // answers of one line.
  if (wait.takes == Wanted::Takes::OwnSteps || rest_) return std::nullopt;
  const auto line = sent.takeLine(wait.isCommand());
  if (!line) return std::nullopt;
  last_ = Source::Sent;
  // Sent text is typed as it stands: "!esc" from a program is a text and no step.
  return Step::typed(*line);
}

std::optional<Step> User::nextOwn(const Wanted& wait) {
  for (;;) {
    const bool beginsLine = !rest_;
    const auto given = takeGiven();
    if (!given) return std::nullopt;
    // Steps reach this point from more(), or from given_ when a comment stood before them.
    if (const auto* step = std::get_if<Step>(&*given)) return *step;
    if (auto step = read(std::get<std::wstring>(*given), beginsLine, wait)) {
      step->isRest = !beginsLine;
      return step;
    }
  }
}

// What is to be done next stands there as a step; lines are read when their turn comes.
std::optional<Step> User::takeStep() {
  if (given_.empty() || !std::holds_alternative<Step>(given_.front())) return std::nullopt;
  isPasted_ = typist == Typist::Person;
  Step step = std::move(std::get<Step>(given_.front()));
  given_.pop_front();
  return step;
}

std::optional<User::Given> User::takeGiven() {
  // isPasted_ stays as it is, since the rest belongs to a line that was taken earlier.
  if (rest_) return std::exchange(rest_, std::nullopt);
  isPasted_ = typist == Typist::Person && !given_.empty();
  if (!given_.empty()) {
    Given first = std::move(given_.front());
    given_.pop_front();
    return first;
  }
  std::optional<Given> next = more ? more() : std::nullopt;
  // After stop() a pipe may still deliver. Its next line is discarded and proves that something
  // was lost; without more, later calls find nothing.
  if (!next || !isStopped_) return next;
  more = nullptr;
  hasDropped_ = true;
  return std::nullopt;
}

void User::keepRest(std::wstring_view rest) {
  if (last_ == Source::Sent) return sent.keepRest(rest);
  // Blanks behind the last answer would otherwise count as an empty line and answer the next
  // question with Enter.
  if (withoutFirstBlanks(rest).empty()) return;
  (last_ == Source::Script && script ? script->rest : rest_) = rest;
}

void User::giveBack(const Step& step) {
  if (last_ == Source::Script && script) return script->giveBack();
  // It goes back as a line and is parsed anew by what waits next. Without "!text " a marked "ok"
  // would come back as "ok" and could press the button.
  given_.emplace_front(step.isMarked ? L"!text " + step.argument : step.line());
}

void User::dropRest() {
  rest_.reset();
  sent.dropRest();
  if (script) script->rest.reset();
}

void User::pauseScript() {
  if (script) pausedScript = std::exchange(script, std::nullopt);
}

void User::noteAnswer(const Step& step, const Wanted& wait) {
  const std::wstring line = step.line();
  // A yes or no at the command prompt begins no command, so the answers noted before it are kept.
  if (wait.isCommand() && !yesOrNo(line)) {
    hasBegun_ = true;
    answersSinceCommand_.clear();
  }
  if (wait.isCommand() || wait.isText || wait.asksText || wait.hasField) return;
  const bool isWord = step.verb == L"text";  // behind which others may stand for the next questions
  // Of "y n" typed at a question, just the "y" is noted; the "n" is noted when its own question
  // takes it.
  if (const auto answer = yesOrNo(isWord ? line.substr(0, line.find_first_of(kBlanks)) : line))
    answersSinceCommand_.insert(*answer);
}

// A yes or no is spare if the command hasn't been answered with the opposite: after "y" another
// "y" is spare, but "n" is not. Before the first command nothing is spare.
bool User::isSpareAnswer(std::wstring_view line) const {
  const auto answer = yesOrNo(line);
  const YesOrNo other = answer == YesOrNo::Yes ? YesOrNo::No : YesOrNo::Yes;
  return hasBegun_ && (answer ? !answersSinceCommand_.contains(other) : takesWhatThereIs(line));
}

bool User::isMissed(std::wstring_view line) const {
  return saysSomething(line) && !isSpareAnswer(line) && !(isFarewell && isFarewell(line));
}

std::vector<std::wstring> User::linesAhead() {
  std::vector<std::wstring> lines;
  if (script && script->rest) lines.push_back(*script->rest);
  if (script) lines.insert(lines.end(), script->all.begin(), script->all.end());
  if (rest_) lines.push_back(*rest_);
  for (const Given& given : given_) {
    const auto* step = std::get_if<Step>(&given);
    lines.push_back(step ? step->line() : std::get<std::wstring>(given));
  }
  // The function is given up with its first use, so a second call no longer lists these lines.
  std::wistringstream sentSince(sentMore ? std::exchange(sentMore, nullptr)() : L"");
  for (std::wstring line; std::getline(sentSince, line);) lines.push_back(line);
  return lines;
}

bool User::hasMore() {
  const std::vector<std::wstring> lines = linesAhead();
  return std::any_of(lines.begin(), lines.end(), [this](const std::wstring& line) { return isMissed(line); });
}

void User::leave() {
  if (typist == Typist::Tester) return;
  hasDropped_ |= hasMore();
  dropAll();
}

void User::dropAll() {
  script.reset();
  sent.clear();
  rest_.reset();
  given_.clear();
}

void User::stop(Failure failure) {
  // A file loses its lines after any failure, a person or a pipe just after one of the drawing,
  // and a tester keeps them.
  const bool isInVain = typist == Typist::File || (typist != Typist::Tester && failure == Failure::OfDrawing);
  if (!isInVain) return;
  sent.clear();
  // Unlike in leave(), whatever stands there counts as dropped, even a line that isMissed would
  // pass over.
  hasDropped_ |= rest_ || !given_.empty();
  rest_.reset();
  given_.clear();
  isStopped_ = typist == Typist::Pipe;
}

bool User::stopsWork() {
  if (!(hasLeft && hasLeft()) && !(hasInterrupted && hasInterrupted())) return false;
  hasFailed = true;
  // As in nextOfAll, the lines are counted before they go.
  hasDropped_ |= isAway(typist) && hasMore();
  dropAll();
  return true;
}

bool User::breaks() {
  if (hasInterrupted && hasInterrupted()) return true;
  // While a line has a rest, the front of given_ isn't next, so an "!esc" there has to wait. Any
  // other line stays in place for next().
  const auto* first = rest_ || given_.empty() ? nullptr : std::get_if<std::wstring>(&given_.front());
  if (!first || *first != L"!esc") return false;
  given_.pop_front();
  return true;
}
