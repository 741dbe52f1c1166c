/*
 * Turns the starts and ends of commands, Lisp calls and functions into work for the three
 * watchers. A start puts the state of what is running onto a stack, finishes what is pending and
 * chooses by the command's name how dimensions are watched. An end evaluates networks where that
 * applies, then breaks, dimensions and leaders, and takes the outer state back; a cancel or
 * failure drops pending changes instead. Starts and ends have to pair up for the stack to fit.
 */
#include "maintenance/associativity/driver.h"

#include <algorithm>
#include <string_view>

#include "access/editor.h"
#include "access/object_access.h"
#include "access/variables.h"
#include "access/working_drawing.h"
#include "kxbase/registry.h"
#include "kxdb/associative_network.h"
#include "kxdb/leader.h"
#include "strings/one_of.h"

namespace {

// These place their dimensions themselves.
constexpr const wchar_t* kMeasuring[] = {L"dimlinear",   L"dimaligned",  L"dimordinate", L"dimradius",
                                         L"dimdiameter", L"dimangular",  L"dimarc",      L"dimjogged",
                                         L"qdim",        L"dimbaseline", L"dimcontinue"};
// These change no geometry of the user's.
constexpr const wchar_t* kExcluded[] = {
    L"bedit", L"bsave",   L"bclose",   L"copyclip",    L"pasteclip",    L"zoom",   L"close", L"closeall",
    L"quit",  L"compare", L"xcompare", L"kxdxcompare", L"compareclose", L"mspace", L"plot",  L"publish"};
constexpr const wchar_t* kCopying[] = {L"copy", L"array"};
constexpr const wchar_t* kBringingBack[] = {L"oops", L"undelete"};
constexpr const wchar_t* kUndoing[] = {L"UNDO", L"REDO", L"U", L"MREDO"};
constexpr const wchar_t* kClosing[] = {L"CLOSE", L"QUIT"};

// One dash goes, so that -array is classed like array.
std::wstring_view withoutDash(std::wstring_view name) {
  if (name.starts_with(L'-')) name.remove_prefix(1);
  return name;
}

void evaluateByHost(bool afterCommand) {
  if (auto* service = KxDbNetworkEvaluator::cast(kxrxGetService(KxDbNetworkEvaluator::kNumber)))
    service->evaluate(afterCommand);
}

}  // namespace

void classifyAssocCommand(KstxDimAssocWatcherPE& watcher, const wchar_t* command) {
  // This must come first: it also sets the flags to 0 and watching to true, which would undo the
  // choice made below.
  evaluatePendingDimensions(watcher, true);
  if (!command) return;
  watcher.commandActive = true;
  // -dimstyle keeps its dash, matches none of the names below and so leaves the flags at 0, unlike
  // dimstyle.
  const std::wstring_view name = text::equalNoCase(command, L"-dimstyle") ? command : withoutDash(command);
  // With watching off, modified returns at once, so that nothing these commands do is noted for
  // the dimensions.
  if (text::isOneOf(name, kMeasuring) || text::isOneOf(name, kExcluded))
    watcher.watching = false;
  else if (text::equalNoCase(name, L"cal"))
    watcher.dropOutsideCommands = false;
  else if (text::equalNoCase(name, L"dimstyle"))
    watcher.commandFlags = KstxDimAssocWatcherPE::kDimStyle;
  else if (text::isOneOf(name, kCopying))
    watcher.commandFlags = KstxDimAssocWatcherPE::kCopying;
  else if (text::equalNoCase(name, L"mirror"))
    watcher.commandFlags = KstxDimAssocWatcherPE::kCopying | KstxDimAssocWatcherPE::kMirroring;
  else if (text::isOneOf(name, kBringingBack))
    watcher.commandFlags = KstxDimAssocWatcherPE::kBringingBack;
  else if (text::equalNoCase(name, L"block") || text::equalNoCase(name, L"refedit"))
    // What was measured stays behind, and may be found again there.
    watcher.commandFlags = KstxDimAssocWatcherPE::kCopying | KstxDimAssocWatcherPE::kBlock;
}

namespace {

// Damaged networks may hold themselves and one another, so each is evaluated once.
void evaluateNetwork(KxDbObjectId id, KxArray<KxDbObjectId>& done) {
  if (done.contains(id)) return;
  done.append(id);
  KxArray<KxDbHardPointerId> actions;
  // The actions are copied out so that the network is closed again before they are evaluated.
  if (const auto network = openObjectSafe<KxDbAssocNetwork>(id, KxDb::kForRead))
    actions = network->getActions();
  for (const KxDbObjectId& action : actions) evaluateNetwork(action, done);
  const auto group = openObjectSafe<KxDbAssoc2dConstraintGroup>(id, KxDb::kForRead);
  auto* evaluator = KxDbConstraintEvaluator::cast(kxrxGetService(KxDbConstraintEvaluator::kNumber));
  if (group && evaluator) evaluator->evaluate(*group);
}

}  // namespace

void evaluateAssocNetwork(KxDbObjectId id) {
  KxArray<KxDbObjectId> done;
  evaluateNetwork(id, done);
}

// What the outer command has done for breaks and leaders is finished here, so that no cancel inside it loses
// that.
void KstxAssocWatchers::keepOuter() {
  if (integerVariable(L"CMDACTIVE").value_or(0) == 0) outer_.clear();  // an end may have been missed
  const bool isInside = dimensions.commandActive;
  // Pushed before classifyAssocCommand runs, which resets the flags. When a function starts inside
  // mirror, the flags 2 | 8 = 10 are kept here, and goOnWithOuter puts 10 back at its end.
  outer_.push_back({.breaksActive = breaks.commandActive,
                    .dimensionsActive = dimensions.commandActive,
                    .leadersActive = leaders.commandActive,
                    .commandFlags = dimensions.commandFlags,
                    .watching = dimensions.watching,
                    .evaluateAtEnd = leaders.evaluateAtEnd});
  // Pending dimensions are finished too, but by classifyAssocCommand, which runs next.
  if (!isInside) return;
  evaluatePendingBreaks(breaks, true);
  evaluatePendingLeaders(leaders, true);
}

void KstxAssocWatchers::goOnWithOuter() {
  // An end for which no start was kept leaves the state as it is.
  if (outer_.empty()) return;
  const Outer outer = outer_.back();
  outer_.pop_back();
  breaks.commandActive = outer.breaksActive;
  dimensions.commandActive = outer.dimensionsActive;
  leaders.commandActive = outer.leadersActive;
  dimensions.commandFlags = outer.commandFlags;
  dimensions.watching = outer.watching;
  leaders.evaluateAtEnd = outer.evaluateAtEnd;
}

void KstxAssocWatchers::onCommandStart(const wchar_t* command) {
  keepOuter();
  breaks.commandActive = true;
  classifyAssocCommand(dimensions, command);
  if (!command) return;
  leaders.commandActive = true;
  leaders.evaluateAtEnd = !text::equalNoCase(withoutDash(command), L"DROPGEOM");
}

void KstxAssocWatchers::onCommandEnd(const wchar_t* command) {
  const std::wstring_view name = command ? command : L"";
  // Networks may still move geometry, so they are evaluated before the watchers work off what they
  // noted. After undoing, the drawing's own network is evaluated in place of the host's service;
  // after closing, neither is.
  if (text::isOneOf(name, kUndoing))
    evaluateAssocNetwork(KxDbAssocNetwork::getInstanceFromDatabase(workingDrawing()));
  else if (!text::isOneOf(name, kClosing))
    evaluateByHost(true);
  evaluatePendingBreaks(breaks, true);
  evaluatePendingDimensions(dimensions, true);
  evaluatePendingLeaders(leaders, true);
  goOnWithOuter();
}

// Even here erased objects are still detached, as evaluatePendingDimensions does that whatever its
// second argument.
void KstxAssocWatchers::discard() {
  breaks.forget();
  evaluatePendingDimensions(dimensions, false);
  leaders.forget();
  goOnWithOuter();
}

void KstxAssocWatchers::onCommandCancel(const wchar_t*) {
  // Done before the discarding, so that changes noted from the service's work are dropped too and
  // move no dimension.
  evaluateByHost(true);
  discard();
}

void KstxAssocWatchers::onCommandFail(const wchar_t*) { discard(); }

void KstxAssocWatchers::onDocumentEvent(KxApDocument* document) {
  constexpr int kBlockEditor = 108;
  // The network is taken from the document of the event, which needn't be the working drawing.
  if (kxrxGetService(kBlockEditor))
    evaluateAssocNetwork(KxDbAssocNetwork::getInstanceFromDatabase(document->documentDatabase()));
  evaluateByHost(false);
}

void KstxAssocWatchers::install() {
  kxDocManagerPtr()->addReactor(this);
  if (KxEditor* editor = hostEditor()) editor->addReactor(this);
  // The classes get pointers to members of this object, so withdraw has to be called before it
  // goes away.
  KxDbBreakData::desc()->addX(KxDbEvalWatcherPE::desc(), &breaks);
  KxDbDimAssoc::desc()->addX(KxDbEvalWatcherPE::desc(), &dimensions);
  KxDbLeader::desc()->addX(KxDbEvalWatcherPE::desc(), &leaders);
}

void KstxAssocWatchers::withdraw() {
  kxDocManagerPtr()->removeReactor(this);
  if (KxEditor* editor = hostEditor()) editor->removeReactor(this);
  for (KxRxClass* watched : {KxDbBreakData::desc(), KxDbDimAssoc::desc(), KxDbLeader::desc()})
    watched->delX(KxDbEvalWatcherPE::desc());
}

KstxAssocWatchers& assocWatchers() {
  static KstxAssocWatchers watchers;
  return watchers;
}
