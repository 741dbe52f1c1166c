/*
 * Draws one hatch over the closed curves that the user chooses. The question for options comes
 * back after each change of properties; Enter or Select goes on to the choice of objects. A
 * Filling carries the pattern's name and the gradient from the questions to the hatch, while scale
 * and angle go by way of HPSCALE and HPANG, which are written when asked and read when the hatch
 * is filled. The hatch gets its plane first, then its outlines and its filling, then its place in
 * the drawing, and last the ties to its outlines.
 */
#include "host/commands/hatch_command.h"

#include <algorithm>
#include <cmath>

#include "host/commands/new_entity.h"
#include "host/commands/point_input.h"
#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/selection.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/entities/facing.h"
#include "kxbase/status.h"
#include "kxcore/color_variables.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxcore/units.h"
#include "kxdb/curves.h"
#include "kxdb/hatch.h"

namespace {

struct Gradient {
  std::wstring name;  // none for a pattern
  double angle = 0;
  bool isCentered = true;
};

// The pattern keeps its name when a gradient is chosen. A gradient with a name goes before it.
struct Filling {
  std::wstring pattern;
  Gradient gradient = {};
};

Variables& variables() { return Host::current().variables; }

// The name must be that of a known variable, and Value the very type that it holds: std::get
// throws for another one.
template <typename Value>
Value variable(const wchar_t* name) {
  return std::get<Value>(*variables().get(name));
}

// False ends the command. A refused name answers true and leaves the gradient as it was, so the
// options are asked again. GR_LINEAR is kept as LINEAR, without its beginning.
bool askGradient(Gradient& gradient) {
  constexpr std::wstring_view kBeginning = L"GR_";
  KxString name, centered;
  double angle = 0;
  int status = kxedGetString(0, L"Enter gradient name <GR_LINEAR>: ", name);
  if (status != RTNORM) return false;
  if (name.isEmpty()) name = L"GR_LINEAR";
  // GR_ alone is refused too: its empty rest would count as no gradient in fill.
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
  // Enter leaves the answer empty, which isn't No and so means centered.
  gradient = {std::wstring(name.view().substr(kBeginning.size())), angle, centered != L"No"};
  return true;
}

// Looks through the current space only. Without a drawing the list is empty and the answer is
// false.
bool isUsedHere(std::wstring_view pattern) {
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  const auto* space = liveObject<KxDbBlockTableRecord>(drawing ? drawing->currentSpaceId() : KxDbObjectId());
  const KxArray<KxDbObjectId> ids = space ? space->entityIds() : KxArray<KxDbObjectId>();
  return std::any_of(ids.begin(), ids.end(), [&](const KxDbObjectId& id) {
    const auto* hatch = liveObject<KxDbHatch>(id);
    return hatch && text::equalNoCase(hatch->patternName().view(), pattern);
  });
}

// Any name will do. One that may be a slip of the finger is told, and isn't offered from then on.
void takePattern(const std::wstring& name) {
  // A name that doesn't get into HPNAME still fills this hatch, since the caller has it in its
  // Filling.
  const bool isOffered = text::equalNoCase(name, variable<std::wstring>(L"HPNAME"));
  if (isOffered || text::equalNoCase(name, L"SOLID") || isUsedHere(name))
    variables().set(L"HPNAME", name);
  else
    kxutPrintf(L"No hatch here has the pattern \"%s\" yet.\n", name);
}

// Each answer is stored at once, so a cancel at the angle leaves the new scale in HPSCALE.
bool askPattern() {
  double scale = variable<double>(L"HPSCALE"), angle = variable<double>(L"HPANG");
  // This holds for the next question only: the scale must be above zero, while the angle may be
  // zero or negative.
  kxedInitGet(RSG_NOZERO | RSG_NONEG, nullptr);
  int status = kxedGetReal(text::format(L"Specify a scale for the pattern <%g>: ", scale).c_str(), scale);
  if (status != RTNORM && status != RTNONE) return false;
  variables().set(L"HPSCALE", scale);
  status = kxedGetOrient(nullptr, L"Specify an angle for the pattern <as before>: ", angle);
  if (status != RTNORM && status != RTNONE) return false;
  variables().set(L"HPANG", angle);
  return true;
}

// A number or a point is an answer that came too early.
bool isName(const std::wstring& typed) {
  double number = 0;
  return kxdbDisToF(typed.c_str(), -1, &number) != RTNORM && !parsePoint(typed);
}

bool askFilling(Filling& filling) {
  const std::wstring prompt = L"Enter a pattern name or [Solid/Gradient] <" + filling.pattern + L">: ";
  std::wstring pattern = filling.pattern;
  Prompts& prompts = Host::current().prompts;
  prompts.initGet(0, L"Solid Gradient");
  const int status = prompts.value({.what = L"a pattern", .prompt = prompt.c_str(), .quotes = true},
                                   [&](const Prompts::Answer& answer) -> std::wstring {
                                     if (!isName(answer.text)) return L"Requires the name of a pattern.";
                                     pattern = answer.text;
                                     return L"";
                                   });
  const bool isSolid = status == RTKWORD && prompts.lastInput == L"Solid";
  // Only the gradient changes here; the pattern stays what the next prompt offers.
  if (status == RTKWORD && !isSolid) return askGradient(filling.gradient);
  if (status != RTNORM && status != RTNONE && !isSolid) return false;
  // Replaces the whole Filling, so that a gradient from an earlier round is gone. Otherwise fill
  // would still prefer it.
  filling = {isSolid ? L"SOLID" : pattern};
  takePattern(filling.pattern);
  return isSolid || askPattern();
}

// From the user's x axis to that of the hatch's plane.
double inPlaneOf(const KxDbHatch& hatch, double angle) {
  // The angle becomes a direction, which can be taken to world coordinates and measured again.
  // With the user's axes turned by 90 degrees about the world's z axis, 0 gives the direction (0,
  // 1, 0), and so a quarter turn in a plane with that normal.
  return angleInPlane(kxdbUcs2Wcs(KxGeVector3d{std::cos(angle), std::sin(angle), 0}), hatch.normal());
}

// The hatch must have its normal already, as the angles are turned into its plane.
void fill(KxDbHatch& hatch, const Filling& filling) {
  const Gradient& gradient = filling.gradient;
  hatch.setPattern(KxDbHatch::kPreDefined, KxString(filling.pattern));
  hatch.setPatternScale(variable<double>(L"HPSCALE"));
  hatch.setPatternAngle(inPlaneOf(hatch, variable<double>(L"HPANG")));
  if (gradient.name.empty()) return;
  const bool hasOneColor = variables().integer(L"GFCLRSTATE") == 1;
  KxArray<KxCmColor> colors;
  KxCmColor color;
  // A color that can't be read is left out, so there may be fewer than the mode asks for.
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

void fillChosen(const Filling& filling) {
  auto hatch = std::make_unique<KxDbHatch>();
  hatch->setNormal(planeNormal());
  KxArray<KxDbObjectId> outlines;
  int open = 0;
  // Only open curves are counted. Chosen things that are no curves drop out without a word.
  for (const KxDbObjectId& id : Host::current().selection.ask())
    if (isClosed(id))
      outlines.append(id);
    else if (liveObject<KxDbCurve>(id))
      ++open;
  // The hatch isn't in the drawing yet, so leaving here just frees it.
  if (outlines.isEmpty() || hatch->fillOutlines(outlines) != Kstx::eOk) {
    kxutComplain(
        L"Nothing closed was chosen. Closed polylines and splines, circles and whole ellipses can be "
        L"hatched.\n");
    return;
  }
  if (open) kxutComplain(L"%d left out for not being closed.\n", open);
  fill(*hatch, filling);
  const auto drawn = draw(std::move(hatch));
  if (!drawn) return;
  // Must live through the loop, as outlines may lie on locked layers and are opened for writing.
  const LockedLayersOpen locked;
  // By these reactors the hatch is told of changes to its outlines. They need its object id, which
  // it has only once it is in the drawing.
  for (const KxDbObjectId& id : outlines)
    if (const KxDbObjectPointer<KxDbCurve> curve(id, KxDb::kForWrite); curve)
      curve->addPersistentReactor(drawn->objectId());
}

}  // namespace

void drawHatch() {
  Filling filling{variable<std::wstring>(L"HPNAME")};
  for (;;) {
    KxString option;
    kxedInitGet(0, L"Properties Select");
    const int status = kxedGetKword(L"Enter an option [Properties/Select objects] <Select>: ", option);
    if (status != RTNORM && status != RTNONE) return;
    if (option != L"Properties") break;
    if (!askFilling(filling)) return;
  }
  fillChosen(filling);
}
