/*
 * Covers the text side of table formulas: column names, placeholders for the tables that a formula
 * names, and references written with or without their own table. Object numbers are known only at
 * run time, so the cases hold "#" and "@", which with() fills in on both sides of a comparison.
 * Formulas that don't fit the expected form have to come back unchanged.
 */
#include "fields/formula_text.h"
#include "host/kxcore/documents.h"
#include "kxdb/cell_names.h"
#include "kxdb/database.h"
#include "kxdb/layer.h"
#include "tests/support/host_test.h"

namespace {

class FormulaText : public DocumentTest {
 protected:
  // With "#" for the number of the table and "@" for that of another object.
  std::wstring with(std::wstring_view text) const {
    std::wstring result;
    for (const wchar_t c : text)
      result += c == L'#'   ? std::to_wstring(table.number())
                : c == L'@' ? std::to_wstring(other.number())
                            : std::wstring(1, c);
    return result;
  }

  const KxDbObjectId table = drawing.database->layerZero();  // any object has a number
  const KxDbObjectId other = drawing.database->modelSpaceId();
};

TEST_F(FormulaText, NamesColumnsAsSpreadsheetsDo) {
  const std::pair<int, const wchar_t*> kNames[] = {{-1, L""},   {0, L"A"},   {25, L"Z"},   {26, L"AA"},
                                                   {51, L"AZ"}, {52, L"BA"}, {701, L"ZZ"}, {702, L"AAA"}};
  // There is no digit for zero, so AA follows Z: 26 single letters and 676 pairs make ZZ the
  // column 701 and AAA the column 702.
  for (const auto& [column, name] : kNames) EXPECT_EQ(columnLetters(column), name) << column;
}

TEST_F(FormulaText, NamesTablesByPlaceholdersInCodes) {
  const struct {
    const wchar_t *formula, *code;
    std::vector<KxDbObjectId> used;
  } kCases[] = {
      {L"Table(#).A1+2", L"Table(%<\\_ObjId #>%).A1+2", {table}},
      {L"TABLE(# x).B1", L"TABLE(%<\\_ObjId #>%).B1", {table}},
      {L"table(@).A1*Table(#).Evaluate(Sum(A1:B2))",
       L"table(%<\\_ObjId @>%).A1*Table(%<\\_ObjId #>%).Evaluate(Sum(A1:B2))",
       {other, table}},
      {L"Table(999999).A1", L"Table(%<\\_ObjId 999999>%).A1", {KxDbObjectId()}},
      {L"Table(#).A1+Table().A1", L"Table(#).A1+Table().A1", {}},
      {L"Table(#).A1+Table(#", L"Table(#).A1+Table(#", {}},
      {L"2+3", L"2+3", {}},
  };
  for (const auto& each : kCases) {
    KxArray<KxDbObjectId> used;
    // The ids are collected in the order of the formula, not of the list passed in. A number that
    // isn't in the list still gets a placeholder, with a null id. One malformed or unclosed Table(
    // leaves the whole formula alone and collects nothing.
    EXPECT_EQ(rewriteTableReferences(with(each.formula), {table, other}, used), with(each.code).c_str());
    EXPECT_EQ(std::vector(used.begin(), used.end()), each.used) << text::toUtf8(each.formula);
  }
  KxArray<KxDbObjectId> used;
  // With no tables to choose from, nothing is replaced, unlike the unknown number above.
  EXPECT_EQ(rewriteTableReferences(L"Table(5).A1", KxArray<KxDbObjectId>(), used), L"Table(5).A1");
}

TEST_F(FormulaText, ReadsTheSameWithinItsTableAndOutside) {
  const struct {
    const wchar_t *formula, *outside;
  } kCases[] = {
      {L"Sum(A1:B2)*2", L"Table(#).Evaluate(Sum(A1:B2))*2"},
      {L"(A1+B1)/2", L"(Table(#).A1+Table(#).B1)/2"},
      {L"-(ab12^(Count(A1:A3)-1))", L"-(Table(#).ab12^(Table(#).Evaluate(Count(A1:A3))-1))"},
      {L"Min(A1:A3)", L"Min(A1:A3)"},
      {L"PI", L"PI"},
      {L"Table(5).A1", L"Table(5).A1"},
      {L"(A1", L"(A1"},
      {L")A1(", L")A1("},
  };
  // Single cells get the table in front, while Sum and Count over a range go into Evaluate() as a
  // whole. Min, PI, formulas that already name a table, and unbalanced brackets stay as they are.
  for (const auto& each : kCases)
    EXPECT_EQ(qualifyTableReferences(each.formula, table), with(each.outside).c_str());
  // A null id names no table, so there is nothing to put in front.
  EXPECT_EQ(qualifyTableReferences(L"A1", KxDbObjectId()), L"A1");

  const struct {
    const wchar_t *formula, *within;
  } kExisting[] = {
      {L"Table(#).Evaluate(Sum(A1:B2))", L"Sum(A1:B2)"},
      {L" table(#).A1", L"A1"},
      {L"Table(#).Sum(A1:B2)", L"Sum(A1:B2)"},
      {L"Table(@).A1", L"Table(@).A1"},
      {L"Table(#).A1+1", L"Table(#).A1+1"},
      {L"Table(#).Evaluate(Sum(A1:B2))+(1)", L"Table(#).Evaluate(Sum(A1:B2))+(1)"},
      {L"", L""},
  };
  // The table is dropped only if the entire formula is one reference to it.
  // "Table(#).Evaluate(Sum(A1:B2))+(1)" also ends in a bracket, but not the one that closes
  // Evaluate.
  for (const auto& each : kExisting)
    EXPECT_EQ(bareTableReference(with(each.formula), table), with(each.within).c_str());
}

TEST_F(FormulaText, TakesAnyDepth) {
  // Deep enough that a function calling itself for each bracket would run out of stack.
  constexpr std::size_t kDepth = 300'000;
  const std::wstring deep = std::wstring(kDepth, L'(') + L"A1" + std::wstring(kDepth, L')');
  // All brackets are still there, and only A1 has grown by its table.
  EXPECT_EQ(qualifyTableReferences(deep, table).view().size(), 2 * kDepth + with(L"Table(#).A1").size());
  KxArray<KxDbObjectId> used;
  std::wstring tables;
  // None of these is ever closed, so the text comes back unchanged.
  for (int i = 0; i < 2000; ++i) tables += L"Table((";
  EXPECT_EQ(rewriteTableReferences(tables, {table}, used), tables.c_str());
}

}  // namespace
