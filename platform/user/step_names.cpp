/*
 * Judges whether a verb and its argument are meant as a step, and translates between the names,
 * numbers and captions of controls. The loose test, isStep, asks little more than whether
 * something fitting stands behind the verb; isStepInText starts from it and looks at the argument
 * more strictly, so that a sentence that happens to begin with "!" stays a text. Both take the
 * kind of argument from one table of verbs.
 */
#include "platform/user/step_names.h"

#include <algorithm>
#include <iterator>

#include "platform/strings/first_word.h"
#include "platform/strings/whole_number.h"
#include "platform/user/key_names.h"
#include "strings/characters.h"
#include "win/dialog.h"

namespace {

constexpr struct {
  const wchar_t* name;
  int id;
  const wchar_t* caption;
} kNamedControls[] = {
    {L"ok", IDOK, L"确定"},       {L"cancel", IDCANCEL, L"取消"}, {L"abort", IDABORT, L"中止"},
    {L"retry", IDRETRY, L"重试"}, {L"ignore", IDIGNORE, L"忽略"}, {L"yes", IDYES, L"是"},
    {L"no", IDNO, L"否"},         {L"close", IDCLOSE, L"关闭"},   {L"help", IDHELP, L"帮助"},
};

// What stands behind the name of a step.
enum class Needs {
  Nothing,
  Text,  // or nothing
  Key,   // perhaps with others that are held
  Number,
  Place,    // "300 200" or "40,12"
  Places,   // two of them
  Control,  // and perhaps more
  Target,   // a control or a place
  Beside,   // a control, or what stands beside the windows
  Burden,   // a kind of thing to carry
  Anything
};

// A verb without an entry fails in isStep, so Reading::Entries and Reading::Texts type its line as
// text; Reading::Steps doesn't ask.
constexpr struct {
  std::wstring_view verb;
  Needs needs;
} kSteps[] = {
    {L"accept", Needs::Text},
    {L"compose", Needs::Text},
    {L"paste", Needs::Text},
    {L"text", Needs::Text},
    {L"type", Needs::Text},
    {L"close", Needs::Nothing},
    {L"enter", Needs::Nothing},
    {L"esc", Needs::Nothing},
    {L"giveup", Needs::Nothing},
    {L"leave", Needs::Nothing},
    {L"letgo", Needs::Nothing},
    {L"tab", Needs::Nothing},
    {L"key", Needs::Key},
    {L"keydown", Needs::Key},
    {L"keyup", Needs::Key},
    {L"status", Needs::Number},
    {L"wait", Needs::Number},
    {L"wheel", Needs::Number},
    {L"mdblclick", Needs::Place},
    {L"move", Needs::Place},
    {L"mpress", Needs::Place},
    {L"mrelease", Needs::Place},
    {L"over", Needs::Place},
    {L"pick", Needs::Place},
    {L"press", Needs::Place},
    {L"release", Needs::Place},
    {L"rpress", Needs::Place},
    {L"rrelease", Needs::Place},
    {L"drag", Needs::Places},
    {L"dblclick", Needs::Target},
    {L"check", Needs::Control},
    {L"collapse", Needs::Control},
    {L"drop", Needs::Control},
    {L"expand", Needs::Control},
    {L"focus", Needs::Control},
    {L"open", Needs::Control},
    {L"set", Needs::Control},
    {L"tip", Needs::Control},
    {L"click", Needs::Beside},
    {L"rclick", Needs::Beside},
    {L"carry", Needs::Burden},
    {L"copycells", Needs::Anything},
    {L"copywpscells", Needs::Anything},
};

bool hasDigit(std::wstring_view word) { return word.find_first_of(L"0123456789") != word.npos; }

// Takes one place off the front: a word with a comma, or two whole numbers. From "300 200 40,12"
// it takes the first two words and leaves "40,12" for the next call. With a comma, one digit
// anywhere in the word is enough. After a failure the text may be shortened all the same.
bool takePlace(std::wstring_view& text) {
  const std::wstring_view first = text::takeWord(text);
  if (first.find(L',') != first.npos) return hasDigit(first);
  return text::wholeNumber(first) && text::wholeNumber(text::takeWord(text));
}

bool isPlace(std::wstring_view text) { return takePlace(text) && text.empty(); }

std::optional<Needs> needsOf(std::wstring_view verb) {
  for (const auto& step : kSteps)
    if (step.verb == verb) return step.needs;
  return std::nullopt;
}

}  // namespace

bool isStep(std::wstring_view verb, std::wstring_view argument) {
  const auto needs = needsOf(verb);
  if (!needs) return false;
  std::wstring_view rest = argument;
  const std::wstring_view first = text::takeWord(rest);
  switch (*needs) {
    case Needs::Nothing:
      return first.empty();
    case Needs::Text:
      return true;
    case Needs::Key:
      return namesKeys(text::trim(argument));
    case Needs::Number:
    case Needs::Place:
    case Needs::Places:
    case Needs::Target:
      // One digit in the first word is enough here, so "!wait 5 minutes" passes, though
      // isStepInText refuses it for the word that follows.
      return hasDigit(first);
    default:
      return !first.empty();
  }
}

bool isStepInText(std::wstring_view verb, std::wstring_view argument,
                  const std::function<bool(std::wstring_view)>& isBeside) {
  if (!isStep(verb, argument)) return false;
  // Has a value for certain, since isStep has just found the same verb.
  const Needs needs = *needsOf(verb);
  if (needs == Needs::Place || needs == Needs::Places || needs == Needs::Target) takeHeldKeys(argument);
  std::wstring_view rest = argument;
  const std::wstring_view first = text::takeWord(rest);
  constexpr std::wstring_view kBurdens[] = {L"chosen", L"file", L"right", L"text"};
  switch (needs) {
    case Needs::Number:
      return text::wholeNumber(first) && rest.empty();
    case Needs::Place:
      return isPlace(argument);
    case Needs::Places:
      // The first word is already gone from rest, and takePlace needs it.
      rest = argument;
      return takePlace(rest) && isPlace(rest);
    case Needs::Target:
      return controlNamed(first) || isPlace(argument);
    case Needs::Control:
      // What follows the control is free, as in "!set 5 some text". "!open door" stays a text, as
      // "door" is neither a known name nor a number.
      return controlNamed(first).has_value();
    case Needs::Beside:
      // Without a function to ask, just the controls count. It gets the whole argument, since such
      // names may have several words.
      return controlNamed(first) || (isBeside && isBeside(text::trim(argument)));
    case Needs::Burden:
      // isStep is content with any word, so this list is what makes "!carry on" a text.
      return std::find(std::begin(kBurdens), std::end(kBurdens), first) != std::end(kBurdens);
    default:
      // For these kinds isStep has already asked all that there is to ask.
      return true;
  }
}

// Names go before numbers: "ok" gives IDOK, "17" gives 17 and "here" nothing.
std::optional<int> controlNamed(std::wstring_view name) {
  for (const auto& known : kNamedControls)
    if (text::equalNoCase(known.name, name)) return known.id;
  return text::wholeNumber(name);
}

// The null has to be checked before use, while captionOfControl answers an empty text for an
// unknown number.
const wchar_t* nameOfControl(int id) {
  for (const auto& known : kNamedControls)
    if (known.id == id) return known.name;
  return nullptr;
}

const wchar_t* captionOfControl(int id) {
  for (const auto& known : kNamedControls)
    if (known.id == id) return known.caption;
  return L"";
}
