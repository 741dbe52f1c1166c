/*
 * Puts the growth of scaled objects into the format of the AcObjProp fields that tell of them. For
 * each such field the first named object whose number has grown decides, and fields without one
 * aren't opened for writing.
 */
#include <memory>
#include <set>

#include "host/kxdb/cell_values.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "host/kxdb/fields/text_field.h"
#include "host/kxdb/properties/property.h"
#include "host/kxdb/value_format.h"
#include "kxcore/extras.h"
#include "kxdb/database.h"
#include "kxdb/dimension.h"
#include "kxdb/field.h"
#include "kxdb/table.h"

namespace {

// How the number that a field tells of an object grows with that.
double growthOf(const KxDbField& field, KxDbObjectId object, double factor) {
  const auto name = field.getData(L"ObjectPropertyName");
  const ObjectProperty* property = name && name->get<KxString>()
                                       ? findProperty(object.objectClass(), name->get<KxString>()->view())
                                       : nullptr;
  const auto* entity = liveObject<KxDbEntity>(object);
  // A dimension of any kind counts as not growing, whatever property the field names.
  const bool keepsWhatItShows = entity && entity->isKindOf(KxDbDimension::desc());
  if (!property || keepsWhatItShows) return 1;
  // For a factor of 3 this gives 3 for a length, 9 for an area and 1 for other properties.
  return property->type == ObjectProperty::kLength ? factor
         : property->type == ObjectProperty::kArea ? factor * factor
                                                   : 1;
}

}  // namespace

void kxdbKeepMeasuredValues(const KxArray<KxDbObjectId>& scaled, double factor) {
  // Also guards the access to the first id below, whose drawing stands for all of them.
  if (scaled.isEmpty()) return;
  const LockedLayersOpen all;
  const std::set<KxDbObjectId> objects(scaled.begin(), scaled.end());
  for (const KxDbObjectId id : scaled[0].database()->state().fields) {
    const auto* field = liveObject<KxDbField>(id);
    if (!field || field->evaluatorId() != L"AcObjProp") continue;
    for (const KxDbObjectId& named : kxdbGetFieldObjectIds(field)) {
      const double growth = objects.contains(named) ? growthOf(*field, named, factor) : 1;
      if (growth == 1) continue;
      if (const KxDbObjectPointer<KxDbField> open(id, KxDb::kForWrite); open)
        open->setFormat(enlarged(open->getFormat().view(), growth));
      break;
    }
  }
}
