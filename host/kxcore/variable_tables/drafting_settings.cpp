/*
 * Supplies variable rows, most of them kept in the drawing, for variableTables() to list. Some
 * rows carry functions besides their limits: Variables::keep() passes a new text through keptText,
 * which returns the form to store or refuses it, and Variables::namedObjects() looks the stored
 * text up in the table that namedIn gives. The small builders fill in these fields for rows that
 * share them.
 */
#include "host/kxcore/variable_tables/variable_tables.h"
#include "host/kxdb/drawings.h"
#include "kxbase/status.h"
#include "kxcore/variables.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/layer.h"
#include "kxdb/linetype.h"
#include "kxdb/services.h"
#include "kxdb/symbol_names.h"

namespace {

bool isDefault(const std::wstring& text) { return text.empty() || text == L"."; }

// The default arrow has no name.
std::optional<std::wstring> arrowBlock(const std::wstring& name) {
  // Both the empty text and "." are stored as empty, so the default has one stored form.
  if (isDefault(name)) return L"";
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  const auto* blocks =
      drawing ? liveObject<KxDbSymbolTable>(drawing->symbolTableId(KxDbBlockTable::desc())) : nullptr;
  KxDbObjectId id;
  // Without a working drawing the name is refused, just as an unknown block is.
  return blocks && blocks->getIdAt(name, id) == Kstx::eOk ? std::optional(name) : std::nullopt;
}

// The drawing may get the layer later. "." stands for the current one.
std::optional<std::wstring> layerName(const std::wstring& name) {
  // An empty text becomes ".", which is also the initial value of DIMLAYER.
  if (isDefault(name)) return L".";
  return kxdbSNValid(name.c_str(), 0) == RTNORM ? std::optional(name) : std::nullopt;
}

// No coordinate system but the world's has a name here.
std::optional<std::wstring> namedUcs(const std::wstring& name) {
  return isDefault(name) ? std::optional<std::wstring>(L"") : std::nullopt;
}

VariableRow named(const wchar_t* name, decltype(VariableRow::keptText) keptText,
                  decltype(VariableRow::namedIn) table = nullptr) {
  return {.name = name,
          .initial = std::wstring(),
          .kept = VariableKept::Drawing,
          .keptText = keptText,
          .namedIn = table};
}

// There is no keptText here, so a text is kept as given, whether or not a linetype has that name.
VariableRow linetype(const wchar_t* name) {
  return {.name = name,
          .initial = std::wstring(L"."),
          .kept = VariableKept::Drawing,
          .namedIn = KxDbLinetypeTable::desc};
}

}  // namespace

std::span<const VariableRow> draftingSettings() {
  using enum VariableKept;
  // Static, because the returned span and the pointers in Variables refer to these rows after the
  // call returns. CHAMFERD spells out both infinite limits only to reach the later field type,
  // which makes kxedGetVarEx report RTORINT instead of RTREAL.
  static const VariableRow rows[] = {
      {L"CHAMFERD", 0.0, Drawing, -kAnyNumber, kAnyNumber, false, RTORINT},
      {L"DIMALTF", 0.03937007874, Drawing, kAboveZero},
      {L"DIMAPOST", std::wstring(), Drawing},
      {L"DIMFXLON", short{0}, Drawing, 0, 1},
      {.name = L"DIMLAYER",
       .initial = std::wstring(L"."),
       .kept = Drawing,
       .keptText = layerName,
       .namedIn = KxDbLayerTable::desc},
      named(L"DIMBLK1", arrowBlock, KxDbBlockTable::desc),
      named(L"DIMBLK2", arrowBlock, KxDbBlockTable::desc),
      named(L"DIMLDRBLK", arrowBlock, KxDbBlockTable::desc),
      linetype(L"DIMLTEX1"),
      linetype(L"DIMLTEX2"),
      linetype(L"DIMLTYPE"),
      {L"DIMPOST", std::wstring(), Drawing},
      {L"DIMSAH", short{0}, Drawing, 0, 1},
      {L"DIMTFAC", 1.0, Drawing, kAboveZero},
      {L"DIMTVP", 0.0, Drawing},
      {L"FACETERDEVNORMAL", 15.0 * 0.017453292519943295, Profile, 0},
      {L"HYPERLINKBASE", std::wstring(), Drawing},
      {L"INSUNITS", short{4}, Drawing, 0, 20},
      {L"LOFTANG1", 1.5707963267948966},
      {L"LOFTANG2", 1.5707963267948966},
      {L"LOFTPARAM", short{7}, Profile, 0, 15},
      {L"LTSCALE", 1.0, Drawing, kAboveZero},
      {L"NORTHDIRECTION", 0.0, Drawing, -kAnyNumber, kAnyNumber, false, RTORINT},
      {L"PERSPECTIVECLIP", 5.0, Drawing, 0.01, 10},
      named(L"PUCSBASE", namedUcs),
      {L"REVCLOUDAPPROXARCLEN", 15.0, Drawing, kAboveZero},
      {L"SHPNAME", std::wstring(), Session},
      {L"SNAPBASE", KxGePoint3d(), Drawing, -kAnyNumber, kAnyNumber, false, RTPOINT},
      {L"TEXTANGLE", 0.0},
      named(L"UCSBASE", namedUcs),
  };
  return rows;
}
