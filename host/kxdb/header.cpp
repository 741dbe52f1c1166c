/*
 * Keeps a drawing's variables in its header object, beside the ids of the parts that it owns, and
 * gives the database its getters and setters for them. The list KXDB_HEADER_VARIABLES is expanded
 * for comparing, for merging and for the access from the database, so these keep in step with it.
 * A write from the database passes mayBe, then setVariable opens the header, sets the value,
 * closes it and tells the reactors. Named variables are kept in an array and looked up by name.
 */
#include "host/kxdb/header.h"

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/file/member_walk.h"
#include "host/kxdb/settings.h"
#include "kxdb/database.h"
#include "kxdb/layer.h"
#include "strings/characters.h"

static auto membersOf(const KxDbNamedVariable*) {
  return std::tuple(&KxDbNamedVariable::name, &KxDbNamedVariable::text, &KxDbNamedVariable::numbers);
}

KXDB_DEFINE(KxDbHeader, KxDbObject, nullptr, KXDB_HEADER_MEMBERS)

KxDbObjectId KxDbHeader::part(const KxRxClass* partClass) const {
  // Only the very same class matches, not one derived from it.
  for (const KxDbObjectId& id : parts_)
    if (id.objectClass() == partClass) return id;
  return {};
}

void KxDbHeader::addPart(KxDbObjectId id) {
  if (beginChange() == Kstx::eOk) parts_.append(id);
}

static const KxDbNamedVariable* findNamed(const KxArray<KxDbNamedVariable>& variables, const KxString& name) {
  for (const KxDbNamedVariable& variable : variables)
    if (variable.name == name) return &variable;
  return nullptr;
}

Kstx::ErrorStatus KxDbHeader::takeVariables(const ObjectRecord& members) {
  Kstx::ErrorStatus status = beginChange();
  // Writing the record into the header replaces the parts too, so they are copied before and put
  // back after, even when the writing failed midway.
  const auto parts = parts_;
  if (status == Kstx::eOk) status = members.writeTo(*this);
  parts_ = parts;
  return status;
}

static void putNamed(KxArray<KxDbNamedVariable>& variables, const KxDbNamedVariable& variable) {
  // The array itself isn't const here, so the const that findNamed adds may be cast away.
  if (auto* present = const_cast<KxDbNamedVariable*>(findNamed(variables, variable.name)))
    *present = variable;
  else
    variables.append(variable);
}

// Assigns the members directly, without beginChange. Of the named variables it takes only those
// that the settings count as beside the changes.
void KxDbHeader::takeUnnoticed(const KxDbHeader& now) {
  extmin_ = now.extmin_;
  extmax_ = now.extmax_;
  pextmin_ = now.pextmin_;
  pextmax_ = now.pextmax_;
  for (const KxDbNamedVariable& variable : now.namedVariables_)
    if (settings().isBesideChanges(variable.name.view())) putNamed(namedVariables_, variable);
}

// Merges by comparing two states: if a variable went from 1 to 2 between them, this header gets 2,
// but if it is 1 in both, this header keeps its own 5. Named variables that are missing from the
// later state stay.
void KxDbHeader::takeChanges(const KxDbHeader& before, const KxDbHeader& now) {
#define KXDB_TAKE_CHANGED(Type, name, setter, initial) \
  if (!(before.name##_ == now.name##_)) name##_ = now.name##_;
  KXDB_HEADER_VARIABLES(KXDB_TAKE_CHANGED, KXDB_NOTHING)
#undef KXDB_TAKE_CHANGED
  for (const KxDbNamedVariable& variable : now.namedVariables_) {
    const KxDbNamedVariable* earlier = findNamed(before.namedVariables_, variable.name);
    if (!earlier || !(*earlier == variable)) setNamedVariable(variable);
  }
  takeUnnoticed(now);
  // Parts of two coordinate systems would make a third.
  const auto areSame = [&](auto... axis) { return ((before.*axis == now.*axis) && ...); };
  const auto takeAll = [&](auto... axis) { ((this->*axis = now.*axis), ...); };
  // If only the x axis changed, the origin and the y axis are taken as well, even though they are
  // the same in both states.
  if (!areSame(&KxDbHeader::ucsorg_, &KxDbHeader::ucsxdir_, &KxDbHeader::ucsydir_))
    takeAll(&KxDbHeader::ucsorg_, &KxDbHeader::ucsxdir_, &KxDbHeader::ucsydir_);
  if (!areSame(&KxDbHeader::pucsorg_, &KxDbHeader::pucsxdir_, &KxDbHeader::pucsydir_))
    takeAll(&KxDbHeader::pucsorg_, &KxDbHeader::pucsxdir_, &KxDbHeader::pucsydir_);
}

std::vector<std::wstring> KxDbHeader::differences(const KxDbHeader& other) const {
  std::vector<std::wstring> names;
#define KXDB_COMPARE(Type, name, setter, initial) \
  if (!(name##_ == other.name##_)) names.push_back(text::upper(L## #name));
  KXDB_HEADER_VARIABLES(KXDB_COMPARE, KXDB_NOTHING)
#undef KXDB_COMPARE
  for (const auto& [these, others] : {std::pair(this, &other), std::pair(&other, this)})
    for (const KxDbNamedVariable& variable : these->namedVariables_) {
      const KxDbNamedVariable* same = findNamed(others->namedVariables_, variable.name);
      // The first pass finds what differs or is missing in the other header. The second adds only
      // what is missing here, or a differing variable would be listed twice.
      if (!same || (these == this && !(*same == variable))) names.emplace_back(variable.name.view());
    }
  return names;
}

Kstx::ErrorStatus KxDbHeader::setNamedVariable(const KxDbNamedVariable& variable) {
  // Works on a copy, so that the member is replaced through change alone.
  KxArray<KxDbNamedVariable> all = namedVariables_;
  putNamed(all, variable);
  return change(namedVariables_, all);
}

// Goes straight to the object in its slot without opening it, so it also works while the header is
// open elsewhere. The drawing must have its header already, for the slot isn't tested.
KxDbHeader& headerOf(const KxDbDatabase& database) {
  return static_cast<KxDbHeader&>(*findSlot(database.state().header)->object);
}

KxDbObjectPointer<KxDbObject> openHeaderPart(KxDbDatabase& database, const KxRxClass* partClass) {
  const KxDbObjectId present = headerOf(database).part(partClass);
  if (!present.isErased()) return KxDbObjectPointer<KxDbObject>(present, KxDb::kForWrite);
  const KxDbObjectPointer<KxDbHeader> header(database.state().header, KxDb::kForWrite);
  KxDbObjectPointer<KxDbObject> part(static_cast<KxDbObject*>(partClass->create()));
  // The part must be made resident in the drawing, with the header as its owner, before its id can
  // be noted there.
  makeResident(&database, part.get(), header->objectId());
  header->addPart(part->objectId());
  return part;
}

namespace {

// Writes a variable at once, whatever else is open, and tells of it.
template <typename Setter>
Kstx::ErrorStatus setVariable(const KxDbDatabase& database, const wchar_t* name, Setter setter) {
  KxDbObjectPointer<KxDbHeader> header(database.state().header, KxDb::kForWrite);
  if (!header) return header.status();
  const Kstx::ErrorStatus status = setter(*header);
  // Closed before the reactors are called, so that they can open the header themselves.
  header.close();
  const std::wstring systemName = text::upper(name);
  database.state().reactors.walk(
      [&](KxDbDatabaseReactor* reactor) { reactor->headerSysVarChanged(&database, systemName.c_str()); });
  return status;
}

// Lets any value through; a plain object id goes to the overload below instead.
template <typename Value>
bool mayBe(const wchar_t*, const Value&) {
  return true;
}
// Nobody would see what is drawn on a frozen layer.
bool mayBe(const wchar_t* name, const KxDbObjectId& value) {
  // Only the variable clayer is tested, and an id that leads to no live layer passes.
  const auto* layer = text::equalNoCase(name, L"clayer") ? liveObject<KxDbLayerTableRecord>(value) : nullptr;
  return !layer || !layer->isFrozen();
}

}  // namespace

// Named variables go in without the test of mayBe.
Kstx::ErrorStatus setNamedVariable(const KxDbDatabase& database, const KxDbNamedVariable& variable) {
  return setVariable(database, variable.name.view().data(),
                     [&](KxDbHeader& header) { return header.setNamedVariable(variable); });
}

// For a variable clayer this defines KxDbDatabase::clayer and its setter, and a frozen layer is
// refused with eNotApplicable before the header is opened or a reactor hears of it.
#define KXDB_HEADER_ACCESS(Type, name, setter, initial)                                             \
  KxDbMemberValue<Type> KxDbDatabase::name() const { return headerOf(*this).name(); }               \
  Kstx::ErrorStatus KxDbDatabase::setter(const KxDbMemberValue<Type>& value) {                      \
    if (!mayBe(L## #name, value)) return Kstx::eNotApplicable;                                      \
    return setVariable(*this, L## #name, [&](KxDbHeader& header) { return header.setter(value); }); \
  }
KXDB_HEADER_VARIABLES(KXDB_HEADER_ACCESS, KXDB_NOTHING)
