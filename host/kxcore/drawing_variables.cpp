/*
 * Reads and sets the variables of a drawing by name. Each variable is a row of functions in one of
 * several tables; some tables are written out here, others are generated from lists of members. A
 * request goes through find, which takes the first row with the name, and then through that row's
 * function. The shown overloads turn a member's type into a Value, and the take overloads turn a
 * Value back and refuse one of the wrong kind. Changes to dimension variables are made on a copy
 * of the style data, which is then written back whole.
 */
#include "host/kxcore/drawing_variables.h"

#include <cmath>
#include <cwchar>
#include <span>

#include "host/kxcore/complain.h"
#include "host/kxdb/color_text.h"
#include "host/kxdb/dimensions/current_style.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/layouts.h"
#include "host/kxdb/named_objects.h"
#include "host/kxdb/user_axes.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/print.h"
#include "kxcore/variables.h"
#include "kxdb/annotation.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/dimension_style.h"
#include "kxdb/layer.h"
#include "kxdb/layout.h"
#include "kxdb/layout_manager.h"
#include "kxdb/services.h"
#include "kxdb/text_style.h"
#include "strings/format.h"

namespace {

using Value = Variables::Value;

// A Value holds whole numbers and switches alike as short, and the take overloads for int and bool
// look for just that type.
Value shown(int value) { return static_cast<short>(value); }
Value shown(bool value) { return static_cast<short>(value); }
Value shown(double value) { return value; }
Value shown(const KxString& value) { return std::wstring(value.view()); }
Value shown(const KxGePoint3d& value) { return value; }
// A Value has no vector of its own, so it travels as the point at its tip: (0, 1, 0) stays (0, 1,
// 0). The take overload for vectors turns it back.
Value shown(const KxGeVector3d& value) { return KxGePoint3d() + value; }
Value shown(const KxCmColor& value) {
  if (value.isByLayer()) return std::wstring(L"BYLAYER");
  if (value.isByBlock()) return std::wstring(L"BYBLOCK");
  // A color by index has its number in the blue part, so index 3 reads as "3". Other colors give
  // all three parts, such as "RGB:255,128,0".
  if (value.isByACI()) return text::format(L"%d", value.blue());
  return text::format(L"RGB:%d,%d,%d", value.red(), value.green(), value.blue());
}
Value shown(const KxCmTransparency& value) { return transparencyText(value); }
Value shown(const KxDbObjectId& named) { return std::wstring(nameInDrawing(named).view()); }

// Each takes the value over when it is one for the variable.
bool take(const Value& value, bool& variable) {
  // The pointer is null when the value is of another kind. It then turns into the answer false,
  // and the variable stays as it was. Any number but 0 counts as true.
  const short* number = std::get_if<short>(&value);
  if (number) variable = *number != 0;
  return number;
}
bool take(const Value& value, double& variable) {
  const double* number = std::get_if<double>(&value);
  if (number) variable = *number;
  return number;
}
// The only text is the name of a scale.
bool take(const Value& value, KxString& variable) {
  const std::wstring* name = std::get_if<std::wstring>(&value);
  // A name that is no known scale falls through to false, as does a value that is no text.
  for (const KxDbAnnotationScale& scale : kxdbAnnotationScales())
    if (name && scale.name == name->c_str()) {
      variable = scale.name;
      return true;
    }
  return false;
}
bool take(const Value& value, KxGePoint3d& variable) {
  const KxGePoint3d* point = std::get_if<KxGePoint3d>(&value);
  if (point) variable = *point;
  return point;
}
bool take(const Value& value, KxGeVector3d& variable) {
  const KxGePoint3d* point = std::get_if<KxGePoint3d>(&value);
  if (point) variable = point->asVector();
  return point;
}
bool take(const Value& value, KxCmColor& variable) {
  const std::wstring* name = std::get_if<std::wstring>(&value);
  // Text that names no color leaves the variable alone, just like a value that is no text.
  const std::optional<KxCmColor> color = name ? colorFromText(*name) : std::nullopt;
  if (color) variable = *color;
  return color.has_value();
}
bool take(const Value& value, KxCmTransparency& variable) {
  constexpr long kMost = 90;
  const std::wstring* name = std::get_if<std::wstring>(&value);
  if (!name) return false;
  wchar_t* end = nullptr;
  const long percent = std::wcstol(name->c_str(), &end, 10);
  // The words come before the number, since wcstol reads no digits in them. A number must fill the
  // whole text: "50%" leaves a rest and is refused, and so is an empty text, where end stays at
  // the start. Percent runs from 0 to 90 and is turned round into alpha: 0 gives 255, 20 gives
  // 2.55 * 80 = 204.
  if (text::equalNoCase(*name, L"ByLayer"))
    variable = KxCmTransparency::kByLayer;
  else if (text::equalNoCase(*name, L"ByBlock"))
    variable = KxCmTransparency::kByBlock;
  else if (end != name->c_str() && !*end && percent >= 0 && percent <= kMost)
    variable =
        KxCmTransparency::fromAlpha(static_cast<std::uint8_t>(std::lround(2.55 * double(100 - percent))));
  else
    return false;
  return true;
}
// By its name beside the one that is current now.
bool take(const Value& value, KxDbObjectId& variable) {
  const std::wstring* name = std::get_if<std::wstring>(&value);
  // The variable must hold the current object on entry, since the search starts from it. It
  // changes only when the name is found.
  const KxDbObjectId named = name ? namedBeside(variable, *name) : KxDbObjectId();
  if (!named.isNull()) variable = named;
  return !named.isNull();
}

bool take(const Value& value, int& variable) {
  const short* number = std::get_if<short>(&value);
  if (number) variable = *number;
  return number;
}

// For a member that is an object id this overload wins over the template. Every other type gives a
// null id, by which kxedGetVarObjectID sees that the variable names no object.
KxDbObjectId objectOf(const KxDbObjectId& variable) { return variable; }
template <typename Other>
KxDbObjectId objectOf(const Other&) {
  return {};
}

KxGeMatrix3d userToWorld(const KxDbDatabase& database) {
  KxGeMatrix3d toWorld;
  kxdbUcsMatrix(toWorld, &database);
  return toWorld;
}

// One variable: its name in any case, how to read it, which object it names, and how to set it.
// The functions are plain pointers, so the lambdas in the tables can't capture anything. A set
// that answers false has refused the value.
struct Row {
  const wchar_t* name;
  Value (*get)(const KxDbDatabase&);
  KxDbObjectId (*getObject)(const KxDbDatabase&);
  bool (*set)(KxDbDatabase&, const Value&);
};

// Makes a row from one member of the list, whose name becomes the name of the variable. The new
// value starts as a copy of the present one: that gives it the right type for choosing a take
// overload, and the overload for ids needs the present id. The setter isn't called when take
// refuses.
#define KXDB_ROW(Type, variable, setter, initial)                                          \
  {L## #variable, [](const KxDbDatabase& database) { return shown(database.variable()); }, \
   [](const KxDbDatabase& database) { return objectOf(database.variable()); },             \
   [](KxDbDatabase& database, const Value& value) {                                        \
     auto taken = database.variable();                                                     \
     return take(value, taken) && database.setter(taken) == Kstx::eOk;                     \
   }},
const Row kStored[] = {KXDB_HEADER_VARIABLES(KXDB_ROW, KXDB_NOTHING)};
#undef KXDB_ROW

KxDbLayoutManager& layoutManager() { return *kxdbHostApplicationServices()->layoutManager(); }

// Empty when the id leads to no live layout.
std::wstring layoutName(KxDbObjectId id) {
  const auto* layout = liveObject<KxDbLayout>(id);
  return layout ? std::wstring(layout->layoutName().view()) : std::wstring();
}

bool goToLayout(KxDbDatabase& database, const std::wstring& name) {
  return layoutManager().setCurrentLayout(name, &database) == Kstx::eOk;
}

// Setting goes through makeCurrent rather than straight to setClayer, so the user hears why a
// layer is refused or that it is off. This table is searched before the generated ones, so this
// row counts if they have the name too.
const Row kLayerTable[] = {
    {L"clayer", [](const KxDbDatabase& database) { return shown(database.clayer()); },
     [](const KxDbDatabase& database) { return database.clayer(); },
     [](KxDbDatabase& database, const Value& value) {
       KxDbObjectId layer = database.clayer();
       // Take finds the layer by its name beside the current one, so layer must start as the
       // current layer.
       return take(value, layer) && makeCurrent(database, layer);
     }},
};

// Both lead from one layout to another.
const Row kLayoutTable[] = {
    {L"ctab",
     [](const KxDbDatabase& database) -> Value {
       return layoutName(layoutManager().activeLayout(&database));
     },
     [](const KxDbDatabase&) { return KxDbObjectId(); },
     [](KxDbDatabase& database, const Value& value) {
       const auto* name = std::get_if<std::wstring>(&value);
       return name && goToLayout(database, *name);
     }},
    {L"tilemode", [](const KxDbDatabase& database) { return shown(database.tilemode()); },
     [](const KxDbDatabase&) { return KxDbObjectId(); },
     [](KxDbDatabase& database, const Value& value) {
       const short* ofModel = std::get_if<short>(&value);
       const KxDbLayout* paper = layoutOf(database);
       // Any number but 0 leads to the model, and 0 to the layout that layoutOf gives. Without
       // that layout both are refused.
       return ofModel && paper &&
              goToLayout(database, *ofModel ? kKxDbModelLayout : std::wstring(paper->layoutName().view()));
     }},
};

// Only UCS changes them.
template <auto UserAxes::*part>
constexpr Row axesRow(const wchar_t* name) {
  // The axes are worked out from the drawing at each reading. Setting answers false, which tells a
  // caller that the variable exists but can't be set, unlike no answer for an unknown name.
  return {name, [](const KxDbDatabase& database) { return shown(UserAxes(database).*part); },
          [](const KxDbDatabase&) { return KxDbObjectId(); },
          [](KxDbDatabase&, const Value&) { return false; }};
}
const Row kAxesTable[] = {
    axesRow<&UserAxes::origin>(L"ucsorg"),
    axesRow<&UserAxes::x>(L"ucsxdir"),
    axesRow<&UserAxes::y>(L"ucsydir"),
};

// Places of the space in work. They are kept as in the world; the user gives them and sees them in his
// coordinate system.
template <auto get, auto set>
constexpr Row placeRow(const wchar_t* name) {
  // With a user system whose origin is at (10, 0, 0) and whose axes aren't turned, the user's (1,
  // 2, 0) is stored as (11, 2, 0), and the inverse matrix shows it as (1, 2, 0) again. Both ways
  // must use the same matrix, or a value would move by being read and set.
  return {name,
          [](const KxDbDatabase& database) -> Value {
            return userToWorld(database).inverse() * (database.*get)();
          },
          [](const KxDbDatabase&) { return KxDbObjectId(); },
          [](KxDbDatabase& database, const Value& value) {
            KxGePoint3d point;
            return take(value, point) && (database.*set)(userToWorld(database) * point) == Kstx::eOk;
          }};
}
const Row kPlaceTable[] = {
    placeRow<&KxDbDatabase::insbase, &KxDbDatabase::setInsbase>(L"insbase"),
    placeRow<&KxDbDatabase::limmin, &KxDbDatabase::setLimmin>(L"limmin"),
    placeRow<&KxDbDatabase::limmax, &KxDbDatabase::setLimmax>(L"limmax"),
    {L"lastpoint",
     [](const KxDbDatabase& database) -> Value {
       // Each space has its own last point. Where none was set yet, the origin of the world stands
       // in, and it is converted like any other: with the user origin at (10, 0, 0) it reads as
       // (-10, 0, 0).
       const auto& points = database.state().lastPoints;
       const auto last = points.find(database.currentSpaceId());
       return userToWorld(database).inverse() * (last == points.end() ? KxGePoint3d() : last->second);
     },
     [](const KxDbDatabase&) { return KxDbObjectId(); },
     [](KxDbDatabase& database, const Value& value) {
       KxGePoint3d point;
       if (!take(value, point)) return false;
       // Makes the entry for this space if there is none, and leaves those of other spaces alone.
       database.state().lastPoints[database.currentSpaceId()] = userToWorld(database) * point;
       return true;
     }},
};

// How far the objects of the model or of the paper reach now, not when somebody last looked at all of them.
// What is being changed has no new extents yet.
std::optional<Box> drawnExtents(const KxDbDatabase& database, bool ofModel) {
  // Needed only for paper. Without such a layout the space stays a null id, and the check below
  // answers none.
  const KxDbLayout* paper = layoutOf(database);
  const KxDbObjectId space = ofModel ? database.modelSpaceId()
                             : paper ? KxDbObjectId(paper->blockTableRecordId())
                                     : KxDbObjectId();
  // The block is opened only to see whether it can be read now. If not, the caller falls back on
  // the values kept in the drawing.
  if (!KxDbObjectPointer<KxDbBlockTableRecord>(space)) return std::nullopt;
  Box box = database.state().extents.of(space, {});
  // A space with nothing in it gets the fixed corners that stand for no extents, not those of an
  // empty box.
  if (box.isEmpty()) {
    box.least = kKxDbNoExtmin;
    box.most = kKxDbNoExtmax;
  }
  return box;
}

template <bool ofModel, auto Box::*corner, auto kept>
constexpr Row extentsRow(const wchar_t* name) {
  return {name,
          [](const KxDbDatabase& database) -> Value {
            const auto box = drawnExtents(database, ofModel);
            // The box is worked out anew for each corner that is asked for. The kept member serves
            // only while there is no box.
            return box ? (*box).*corner : (database.*kept)();
          },
          [](const KxDbDatabase&) { return KxDbObjectId(); },
          [](KxDbDatabase&, const Value&) { return false; }};
}
const Row kExtentsTable[] = {
    extentsRow<true, &Box::least, &KxDbDatabase::extmin>(L"extmin"),
    extentsRow<true, &Box::most, &KxDbDatabase::extmax>(L"extmax"),
    extentsRow<false, &Box::least, &KxDbDatabase::pextmin>(L"pextmin"),
    extentsRow<false, &Box::most, &KxDbDatabase::pextmax>(L"pextmax"),
};

// What a dimension style names by its table, since it may have none now.
template <auto get, auto set, auto table, bool mayBeNone>
constexpr Row recordOfStyleRow(const wchar_t* name) {
  return {name, [](const KxDbDatabase& database) { return shown((currentDimensionStyle(database).*get)()); },
          [](const KxDbDatabase& database) { return (currentDimensionStyle(database).*get)(); },
          [](KxDbDatabase& database, const Value& value) {
            const auto* named = std::get_if<std::wstring>(&value);
            // An empty name and "." both mean no record, but only where the variable may have
            // none. For the others they are looked up like any name and refused if no record has
            // it.
            const bool isNone = mayBeNone && named && (named->empty() || *named == L".");
            const KxDbObjectId record =
                named && !isNone ? recordNamed(database, table(), *named) : KxDbObjectId();
            KxDbDimStyleTableRecord data;
            // Filled with the present data first, because the whole set is written back below.
            // Starting from a fresh record would reset all other dimension variables.
            database.getDimstyleData(&data);
            // The tests run in this order so that an unknown name changes nothing: the drawing is
            // written only after the copy has accepted the record.
            return (isNone || !record.isNull()) && (data.*set)(record) == Kstx::eOk &&
                   database.setDimstyleData(&data) == Kstx::eOk;
          }};
}
using DimensionStyle = KxDbDimStyleTableRecord;
// These are searched before the rows made from the style's members, and so replace any of the same
// name. Those look a name up beside the present object, which gives no start when there is none.
const Row kRecordTable[] = {
    // An arrow is a block, and the default one has none.
    recordOfStyleRow<&DimensionStyle::dimblk, &DimensionStyle::setDimblk, &KxDbBlockTable::desc, true>(
        L"dimblk"),
    recordOfStyleRow<&DimensionStyle::dimtxsty, &DimensionStyle::setDimtxsty, &KxDbTextStyleTable::desc,
                     false>(L"dimtxsty"),
};

// Like the rows for stored variables, but reading from the current dimension style and writing
// through a copy of its data. If take or the member's setter refuses, the copy is dropped and the
// drawing stays as it was.
#define KXDB_STYLE_ROW(Type, variable, setter, initial)                                               \
  {L## #variable,                                                                                     \
   [](const KxDbDatabase& database) { return shown(currentDimensionStyle(database).variable()); },    \
   [](const KxDbDatabase& database) { return objectOf(currentDimensionStyle(database).variable()); }, \
   [](KxDbDatabase& database, const Value& value) {                                                   \
     KxDbDimStyleTableRecord data;                                                                    \
     database.getDimstyleData(&data);                                                                 \
     auto taken = data.variable();                                                                    \
     return take(value, taken) && data.setter(taken) == Kstx::eOk &&                                  \
            database.setDimstyleData(&data) == Kstx::eOk;                                             \
   }},
const Row kStyleTable[] = {KXDB_DIMENSION_STYLE_MEMBERS(KXDB_STYLE_ROW, KXDB_NOTHING)};
#undef KXDB_STYLE_ROW

const Row* find(std::wstring_view name) {
  // The order matters: the first row with the name wins. The rows with special handling therefore
  // stand before the generated ones, which may have the same names. A new special row belongs in a
  // table ahead of kStored.
  const std::span<const Row> tables[] = {kLayerTable,  kLayoutTable,  kAxesTable, kPlaceTable,
                                         kRecordTable, kExtentsTable, kStored,    kStyleTable};
  for (const std::span<const Row> table : tables)
    for (const Row& row : table)
      if (text::equalNoCase(row.name, name)) return &row;
  return nullptr;
}

}  // namespace

bool makeCurrent(KxDbDatabase& database, KxDbObjectId layer) {
  const Kstx::ErrorStatus status = database.setClayer(layer);
  // Only this status gets a message. Other failures are silent here and show just in the result.
  if (status == Kstx::eNotApplicable) kxutComplain(L"A frozen layer can't be current.\n");
  // A layer that is off is accepted as the current one, so this is a warning and not a refusal.
  if (status == Kstx::eOk) tellOfHiddenCurrentLayer(database);
  return status == Kstx::eOk;
}

void tellOfHiddenCurrentLayer(const KxDbDatabase& database) {
  const auto* layer = liveObject<KxDbLayerTableRecord>(database.clayer());
  if (layer && layer->isOff())
    kxutPrintf(L"What is drawn now can't be seen: the current layer \"%s\" is off.\n", layer->getName());
}

std::optional<Value> drawingVariable(const KxDbDatabase& database, std::wstring_view name) {
  const Row* row = find(name);
  // No answer means that no row has the name, so the caller can look elsewhere.
  return row ? std::optional(row->get(database)) : std::nullopt;
}

std::vector<std::wstring> drawingVariableNames() {
  std::vector<std::wstring> names;
  // Added by hand, since only the two generated tables are walked below. A variable that is only
  // in one of the other tables isn't listed unless it is added like this.
  names.emplace_back(L"CTAB");
  for (const Row& row : kStored) names.push_back(text::upper(row.name));
  for (const Row& row : kStyleTable) names.push_back(text::upper(row.name));
  return names;
}

std::optional<bool> setDrawingVariable(KxDbDatabase& database, std::wstring_view name, const Value& value) {
  const Row* row = find(name);
  // There are three outcomes: none for an unknown name, false for a value that was refused, and
  // true for one that was taken.
  return row ? std::optional(row->set(database, value)) : std::nullopt;
}

int kxedGetVarObjectID(const wchar_t* name, KxDbObjectId& id, const KxDbDatabase* database) {
  const Row* row = name && database ? find(name) : nullptr;
  const KxDbObjectId found = row ? row->getObject(*database) : KxDbObjectId();
  // Reached with a null name or drawing, an unknown name, a variable that names no object, or one
  // that names none now, such as an arrow block left at the default. The caller's id is untouched
  // then.
  if (found.isNull()) return RTERROR;
  id = found;
  return RTNORM;
}
