/*
 * Puts class names and struct marks into the values of an object that was filed without them.
 * markVersion1 has a trial object read the values through Version1Filer, which tells by the counts
 * in kMembers when a class ends, and notes each class or mark that the object asks for with its
 * place. marked then merges these into the values, in the form that RecordFiler reads.
 */
#include "host/kxdb/file/version_1.h"

#include <map>
#include <memory>
#include <string_view>

#include "host/kxdb/drawings.h"
#include "host/kxdb/file/record_filer.h"
#include "host/kxdb/header.h"

namespace {

// How many members of its own each class had. This never changes.
const std::map<std::wstring_view, int> kMembers{
    {L"KxDbObject", 3},
    {L"KxDbHeader", 17},
    {L"KxDbSymbolTable", 1},
    {L"KxDbSymbolTableRecord", 1},
    {L"KxDbLayerTableRecord", 4},
    {L"KxDbTextStyleTableRecord", 17},
    {L"KxDbBlockTableRecord", 3},
    {L"KxDbAbstractViewTableRecord", 8},
    {L"KxDbViewportTableRecord", 2},
    {L"KxDbDictionary", 1},
    {L"KxDbXrecord", 1},
    {L"KxDbVisualStyle", 2},
    {L"KxDbField", 6},
    {L"KxDbEntity", 6},
    {L"KxDbLine", 2},
    {L"KxDbCircle", 3},
    {L"KxDbPoint", 2},
    {L"KxDbSolid", 1},
    {L"KxDbText", 11},
    {L"KxDbMText", 25},
    {L"KxDbBlockReference", 5},
    {L"KxDbViewport", 5},
};
constexpr int kStructMembers = 2;  // of every struct

// What the header owns was five members, and became a list.
constexpr int kHeaderParts = 5;
constexpr std::ptrdiff_t kBeforeParts = 3;

// Reads an object without marks, and notes where they belong.
class Version1Filer : public RecordFiler {
 public:
  using RecordFiler::RecordFiler;

  // Unlike in RecordFiler, nothing is searched or skipped. The braces make a list of one count,
  // which drops what was left of the class before; a class that isn't in kMembers has 0 members.
  void readClass(const KxRxClass* owner) override {
    const auto found = kMembers.find(owner->name());
    left_ = {found == kMembers.end() ? 0 : found->second};
    marks_.emplace_back(position(), owner);
  }
  // A struct gets a count of its own on top, and its End uncovers that of the class or struct
  // around it, which goes on where it was.
  void readMark(KxDbStructMark mark) override {
    if (mark == KxDbStructMark::Start)
      left_.push_back(kStructMembers);
    else
      left_.pop_back();
    marks_.emplace_back(position(), mark);
  }
  // Each call uses up one member: a count of 2 gives true twice and false from then on. An object
  // therefore has to ask exactly once for each member, and after a readClass, which sets up the
  // count.
  bool hasMember() override { return left_.back()-- > 0; }

  std::vector<StoredValue> marked(const std::vector<StoredValue>& values) const {
    std::vector<StoredValue> result;
    std::size_t from = 0;
    // Marks noted at the same place follow each other in the order in which they were asked for,
    // as from doesn't move between them. With marks at 0 and 2, the values a, b, c become mark, a,
    // b, mark, c.
    for (const auto& [place, mark] : marks_) {
      while (from < place) result.push_back(values[from++]);
      result.push_back(mark);
    }
    result.insert(result.end(), values.begin() + static_cast<std::ptrdiff_t>(from), values.end());
    return result;
  }

 private:
  std::vector<int> left_;  // members of the class, and of the structs inside each other
  std::vector<std::pair<std::size_t, StoredValue>> marks_;
};

}  // namespace

bool markVersion1(const KxRxClass* objectClass, std::vector<StoredValue>& values) {
  const std::unique_ptr<KxDbObject> trial(objectClass && objectClass->isDerivedFrom(KxDbObject::desc())
                                              ? static_cast<KxDbObject*>(objectClass->create())
                                              : nullptr);
  // A class that is unknown, can't be created or is no KxDbObject leaves the values untouched.
  if (!trial) return false;
  // A list is read with its count in front, so the 5 goes in at index 3, before the first part. A
  // header with no more than three values has no part to count.
  if (objectClass == KxDbHeader::desc() && std::ssize(values) > kBeforeParts)
    values.insert(values.begin() + kBeforeParts, kHeaderParts);
  ObjectRecord members;
  members.values = values;
  // Just the copy loses its ids, so that the trial object refers to nothing; the marks go into
  // values, which still has the real ones.
  members.translate([](const StoredId&) { return KxDbObjectId(); });
  Version1Filer filer(members.values);
  ObjectAccess::read(*trial, filer);
  // Values that are left over, or a read that failed, show that the counts don't fit this object,
  // and no marks are put in.
  if (filer.filerStatus() != Kstx::eOk || !filer.isAtEnd()) return false;
  values = filer.marked(values);
  return true;
}
