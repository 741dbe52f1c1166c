#pragma once

#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "platform/user/lines.h"
#include "platform/user/sent_text.h"
#include "platform/user/step.h"
#include "platform/user/typist.h"
#include "platform/user/yes_or_no.h"

// What waits for the user, as those need to know it who type, or help him to do so.
struct Wanted {
  // Whose text answers beside the steps of the user and his script.
  enum class Takes { OwnSteps, TypedForHim, Commands };
  Takes takes = Takes::OwnSteps;
  bool isText = false;                                       // that he edits
  bool asksText = false;                                     // on a line, whatever it begins with
  bool hasField = false;                                     // for an entry
  std::function<bool(std::wstring_view key)> takesKey = {};  // whether a key that types nothing has a meaning
  std::function<std::vector<std::wstring>(std::wstring_view begun)> completions = {};  // whole lines

  bool isCommand() const { return takes == Takes::Commands; }
};

// The one ordered input that everything that waits takes its next step from.
class User {
 public:
  // A step, or a line: what it means is decided when its turn comes, by what waits then.
  using Given = std::variant<std::wstring, Step>;
  // They part the answers on a line: the space, the wide one of Japanese and Chinese keyboards, and the tab.
  static constexpr std::wstring_view kBlanks = L" \u3000\t";

  void does(std::wstring_view line) { given_.emplace_back(std::wstring(line)); }
  // Before all that he still has to do, and his scripts.
  void doesNext(const std::vector<Step>& steps) { given_.insert(given_.begin(), steps.begin(), steps.end()); }

  // The next step of a script, when one runs, then what programs sent, or else the user's own.
  std::optional<Step> next(const Wanted& wait = {});
  // Part of the step that was taken last answers the next wait, unless nothing but blanks is left.
  void keepRest(std::wstring_view rest);
  void dropRest();
  // The step that was taken last was meant for what comes next.
  void giveBack(const Step& step);
  // What stands behind the last answer on its line, and is going to answer the next wait.
  const std::optional<std::wstring>& rest() const { return script && script->rest ? script->rest : rest_; }
  // Whether the input has come to its end.
  bool ended() const { return ended_; }
  // Takes the next step when it is the Esc key, which stops what runs.
  bool breaks();
  // Whether he has gone, or wants work on many objects to stop; asked between any two of them.
  // Nothing is done then of what was written ahead.
  bool stopsWork();
  // He ends the session himself. Nothing is done of what he wrote behind that, but for tests.
  void leave();
  // Whether the line answers a command that has asked for nothing, as it does in other sessions. Where he has
  // given it a yes, a no may have been meant for the same question, and the other way round.
  bool isSpareAnswer(std::wstring_view line) const;
  // Whether something is lost when the line isn't done, since the session has ended before it.
  bool isMissed(std::wstring_view line) const;
  // Whether what he did last was written before anybody could see what waits for it.
  bool isUnseen() const { return last_ == Source::Script || isAway(typist) || isPasted_; }
  // The same, and no program has sent it.
  bool isOfJob() const { return isUnseen() && last_ != Source::Sent; }

  SentText sent;
  // What a running script still has to type. The script ends when more is wanted than it has.
  std::optional<Lines> script;
  std::optional<Lines> pausedScript;  // with which RESUME goes on
  void pauseScript();

  Typist typist = Typist::Tester;
  // Whether something didn't go as he wanted it. Who isn't there to read it gets it as the exit code.
  bool hasFailed = false;

  // After a failure, drops what was written before anybody could know of it, as far as it is in vain.
  void stop(Failure failure);
  // How many waits get Esc in place of what he does next, since nothing of it was meant for them.
  int escapes = 0;
  // Whether any of his own lines was dropped since this was asked last.
  bool takeDropped() { return std::exchange(hasDropped_, false); }

  // By the wait that needs a further step.
  Wanted wanted;

  // What he saw last of the windows that stand open beside what waits for him.
  std::map<void*, std::wstring> seenWindows;
  std::map<std::wstring, std::wstring> seenBesideTexts;  // by their captions

  // Asked for more when nothing is left; answers none at the end of the input.
  std::function<std::optional<Given>()> more;
  // Whether he has gone for good. Then nothing more is done for him, by a script neither.
  std::function<bool()> hasLeft;
  // What he had sent by then beyond what was taken, or the first part of it; asked only once.
  std::function<std::wstring()> sentMore;
  // Whether he wants what runs to stop; asked once for each time.
  std::function<bool()> hasInterrupted;
  // Whether the line does nothing but end the session.
  std::function<bool(std::wstring_view line)> isFarewell;
  // Whether something beside the windows has this name, so that a step can use it.
  std::function<bool(std::wstring_view name)> knowsBeside;

 private:
  std::optional<Step> read(std::wstring_view line, bool beginsLine, const Wanted& wait) const;
  std::optional<Step> nextOfAll(const Wanted& wait);
  std::optional<Step> nextOfScript(const Wanted& wait);
  std::optional<Step> nextSent(const Wanted& wait);
  std::optional<Step> takeStep();
  std::optional<Step> nextOwn(const Wanted& wait);
  std::optional<Given> takeGiven();
  void noteAnswer(const Step& step, const Wanted& wait);
  std::vector<std::wstring> linesAhead();
  bool hasMore();
  void dropAll();

  std::deque<Given> given_;
  std::optional<std::wstring> rest_;  // of his own line
  enum class Source { Own, Script, Sent };
  Source last_ = Source::Own;
  bool isPasted_ = false;  // behind another line, at a terminal
  bool ended_ = false;
  bool isStopped_ = false;  // for good
  bool hasDropped_ = false;
  bool hasBegun_ = false;                  // a command
  std::set<YesOrNo> answersSinceCommand_;  // that he has given it
};
