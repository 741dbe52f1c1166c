#include "host/commands/named_object_command.h"

#include <algorithm>

#include "host/commands/own_commands.h"
#include "host/commands/typed_names.h"
#include "host/host.h"
#include "host/kxcore/selection.h"
#include "host/kxdb/named_objects.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/dimension_style.h"
#include "kxdb/group.h"
#include "kxdb/layer.h"
#include "kxdb/linetype.h"
#include "kxdb/material.h"
#include "kxdb/multileader_style.h"
#include "kxdb/multiline_style.h"
#include "kxdb/plot_style.h"
#include "kxdb/registered_application.h"
#include "kxdb/services.h"
#include "kxdb/symbol_names.h"
#include "kxdb/table_style.h"
#include "kxdb/text_style.h"
#include "kxdb/visual_style.h"

namespace {

struct Kind {
  const wchar_t* keyword;
  KxRxClass* (*objectClass)();
  KxRxClass* (*table)();  // that takes it, or else the dictionary
  const wchar_t* dictionary;
};

constexpr Kind kKinds[] = {
    {L"Block", KxDbBlockTableRecord::desc, KxDbBlockTable::desc, nullptr},
    {L"Dimstyle", KxDbDimStyleTableRecord::desc, KxDbDimStyleTable::desc, nullptr},
    {L"LAyer", KxDbLayerTableRecord::desc, KxDbLayerTable::desc, nullptr},
    {L"LType", KxDbLinetypeTableRecord::desc, KxDbLinetypeTable::desc, nullptr},
    {L"SHape", KxDbTextStyleTableRecord::desc, KxDbTextStyleTable::desc, nullptr},
    {L"textSTyle", KxDbTextStyleTableRecord::desc, KxDbTextStyleTable::desc, nullptr},
    {L"MLinestyle", KxDbMlineStyle::desc, nullptr, kMlineStyles},
    {L"Plotstyle", KxDbPlaceHolder::desc, nullptr, kPlotStyleNames},
    {L"Tablestyle", KxDbTableStyle::desc, nullptr, kTableStyles},
    {L"Regapp", KxDbRegAppTableRecord::desc, KxDbRegAppTable::desc, nullptr},
    {L"MAterial", KxDbMaterial::desc, nullptr, kMaterials},
    {L"Visualstyle", KxDbVisualStyle::desc, nullptr, kVisualStyles},
    {L"MUltileaderstyle", KxDbMLeaderStyle::desc, nullptr, kMLeaderStyles},
    {L"Group", KxDbGroup::desc, nullptr, kGroups},
};

std::wstring keywords(wchar_t separator) {
  std::wstring all;
  for (const Kind& kind : kKinds) all += (all.empty() ? L"" : std::wstring(1, separator)) + kind.keyword;
  return all;
}

Kstx::ErrorStatus addTo(const KxDbDatabase& drawing, const Kind& kind, const KxString& name,
                        KxDbObject* object) {
  if (kind.table) {
    const KxDbObjectPointer<KxDbSymbolTable> table(drawing.symbolTableId(kind.table()), KxDb::kForWrite);
    auto* record = static_cast<KxDbSymbolTableRecord*>(object);
    record->setName(name);
    return table ? table->add(record) : table.status();
  }
  const KxDbObjectPointer<KxDbDictionary> dictionary(namedDictionary(drawing, kind.dictionary),
                                                     KxDb::kForWrite);
  if (!dictionary) return dictionary.status();
  return dictionary->has(name) ? Kstx::eDuplicateKey : dictionary->setAt(name, object);
}

// A shape file is known by its own name.
void complete(const Kind& kind, const KxString& name, const std::vector<KxDbObjectId>& members,
              KxDbObject& object) {
  if (auto* style = KxDbTextStyleTableRecord::cast(&object)) {
    const bool isShapeFile = std::wstring_view(kind.keyword) == L"SHape";
    style->setIsShapeFile(isShapeFile);
    style->setFileName(isShapeFile ? name : KxString(L"txt"));
  }
  if (auto* group = KxDbGroup::cast(&object))
    for (const KxDbObjectId id : members) group->append(id);
}

void makeNamed() {
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  KxString keyword, name;
  kxedInitGet(RSG_NONULL, keywords(L' ').c_str());
  if (!drawing ||
      kxedGetKword((L"Enter kind of object [" + keywords(L'/') + L"]: ").c_str(), keyword) != RTNORM)
    return;
  if (kxedGetString(1, L"Enter its name: ", name) != RTNORM) return;
  name = withoutOuterBlanks(name);
  const Kind& kind = *std::find_if(std::begin(kKinds), std::end(kKinds),
                                   [&](const Kind& known) { return keyword == known.keyword; });
  if (kxdbSNValid(name, 1) != RTNORM) {
    kxutComplain(L"This is no name for an object.\n");
    return;
  }
  const bool isGroup = kind.objectClass() == KxDbGroup::desc();
  const auto members = isGroup ? Host::current().selection.ask() : std::vector<KxDbObjectId>();
  const KxDbObjectPointer<KxDbObject> object(static_cast<KxDbObject*>(kind.objectClass()->create()));
  if (addTo(*drawing, kind, name, object.get()) == Kstx::eOk)
    complete(kind, name, members, *object);
  else
    kxutComplain(L"The drawing has an object of this kind and name already.\n");
}

}  // namespace

void addNamedObjectCommand(Commands& commands) { addOwnCommands(commands, {{L"NAMED", makeNamed}}); }
