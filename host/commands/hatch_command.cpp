#include "host/commands/hatch_command.h"

#include <cmath>

#include "host/commands/new_entity.h"
#include "host/commands/point_input.h"
#include "host/host.h"
#include "host/kxcore/selection.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/entities/facing.h"
#include "kxbase/status.h"
#include "kxcore/color_variables.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxdb/curves.h"
#include "kxdb/hatch.h"

namespace {

struct Gradient {
  std::wstring name;  // none for a pattern
  double angle = 0;
  bool isCentered = true;
};

Variables& variables() { return Host::current().variables; }

template <typename Value>
Value variable(const wchar_t* name) {
  return std::get<Value>(*variables().get(name));
}

bool askGradient(Gradient& gradient) {
  constexpr std::wstring_view kBeginning = L"GR_";
  KxString name, centered;
  double angle = 0;
  int status = kxedGetString(0, L"Enter gradient name <GR_LINEAR>: ", name);
  if (status != RTNORM) return false;
  if (name.isEmpty()) name = L"GR_LINEAR";
  if (!text::equalNoCase(name.view().substr(0, kBeginning.size()), kBeginning) ||
      name.view().size() == kBeginning.size()) {
    kxutComplain(L"The names of gradients begin with GR_.\n");
    return true;
  }
  status = kxedGetReal(L"Enter gradient angle in radians <0>: ", angle);
  if (status != RTNORM && status != RTNONE) return false;
  kxedInitGet(0, L"Yes No");
  status = kxedGetKword(L"Center the gradient? [Yes/No] <Yes>: ", centered);
  if (status != RTNORM && status != RTNONE) return false;
  gradient = {std::wstring(name.view().substr(kBeginning.size())), angle, centered != L"No"};
  return true;
}

bool askPattern(const KxString& name) {
  variables().set(L"HPNAME", std::wstring(name.view()));
  double scale = variable<double>(L"HPSCALE"), angle = variable<double>(L"HPANG");
  kxedInitGet(RSG_NOZERO | RSG_NONEG, nullptr);
  int status = kxedGetReal(text::format(L"Specify a scale for the pattern <%g>: ", scale).c_str(), scale);
  if (status != RTNORM && status != RTNONE) return false;
  variables().set(L"HPSCALE", scale);
  status = kxedGetOrient(nullptr, L"Specify an angle for the pattern <as before>: ", angle);
  if (status != RTNORM && status != RTNONE) return false;
  variables().set(L"HPANG", angle);
  return true;
}

bool askFilling(Gradient& gradient) {
  const std::wstring prompt =
      L"Enter a pattern name or [Solid/Gradient] <" + variable<std::wstring>(L"HPNAME") + L">: ";
  KxString name;
  kxedInitGet(RSG_OTHER, L"Solid Gradient");
  const int status = kxedGetKword(prompt.c_str(), name);
  if (status == RTNORM && name == L"Gradient") return askGradient(gradient);
  if (status != RTNORM && status != RTNONE) return false;
  gradient = {};
  if (name != L"Solid")
    return askPattern(status == RTNONE ? KxString(variable<std::wstring>(L"HPNAME")) : name);
  return variables().set(L"HPNAME", std::wstring(L"SOLID"));
}

// From the user's x axis to that of the hatch's plane.
double inPlaneOf(const KxDbHatch& hatch, double angle) {
  return angleInPlane(kxdbUcs2Wcs(KxGeVector3d{std::cos(angle), std::sin(angle), 0}), hatch.normal());
}

void fill(KxDbHatch& hatch, const Gradient& gradient) {
  hatch.setPattern(KxDbHatch::kPreDefined, KxString(variable<std::wstring>(L"HPNAME")));
  hatch.setPatternScale(variable<double>(L"HPSCALE"));
  hatch.setPatternAngle(inPlaneOf(hatch, variable<double>(L"HPANG")));
  if (gradient.name.empty()) return;
  const bool hasOneColor = variables().integer(L"GFCLRSTATE") == 1;
  KxArray<KxCmColor> colors;
  KxCmColor color;
  if (kxedGetVarCmColor(L"GFCLR1", color) == RTNORM) colors.append(color);
  if (!hasOneColor && kxedGetVarCmColor(L"GFCLR2", color) == RTNORM) colors.append(color);
  hatch.setPattern(KxDbHatch::kPreDefined, L"SOLID");
  hatch.setGradientName(KxString(gradient.name));
  hatch.setGradientAngle(inPlaneOf(hatch, gradient.angle));
  hatch.setGradientShift(gradient.isCentered ? 0 : 1);
  hatch.setGradientOneColorMode(hasOneColor);
  hatch.setShadeTintValue(variable<double>(L"GFCLRLUM"));
  hatch.setGradientColors(colors);
}

bool isClosed(KxDbObjectId id) {
  const auto* curve = liveObject<KxDbCurve>(id);
  return curve && curve->isClosed();
}

void fillChosen(const Gradient& gradient) {
  auto hatch = std::make_unique<KxDbHatch>();
  hatch->setNormal(planeNormal());
  KxArray<KxDbObjectId> outlines;
  for (const KxDbObjectId& id : Host::current().selection.ask())
    if (isClosed(id)) outlines.append(id);
  if (outlines.isEmpty() || hatch->fillOutlines(outlines) != Kstx::eOk) {
    kxutComplain(L"Nothing closed was chosen.\n");
    return;
  }
  fill(*hatch, gradient);
  const auto drawn = draw(std::move(hatch));
  if (!drawn) return;
  const LockedLayersOpen locked;
  for (const KxDbObjectId& id : outlines)
    if (const KxDbObjectPointer<KxDbCurve> curve(id, KxDb::kForWrite); curve)
      curve->addPersistentReactor(drawn->objectId());
}

}  // namespace

void drawHatch() {
  Gradient gradient;
  for (;;) {
    KxString option;
    kxedInitGet(0, L"Properties Select");
    const int status = kxedGetKword(L"Enter an option [Properties/Select objects] <Select>: ", option);
    if (status != RTNORM && status != RTNONE) return;
    if (option != L"Properties") break;
    if (!askFilling(gradient)) return;
  }
  fillChosen(gradient);
}
