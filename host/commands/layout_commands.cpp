/*
 * Moves the user between model space, layouts and their viewports, and makes layouts and
 * viewports. The commands that need a layout ask isInLayout first, which also does the
 * complaining. LAYOUT finds or makes the named layout, makes it current and steps out of any
 * viewport onto the sheet. MVIEW stays on the sheet while it asks and works, then goes back to
 * where the user was; its keywords lead to changes of chosen viewports instead of a new one.
 */
#include "host/commands/layout_commands.h"

#include "host/commands/moving_commands.h"
#include "host/commands/own_commands.h"
#include "host/commands/typed_names.h"
#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/selection.h"
#include "host/kxcore/variables.h"
#include "host/kxcore/working_drawing.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/entities/listing.h"
#include "host/view/new_viewport.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxcore/spaces.h"
#include "kxcore/variables.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/layout.h"
#include "kxdb/layout_manager.h"
#include "kxdb/services.h"
#include "kxdb/symbol_names.h"
#include "kxdb/viewport.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"

namespace {

// Without a drawing the answer is false and nothing is said. In model space it is false with a
// complaint, so callers need none of their own.
bool isInLayout() {
  if (!workingDrawing() || !workingDrawing()->tilemode()) return workingDrawing() != nullptr;
  kxutComplain(L"This needs a layout. LAYOUT goes there.\n");
  return false;
}

KxDbLayoutManager& layouts() { return *kxdbHostApplicationServices()->layoutManager(); }

void tellWhere() {
  const auto name = std::get<std::wstring>(*Host::current().variables.get(L"CTAB"));
  workingDrawing()->tilemode() ? kxutPrintf(L"Model space\n") : kxutPrintf(L"Layout \"%s\"\n", name);
}

void model() {
  if (!workingDrawing()) return;
  layouts().setCurrentLayout(kKxDbModelLayout);
  tellWhere();
}

void listLayouts() {
  const auto current = std::get<std::wstring>(*Host::current().variables.get(L"CTAB"));
  for (const KxDbObjectId& id : layouts().layouts(workingDrawing())) {
    const KxString name = liveObject<KxDbLayout>(id)->layoutName();
    kxutPrintf(L"  \"%s\"%s\n", name, name == current ? L"  Current" : L"");
  }
}

// A name that the drawing doesn't have may be a mistyped one. Nobody can be asked where the next line of a
// script would answer; the list then tells of it.
bool wantsNewLayout(const KxString& name) {
  const User& user = Machine::current().user;
  KxString answer;
  kxutPrintf(L"\"%s\" is a new layout beside these:\n", name);
  listLayouts();
  // Scripts and programs get the layout without a question, since their next line would be taken
  // for the answer.
  if (user.typist != Typist::Person || user.script) return true;
  kxedInitGet(0, L"Yes No");
  // Enter and a cancel count as No, because only a typed Yes gives both the status and the word.
  return kxedGetKword(L"Make it? [Yes/No] <No>: ", answer) == RTNORM && answer == L"Yes";
}

// The name may stand behind the command; a new one gives a new layout.
void layout() {
  if (!workingDrawing()) return;
  KxString name;
  if (!Machine::current().user.rest()) {
    // With no name behind the command, TILEMODE 0 alone leads from model space to a layout.
    const KxResBuf onPaper{.type = RTSHORT, .integer = 0};
    kxedSetVar(L"TILEMODE", &onPaper);
    kxedPspace();
    return tellWhere();
  }
  if (kxedGetString(1, L"Enter layout name or [?]: ", name) != RTNORM) return;
  if (name == L"?") return listLayouts();
  // The name is tried as typed first, so that a layout with blanks around its name can be reached.
  // Only when there is none are the blanks dropped: "Plan " then finds Plan.
  if (layouts().findLayoutNamed(name).isNull()) name = withoutOuterBlanks(name);
  if (layouts().findLayoutNamed(name).isNull()) {
    KxDbObjectId made;
    // Checked for new names only; one that is there already needs no check.
    if (kxdbSNValid(name, false) != RTNORM) {
      kxutComplain(L"This is no name for a layout.\n");
      return tellWhere();
    }
    if (!wantsNewLayout(name) || layouts().createLayout(name, made) != Kstx::eOk) return tellWhere();
  }
  layouts().setCurrentLayout(name);
  // A layout may come up with one of its viewports active. This puts the user on the sheet.
  kxedPspace();
  tellWhere();
}

void enterViewport() {
  if (isInLayout() && kxedMspace() != RTNORM) kxutComplain(L"The layout has no viewport. MVIEW makes one.\n");
}
void leaveViewport() {
  if (isInLayout()) kxedPspace();
}

// Calls the change with one viewport at a time, open for writing. Other chosen objects are passed
// over, with a complaint only if no viewport is among them. An empty choice says nothing.
template <typename Change>
void changeViewports(Change change) {
  const std::vector<KxDbObjectId> chosen = Host::current().selection.ask();
  KxArray<KxDbObjectId> viewports;
  for (const KxDbObjectId id : chosen)
    if (liveObject<KxDbViewport>(id)) viewports.append(id);
  if (viewports.isEmpty() && !chosen.empty()) kxutComplain(L"No viewport was chosen.\n");
  for (const KxDbObjectId& id : changeable(viewports))
    change(*KxDbObjectPointer<KxDbViewport>(id, KxDb::kForWrite));
}

// Runs once for each chosen viewport, so each one asks for an outline of its own. Without an
// answer that viewport stays as it is.
void cutViewport(KxDbViewport& viewport) {
  const std::vector<KxDbObjectId> chosen =
      Host::current().selection.ask(true, L"Select object to clip the viewport: ");
  if (chosen.empty()) return;
  // The outline comes first: clipping can't be switched on without something to clip along.
  viewport.setNonRectClipEntityId(chosen.front());
  viewport.setNonRectClipOn(true);
}

void changeClipping() {
  KxString choice;
  kxedInitGet(0, L"Object ON OFF");
  const int status =
      kxedGetKword(L"Clip viewports along an object or switch that [Object/ON/OFF] <Object>: ", choice);
  if (status == RTCAN) return;
  changeViewports([&](KxDbViewport& viewport) {
    if (status == RTNONE || choice == L"Object")
      cutViewport(viewport);
    else
      viewport.setNonRectClipOn(choice == L"ON");
  });
}

// Whoever works in a viewport is there again afterwards.
class OnPaper {
 public:
  // The space must be noted before kxedPspace, which changes it. There must be a drawing, so
  // isInLayout goes first.
  OnPaper() : cameFromModel_(workingDrawing()->currentSpaceId() == workingDrawing()->modelSpaceId()) {
    kxedPspace();
  }
  ~OnPaper() {
    // In the destructor, so that it happens on each way out of the command, cancels included.
    if (cameFromModel_) kxedMspace();
  }
  OnPaper(const OnPaper&) = delete;
  OnPaper& operator=(const OnPaper&) = delete;

 private:
  const bool cameFromModel_;
};

// A viewport between two corners on the paper, or a change of those that are there.
void makeViewport() {
  KxGePoint3d corner, opposite;
  KxString choice;
  if (!isInLayout()) return;
  const OnPaper onPaper;
  kxedInitGet(0, L"ON OFF Clip");
  const int status = kxedGetPoint(nullptr, L"Specify corner of viewport or [ON/OFF/Clip]: ", corner);
  // The keyword has to be fetched after the point prompt. For a point the choice stays empty, and
  // the tests below pass it by.
  if (status == RTKWORD) kxedGetInput(choice);
  if (choice == L"Clip") return changeClipping();
  if (status == RTKWORD)
    return changeViewports([&](KxDbViewport& viewport) { viewport.setIsOn(choice == L"ON"); });
  if (status != RTNORM) return;
  if (kxedGetCorner(corner, L"Specify opposite corner: ", opposite) != RTNORM) return;
  // Corners are typed in the user's coordinates, but the viewport lies in those of the sheet. They
  // may come in any order: (10, 20) and (2, 5) give the center (6, 12.5), 8 wide and 15 high.
  const KxGePoint3d a = kxdbUcs2Wcs(corner), b = kxdbUcs2Wcs(opposite);
  if (a.x == b.x || a.y == b.y) {
    kxutComplain(L"The viewport needs a width and a height.\n");
    return;
  }
  const KxDbObjectPointer<KxDbBlockTableRecord> paper(workingDrawing()->paperSpaceId(), KxDb::kForWrite);
  const KxDbObjectPointer<KxDbViewport> viewport(new KxDbViewport);
  viewport->setDatabaseDefaults(workingDrawing());
  viewport->setCenterPoint({(a.x + b.x) / 2, (a.y + b.y) / 2, 0});
  viewport->setWidth(std::abs(a.x - b.x));
  viewport->setHeight(std::abs(a.y - b.y));
  showModelIn(*viewport);
  if (paper) paper->appendKxDbEntity(viewport.get());
  constexpr double kTurned = 1e-9;
  const KxGeVector3d x = kxdbUcs2Wcs(KxGeVector3d::kXAxis);
  // The product is zero while the user's x axis runs along either side of the sheet, also after a
  // quarter turn. At 30 degrees it is about 0.43, and the size differs from what the corners
  // suggest, so it is told.
  if (std::abs(x.x * x.y) > kTurned)
    kxutPrintf(L"Viewports stand upright on the sheet: this one is %s wide and %s high.\n",
               shownLength(viewport->width()), shownLength(viewport->height()));
}

}  // namespace

void addLayoutCommands(Commands& commands) {
  addOwnCommands(commands, {{L"MODEL", model},
                            {L"LAYOUT", layout},
                            {L"MSPACE", enterViewport},
                            {L"PSPACE", leaveViewport},
                            {L"MVIEW", makeViewport}});
}
