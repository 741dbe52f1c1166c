/*
 * Adds limits, read-only flags and result types to variables whose values live outside Variables.
 * Because every row is Elsewhere, Variables::get() passes over it and asks sessionVariable(),
 * drawingVariable() and viewVariable() in turn, while set() uses it only to refuse a value before
 * the drawing or view setter runs. The initial values stay empty, as neither get() nor the type
 * test in allows() needs them.
 */
#include "host/kxcore/variable_tables/variable_tables.h"
#include "kxbase/resbuf.h"

namespace {

VariableRow limited(const wchar_t* name, double least, double most = kAnyNumber) {
  return {.name = name, .initial = {}, .kept = VariableKept::Elsewhere, .least = least, .most = most};
}
VariableRow readOnly(const wchar_t* name) {
  return {.name = name, .initial = {}, .kept = VariableKept::Elsewhere, .isReadOnly = true};
}
// RTPOINT replaces the RT3DPOINT that kxedGetVarEx would otherwise report.
VariableRow flatPoint(const wchar_t* name) {
  return {.name = name, .initial = {}, .kept = VariableKept::Elsewhere, .type = RTPOINT};
}

}  // namespace

std::span<const VariableRow> variableLimits() {
  // VIEWTWIST is both read-only and an RTANG, a pair that no builder above gives.
  static const VariableRow rows[] = {
      limited(L"CELTSCALE", kAboveZero),
      limited(L"CELWEIGHT", -3, 211),
      readOnly(L"DATE"),
      readOnly(L"DBMOD"),
      readOnly(L"DWGNAME"),
      readOnly(L"DWGPREFIX"),
      readOnly(L"EXTMAX"),
      readOnly(L"EXTMIN"),
      flatPoint(L"LIMMAX"),
      flatPoint(L"LIMMIN"),
      readOnly(L"LOGINNAME"),
      limited(L"MEASUREMENT", 0, 1),
      limited(L"MLEADERSCALE", 0),
      limited(L"MSLTSCALE", 0, 1),
      limited(L"PERSPECTIVE", 0, 1),
      readOnly(L"PEXTMAX"),
      readOnly(L"PEXTMIN"),
      limited(L"QTEXTMODE", 0, 1),
      limited(L"TEXTSIZE", kAboveZero),
      limited(L"TILEMODE", 0, 1),
      readOnly(L"PUCSORG"),
      readOnly(L"PUCSXDIR"),
      readOnly(L"PUCSYDIR"),
      readOnly(L"UCSORG"),
      readOnly(L"UCSXDIR"),
      readOnly(L"UCSYDIR"),
      readOnly(L"UNDOCTL"),
      readOnly(L"VIEWCTR"),
      readOnly(L"VIEWDIR"),
      readOnly(L"VIEWSIZE"),
      {.name = L"VIEWTWIST",
       .initial = {},
       .kept = VariableKept::Elsewhere,
       .isReadOnly = true,
       .type = RTANG},
  };
  return rows;
}
