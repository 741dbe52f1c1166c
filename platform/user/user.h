#pragma once

#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/user/sent_text.h"

// One thing that the user does. The verb "text" types a line, "enter" an empty one; every other verb is
// written
// "!verb argument".
struct Step {
  std::wstring verb;
  std::wstring argument;
  bool byScript = false;
  bool beginsLine = false;    // that he or a script types
  std::wstring written = {};  // the whole of it, where blanks count

  static Step parse(std::wstring_view line);
  // Types the line whatever it begins with.
  static Step typed(std::wstring_view line);
  std::wstring line() const;
  // The line itself, typed into a text.
  Step asText() const;
  // Whether anything is done in this way anywhere.
  bool isKnown() const;
  bool isComment() const;
  // Whether the keyboard alone does it: a typed line, Enter or Esc.
  bool isTyped() const { return verb == L"text" || verb == L"enter" || verb == L"esc"; }
};

// Lines still to be done. The rest of a line of which the first word was taken comes before them.
struct Lines {
  std::optional<std::wstring> rest;
  std::deque<std::wstring> all;

  std::optional<std::wstring> take();
  // What is taken from now on belongs to the next command, which can be begun again.
  void beginCommand();
  void goBackToCommand();
  // What was taken last is there again, with what followed it on its line.
  void giveBack();

 private:
  std::optional<std::wstring> restAtCommand_;
  std::optional<std::vector<std::wstring>> takenSince_;  // whole lines; none where no command was begun
  std::optional<std::wstring> last_;
};

// The one ordered input that everything that waits takes its next step from.
class User {
 public:
  void does(std::wstring_view line) { own_.all.emplace_back(line); }
  // Whose text answers beside the user's own steps.
  enum class Takes { OwnSteps, TypedForHim, Commands };
  // The next step of a script, when one runs and may answer, then what programs sent, or else the user's own.
  std::optional<Step> next(Takes takes = Takes::OwnSteps);
  // Part of the step that was taken last answers the next wait.
  void keepRest(std::wstring_view rest);
  void dropRest();
  bool hasRest() const { return (script && script->rest) || own_.rest; }
  // Whether the input has come to its end.
  bool ended() const { return ended_; }
  // Takes the next step when it is the Esc key, which stops what runs.
  bool breaks();

  SentText sent;
  // What a running script still has to type. The script ends when more is wanted than it has.
  std::optional<Lines> script;

  // Whether a step that doesn't fit is only refused, as for a person who types, instead of cancelling what
  // waits.
  bool mayTryAgain = false;
  // Whether a typed line comes with the Enter key that ends it, also in a dialog.
  bool typesWholeLines = false;
  // Whether he sits at a terminal, where he has to be told what he can type.
  bool isAtTerminal = false;
  // Whether a file or a program types in his place, and nobody reads a question before it is answered.
  bool isAway = false;
  // Whether all of it was written before, so that nobody could go on after a failure.
  bool isFile() const { return isAway && !mayTryAgain; }
  // Whether something didn't go as he wanted it. Who isn't there to read it gets it as the exit code.
  bool hasFailed = false;
  // Drops all that he still had to do; answers whether that was anything.
  bool stop();

  // What the wait that needs a further line would take, for those who help him to type it.
  struct Wanted {
    bool isCommand = false;
    bool isText = false;  // that he edits
    std::function<bool(std::wstring_view key)> takesKey =
        {};  // whether a key that types nothing has a meaning
    std::function<std::vector<std::wstring>(std::wstring_view begun)> completions = {};  // whole lines
  };
  Wanted wanted;

  // What he saw last of the windows that stand open beside what waits for him.
  std::map<void*, std::wstring> seenWindows;
  std::map<std::wstring, std::wstring> seenBesideTexts;  // by their captions

  // Asked for a further line when none is left; answers none at the end of the input.
  std::function<std::optional<std::wstring>()> more;
  // Whether he has gone for good. Then nothing more is done for him, by a script neither.
  std::function<bool()> hasLeft;
  // Whether he wants what runs to stop; asked once for each time.
  std::function<bool()> hasInterrupted;

 private:
  Lines own_;
  enum class Source { Own, Script, Sent };
  Source last_ = Source::Own;
  bool ended_ = false;
};
