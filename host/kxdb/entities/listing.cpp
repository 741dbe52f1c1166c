#include "host/kxdb/entities/listing.h"

#include "host/kxdb/color_text.h"
#include "host/kxdb/named_objects.h"
#include "host/kxdb/thickness.h"
#include "kxcore/print.h"
#include "kxcore/units.h"
#include "kxcore/variables.h"
#include "kxdb/database.h"
#include "kxdb/entity.h"
#include "kxdb/linetype.h"
#include "kxdb/plot_style.h"
#include "strings/format.h"

KxString shownLength(double value) {
  KxString text;
  kxdbRToS3(value, -1, -1, text);
  return text;
}

KxString shownAngle(double angle) {
  KxString text;
  kxdbAngToS(angle, -1, -1, text);
  return text;
}

KxString shownTurn(double angle) {
  KxResBuf isClockwise;
  kxedGetVar(L"ANGDIR", &isClockwise);
  return shownAngle(isClockwise.integer ? -angle : angle);
}

void listPoint(const wchar_t* name, const KxGePoint3d& point) {
  kxutPrintf(L"  %s X=%s Y=%s Z=%s\n", name, shownLength(point.x), shownLength(point.y),
             shownLength(point.z));
}

static std::wstring lineWeightText(int weight) {
  if (weight == -2) return L"ByBlock";
  return weight < 0 ? L"Default" : text::format(L"%.2f mm", weight / 100.0);
}

static void listNamed(const wchar_t* name, KxDbObjectId object, const wchar_t* usual) {
  const KxString own = nameInDrawing(object);
  if (!own.isEmpty() && own.compareNoCase(usual) != 0) kxutPrintf(L"  %s: \"%s\"\n", name, own);
}

void listSettings(const KxDbEntity& entity) {
  if (!entity.color().isByLayer()) kxutPrintf(L"  Color: %s\n", colorText(entity.color()));
  listNamed(L"Linetype", entity.linetypeId(), kKxDbByLayer);
  if (entity.linetypeScale() != 1) kxutPrintf(L"  Linetype scale: %g\n", entity.linetypeScale());
  if (entity.lineWeight() != KxDb::kLineWeightByLayer)
    kxutPrintf(L"  Lineweight: %s\n", lineWeightText(entity.lineWeight()));
  if (!entity.transparency().isByLayer())
    kxutPrintf(L"  Transparency: %s\n", transparencyText(entity.transparency()));
  if (const double thickness = thicknessOf(entity); thickness != 0)
    kxutPrintf(L"  Thickness: %s\n", shownLength(thickness));
  listNamed(L"Material", entity.materialId(), kKxDbByLayer);
  listNamed(L"Plot style", entity.plotStyleNameId(), plotStyleNormalNameStr);
}
