/*
 * Turns a line into a step and a step back into a line. A line that begins with "!" is cut into
 * verb and argument; the reading then decides, with the tables of step_names, whether that is
 * meant, and otherwise the whole line, "!" included, becomes typed text. An empty line and a plain
 * Enter stand for each other in both directions.
 */
#include "platform/user/step.h"

#include <algorithm>

#include "platform/user/step_names.h"
#include "strings/characters.h"
#include "strings/one_of.h"

namespace {

Step written(std::wstring_view line) {
  line.remove_prefix(1);
  const std::size_t blank = line.find(L' ');
  const std::wstring verb(line.substr(0, blank));
  const std::wstring_view argument = blank == line.npos ? L"" : line.substr(blank + 1);
  // Blanks count in what is typed: "!type  a " keeps " a ", while "!set  5 a " gives "5 a " and
  // other verbs lose those at both ends.
  const bool isExact = verb == L"type" || verb == L"paste" || verb == L"text";
  const std::size_t start = std::min(argument.find_first_not_of(L' '), argument.size());
  return {.verb = verb,
          .argument = std::wstring(isExact          ? argument
                                   : verb == L"set" ? argument.substr(start)
                                                    : text::trim(argument)),
          .isMarked = verb == L"text"};
}

}  // namespace

Step Step::parse(std::wstring_view line, Reading reading, const KnowsName& knows) {
  if (!line.starts_with(L'!')) return typed(line);
  const Step step = written(line);
  const bool isMeant = reading == Reading::Steps     ? true
                       : reading == Reading::Entries ? isStep(step.verb, step.argument)
                                                     : isStepInText(step.verb, step.argument, knows);
  return isMeant ? step : typed(line);
}

Step Step::typed(std::wstring_view line) {
  if (line.empty()) return {.verb = L"enter"};
  return {.verb = L"text", .argument = std::wstring(line)};
}

std::wstring Step::line() const {
  if (verb == L"enter" && argument.empty()) return L"";
  // The mark of "!text" is lost here, so User::giveBack writes it again.
  if (verb == L"text") return argument;
  return L"!" + verb + (argument.empty() ? L"" : L" " + argument);
}

bool Step::isEnter() const {
  if (verb == L"key") return argument == L"enter";
  return argument.empty() && text::isOneOf(verb, {L"enter", L"type", L"text"});
}
