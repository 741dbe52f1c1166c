/*
 * Moves the values of variables between their variant type and two stores, the named variables or
 * summary info of a drawing and a section of the user's profile. Each direction has a visitor:
 * writing visits the value itself, while reading visits row.initial, whose type alone decides how
 * the stored form is read back. What is read then goes through row.allows, except the hyperlink
 * base, which comes straight from the summary info. A failed read and a refused value both end as
 * none.
 */
#include "host/kxcore/kept_variables.h"

#include <cwchar>

#include "host/host.h"
#include "host/kxcore/system.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/header.h"
#include "kxdb/summary_info.h"
#include "strings/format.h"

namespace {

using Value = Variables::Value;

constexpr const wchar_t* kSection = L"Config";
constexpr const wchar_t* kHyperlinkBase = L"HYPERLINKBASE";

// A value that the row refuses becomes none, so that callers treat it like one that was never
// kept.
std::optional<Value> allowed(const VariableRow& row, Value value) {
  return row.allows(value) ? std::optional(std::move(value)) : std::nullopt;
}

// Integers have no overload here; they convert to double and land in x.
struct ToNumbers {
  KxDbNamedVariable& variable;
  void operator()(const std::wstring& text) const { variable.text = text; }
  void operator()(const KxGePoint3d& point) const { variable.numbers = point; }
  void operator()(double number) const { variable.numbers.x = number; }
};

struct FromNumbers {
  const KxDbNamedVariable& variable;
  Value operator()(const std::wstring&) const { return std::wstring(variable.text.view()); }
  Value operator()(const KxGePoint3d&) const { return variable.numbers; }
  Value operator()(double) const { return variable.numbers.x; }
  // An exact match ranks before the conversion to double, so every integer type of the variant
  // comes here.
  template <typename Integer>
  Value operator()(Integer) const {
    const double number = variable.numbers.x;
    // The range is checked before the cast, because casting a double that doesn't fit is
    // undefined. For a short, 40000 becomes an empty text, which row.allows then judges in place
    // of a wrapped number. NaN fails both comparisons and goes the same way; 2.7 is cut to 2.
    constexpr double kLeast = std::numeric_limits<Integer>::min(),
                     kMost = std::numeric_limits<Integer>::max();
    return number >= kLeast && number <= kMost ? Value(static_cast<Integer>(number)) : Value(std::wstring());
  }
};

// The same value as among the properties of the drawing.
bool isOfSummary(const VariableRow& row) { return text::equalNoCase(row.name, kHyperlinkBase); }

// Numbers with a fraction are texts in a profile.
struct ToProfile {
  ProfileValues& profile;
  const wchar_t* name;
  // Shorter integers come here too, since promotion to int ranks before conversion to double.
  void operator()(int number) const { profile.writeInt(kSection, name, number); }
  void operator()(double number) const {
    // 17 significant digits are enough for a double to be read back as exactly the same value.
    profile.writeString(kSection, name, text::format(L"%.17g", number).c_str());
  }
  void operator()(const std::wstring& text) const { profile.writeString(kSection, name, text.c_str()); }
  void operator()(const KxGePoint3d& point) const {
    profile.writeString(kSection, name,
                        text::format(L"%.17g,%.17g,%.17g", point.x, point.y, point.z).c_str());
  }
};

struct FromProfile {
  const ProfileValues& profile;
  const wchar_t* name;

  std::optional<std::wstring> read() const {
    KxString text;
    return profile.readString(kSection, name, text) ? std::optional(std::wstring(text.view())) : std::nullopt;
  }
  // All numbers of a text, or none.
  template <std::size_t count>
  std::optional<std::array<double, count>> numbers() const {
    const auto text = read();
    if (!text) return std::nullopt;
    std::array<double, count> result{};
    const wchar_t* next = text->c_str();
    for (std::size_t i = 0; i < count; ++i) {
      wchar_t* end = nullptr;
      result[i] = std::wcstod(next, &end);
      // Each number must end at a comma and the last one at the end of the text. With a count of
      // 3, "1,2,3" passes, "1,2" fails because the text ends where a comma is due, and "1,2,3,4"
      // fails at the third comma.
      if (end == next || *end != (i + 1 < count ? L',' : L'\0')) return std::nullopt;
      // After the last number this points behind the terminator, but the loop ends before anything
      // is read there.
      next = end + 1;
    }
    return result;
  }

  std::optional<Value> operator()(const std::wstring&) const { return read(); }
  std::optional<Value> operator()(double) const {
    const auto found = numbers<1>();
    return found ? std::optional<Value>((*found)[0]) : std::nullopt;
  }
  std::optional<Value> operator()(const KxGePoint3d&) const {
    const auto found = numbers<3>();
    return found ? std::optional<Value>(KxGePoint3d{(*found)[0], (*found)[1], (*found)[2]}) : std::nullopt;
  }
  template <typename Integer>
  std::optional<Value> operator()(Integer) const {
    int number = 0;
    // The round trip through Integer finds numbers that don't fit: as a short, 70000 turns into
    // 4464, differs, and gives none.
    if (!profile.readInt(kSection, name, number) || number != static_cast<Integer>(number))
      return std::nullopt;
    return static_cast<Integer>(number);
  }
};

}  // namespace

// When the summary info can't be read, the search goes on among the named variables. The first one
// with the row's name decides, even if its value is refused.
std::optional<Value> valueInDrawing(const VariableRow& row, const KxDbDatabase& drawing) {
  if (KxDbSummaryInfo info; isOfSummary(row) && kxdbGetSummaryInfo(&drawing, info) == Kstx::eOk)
    return std::wstring(info.hyperlinkBase.view());
  for (const KxDbNamedVariable& variable : headerOf(drawing).namedVariables())
    if (variable.name == row.name) return allowed(row, std::visit(FromNumbers{variable}, row.initial));
  return std::nullopt;
}

bool keepInDrawing(const VariableRow& row, const Value& value, KxDbDatabase& drawing) {
  if (KxDbSummaryInfo info; isOfSummary(row) && kxdbGetSummaryInfo(&drawing, info) == Kstx::eOk) {
    // The info was read whole and is put back whole, so that only this property changes. The value
    // must hold a text here, or std::get throws.
    info.hyperlinkBase = std::get<std::wstring>(value);
    return kxdbPutSummaryInfo(&drawing, info) == Kstx::eOk;
  }
  KxDbNamedVariable variable{row.name};
  std::visit(ToNumbers{variable}, value);
  // Declared outside the condition so that it lives until the function returns and thus spans the
  // call that sets the variable.
  std::optional<UnnoticedChange> unnoticed;
  if (row.kept == VariableKept::Beside) unnoticed.emplace(drawing);
  return setNamedVariable(drawing, variable) == Kstx::eOk;
}

std::optional<Value> valueInProfile(const VariableRow& row) {
  const auto value = std::visit(FromProfile{Host::current().system.profileValues, row.name}, row.initial);
  return value ? allowed(row, *value) : std::nullopt;
}

// Writes the value without asking row.allows; the check comes when it is read again.
void keepInProfile(const VariableRow& row, const Value& value) {
  std::visit(ToProfile{Host::current().system.profileValues, row.name}, value);
}
