#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "host/kxcore/keywords.h"
#include "kxbase/geometry.h"

// Asks the user on the command line.
class Prompts {
 public:
  struct Answer {
    int status = 0;
    std::wstring text;
    std::optional<KxGePoint3d> picked = {};
  };
  // Takes the answer, or answers a text that says what is wrong with it.
  using Parser = std::function<std::wstring(const Answer&)>;

  struct Question {
    std::wstring what;  // for a person who reads which prompt had no answer
    const wchar_t* prompt = nullptr;
    bool spaces = false;  // whether blanks belong to the answer; otherwise the rest waits for the next prompt
    bool quotes = false;  // whether an answer between quotes may hold blanks
    bool picks = false;   // whether a point on the screen answers it
    bool snaps = false;   // whether such a point goes to what it may be meant for
    bool drags = false;   // whether the mouse may be let go there, too, when it was pressed elsewhere
    // Called at once, before anything else happens.
    std::function<void(const KxGePoint3d&, bool hasLeftTable)> onPick = {};
    bool mayEnd = false;        // whether the input may rightly end here
    bool isQuiet = false;       // whether the user answers with the mouse alone, and reads nothing of it
    bool takesCommands = true;  // whether a command behind "'" runs before the answer
  };

  void initGet(int flags, const wchar_t* keywords);

  Answer keyword(const wchar_t* prompt);
  Answer string(const wchar_t* prompt, bool spaces);
  // Asks until the parser takes the text, a keyword is given or the user gives up.
  int value(const Question& question, const Parser& parser);
  // Runs what commands the user calls in between.
  Answer ask(const Question& question);

  // What stands behind a wrong answer on its line was meant for the questions after it.
  static void refuse(std::wstring_view complaint);
  static void dropRestOfLine();

  int flags() const { return flags_; }
  std::wstring lastInput;
  int lastStatus = 0;
  bool hasUnknownKeyword = false;  // the last answer, which may be for something else than the question
  int asked = 0;                   // how many prompts there were

 private:
  // Rules hold for one prompt, whatever way it ends.
  class Rules;
  class QuestionWait;
  Answer askOnce(const Question& question);
  Answer askAgain(const Question& question);
  std::optional<std::wstring> keywordIn(std::wstring_view typed, const wchar_t* prompt) const;
  std::vector<std::wstring> completions(const Question& question, std::wstring_view begun) const;

  int flags_ = 0;
  Keywords keywords_;
};

// Asks for a point at which an object lies, as kxedGetPoint does for other points.
int askForObjectAt(const wchar_t* prompt, KxGePoint3d& point);
// The same for the second corner of a window, up to which the user may drag the mouse.
int askForCorner(const KxGePoint3d& corner, KxGePoint3d& opposite);

// "x,y" or "x,y,z"; behind "@" relative to the base or, without one, to the last point, also as
// distance<angle.
std::optional<KxGePoint3d> parsePoint(std::wstring_view typed, const KxGePoint3d* base = nullptr);
// The same for an answer whose line may go on. From one point to the next, who types "@ 5,0" means 5,0 from
// there, and not where he is: that is no point.
std::optional<KxGePoint3d> parseAnsweredPoint(const std::wstring& typed, const KxGePoint3d* base);

// What "@" stands for without a base, in the user's own coordinates.
KxGePoint3d lastPoint();
