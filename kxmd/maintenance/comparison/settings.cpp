/*
 * Keeps the styles of the compared sets in a record in the drawing's named objects dictionary.
 * Loading starts from the usual styles and overwrites those for which the record has a usable
 * value. Saving compares with the usual styles again and writes only the differences, so both
 * directions depend on usualStyles and on the same item codes.
 */
#include "maintenance/comparison/settings.h"

#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/xrecord.h"
#include "maintenance/comparison/color_chunk.h"

namespace {

constexpr const wchar_t* kRecord = L"KSTX_OCMP";
// Each kind of value takes one code for each set: colours 311 to 313, linetypes 331 to 333, layers
// 334 to 336. Layers follow linetypes without a gap, so a fourth set would make the codes collide.
constexpr int kVersion = 280, kFirstColor = 311, kFirstLinetype = 331, kFirstLayer = 334;
constexpr std::uint16_t kUsualColors[] = {2, 1, 8};

// The layer is whichever one is current in the drawing at the time of the call.
std::array<ComparedSetStyle, kComparedSets> usualStyles(const KxDbDatabase& drawing) {
  std::array<ComparedSetStyle, kComparedSets> styles;
  for (std::size_t i = 0; i < kComparedSets; ++i)
    styles[i] = {KxCmColor(KxCmEntityColor::kByACI, kUsualColors[i]), drawing.byLayerLinetype(),
                 drawing.clayer()};
  return styles;
}

void read(const KxDbXrecordItem& item, std::array<ComparedSetStyle, kComparedSets>& styles) {
  // Turns an item's code into its set, or null when the code is outside this kind's range. Code
  // 332 is set 1 counted from 331, but -2 counted from 334, so it changes no layer.
  const auto setOf = [&](int first) -> ComparedSetStyle* {
    const int at = item.code - first;
    return at >= 0 && at < static_cast<int>(kComparedSets) ? &styles[static_cast<std::size_t>(at)] : nullptr;
  };
  const auto* bytes = item.value.get<KxArray<std::uint8_t>>();
  if (ComparedSetStyle* style = setOf(kFirstColor); style && bytes) readColorChunk(*bytes, style->color);
  const auto* id = item.value.get<KxDbSoftPointerId>();
  // A linetype or layer that has been erased since leaves the usual one in place.
  if (!id || !id->isValid() || id->isErased()) return;
  if (ComparedSetStyle* style = setOf(kFirstLinetype)) style->linetype = *id;
  if (ComparedSetStyle* style = setOf(kFirstLayer)) style->layer = *id;
}

KxArray<KxDbXrecordItem> unusualOnes(const OcmpSettings& settings) {
  const auto usual = usualStyles(settings.database);
  KxArray<KxDbXrecordItem> items;
  const auto add = [&](int first, std::size_t at, const KxValue& value) {
    // The version goes in ahead of the first difference only, so an empty list still means that
    // nothing differs.
    if (items.isEmpty()) items.append(KxDbXrecordItem{kVersion, 1});
    items.append(KxDbXrecordItem{first + static_cast<int>(at), value});
  };
  for (std::size_t i = 0; i < kComparedSets; ++i)
    if (settings.styles[i].color != usual[i].color)
      add(kFirstColor, i, KxValue(colorChunk(settings.styles[i].color)));
  for (std::size_t i = 0; i < kComparedSets; ++i)
    if (settings.styles[i].linetype != usual[i].linetype && settings.styles[i].linetype.isValid())
      add(kFirstLinetype, i, KxValue(KxDbSoftPointerId(settings.styles[i].linetype)));
  for (std::size_t i = 0; i < kComparedSets; ++i)
    if (settings.styles[i].layer != usual[i].layer && settings.styles[i].layer.isValid())
      add(kFirstLayer, i, KxValue(KxDbSoftPointerId(settings.styles[i].layer)));
  return items;
}

}  // namespace

// styles is declared before database and so is initialised first; it has to use the parameter, not
// the member.
OcmpSettings::OcmpSettings(KxDbDatabase& drawing) : styles(usualStyles(drawing)), database(drawing) {
  const KxDbObjectPointer<KxDbDictionary> named(drawing.namedObjectsDictionaryId());
  KxDbObjectId id;
  if (!named || named->getAt(kRecord, id) != Kstx::eOk) return;
  const KxDbObjectPointer<KxDbXrecord> record(id);
  if (!record) return;
  for (const KxDbXrecordItem& item : record->items()) read(item, styles);
}

void saveOcmpSettings(const OcmpSettings& settings) {
  const KxDbObjectPointer<KxDbDictionary> named(settings.database.namedObjectsDictionaryId(),
                                                KxDb::kForWrite);
  if (!named) return;
  const KxArray<KxDbXrecordItem> items = unusualOnes(settings);
  if (items.isEmpty()) {
    // A record left behind would bring the old styles back on the next load.
    if (named->has(kRecord)) named->remove(kRecord);
    return;
  }
  KxDbObjectId id;
  named->getAt(kRecord, id);
  const KxDbObjectPointer<KxDbXrecord> kept(id, KxDb::kForWrite);
  if (kept) {
    kept->setItems(items);
    return;
  }
  const KxDbObjectPointer<KxDbXrecord> made(new KxDbXrecord);
  if (named->setAt(kRecord, made.get()) == Kstx::eOk) made->setItems(items);
}
