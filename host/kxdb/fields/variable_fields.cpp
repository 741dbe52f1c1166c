/*
 * Answers a field's request for a named value. evaluateVariable deals with links, program
 * constants, the date and the login name itself, then asks ofDrawing, and turns to the settings
 * when the drawing has no answer. ofDrawing searches custom properties, the summary, the file and
 * the layout, mostly through tables that pair a name with a way to get its value. Names are
 * compared without regard to case.
 */
#include "host/kxdb/fields/variable_fields.h"

#include <algorithm>
#include <numbers>

#include "host/host.h"
#include "host/kxdb/drawing_properties.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/layouts.h"
#include "host/kxdb/settings.h"
#include "kxdb/layout.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

namespace {

// Zero means that there is no date, and gives an empty value instead of a day in the calendar.
KxValue dateOf(std::int64_t packed) {
  return packed == 0 ? KxValue() : KxValue(KxDbImpDate::ofPackedValue(packed));
}

// A drawing without a file may still have a name.
std::wstring fileOf(const KxDbDatabase& drawing) {
  const KxString saved = drawing.getFilename();
  if (!saved.isEmpty()) return std::wstring(saved.view());
  const auto part = [&](const wchar_t* name) {
    // Both settings have to exist and hold strings, since neither is checked here.
    return std::get<std::wstring>(*settings().get(name, &drawing));
  };
  return part(L"DWGPREFIX") + part(L"DWGNAME");
}

KxValue plotScale(const KxDbLayout& layout) {
  const auto [paper, drawn] = layout.customPrintScale();
  // 1 on paper for 50 drawn gives 0.02. A scale with nothing drawn gives 0 instead of a division
  // by zero.
  return drawn == 0 ? 0.0 : paper / drawn;
}

KxValue orientation(const KxDbLayout& layout) {
  const bool isTurned =
      layout.plotRotation() == KxDb::k90degrees || layout.plotRotation() == KxDb::k270degrees;
  const bool isWide = layout.plotPaperSize().x > layout.plotPaperSize().y;
  // Turning by a quarter swaps the sides: 297 x 210 is wide and reads Landscape, but Portrait when
  // turned by 90 degrees. A square sheet counts as not wide, so it is Portrait unless turned.
  return isWide != isTurned ? L"Landscape" : L"Portrait";
}

KxValue paperSize(const KxDbLayout& layout) {
  return text::format(L"%g x %g mm", layout.plotPaperSize().x, layout.plotPaperSize().y);
}

const struct {
  const wchar_t* name;
  KxValue (*get)(const KxDbLayout&);
} kOfLayout[] = {
    {L"PlotScale", plotScale},
    {L"PlotOrientation", orientation},
    {L"PaperSize", paperSize},
    {L"PlotDate", [](const KxDbLayout& layout) { return dateOf(layout.plotDate()); }},
    {L"PlotStyleTable", [](const KxDbLayout& layout) -> KxValue { return layout.plotStyleTable(); }},
    {L"DeviceName", [](const KxDbLayout& layout) -> KxValue { return layout.plotDevice(); }},
    {L"PageSetupName", [](const KxDbLayout& layout) -> KxValue { return layout.pageSetupName(); }},
};

const struct {
  const wchar_t* name;
  KxValue (*get)(const KxDbDatabase&);
} kOfFile[] = {
    {L"Filename", [](const KxDbDatabase& drawing) -> KxValue { return fileOf(drawing); }},
    {L"Filesize",
     [](const KxDbDatabase& drawing) -> KxValue {
       // A size that can't be had shows as 0, not as an error.
       return Host::current().machine.files.size(drawing.getFilename().view()).value_or(0);
     }},
    {L"SaveDate",
     [](const KxDbDatabase& drawing) {
       const KxDbSavingRecord* record = savingRecordOf(drawing);
       // A drawing without a saving record has no date of saving, while its creation date below
       // falls back to the drawing's state.
       return dateOf(record ? record->lastSaved() : 0);
     }},
    {L"CreateDate",
     [](const KxDbDatabase& drawing) {
       const KxDbSavingRecord* record = savingRecordOf(drawing);
       return dateOf(record ? record->created() : drawing.state().created);
     }},
};

const struct {
  const wchar_t* name;
  // Which member of the summary to read; ofDrawing applies it to the summary it has just fetched.
  KxString KxDbSummaryInfo::*value;
} kOfSummary[] = {
    {L"Title", &KxDbSummaryInfo::title},
    {L"Subject", &KxDbSummaryInfo::subject},
    {L"Author", &KxDbSummaryInfo::author},
    {L"Keywords", &KxDbSummaryInfo::keywords},
    {L"Comments", &KxDbSummaryInfo::comments},
    {L"HyperlinkBase", &KxDbSummaryInfo::hyperlinkBase},
    {L"LastSavedBy", &KxDbSummaryInfo::lastSavedBy},
};

// What the language for programs in the drawing has from its start.
const struct {
  const wchar_t* name;
  KxValue value;
} kOfPrograms[] = {
    {L"kxrx_cmd_modal", 0},    {L"kxrx_cmd_transparent", 1}, {L"kxrx_cmd_usepickset", 2},
    {L"kxrx_cmd_redraw", 4},   {L"initstring", L""},         {L"pause", L"\\"},
    {L"pi", std::numbers::pi},
};

// Gives a pointer into the rows, or null, so the rows must outlive its use.
template <typename Rows>
auto find(const Rows& rows, std::wstring_view name) -> decltype(&*std::begin(rows)) {
  for (const auto& row : rows)
    if (KxString(row.name).compareNoCase(name) == 0) return &row;
  return nullptr;
}

bool takePrefix(std::wstring_view& name, std::wstring_view prefix) {
  // A name shorter than the prefix is compared as a whole and fails. The name is only changed on a
  // match, so a caller can go on with it after a failure.
  if (!text::equalNoCase(name.substr(0, prefix.size()), prefix)) return false;
  name.remove_prefix(prefix.size());
  return true;
}

// The text of "address##text#0", or the address where there is none.
FieldResult shownLink(std::wstring_view link) {
  link = text::trim(link);
  if (link.size() < 2 || !link.starts_with(L'"') || !link.ends_with(L'"')) return Kstx::eInvalidInput;
  std::wstring plain;
  // Walks between the outer quotes and leaves out each backslash that stands before a quote, so
  // that \" becomes a plain quote. Other backslashes stay, as paths need them.
  for (std::size_t i = 1; i + 1 < link.size(); ++i)
    if (!link.substr(i).starts_with(L"\\\"")) plain += link[i];
  const std::size_t middle = plain.find(L"##");
  if (middle == plain.npos) return plain;
  const std::size_t start = middle + 2;
  // In address##text#0 the text starts at 9 and the last # is at 13, which leaves the four letters
  // of text. In address## the last # lies before the start; the maximum then makes the length 0
  // instead of letting it wrap around, and the address is shown.
  const std::wstring shown = plain.substr(start, std::max(plain.rfind(L'#'), start) - start);
  return shown.empty() ? plain.substr(0, middle) : shown;
}

FieldResult ofDrawing(const KxDbDatabase& drawing, std::wstring_view name) {
  KxDbSummaryInfo summary;
  kxdbGetSummaryInfo(&drawing, summary);
  // The prefix is taken from a copy, because the tables below need the whole name.
  std::wstring_view custom = name;
  if (takePrefix(custom, L"CustomDP.")) {
    const auto* property = find(summary.custom, custom);
    return property ? FieldResult(property->value) : Kstx::eKeyNotFound;
  }
  if (const auto* row = find(kOfSummary, name)) return summary.*row->value;
  if (const auto* row = find(kOfFile, name)) return row->get(drawing);
  const auto* row = find(kOfLayout, name);
  // The layout is only looked up for a name that needs one. Without a layout such a name counts as
  // unknown.
  const KxDbLayout* layout = row ? layoutOf(drawing) : nullptr;
  return layout ? FieldResult(row->get(*layout)) : Kstx::eKeyNotFound;
}

}  // namespace

FieldResult evaluateVariable(std::wstring_view request, const EvaluatedField& asked) {
  // Tested before trimming, because the blank after href belongs to the prefix.
  if (takePrefix(request, L"\\href ")) return shownLink(request);
  request = text::trim(request);
  if (takePrefix(request, L"Lisp.")) {
    const auto* row = find(kOfPrograms, request);
    // An unknown name after this prefix ends the search; it isn't looked for in the drawing or the
    // settings.
    return row ? FieldResult(row->value) : Kstx::eKeyNotFound;
  }
  if (text::equalNoCase(request, L"Date")) return KxDbImpDate(KxDbImpDate::kLocalTime);
  if (text::equalNoCase(request, L"Login")) return Host::current().loginName;
  if (asked.drawing)
    if (const FieldResult found = ofDrawing(*asked.drawing, request); found.status == Kstx::eOk) return found;
  const auto value = settings().get(request, asked.drawing);
  if (!value) return Kstx::eKeyNotFound;
  return std::visit([](const auto& held) { return FieldResult(held); }, *value);
}
