#include "host/kxdb/entities/table_look.h"

#include <algorithm>

#include "kxdb/database.h"

Kstx::ErrorStatus KxDbTable::getCellStyles(KxArray<KxString>& names) const {
  names = {L"_TITLE", L"_HEADER", L"_DATA"};
  return Kstx::eOk;
}

bool hasCellStyle(const KxDbTable& table, const KxString& style) {
  KxArray<KxString> names;
  table.getCellStyles(names);
  return std::any_of(names.begin(), names.end(),
                     [&](const KxString& name) { return style.compareNoCase(name.view()) == 0; });
}

CellLook lookOf(const KxDbTable& table, const KxString& style) {
  constexpr double kTitleHeight = 6;
  const KxDbDatabase* drawing = table.database();
  CellLook look;
  if (drawing) look.textStyle = drawing->textstyle();
  if (style.compareNoCase(L"_TITLE") == 0) look.textHeight = kTitleHeight;
  return look;
}
