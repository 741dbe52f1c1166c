/*
 * Lists the properties that do not depend on a particular shape: the kind and handle of an object,
 * the names of records and styles, how an entity is drawn, and the settings of a viewport.
 * propertiesOf starts at the topmost ancestor, so what stands here for KxDbObject comes before
 * what derived classes add.
 */
#include "host/kxdb/color_text.h"
#include "host/kxdb/properties/reading.h"
#include "kxdb/entity.h"
#include "kxdb/symbol_table.h"
#include "kxdb/table_style.h"
#include "kxdb/viewport.h"

namespace {

using P = ObjectProperty;

// The name of the class, with blanks between its words.
KxValue kindOf(const KxDbObject& object) {
  constexpr std::wstring_view kPrefix = L"KxDb";
  std::wstring_view name = object.isA()->name();
  // A name without the prefix stays whole.
  if (name.starts_with(kPrefix)) name.remove_prefix(kPrefix.size());
  std::wstring words;
  for (const wchar_t c : name) {
    // A blank goes before a capital that follows something else than a capital. BlockReference
    // becomes Block Reference, while MText stays as it is, because its T comes after another
    // capital.
    if (!words.empty() && text::isUpper(c) && !text::isUpper(words.back())) words += L' ';
    words += c;
  }
  return words;
}

KxValue colorOf(const KxDbObject& object) {
  return colorText(static_cast<const KxDbEntity&>(object).color());
}

// The object is looked up by its own id, in the way that asValue names an object another one
// refers to.
KxValue ownName(const KxDbObject& object) { return nameInDrawing(object.objectId()); }
// In hexadecimal with capital letters: 255 gives FF.
KxValue handleOf(const KxDbObject& object) { return text::format(L"%X", object.objectId().handle()); }
KxValue isVisible(const KxDbObject& object) {
  return asValue(static_cast<const KxDbEntity&>(object).visibility() == KxDb::kVisible);
}

}  // namespace

const std::vector<ClassProperties>& generalProperties() {
  // The choices of the lineweight begin at -3: -3 is Default, -2 ByBlock and -1 ByLayer. A weight
  // of 25 would be choice 28, past the end of the three, and is shown as the number itself.
  static const std::vector<ClassProperties> table{
      {KxDbObject::desc,
       {{L"ObjectName", L"Object name", P::kText, kindOf}, {L"Handle", L"Handle", P::kText, handleOf}}},
      {KxDbSymbolTableRecord::desc, {{L"Name", L"Name", P::kText, ownName}}},
      {KxDbTableStyle::desc,
       {{L"Name", L"Name", P::kText, ownName},
        {L"Description", L"Description", P::kText, read<&KxDbTableStyle::description>}}},
      {KxDbEntity::desc,
       {{L"TrueColor", L"Color", P::kColor, colorOf},
        {L"Layer", L"Layer", P::kText, read<&KxDbEntity::layerId>},
        {L"Linetype", L"Linetype", P::kText, read<&KxDbEntity::linetypeId>},
        {L"LinetypeScale", L"Linetype scale", P::kReal, read<&KxDbEntity::linetypeScale>},
        {L"Lineweight",
         L"Lineweight",
         P::kInteger,
         read<&KxDbEntity::lineWeight>,
         {L"Default", L"ByBlock", L"ByLayer"},
         -3},
        {L"Visible", L"Visible", P::kSwitch, isVisible}}},
      {KxDbViewport::desc,
       {{L"Center", L"Center", P::kPoint, read<&KxDbViewport::centerPoint>},
        {L"Width", L"Width", P::kReal, read<&KxDbViewport::width>},
        {L"Height", L"Height", P::kReal, read<&KxDbViewport::height>},
        {L"CustomScale", L"Custom scale", P::kReal, read<&KxDbViewport::customScale>},
        {L"TwistAngle", L"Twist angle", P::kTurn, read<&KxDbViewport::twistAngle>},
        {L"DisplayLocked", L"Display locked", P::kSwitch, read<&KxDbViewport::isLocked>}}},
  };
  return table;
}
