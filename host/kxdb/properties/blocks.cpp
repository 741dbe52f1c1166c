/*
 * Lists what block references and tables tell of themselves, as rows that pair two names and a
 * type with a function. The functions cast the object without a check, so a row may be asked only
 * for objects of its class or of one derived from it; propertiesOf sees to that by comparing
 * classes.
 */
#include "host/kxdb/properties/reading.h"
#include "kxdb/table.h"

namespace {

using P = ObjectProperty;

// The part is a template argument, so each axis gives a plain function whose pointer fits in a
// row.
template <double KxGeVector3d::*part>
KxValue scale(const KxDbObject& object) {
  return static_cast<const KxDbBlockReference&>(object).scaleFactors().*part;
}

// The answer is 1 or 0, since asValue makes an int of a bool.
KxValue hasAttributes(const KxDbObject& object) {
  return asValue(!static_cast<const KxDbBlockReference&>(object).attributeIds().isEmpty());
}

}  // namespace

// Drawings have no units of their own here: blocks come in as they are.
const std::vector<ClassProperties>& blockProperties() {
  // Built at the first call and kept, as propertiesOf hands out pointers to the rows. A new row in
  // the middle moves the places of those after it.
  static const std::vector<ClassProperties> table{
      {KxDbBlockReference::desc,
       {{L"Name", L"Name", P::kText, read<&KxDbBlockReference::blockTableRecord>},
        {L"EffectiveName", L"Effective name", P::kText, read<&KxDbBlockReference::blockTableRecord>},
        {L"InsertionPoint", L"Position", P::kPoint, read<&KxDbBlockReference::position>},
        {L"XEffectiveScaleFactor", L"Scale X", P::kReal, scale<&KxGeVector3d::x>},
        {L"YEffectiveScaleFactor", L"Scale Y", P::kReal, scale<&KxGeVector3d::y>},
        {L"ZEffectiveScaleFactor", L"Scale Z", P::kReal, scale<&KxGeVector3d::z>},
        {L"Rotation", L"Rotation", P::kDirection, read<&KxDbBlockReference::rotation>},
        {L"InsUnits", L"Block unit", P::kText, [](const KxDbObject&) -> KxValue { return L"Unitless"; }},
        {L"InsUnitsFactor", L"Unit factor", P::kReal, [](const KxDbObject&) -> KxValue { return 1.0; }},
        {L"HasAttributes", L"Has attributes", P::kSwitch, hasAttributes}}},
      {KxDbTable::desc,
       {{L"Rows", L"Table rows", P::kInteger, read<&KxDbTable::numRows>},
        {L"Columns", L"Table columns", P::kInteger, read<&KxDbTable::numColumns>},
        {L"Width", L"Table width", P::kReal, read<&KxDbTable::width>},
        {L"Height", L"Table height", P::kReal, read<&KxDbTable::height>},
        {L"StyleName", L"Table style", P::kText, read<&KxDbTable::tableStyle>}}},
  };
  return table;
}
