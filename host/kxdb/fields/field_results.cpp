/*
 * Keeps the fields of a drawing up to date by remembering what they read and when. noteChange
 * marks a changed object and its owners, spread carries the marks on to the readers, and update
 * works out the fields of what is due and then rewrites the texts that show them. workOut and
 * renew do this for chosen fields; all three go through bring, which takes up a field again once
 * the fields it asked for are done. Time is a counter that grows with changes, and a result is old
 * when something it read has a later time. start has to run first, since noteChange ignores what
 * comes before it.
 */
#include "host/kxdb/fields/field_results.h"

#include <algorithm>
#include <new>
#include <optional>
#include <utility>

#include "host/host.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/fields/counted_cells.h"
#include "host/kxdb/fields/field_following.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/text_field.h"
#include "host/kxdb/fields/unaffected_formulas.h"
#include "host/kxdb/settings.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/table.h"
#include "strings/format.h"

namespace {

// A table counts even without fields in its cells, which saves a walk through them at each change.
// hasFields looks at the cells.
bool holdsFields(const KxDbObject& object) {
  return object.isKindOf(KxDbTable::desc()) || textFieldOf(object);
}

// What numbers are shown in.
std::wstring unitsOf(const KxDbDatabase& drawing) {
  std::wstring units;
  for (const wchar_t* name :
       {L"LUNITS", L"LUPREC", L"AUNITS", L"AUPREC", L"DIMZIN", L"UNITMODE", L"ANGBASE", L"ANGDIR"})
    if (const auto value = settings().get(name, &drawing))
      units += std::visit([](const auto& held) { return KxValue(held); }, *value).format(L"%.17g").view();
  return units;
}

// It goes on telling the time of its last evaluation.
bool isKnownDate(const KxDbField& field) {
  return field.evaluatorId() == L"AcVar" && field.state() & KxDbField::kEvaluated &&
         text::equalNoCase(text::trim(requestOf(field).request), L"Date");
}

// Those within others come first.
void addFields(const KxArray<KxDbObjectId>& ids, std::vector<const KxDbField*>& all) {
  // With B and C inside A the order is B, C, A. A field that is gone is left out together with
  // those inside it.
  for (const KxDbObjectId& id : ids)
    if (const auto* field = liveObject<KxDbField>(id)) {
      addFields(field->childIds(), all);
      all.push_back(field);
    }
}

}  // namespace

static bool hasFields(const KxDbObject& object) {
  if (textFieldOf(object)) return true;
  if (!object.isKindOf(KxDbTable::desc())) return false;
  const KxArray<KxDbTableCell>& cells = static_cast<const KxDbTable&>(object).cells();
  return std::any_of(cells.begin(), cells.end(), [](const KxDbTableCell& cell) {
    return std::any_of(cell.contents.begin(), cell.contents.end(),
                       [](const KxDbCellContent& content) { return liveObject<KxDbField>(content.field); });
  });
}

std::vector<const KxDbField*> fieldsOf(const KxDbObject& object) {
  KxArray<KxDbObjectId> outermost;
  if (const KxDbField* text = textFieldOf(object)) outermost.append(text->objectId());
  if (object.isKindOf(KxDbTable::desc()))
    for (const KxDbTableCell& cell : static_cast<const KxDbTable&>(object).cells())
      for (const KxDbCellContent& content : cell.contents)
        if (!content.field.isNull()) outermost.append(content.field);
  std::vector<const KxDbField*> all;
  addFields(outermost, all);
  return all;
}

namespace {

// The ids that are looked up while it lives.
class SeenObjects {
 public:
  // The set must outlive this object. The former one is put back at the end, so that readings may
  // stand inside each other.
  explicit SeenObjects(std::set<KxDbObjectId>& seen)
      : before_(std::exchange(Host::current().drawings.seen, &seen)) {}
  ~SeenObjects() { Host::current().drawings.seen = before_; }
  SeenObjects(const SeenObjects&) = delete;
  SeenObjects& operator=(const SeenObjects&) = delete;

 private:
  std::set<KxDbObjectId>* const before_;
};

}  // namespace

// --- changes

void FieldResults::noteChange(const KxDbObject& object) {
  // Before the start nothing is lost, as start makes all holders of fields due. While results are
  // kept, the writing is that of results and no change to follow.
  if (!isStarted_ || isKept_) return;
  constexpr int kDeepest = 100;  // a damaged drawing may lead back to where it began
  countedCells_.clear();
  const KxDbObject* part = &object;
  for (int i = 0; i < kDeepest && part; ++i) {
    const KxDbObjectId id = part->objectId();
    if (part->isKindOf(KxDbField::desc())) {
      // Without an entry the field counts as old, whatever its sources say.
      known_.erase(id.number());
      rewritten_.insert(id);
    }
    const bool isHolder = holdsFields(*part);
    if (isHolder) due_.insert(id);
    // Other objects matter only when somebody has read them; the rest would have nobody to tell.
    if (isHolder || sources_.contains(id.number())) changed_.insert(id);
    // The climb ends with the block, which has been noted by now if anybody read it.
    if (part->isKindOf(KxDbBlockTableRecord::desc())) return;
    const ObjectSlot* owner = findSlot(part->ownerId());
    part = owner ? owner->object.get() : nullptr;
  }
}

void FieldResults::start(const KxDbDatabase& drawing) {
  if (std::exchange(isStarted_, true)) return;
  ++drawing.state().fieldLooks;
  unitsNow_ = unitsOf(drawing);
  // Nothing is known of any result yet, so each object that holds a field becomes due once.
  for (const KxDbObjectId& id : drawing.state().fields) {
    const auto* field = liveObject<KxDbField>(id);
    const auto* object = field ? liveObject<KxDbObject>(objectWithField(*field)) : nullptr;
    if (object && holdsFields(*object)) due_.insert(object->objectId());
  }
}

void FieldResults::lookAtValues(const KxDbDatabase& drawing) {
  // These have no object that could tell of a change, so each is asked again and compared. This
  // has to come before spread, which takes the marks to the readers.
  for (auto& [name, value] : values_)
    if (KxValue now = value.get(); !(now == value.value)) {
      value.value = std::move(now);
      changed_.insert(value.id);
    }
  lookAtUnits(drawing);
}

void FieldResults::lookAtUnits(const KxDbDatabase& drawing) {
  std::wstring units = unitsOf(drawing);
  if (units == unitsNow_) return;
  unitsNow_ = std::move(units);
  // Units don't pass through the marks on sources: results with an earlier time than this count as
  // old.
  units_ = ++time_;
  ++drawing.state().fieldLooks;
  for (const auto& [id, source] : sources_) due_.insert(source.readers.begin(), source.readers.end());
}

void FieldResults::spread() {
  if (changed_.empty()) return;
  ++time_;
  std::vector<KxDbObjectId> reached(changed_.begin(), changed_.end());
  // The changed ones count as seen from the start and a reader is taken up once, so a ring of
  // readers ends. If B reads A and C reads B, a change of A gives A and B the new time and makes B
  // and C due.
  std::set<KxDbObjectId> seen = std::exchange(changed_, {});
  while (!reached.empty()) {
    const auto source = sources_.find(reached.back().number());
    reached.pop_back();
    if (source == sources_.end()) continue;
    source->second.changed = time_;
    for (const KxDbObjectId& reader : source->second.readers) {
      due_.insert(reader);
      if (seen.insert(reader).second) reached.push_back(reader);
    }
  }
}

// --- working out

bool FieldResults::hasChanged(KxDbObjectId source, unsigned since) const {
  const auto found = sources_.find(source.number());
  // The time must be later, not equal: a result of time 5 already has in it what changed at 5, and
  // is old only from 6 on.
  return found != sources_.end() && found->second.changed > since;
}

bool FieldResults::isOldBesideCells(const Known& known) const {
  // What was read untold can't be marked as changed, so such a result stays good until the next
  // whole look.
  return known.time < units_ || (known.readsUntold && known.time < wholeLook_) ||
         std::any_of(known.sources.begin(), known.sources.end(),
                     [&](const KxDbObjectId& id) { return hasChanged(id, known.time); });
}

bool FieldResults::isOld(const KxDbField& field) const {
  const auto found = known_.find(field.objectId().number());
  if (found == known_.end()) return true;
  const Known& known = found->second;
  return isOldBesideCells(known) ||
         std::any_of(known.cells.begin(), known.cells.end(),
                     [&](const auto& read) { return hasChanged(read.table, known.time); });
}

bool FieldResults::isDue(const KxDbField& field) {
  // mayFollow goes by occasion_, so the setting stands in for it here and the former value is put
  // back for work that may be under way.
  const int occasion = std::exchange(occasion_, integerSetting(L"FIELDEVAL") & kRegenerating);
  const bool isDue = isOld(field) && mayFollow(field);
  occasion_ = occasion;
  return isDue;
}

// One without a result hasn't read on.
bool FieldResults::mayRead(const KxDbField& field, KxDbObjectId table,
                           const std::function<bool(const KxCellRange&)>& areAmong) const {
  const auto found = known_.find(field.objectId().number());
  if (found == known_.end() || field.value().get<KxString>()) return true;
  const std::vector<CellsRead>& cells = found->second.cells;
  return std::any_of(cells.begin(), cells.end(),
                     [&](const CellsRead& read) { return read.table == table && areAmong(read.cells); });
}

bool FieldResults::mayFollow(const KxDbField& field) const {
  const KxString evaluator = field.evaluatorId();
  // Formulas follow on any occasion. Others need a bit of their evaluation option in common with
  // the present one.
  if (evaluator == kFormulaEvaluator) return true;
  return !evaluator.isEmpty() && field.evaluationOption() & occasion_ && !isKnownDate(field);
}

// Wanted means that the asker's attempt counts for nothing: it is made again when bring has worked
// this field out. Ready may also mean an old value that must not follow now.
FieldResults::State FieldResults::read(const KxDbField& field) {
  const KxDbObjectId id = field.objectId();
  if (id.isNull() || isScratch(id)) return State::Ready;
  if (id == now_.reader || now_.circular.contains(id)) {
    // What a ring shows hangs on where it was entered, and that on everything around it.
    now_.reads.insert(objectWithField(field));
    return State::Circular;
  }
  if (!isOld(field) || !mayFollow(field)) return State::Ready;
  now_.wanted.push_back(id);
  return State::Wanted;
}

void FieldResults::readCells(KxDbObjectId table, const KxCellRange& cells) {
  now_.cells.push_back({table, cells});
  if (!earlierCells_.contains(table)) earlierCells_.emplace(table, liveObject<KxDbTable>(table));
}

CountedCells& FieldResults::countedCells(const KxDbTable& table) {
  // The reference is good only until the counts are cleared, which noteChange and the ends of
  // workOut, update and renew do.
  std::shared_ptr<CountedCells>& counted = countedCells_[table.objectId()];
  if (!counted) counted = std::make_shared<CountedCells>(table);
  return *counted;
}

FieldResult FieldResults::readObject(KxDbObjectId id, const std::function<FieldResult()>& get) {
  // Noted before it is known whether the object is there, so that a failed reading is tied to it
  // too.
  now_.reads.insert(id);
  const auto* object = liveObject<KxDbObject>(id);
  // An attribute goes with its reference, which alone is erased. Blocks change too often to be noted.
  const ObjectSlot* owner = object ? findSlot(object->ownerId()) : nullptr;
  if (owner && owner->object->isKindOf(KxDbEntity::desc())) now_.reads.insert(object->ownerId());
  const KxDbField* text = object ? textFieldOf(*object) : nullptr;
  const auto* reader = liveObject<KxDbField>(now_.reader);
  // A field inside the very text that it reads would otherwise wait for itself.
  if (text && !(reader && outermostField(*reader) == text)) {
    std::vector<const KxDbField*> within;
    addFields(text->childIds(), within);
    for (const KxDbField* field : within) read(*field);
    if (!now_.wanted.empty()) return Kstx::eInvalidContext;
    // The fields in that text have new results that it doesn't show yet, so it is written before
    // get reads it.
    if (texts_.erase(id) > 0) follow(id);
  }
  // Set up last, so that only what get looks up counts as read, not the lookups above.
  const SeenObjects seen(now_.reads);
  return get();
}

void FieldResults::readValue(const std::wstring& name, const KxValue& value, std::function<KxValue()> get) {
  // No object has such an id.
  const KxDbObjectId id(static_cast<std::uint64_t>(values_.size() + 1) << 32);
  // A name that is there already keeps its id, value and function. New ids count up above the low
  // 32 bits: 4294967296, then 8589934592.
  const auto [found, isNew] = values_.emplace(name, NamedValue{id, value, {}});
  if (isNew) found->second.get = std::move(get);
  now_.reads.insert(found->second.id);
}

FieldResult FieldResults::attempt(const KxDbField& field, KxDbDatabase& drawing) {
  now_.reader = field.objectId();
  // The circular ones are not cleared: bring finds them in one attempt and the next has to know
  // them.
  now_.reads.clear();
  now_.cells.clear();
  now_.wanted.clear();
  now_.readsUntold = false;
  std::vector<const KxDbField*> within;
  addFields(field.childIds(), within);
  for (const KxDbField* child : within) {
    read(*child);
    const auto found = known_.find(child->objectId().number());
    if (found == known_.end()) continue;
    const Known& known = found->second;
    // A field takes over what those inside it have read, so a change there makes it old as well.
    now_.reads.insert(known.sources.begin(), known.sources.end());
    now_.cells.insert(now_.cells.end(), known.cells.begin(), known.cells.end());
  }
  return now_.wanted.empty() ? Host::current().fieldEvaluators.attempt(field, &drawing)
                             : Kstx::eInvalidContext;
}

void FieldResults::remember(const KxDbField& field) {
  const KxDbObjectId holder = objectWithField(field);
  if (!liveObject<KxDbObject>(holder)) return;  // it may come to stand anywhere
  // Readers are the objects that hold fields, since due_ is worked through by object. They are
  // only added here, so one may become due for something it no longer reads; isOld then decides by
  // the latest reads in known_.
  for (const KxDbObjectId& id : now_.reads) sources_[id.number()].readers.insert(holder);
  for (const CellsRead& read : now_.cells) sources_[read.table.number()].readers.insert(holder);
  if (now_.readsUntold) untold_.insert(holder);
  known_[field.objectId().number()] = {
      time_, now_.readsUntold, {now_.reads.begin(), now_.reads.end()}, now_.cells};
}

// Answers the result without writing it to the field; only the fields that it needs along the way
// are written, by bring.
FieldResult FieldResults::workOut(const KxDbField& field, KxDbDatabase& drawing) {
  start(drawing);
  lookAtUnits(drawing);  // a command may have others for a while
  spread();
  // An evaluator may come back here in the middle of another attempt, whose notes are set aside
  // and put back at the end.
  const Reading outer = std::exchange(now_, {});
  occasion_ = integerSetting(L"FIELDEVAL") & kRegenerating;
  FieldResult result = attempt(field, drawing);
  while (!now_.wanted.empty()) {
    // The field itself counts as started, so one that leads back to it is circular instead of
    // being worked out without end.
    bring(drawing, std::exchange(now_.wanted, {}), {field.objectId()});
    result = attempt(field, drawing);
  }
  // A field that only speaks of this drawing, as one being edited may, leaves no entry in it.
  if (field.database() == &drawing) remember(field);
  now_ = outer;
  countedCells_.clear();
  return result;
}

// One that is wanted again before it is done follows from itself.
void FieldResults::bring(KxDbDatabase& drawing, std::vector<KxDbObjectId> wanted,
                         std::set<KxDbObjectId> started) {
  while (!wanted.empty()) {
    // It stays in the list until its own wants are met. A field may be listed twice; the second
    // time it is no longer old and drops out.
    const KxDbObjectId id = wanted.back();
    auto* field = liveObject<KxDbField>(id);
    if (!field || !isOld(*field)) {
      wanted.pop_back();
      continue;
    }
    started.insert(id);
    const FieldResult result = attempt(*field, drawing);
    // If A and B name each other, A wants B and B wants the started A, which becomes circular. B
    // is then done with A as it stands, and A after it with the new B.
    for (const KxDbObjectId& next : now_.wanted)
      if (started.contains(next))
        now_.circular.insert(next);
      else
        wanted.push_back(next);
    if (!now_.wanted.empty()) continue;
    remember(*field);
    // remember leaves out a field whose holder is gone. The entry made here keeps that one from
    // being old, and wanted again, at once.
    known_[id.number()].time = time_;
    now_.circular.erase(id);
    // The status is dropped: after a failure the field takes what the evaluator gave to be shown
    // instead.
    take(*field, result.value);
    wanted.pop_back();
  }
}

void FieldResults::take(KxDbField& field, const KxValue& value) {
  if (!field.takeResult(value)) return;
  // Without this, writing the result would pass for a change of the field and erase what remember
  // has just noted.
  const ResultsKept kept(field.database());
  const UnnoticedChange quiet(*field.database());
  field.database()->state().noteChange(field);
  // The text is only listed here, so that several new results in it can be written at once.
  texts_.insert(objectWithField(field));
}

// Rows that have grown don't follow from the rest of the drawing any more: they go back with what has changed
// their texts, as far as that can go back.
void FieldResults::follow(KxDbObjectId id) {
  auto* holder = liveObject<KxDbObject>(id);
  // Tables are due whether or not they have fields, and this spares those without from being
  // measured.
  if (!holder || !hasFields(*holder)) return;
  KxDbDatabase& drawing = *holder->database();
  const ResultsKept kept(&drawing);
  std::optional<UnnoticedChange> quiet;
  if (textFieldOf(*holder) || !drawing.state().journal.isStepOpen()) quiet.emplace(drawing);
  followFields(*holder);
}

// --- updates

// False when some have to wait.
bool FieldResults::updateFieldsOf(KxDbDatabase& drawing, KxDbObjectId id) {
  const auto* object = liveObject<KxDbObject>(id);
  if (!object) return true;
  bool areDone = true;
  std::vector<KxDbObjectId> old;
  for (const KxDbField* field : fieldsOf(*object)) {
    // A field without an evaluator never may follow, and would keep its holder waiting for good.
    if (!isOld(*field) || field->evaluatorId().isEmpty()) continue;
    if (mayFollow(*field))
      old.push_back(field->objectId());
    else
      areDone = false;
  }
  // fieldsOf puts inner fields first while bring works from the back: B, A becomes A, B, and B is
  // worked out first.
  std::reverse(old.begin(), old.end());
  bring(drawing, std::move(old));
  texts_.insert(id);  // also when a step has brought it back with the results of then
  return areDone;
}

void FieldResults::update(KxDbDatabase& drawing, int occasion, bool isWholeLook) {
  start(drawing);
  lookAtValues(drawing);
  if (isWholeLook) {
    wholeLook_ = ++time_;
    // They count as changed too, so that spread also reaches those who read them.
    changed_.insert(untold_.begin(), untold_.end());
    changed_.insert(waiting_.begin(), waiting_.end());
    due_.insert(untold_.begin(), untold_.end());
    due_.merge(waiting_);
  }
  spread();
  UnaffectedFormulas(*this).spare();
  occasion_ = occasion;
  // The set is taken out first, as work in the loop may make more due. Those stay for the next
  // update.
  for (const KxDbObjectId& id : std::exchange(due_, {}))
    if (!updateFieldsOf(drawing, id)) waiting_.insert(id);
  now_.circular.clear();
  // Texts come after all results, so that one with several changed fields isn't written for each
  // of them.
  for (const KxDbObjectId& id : std::exchange(texts_, {})) follow(id);
  updated_ = time_;
  countedCells_.clear();
}

void FieldResults::renew(KxDbDatabase& drawing, const std::vector<KxDbObjectId>& ids) {
  start(drawing);
  spread();
  ++time_;  // the next update sees by that which fields may have changed since the last one
  occasion_ = kOnDemand;
  KxArray<KxDbObjectId> outermost;
  for (const KxDbObjectId& id : ids) outermost.append(id);
  std::vector<const KxDbField*> fields;
  addFields(outermost, fields);
  std::vector<KxDbObjectId> wanted;
  for (const KxDbField* field : fields) {
    if (!mayFollow(*field)) continue;
    // Without its entry the field is old even when nothing that it read has changed, so bring
    // can't pass over it.
    known_.erase(field->objectId().number());
    wanted.push_back(field->objectId());
  }
  std::reverse(wanted.begin(), wanted.end());
  // Set aside so that texts_ afterwards names only what this call has changed. The texts
  // themselves are left to the next update.
  std::set<KxDbObjectId> texts = std::exchange(texts_, {});
  bring(drawing, std::move(wanted));
  now_.circular.clear();
  countedCells_.clear();
  // Their readers may have been up to date with what they said before.
  changed_.insert(texts_.begin(), texts_.end());
  texts_.merge(texts);
}

ResultsKept::ResultsKept(KxDbDatabase* drawing)
    : results_(drawing ? &drawing->state().results : nullptr),
      before_(results_ && std::exchange(results_->isKept_, true)) {}
ResultsKept::~ResultsKept() {
  if (results_) results_->isKept_ = before_;
}

void bringFieldsUpToDate(KxDbDatabase& drawing) noexcept {
  try {
    // This is no whole look: fields that wait for another occasion, and results that were read
    // untold, are not taken up for that reason alone.
    drawing.state().results.update(drawing, integerSetting(L"FIELDEVAL") & kRegenerating, false);
  } catch (const std::bad_alloc&) {
    drawing.state().results = {};  // the next command looks at all of them
  }
}
