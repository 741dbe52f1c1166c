/*
 * Commands for how the drawing is seen: -VIEW looks from a named side and saves, restores, lists
 * or deletes views, while UCSICON and GRIDMODE set variables. A saved view also holds the user's
 * axes, the annotation scale and the layout it belongs to, and restoreView brings back the first
 * two. A view is restored only where it can be seen; otherwise wayTo supplies the message that
 * tells how to get there.
 */
#include "host/commands/view_commands.h"

#include "host/commands/layer_command.h"
#include "host/commands/own_commands.h"
#include "host/commands/typed_names.h"
#include "host/commands/ucs_command.h"
#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxcore/working_drawing.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/layouts.h"
#include "host/kxdb/named_objects.h"
#include "host/kxdb/user_axes.h"
#include "host/view/drawing_view.h"
#include "host/view/kept_view.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxcore/ucs.h"
#include "kxcore/zoom.h"
#include "kxdb/layout.h"
#include "kxdb/services.h"
#include "kxdb/symbol_names.h"
#include "kxdb/view_records.h"
#include "kxdb/visual_style.h"

namespace {

// Directions from the target to the eye. Their lengths differ, so lookFrom brings each to length 1
// before using it.
constexpr struct {
  const wchar_t* name;
  KxGeVector3d from;
} kSides[] = {{L"TOP", {0, 0, 1}},   {L"BOTTOM", {0, 0, -1}}, {L"FRONT", {0, -1, 0}},  {L"BACK", {0, 1, 0}},
              {L"LEFT", {-1, 0, 0}}, {L"RIGHT", {1, 0, 0}},   {L"SWISO", {-1, -1, 1}}, {L"SEISO", {1, -1, 1}},
              {L"NEISO", {1, 1, 1}}, {L"NWISO", {-1, 1, 1}}};

// Looks at the same target from another side.
void lookFrom(const KxString& side, IKstxDrawingSurface& surface) {
  Camera camera(*surface.gsView());
  for (const auto& known : kSides) {
    if (side != known.name) continue;
    // The distance to the target is kept, so just the side changes. At a distance of 10, SWISO
    // puts the eye at about (-5.77, -5.77, 5.77) from the target.
    const double distance = camera.position.distanceTo(camera.target);
    camera.position = camera.target + known.from.normal() * distance;
    // From straight above or below, Z runs along the line of sight and can't point up in the
    // picture, so Y does.
    camera.up = known.from.x == 0 && known.from.y == 0 ? KxGeVector3d::kYAxis : KxGeVector3d::kZAxis;
  }
  camera.applyTo(*surface.gsView());
  vrPropagateActiveViewChanges(&surface, workingDrawing(), false, 0, true, false, nullptr);
}

// Null where the user works on the model.
const KxDbLayout* sheetInWork() {
  const KxDbDatabase& drawing = *workingDrawing();
  return drawing.currentSpaceId() == drawing.paperSpaceId() ? layoutOf(drawing) : nullptr;
}

// In the place of one that has the name already.
KxDbObjectPointer<KxDbViewTableRecord> namedView(const KxString& name) {
  const KxDbObjectPointer<KxDbViewTable> table(workingDrawing()->symbolTableId(KxDbViewTable::desc()),
                                               KxDb::kForWrite);
  if (const KxDbObjectId id = recordNamed(*workingDrawing(), KxDbViewTable::desc(), name); !id.isNull())
    return KxDbObjectPointer<KxDbViewTableRecord>(id, KxDb::kForWrite);
  // The record gets its name before it goes into the table, where records are found by name.
  KxDbObjectPointer<KxDbViewTableRecord> record(new KxDbViewTableRecord);
  record->setName(name);
  if (!table || table->add(record.get()) != Kstx::eOk) return {};
  return record;
}

void listViews() {
  const KxDbObjectPointer<KxDbViewTable> views(workingDrawing()->symbolTableId(KxDbViewTable::desc()));
  for (const KxDbObjectId& id : views->recordIds()) {
    const auto& view = *liveObject<KxDbViewTableRecord>(id);
    kxutPrintf(L"  \"%s\"%s\n", view.getName(), view.isPaperspaceView() ? L"  Paper" : L"");
  }
}

// Empty when the user gives none.
KxString askViewName(const wchar_t* prompt) {
  // Starts with the question mark to get into the loop. Each "?" lists the views and asks again,
  // so that sign doesn't come back as a name.
  KxString name = L"?";
  while (name == L"?") {
    if (kxedGetString(1, prompt, name) != RTNORM) return {};
    if (name == L"?") listViews();
  }
  return name;
}

// Enter and a cancel both count as No, and a name not yet in use needs no question.
bool mayReplaceView(const KxString& name) {
  if (recordNamed(*workingDrawing(), KxDbViewTable::desc(), name).isNull()) return true;
  KxString answer;
  kxedInitGet(0, L"Yes No");
  const KxString question = text::format(L"View \"%s\" already exists. Replace it? [Yes/No] <No>: ", name);
  return kxedGetKword(question, answer) == RTNORM && answer == L"Yes";
}

// In a viewport of other proportions, a view is shown with more around it.
bool showsFieldOf(const KxDbViewTableRecord& record, const GsView& shown) {
  constexpr double kUnseen = 1e-9;
  // The tolerance grows with the size of the view: at a height of 1000, a difference of up to
  // 0.000001 passes as the same.
  const auto areSame = [](double kept, double seen) { return std::abs(kept - seen) <= kUnseen * seen; };
  return areSame(record.height(), shown.fieldHeight()) && areSame(record.width(), shown.fieldWidth());
}

void saveView(const GsView& shown) {
  // A name of nothing but blanks is empty once trimmed and ends the command as a cancel does.
  const KxString name = withoutOuterBlanks(askViewName(L"Enter view name to save or [?]: "));
  if (name.isEmpty()) return;
  if (kxdbSNValid(name, 0) != RTNORM) {
    kxutComplain(L"\"%s\" can't be the name of a view.\n", name);
    return;
  }
  if (!mayReplaceView(name)) return;
  const auto record = namedView(name);
  if (!record) return;
  showsFieldOf(*record, shown) ? keepView(shown, *record) : takeView(shown, *record);
  // Kept with the view because restoreView sets the user's coordinate system from these three.
  const UserAxes axes(*workingDrawing());
  record->setUcs(axes.origin, axes.x, axes.y);
  record->setVisualStyle(kxdbGetViewportVisualStyle());
  record->setRenderMode(shown.mode());
  record->setAnnotationScale(workingDrawing()->cannoscale());
  const KxDbLayout* sheet = sheetInWork();
  record->setIsPaperspaceView(sheet);
  // A view of the model has no layout, and the null id says so.
  record->setLayout(sheet ? sheet->objectId() : KxDbObjectId());
}

// Where the view is seen, when that isn't where the user works.
KxString wayTo(const KxDbViewTableRecord& view) {
  const KxDbLayout* sheet = sheetInWork();
  if (!view.isPaperspaceView())
    return sheet ? L"The view shows the model. MODEL or MSPACE leads there.\n" : L"";
  const auto* own = liveObject<KxDbLayout>(view.layout());
  // Paper can be shown when layouts are in use and the view belongs to the present one. A view
  // whose layout can't be found passes for any layout.
  const bool isOnIt = !workingDrawing()->tilemode() && (!own || own == layoutOf(*workingDrawing()));
  // On the right layout but inside one of its viewports there is no sheet in work, so the way
  // leads through PSPACE.
  if (isOnIt) return sheet ? L"" : L"The view shows the paper of the layout. PSPACE leads there.\n";
  if (!own) return L"The view shows the paper of a layout. LAYOUT leads there.\n";
  return text::format(L"The view shows the layout \"%s\". LAYOUT and this name lead there.\n",
                      own->layoutName());
}

// Null when the user gives none that is there.
KxDbObjectId askView(const wchar_t* prompt) {
  KxString name = askViewName(prompt);
  if (name.isEmpty()) return {};
  // The name as typed has the first try, since a stored name may end in a blank; the trimmed one
  // is tried when that finds nothing.
  if (recordNamed(*workingDrawing(), KxDbViewTable::desc(), name).isNull()) name = withoutOuterBlanks(name);
  const KxDbObjectId id = recordNamed(*workingDrawing(), KxDbViewTable::desc(), name);
  if (id.isNull()) kxutComplain(L"There is no view \"%s\".\n", name);
  return id;
}

void deleteView() {
  // When no view is found the id is null, the record doesn't open, and nothing is erased.
  const KxDbObjectPointer<KxDbViewTableRecord> record(askView(L"Enter view name to delete or [?]: "),
                                                      KxDb::kForWrite);
  if (record) record->erase();
}

void restoreView(GsView& shown, IKstxDrawingSurface& surface) {
  const KxDbObjectPointer<KxDbViewTableRecord> record(askView(L"Enter view name to restore or [?]: "));
  if (!record) return;
  // Tested before anything changes, so a view that belongs elsewhere leaves the picture, the axes
  // and the scale alone.
  if (const KxString elsewhere = wayTo(*record); !elsewhere.isEmpty()) {
    kxutComplain(L"%s", elsewhere);
    return;
  }
  const Camera before = shown.kept;
  showKept(*record, shown);
  shown.kept = before;  // so that the user can go back to it
  const KxGeVector3d x = record->ucsXAxis(), y = record->ucsYAxis();
  // The record gives two axes, and the third follows from them: X (1, 0, 0) and Y (0, 1, 0) give Z
  // (0, 0, 1).
  kxedSetCurrentUCS(KxGeMatrix3d::alignment(record->ucsOrigin(), x, y, x.crossProduct(y)));
  // The annotation scale is that of the model, so a view of paper leaves it as it is, and so does
  // a view that has none.
  if (!record->isPaperspaceView() && !record->annotationScale().isEmpty())
    workingDrawing()->setCannoscale(record->annotationScale());
  vrPropagateActiveViewChanges(&surface, workingDrawing(), false, 0, true, false, nullptr);
}

// Saving, restoring, listing and deleting work on paper too. Of the sides, TOP alone is let
// through there, because paper has no other side to look from.
void view() {
  IKstxDrawingSurface* surface = kxedGetCurDrawingSurface();
  if (!surface) return;
  KxString choice;
  // Enter alone is refused, as the prompt offers no default.
  kxedInitGet(RSG_NONULL, L"TOP BOTTOM FRONT BACK LEFT RIGHT SWISO SEISO NEISO NWISO ? Save Restore Delete");
  const wchar_t* prompt =
      L"Enter an option [TOP/BOTTOM/FRONT/BACK/LEFT/RIGHT/SWISO/SEISO/NEISO/NWISO/?/Save/Restore/Delete]: ";
  if (kxedGetKword(prompt, choice) != RTNORM) return;
  SurfaceViews& views = Host::current().documents.current()->view.surface.views;
  if (choice == L"?")
    listViews();
  else if (choice == L"Delete")
    deleteView();
  else if (choice == L"Save")
    saveView(views.current());
  else if (choice == L"Restore")
    restoreView(views.current(), *surface);
  else if (choice != L"TOP" && views.isOnPaper())
    kxutComplain(L"Paper is only seen from above. MSPACE leads into a viewport.\n");
  else
    lookFrom(choice, *surface);
}

void ucsIcon() {
  constexpr short kShown = 1;
  KxString state;
  kxedInitGet(RSG_NONULL, L"ON OFF");
  if (kxedGetKword(L"Enter an option [ON/OFF]: ", state) != RTNORM) return;
  Variables& variables = Host::current().variables;
  // The lowest bit says whether the icon is shown, and the others have to survive. A value of 3
  // becomes 2 with OFF, and ON makes it 3 again.
  const int rest = variables.integer(L"UCSICON") & ~kShown;
  variables.set(L"UCSICON", static_cast<short>(state == L"ON" ? rest | kShown : rest));
}

void gridMode() {
  int mode = 0;
  if (kxedGetIntInRange(L"Enter new value for GRIDMODE: ", 0, 1, mode) == RTNORM)
    Host::current().variables.set(L"GRIDMODE", static_cast<short>(mode));
}

}  // namespace

// Also adds the layer and UCS commands, so whoever calls this must not add those two a second
// time.
void addViewCommands(Commands& commands) {
  addOwnCommands(commands, {{L"-VIEW", view}, {L"UCSICON", ucsIcon}, {L"GRIDMODE", gridMode}});
  addLayerCommand(commands);
  addUcsCommand(commands);
}
