/*
 * Sees to it that the dictionaries for styles, materials, groups and the like exist and hold their
 * standard entries. For each one openDictionary finds or makes the dictionary, and addMissing adds
 * an entry where its name is free, so present entries keep their contents. The standard text style
 * and the linetypes must be in the drawing before, because new entries refer to them.
 */
#include "host/kxdb/default_dictionaries.h"

#include "host/kxdb/named_objects.h"
#include "kxdb/dictionary.h"
#include "kxdb/linetype.h"
#include "kxdb/material.h"
#include "kxdb/multileader_style.h"
#include "kxdb/multiline_style.h"
#include "kxdb/plot_style.h"
#include "kxdb/table_style.h"
#include "kxdb/visual_style.h"

namespace {

const struct {
  const wchar_t* name;
  int type;
} kStyles[] = {{L"2dWireframe", 4}, {L"Wireframe", 5}, {L"Hidden", 6}, {L"Flat", 0}, {L"Flat with edges", 1}};

// Either way the dictionary comes back open for writing, so entries can be added at once. A new
// one is entered among the named objects first, which gives it its place in the drawing.
KxDbObjectPointer<KxDbDictionary> openDictionary(const KxDbDatabase& drawing, const wchar_t* name) {
  KxDbObjectPointer<KxDbDictionary> dictionary(namedDictionary(drawing, name), KxDb::kForWrite);
  if (dictionary) return dictionary;
  dictionary = KxDbObjectPointer<KxDbDictionary>(new KxDbDictionary);
  const KxDbObjectPointer<KxDbDictionary> named(drawing.namedObjectsDictionaryId(), KxDb::kForWrite);
  named->setAt(name, dictionary.get());
  return dictionary;
}

template <typename Class, typename Fill>
void addMissing(KxDbDictionary& dictionary, const wchar_t* name, Fill fill) {
  if (dictionary.has(name)) return;
  const KxDbObjectPointer<Class> entry(new Class);
  // The entry isn't in the drawing yet when it is filled, so the callers' lambdas bring along the
  // ids that they need.
  fill(*entry);
  dictionary.setAt(name, entry.get());
}

void describeCells(KxDbTableStyle& style, KxDbObjectId textStyle) {
  constexpr int kMiddleCentre = 5, kTopCentre = 2;
  KxArray<KxDbTableCellStyle> cells;
  // Only the title gets a text height here; the other two keep the one a cell style starts with.
  cells.append({.name = L"_TITLE", .textStyle = textStyle, .textHeight = 6, .alignment = kMiddleCentre});
  cells.append({.name = L"_HEADER", .textStyle = textStyle, .alignment = kMiddleCentre});
  cells.append({.name = L"_DATA", .textStyle = textStyle, .alignment = kTopCentre});
  style.setCellStyles(cells);
}

void fillLines(KxDbMlineStyle& style, KxDbObjectId linetype) {
  KxArray<KxDbMlineElement> elements;
  // Two lines, half a unit to either side of the middle and so one unit apart.
  for (const double offset : {0.5, -0.5}) elements.append({.offset = offset, .linetype = linetype});
  style.setElements(elements);
}

}  // namespace

void addMissingDictionaries(KxDbDatabase& drawing) {
  const auto nothing = [](auto&) {};
  const KxDbObjectId text = KxDbSymbolUtilities::textStyleStandardId(&drawing);
  // The opened dictionary is a temporary that lives to the end of the statement, hence throughout
  // addMissing.
  addMissing<KxDbMlineStyle>(*openDictionary(drawing, kMlineStyles), standardStr,
                             [&](KxDbMlineStyle& style) { fillLines(style, drawing.byLayerLinetype()); });
  addMissing<KxDbPlaceHolder>(*openDictionary(drawing, kPlotStyleNames), plotStyleNormalNameStr, nothing);
  addMissing<KxDbTableStyle>(*openDictionary(drawing, kTableStyles), standardStr,
                             [&](KxDbTableStyle& style) { describeCells(style, text); });
  addMissing<KxDbMLeaderStyle>(*openDictionary(drawing, kMLeaderStyles), standardStr,
                               [&](KxDbMLeaderStyle& style) { style.setTextStyleId(text); });
  // Held in a variable, so that it is opened once for all three entries.
  const auto materials = openDictionary(drawing, kMaterials);
  for (const wchar_t* name : {kKxDbByLayer, kKxDbByBlock, L"Global"})
    addMissing<KxDbMaterial>(*materials, name, nothing);
  // Opened just to make it exist; it gets no entries.
  openDictionary(drawing, kGroups);
  const auto visualStyles = openDictionary(drawing, kVisualStyles);
  for (const auto& [name, type] : kStyles)
    addMissing<KxDbVisualStyle>(*visualStyles, name,
                                [type = type](KxDbVisualStyle& style) { style.setType(type); });
}
