/*
 * Makes one named object, such as a layer, a style or a group, from a kind and a name that the
 * user types. The table of kinds drives the work: it supplies the keywords for the prompt, the
 * class to make and, for kinds that live in a dictionary rather than a symbol table, that
 * dictionary. makeNamed asks and checks, make adds the object, and complete fills in what groups
 * and shapes need beyond a name.
 */
#include "host/commands/named_object_command.h"

#include <algorithm>

#include "host/commands/own_commands.h"
#include "host/commands/typed_names.h"
#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/selection.h"
#include "host/kxdb/default_contents.h"
#include "host/kxdb/named_objects.h"
#include "kxbase/status.h"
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
  KxRxClass* (*made)();  // the class of the table that gets a record, or of the new object in the dictionary
  // Null for a kind that is a record in a symbol table; make chooses its way by this.
  const wchar_t* dictionary = nullptr;
};

// complete compares this pointer, not the letters. Shapes and text styles share one table class,
// so the class couldn't tell them apart.
constexpr const wchar_t* kShape = L"SHape";

constexpr Kind kKinds[] = {
    {L"Block", KxDbBlockTable::desc},
    {L"Dimstyle", KxDbDimStyleTable::desc},
    {L"LAyer", KxDbLayerTable::desc},
    {L"LType", KxDbLinetypeTable::desc},
    {kShape, KxDbTextStyleTable::desc},
    {L"textSTyle", KxDbTextStyleTable::desc},
    {L"MLinestyle", KxDbMlineStyle::desc, kMlineStyles},
    {L"Plotstyle", KxDbPlaceHolder::desc, kPlotStyleNames},
    {L"Tablestyle", KxDbTableStyle::desc, kTableStyles},
    {L"Regapp", KxDbRegAppTable::desc},
    {L"MAterial", KxDbMaterial::desc, kMaterials},
    {L"Visualstyle", KxDbVisualStyle::desc, kVisualStyles},
    {L"MUltileaderstyle", KxDbMLeaderStyle::desc, kMLeaderStyles},
    {L"Group", KxDbGroup::desc, kGroups},
};

// A space gives the list for kxedInitGet, a slash the one shown to the user, as in
// Block/Dimstyle/LAyer. The capitals are the letters that suffice when typing.
std::wstring keywords(wchar_t separator) {
  std::wstring all;
  for (const Kind& kind : kKinds) all += (all.empty() ? L"" : std::wstring(1, separator)) + kind.keyword;
  return all;
}

// Null when the name is taken.
KxDbObjectId make(const KxDbDatabase& drawing, const Kind& kind, const KxString& name) {
  if (!kind.dictionary) {
    // A shape and a text style can't have the same name, since both are looked for in the text
    // style table.
    if (!recordNamed(drawing, kind.made(), name).isNull()) return {};
    const KxDbObjectPointer<KxDbSymbolTable> table(drawing.symbolTableId(kind.made()), KxDb::kForWrite);
    return table ? addUsualRecord(*table, name) : KxDbObjectId();
  }
  const KxDbObjectPointer<KxDbDictionary> dictionary(namedDictionary(drawing, kind.dictionary),
                                                     KxDb::kForWrite);
  if (!dictionary || dictionary->has(name)) return {};
  const KxDbObjectPointer<KxDbObject> object(static_cast<KxDbObject*>(kind.made()->create()));
  return dictionary->setAt(name, object.get()) == Kstx::eOk ? object->objectId() : KxDbObjectId();
}

void complete(const Kind& kind, const KxString& name, const std::vector<KxDbObjectId>& members,
              KxDbObjectId made) {
  // Opening as a group fails for an object of another class, so only groups get members.
  if (const KxDbObjectPointer<KxDbGroup> group(made, KxDb::kForWrite); group)
    for (const KxDbObjectId id : members) group->append(id);
  // For other kinds the id is null, nothing opens and the work ends below.
  const KxDbObjectPointer<KxDbTextStyleTableRecord> shape(kind.keyword == kShape ? made : KxDbObjectId(),
                                                          KxDb::kForWrite);
  if (!shape) return;
  shape->setIsShapeFile(true);
  shape->setFileName(name);  // by which it is known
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
  // The search finds an entry, since the list that kxedGetKword accepts was made from this same
  // table.
  const Kind& kind = *std::find_if(std::begin(kKinds), std::end(kKinds),
                                   [&](const Kind& known) { return keyword == known.keyword; });
  if (kxdbSNValid(name, 1) != RTNORM) {
    kxutComplain(L"This is no name for an object.\n");
    return;
  }
  const bool isGroup = kind.made() == KxDbGroup::desc();
  // The members are asked for before anything is made, so that giving up here leaves no empty
  // group behind.
  const auto members = isGroup ? Host::current().selection.ask() : std::vector<KxDbObjectId>();
  if (isGroup && Host::current().prompts.lastStatus == RTCAN) return;
  const KxDbObjectId made = make(*drawing, kind, name);
  if (made.isNull())
    kxutComplain(L"The drawing has an object of this kind and name already.\n");
  else
    complete(kind, name, members, made);
}

}  // namespace

void addNamedObjectCommand(Commands& commands) { addOwnCommands(commands, {{L"NAMED", makeNamed}}); }
