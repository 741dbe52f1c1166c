/*
 * Asks for options on layers until Enter or a cancel ends it. One table gives the keywords, the
 * prompt and the function that runs for each choice. Most options ask for a list of names, turn it
 * into ids of the working drawing and open those layers one by one for writing. The layer filter
 * is a text kept with each document: one option sets it, the listing obeys it, and a filter that
 * is set brings up the list when the command starts.
 */
#include "host/commands/layer_command.h"

#include <functional>

#include "host/commands/typed_names.h"
#include "host/host.h"
#include "host/kxcore/commands.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/document_context.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/drawing_variables.h"
#include "host/kxcore/working_drawing.h"
#include "host/kxdb/color_text.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/entities/listing.h"
#include "host/kxdb/named_objects.h"
#include "host/kxdb/new_layers.h"
#include "host/view/drawing_view.h"
#include "host/view/surface_views.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxdb/database.h"
#include "kxdb/layer.h"
#include "kxdb/linetype.h"
#include "kxdb/symbol_names.h"
#include "kxdb/viewport.h"
#include "win/modules.h"

namespace {

using Layer = KxDbLayerTableRecord;

KxDbObjectId layerNamed(const KxString& name) {
  return recordNamed(*workingDrawing(), KxDbLayerTable::desc(), name);
}

// An empty list means a cancel, or Enter without a proposal. Callers loop over the result, so
// nothing happens then. The 1 lets the typed names contain blanks.
std::vector<KxDbObjectId> askLayers(const wchar_t* prompt, KxDbObjectId proposed = {}) {
  KxString names;
  const int status = kxedGetString(1, prompt, names);
  // Enter may come as a status of its own or as an empty text; both stand for the proposed layer.
  const bool isEnter = status == RTNONE || (status == RTNORM && names.isEmpty());
  if (isEnter && !proposed.isNull()) return {proposed};
  if (status != RTNORM || names.isEmpty()) return {};
  const KxDbObjectPointer<KxDbLayerTable> layers(workingDrawing()->symbolTableId(KxDbLayerTable::desc()));
  return findListed(names, layers->recordIds(), L"layer");
}

// For a setting that a new layer often gets: Enter stands for the current one.
std::vector<KxDbObjectId> askLayersFor(const wchar_t* setting) {
  const KxDbObjectId current = workingDrawing()->clayer();
  const std::wstring prompt = text::format(L"Enter name list of layer(s) for that %s <%s>: ", setting,
                                           liveObject<Layer>(current)->getName());
  return askLayers(prompt.c_str(), current);
}

// Answers the one that has the name already.
KxDbObjectId askNewLayer() {
  KxString name;
  if (kxedGetString(1, L"Enter name for new layer: ", name) != RTNORM || name.isEmpty()) return {};
  // Blanks are part of what can be typed here. They go before the name is checked and looked up,
  // so that " Walls" finds Walls and doesn't make a second layer.
  name = withoutOuterBlanks(name);
  if (kxdbSNValid(name, 0) != RTNORM) {
    kxutComplain(L"\"%s\" can't be the name of a layer.\n", name);
    return {};
  }
  const KxDbObjectId present = layerNamed(name);
  return present.isNull() ? addOwnLayer(*workingDrawing(), name) : present;
}

void makeAndUse() {
  if (const KxDbObjectId id = askNewLayer(); !id.isNull()) makeCurrent(*workingDrawing(), id);
}
void makeOnly() { askNewLayer(); }

void use() {
  const std::vector<KxDbObjectId> chosen = askLayers(L"Enter layer name to make current: ");
  // The list may name several layers, but only one can be current: the first.
  if (!chosen.empty()) makeCurrent(*workingDrawing(), chosen.front());
}

// Set is the layer's setter and Value what it gets, so that each on and off pair in the table
// needs no function of its own. The setter must answer a status.
template <auto Set, bool Value>
void change() {
  const auto isHidden = [] { return liveObject<Layer>(workingDrawing()->clayer())->isOff(); };
  // Seen before and after the change, so that the user is told only when this very change hides
  // the current layer. Turning off one that was off already says nothing.
  const bool wasHidden = isHidden();
  for (const KxDbObjectId id : askLayers(L"Enter name list of layer(s): "))
    if ((*KxDbObjectPointer<Layer>(id, KxDb::kForWrite).*Set)(Value) == Kstx::eNotApplicable)
      kxutComplain(L"The current layer can't be frozen.\n");
  if (!wasHidden && isHidden()) tellOfHiddenCurrentLayer(*workingDrawing());
}

void setColor() {
  KxString text;
  if (kxedGetString(0, L"Enter color name or number: ", text) != RTNORM) return;
  const std::optional<KxCmColor> color = colorFromText(text.view());
  // ByLayer and ByBlock take the color from elsewhere, so a layer, which is where objects look for
  // it, needs a real one.
  if (!color || color->isByLayer() || color->isByBlock()) {
    kxutComplain(L"A layer can't have the color \"%s\".\n", text);
    return;
  }
  for (const KxDbObjectId id : askLayersFor(L"color"))
    KxDbObjectPointer<Layer>(id, KxDb::kForWrite)->setColor(*color);
}

void setLinetype() {
  KxString name;
  if (kxedGetString(1, L"Enter linetype name: ", name) != RTNORM) return;
  // Only linetypes that the drawing has already will do; nothing is loaded from a file. ByLayer
  // and ByBlock are records in the same table and are therefore turned down one by one.
  const KxDbObjectId linetype = recordNamed(*workingDrawing(), KxDbLinetypeTable::desc(), name);
  if (linetype.isNull() || linetype == workingDrawing()->byLayerLinetype() ||
      linetype == workingDrawing()->byBlockLinetype()) {
    kxutComplain(L"The drawing has no linetype \"%s\" for layers.\n", name);
    return;
  }
  for (const KxDbObjectId id : askLayersFor(L"linetype"))
    KxDbObjectPointer<Layer>(id, KxDb::kForWrite)->setLinetypeObjectId(linetype);
}

// Its own layer may be locked: that keeps it in its place, but not what it shows.
KxDbObjectPointer<KxDbViewport> openCurrentViewport() {
  // Needed just for the opening. It ends with this function, while the returned pointer keeps the
  // viewport open for the caller.
  const LockedLayersOpen all;
  return KxDbObjectPointer<KxDbViewport>(Host::current().documents.current()->view.surface.views.currentId(),
                                         KxDb::kForWrite);
}

// Unlike the changes of layers themselves, this hands over all ids in one call, since the viewport
// keeps the list. The viewport is opened before the question, so nobody types names in vain.
template <auto Change>
void changeInViewport() {
  const KxDbObjectPointer<KxDbViewport> viewport = openCurrentViewport();
  if (!viewport) {
    kxutComplain(L"Only the viewports of a layout have frozen layers of their own.\n");
    return;
  }
  KxArray<KxDbObjectId> layers;
  for (const KxDbObjectId id : askLayers(L"Enter name list of layer(s) for this viewport: "))
    layers.append(id);
  (*viewport.*Change)(layers);
}

constexpr const wchar_t* kFilter = L"layer filter";  // of each document

// The reference lets the option write the filter where the listing reads it. An empty text means
// that all layers are shown.
std::wstring& filter() { return Host::current().documents.context().namedTexts()[kFilter]; }

// It shows those that nobody has looked at yet.
std::wstring newLayersFilter() {
  constexpr UINT kName = 42955;
  wchar_t name[260];
  // The name comes from the program's own resources where they have it, so that it reads as the
  // user knows it. LoadStringW answers 0 when there is no such string, and the English name is
  // taken.
  return LoadStringW(GetModuleHandleW(L"kstxres"), kName, name, 260) > 0 ? name : L"Unreconciled New Layers";
}

void setFilter() {
  KxString choice, name;
  kxedInitGet(RSG_NONULL, L"Set");
  if (kxedGetKword(L"Enter filter option [Set]: ", choice) != RTNORM) return;
  if (kxedGetString(1, L"Enter name of layer filter, or All: ", name) != RTNORM || name.isEmpty()) return;
  const std::wstring newLayers = newLayersFilter();
  // Case doesn't matter in what is typed, but the name is stored in its own spelling. All is
  // stored as an empty text, and an unknown name leaves the filter as it was.
  const bool isKnown = text::equalNoCase(name.view(), newLayers);
  if (!isKnown && name.compareNoCase(L"All") != 0)
    kxutComplain(L"There is no layer filter \"%s\".\n", name);
  else
    filter() = isKnown ? newLayers : L"";
}

void listLayers() {
  // May open nothing, as in model space. Then no layer counts as frozen in the viewport.
  const KxDbObjectPointer<KxDbViewport> viewport(
      Host::current().documents.current()->view.surface.views.currentId());
  const KxDbObjectPointer<KxDbLayerTable> layers(workingDrawing()->symbolTableId(KxDbLayerTable::desc()));
  for (const KxDbObjectId& id : layers->recordIds()) {
    const auto& layer = *liveObject<Layer>(id);
    // The text itself isn't compared: the only filter that can be set is the one for new layers,
    // so any text at all hides the reconciled ones.
    if (!filter().empty() && layer.isReconciled()) continue;
    const bool isFrozenHere = viewport && viewport->isLayerFrozenInViewport(id);
    const std::wstring linetype = unusualLinetype(layer);
    kxutPrintf(L"  \"%s\"  color %s%s%s%s%s%s%s%s\n", layer.getName(), colorText(layer.color()),
               linetype.empty() ? L"" : L"  linetype " + linetype,
               id == workingDrawing()->clayer() ? L"  Current" : L"", layer.isOff() ? L"  Off" : L"",
               layer.isFrozen() ? L"  Frozen" : L"", isFrozenHere ? L"  Frozen in this viewport" : L"",
               layer.isLocked() ? L"  Locked" : L"", layer.isReconciled() ? L"" : L"  New");
  }
}

// A new option needs only a row here. The capitals are the short form that the prompt accepts: LO
// for LOck, but L for Ltype.
constexpr struct {
  const wchar_t* keyword;
  void (*run)();
} kOptions[] = {
    {L"?", listLayers},
    {L"Make", makeAndUse},
    {L"Set", use},
    {L"New", makeOnly},
    {L"ON", change<&Layer::setIsOff, false>},
    {L"OFF", change<&Layer::setIsOff, true>},
    {L"Color", setColor},
    {L"Ltype", setLinetype},
    {L"Freeze", change<&Layer::setIsFrozen, true>},
    {L"Thaw", change<&Layer::setIsFrozen, false>},
    {L"VPFreeze", changeInViewport<&KxDbViewport::freezeLayersInViewport>},
    {L"VPThaw", changeInViewport<&KxDbViewport::thawLayersInViewport>},
    {L"LOck", change<&Layer::setIsLocked, true>},
    {L"Unlock", change<&Layer::setIsLocked, false>},
    {L"FIlter", setFilter},
    {L"Reconcile", change<&Layer::setIsReconciled, true>},
};

void layer() {
  std::wstring keywords, shown;
  for (const auto& option : kOptions) {
    keywords += (keywords.empty() ? L"" : L" ") + std::wstring(option.keyword);
    shown += (shown.empty() ? L"" : L"/") + std::wstring(option.keyword);
  }
  if (!filter().empty()) {
    kxutPrintf(L"%s:\n", filter());
    listLayers();
  }
  KxString choice;
  for (;;) {
    // Keywords hold for one question only and are set again in each round.
    kxedInitGet(0, keywords.c_str());
    if (kxedGetKword((L"Enter an option [" + shown + L"]: ").c_str(), choice) != RTNORM) return;
    // The answer comes back in the spelling of the keyword, even when it was typed short, so a
    // plain comparison finds the row.
    for (const auto& option : kOptions)
      if (choice == option.keyword) option.run();
  }
}

}  // namespace

void addLayerCommand(Commands& commands) {
  // Both names run the same function. Being transparent, it can also be used in the middle of
  // another command.
  for (const wchar_t* name : {L"LAYER", L"-LAYER"})
    commands.addCommand(L"HOST", name, name, KxCommandFlags::kTransparent, layer, nullptr);
}
