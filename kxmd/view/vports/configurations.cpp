/*
 * Groups the records of the viewport table by name and answers questions about the groups.
 * collectConfigurations takes a snapshot, so later changes in the drawing stay unseen until it
 * runs again. The lookups by name work on that snapshot alone, while the one by viewport number
 * opens the records and asks the host how it numbers them.
 */
#include "view/vports/configurations.h"

#include "access/host_access.h"
#include "access/variables.h"
#include "access/working_drawing.h"
#include "kxcore/documents.h"
#include "kxcore/drawing_view.h"
#include "kxcore/general_services.h"
#include "kxcore/viewports.h"
#include "kxdb/database.h"
#include "kxdb/view_records.h"
#include "strings/composed.h"

namespace {

template <typename Matches>
int findIf(const VportsConfigurationSet& set, Matches matches) {
  for (int i = 0; i < set.configurations.length(); ++i)
    if (matches(set.configurations[i])) return i;
  return -1;
}

// Several records share a name, one for each viewport. The first makes the entry and the others
// only add their ids: three records named "Plan" give one entry "PLAN" with three ids.
void add(VportsConfigurationSet& set, const KxDbViewportTableRecord& record) {
  const KxString name = record.getName().makeUpper();
  int i = findIf(set, [&](const VportsConfiguration& known) { return known.name == name; });
  if (i < 0) {
    i = set.configurations.append(VportsConfiguration());
    set.configurations[i].name = set.configurations[i].displayName = name;
  }
  set.configurations[i].ids.append(record.objectId());
}

}  // namespace

void collectConfigurations(VportsConfigurationSet& set, KxDbDatabase* database) {
  // Starts from an empty set, so a set can be collected again without doubling its entries, and a
  // null database leaves it empty.
  set = VportsConfigurationSet();
  set.database = database;
  const KxDbObjectPointer<KxDbViewportTable> table(
      database ? database->symbolTableId(KxDbViewportTable::desc()) : KxDbObjectId());
  if (!table) return;
  for (const KxDbObjectId& id : table->recordIds())
    if (const KxDbObjectPointer<KxDbViewportTableRecord> record(id); record) add(set, *record);
}

bool isActiveConfigurationName(const KxString& name) {
  return name.compareNoCase(viewportActiveNameStr) == 0;
}

int findConfiguration(const VportsConfigurationSet& set, const KxString& name) {
  if (isActiveConfigurationName(name)) return -1;
  const int found = findIf(
      set, [&](const VportsConfiguration& known) { return known.name.compareNoCase(name.view()) == 0; });
  // The looser comparison runs only after the first has failed for the whole set, so a name that
  // differs just in case wins over one that merely reads the same, wherever the two stand.
  return found >= 0 ? found : findIf(set, [&](const VportsConfiguration& known) {
    return text::readSame(known.name.view(), name.view());
  });
}

int activeConfigurationIndex(const VportsConfigurationSet& set) {
  return findIf(set, [](const VportsConfiguration& known) { return isActiveConfigurationName(known.name); });
}

bool isTiledModelView() {
  CVrDocContext* context = currentViewContext();
  const CVrInputCenter* view = context ? context->drawingView(true) : nullptr;
  const KxDbDatabase* database = workingDrawing();
  return view && !view->isBusy() && database && database->tilemode();
}

int currentViewportNumber() {
  constexpr int kFirst = 2;
  KxEdGeneralServices* services = hostGeneralServices();
  const int number = services && isTiledModelView()
                         ? kxedWinNumberFromViewportId(services->currentViewport(workingDrawing()))
                         : 0;
  // Without a positive number from the host, CVPORT decides, and 2 when that can't be read either.
  return number > 0 ? number : integerVariable(L"CVPORT").value_or(kFirst);
}

KxDbObjectId findRecordByViewportNumber(const VportsConfiguration& configuration, int number) {
  // Must be the same choice that currentViewportNumber makes, otherwise a number of the host would
  // be compared with one stored in the record.
  const bool isNumberedByHost = isTiledModelView();
  for (const KxDbObjectId& id : configuration.ids) {
    const KxDbObjectPointer<KxDbViewportTableRecord> record(id);
    if (record && (isNumberedByHost ? kxedWinNumberFromViewportId(id) : record->number()) == number)
      return id;
  }
  return {};
}
