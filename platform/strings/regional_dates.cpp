/*
 * Gets the date and time patterns of a language from ICU and writes moments with them. Forms works
 * out the three patterns and the separator of one language, and formsOf keeps them so that later
 * calls only look them up. dateIn stands apart from these: it takes whatever pattern it is given.
 */
#include "platform/strings/regional_dates.h"

#include <unicode/smpdtfmt.h>

#include <array>
#include <map>
#include <memory>

#include "platform/machine/machine.h"
#include "platform/machine/user_settings.h"
#include "strings/characters.h"

namespace {

std::wstring textOf(const icu::UnicodeString& units) {
  std::string bytes;
  units.toUTF8String(bytes);
  return text::fromUtf8(bytes);
}

// Years of two digits are those of another century soon, and a narrow blank is one that no keyboard has.
std::wstring adapted(const std::wstring& pattern) {
  // Each run of y shrinks to a single one here, and the first is then widened, so "dd.MM.yy" and
  // "dd.MM.y" both become "dd.MM.yyyy".
  std::wstring result;
  for (const wchar_t c : pattern) {
    if (c == L'y' && result.ends_with(L'y')) continue;
    result += c == L'\u202F' || c == L'\u00A0' ? L' ' : c;
  }
  const std::size_t year = result.find(L'y');
  return year == result.npos ? result : result.replace(year, 1, L"yyyy");
}

struct Forms {
  explicit Forms(const std::string& language) {
    using icu::DateFormat;
    const icu::Locale locale(language.c_str());
    // The order must stay that of DateForm, whose values are the indexes that datePattern uses.
    const std::unique_ptr<DateFormat> all[] = {
        std::unique_ptr<DateFormat>(DateFormat::createDateInstance(DateFormat::kShort, locale)),
        std::unique_ptr<DateFormat>(DateFormat::createDateInstance(DateFormat::kFull, locale)),
        std::unique_ptr<DateFormat>(DateFormat::createTimeInstance(DateFormat::kMedium, locale))};
    for (std::size_t i = 0; i < patterns.size(); ++i) {
      icu::UnicodeString pattern;
      // A format of another class, or none at all, leaves the pattern empty.
      if (const auto* format = dynamic_cast<const icu::SimpleDateFormat*>(all[i].get()))
        format->toPattern(pattern);
      patterns[i] = adapted(textOf(pattern));
    }
    const std::wstring& date = patterns[0];
    // In "dd.MM.yyyy" the first other sign is at 2 and the next letter at 3, which gives ".";
    // without such a pair it is "/".
    const std::size_t first = date.find_first_not_of(L"yMd"), end = date.find_first_of(L"yMd", first);
    separator = first < end && end != date.npos ? date.substr(first, end - first) : L"/";
  }

  std::array<std::wstring, 3> patterns;
  std::wstring separator;
};

const Forms& formsOf(const std::string& language) {
  // Entries of a map stay where they are, so the references handed out last as long as the thread
  // does.
  thread_local std::map<std::string, Forms> known;
  return known.try_emplace(language, language).first->second;
}

}  // namespace

const std::wstring& text::datePattern(DateForm form, const std::string& language) {
  return formsOf(language).patterns[static_cast<std::size_t>(form)];
}

const std::wstring& text::dateSeparator(const std::string& language) { return formsOf(language).separator; }

std::wstring text::dateIn(const std::string& language, std::wstring_view pattern, double secondsSince1970) {
  UErrorCode status = U_ZERO_ERROR;
  icu::SimpleDateFormat format(icu::UnicodeString::fromUTF8(toUtf8(pattern)), icu::Locale(language.c_str()),
                               status);
  if (U_FAILURE(status)) return {};
  // In GMT nothing is added for a time zone, as the seconds already follow the local clock.
  format.setTimeZone(*icu::TimeZone::getGMT());
  icu::UnicodeString text;
  // ICU counts in milliseconds.
  format.format(secondsSince1970 * 1000, text);
  return textOf(text);
}

const std::string& text::ownLanguage() {
  static const std::string usual = "en-US";
  const Machine* machine = Machine::find();
  return machine ? machine->settings.language : usual;
}
