/*
 * Reads a typed line or a click as an answer to a question: yes, no, or OK to what there is. Both
 * functions parse the trimmed line into a step and compare its argument in lower case and plain
 * width, so the verb decides whether a button's name or a typed word counts.
 */
#include "platform/user/yes_or_no.h"

#include "platform/user/step.h"
#include "platform/user/step_names.h"
#include "strings/characters.h"
#include "strings/width.h"
#include "win/dialog.h"

namespace {

constexpr struct {
  YesOrNo means;
  int button;
  std::wstring_view word;  // of which prompts also take the beginning
} kAnswers[] = {{YesOrNo::Yes, IDYES, L"yes"}, {YesOrNo::No, IDNO, L"no"}};

std::wstring plain(std::wstring_view typed) { return text::lower(text::trim(text::inPlainWidth(typed))); }

}  // namespace

std::optional<YesOrNo> yesOrNo(std::wstring_view line) {
  const Step step = Step::parse(text::trim(line));
  const std::wstring said = plain(step.argument);
  // One leading underscore is dropped, so "_y" counts as "y". A bare "_" leaves nothing, which
  // must return here, since every word starts with an empty one.
  const std::wstring_view word = std::wstring_view(said).substr(said.starts_with(L'_'));
  if (word.empty()) return std::nullopt;
  for (const auto& known : kAnswers) {
    if (step.verb == L"click" && controlNamed(said) == known.button) return known.means;
    if (step.verb == L"text" && (known.word.starts_with(word) || said == captionOfControl(known.button)))
      return known.means;
  }
  return std::nullopt;
}

bool takesWhatThereIs(std::wstring_view line) {
  const Step step = Step::parse(text::trim(line));
  const std::wstring said = plain(step.argument);
  if (step.verb == L"click") return controlNamed(said) == IDOK;
  return step.verb == L"text" &&
         (said == nameOfControl(IDOK) || said == captionOfControl(IDOK) || said == L"*");
}
