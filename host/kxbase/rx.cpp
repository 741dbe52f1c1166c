/*
 * Keeps the run-time classes, and what is registered with them, by name or by number. The list of
 * classes belongs to the process, while extensions, added classes, the registry and services
 * belong to the current host. The pointers registered are not deleted here: whoever replaces or
 * removes one gets it back, and the ledger is told of each change.
 */
#include "host/kxbase/rx.h"

#include <algorithm>

#include "host/host.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

namespace {

// Made at first use, because class records can be static objects of other files that register
// before this one's are set up. As it is finished before the first record is, it is also destroyed
// after it.
std::vector<KxRxClass*>& classes() {
  static std::vector<KxRxClass*> all;
  return all;
}

Rx& rx() { return Host::current().rx; }

constexpr const wchar_t *kExtension = L"protocol extension", *kClass = L"run-time class",
                        *kService = L"numbered service", *kEntry = L"dictionary entry";

}  // namespace

const std::vector<KxRxClass*>& kxrxClassDictionary() { return classes(); }

KxRxClass::KxRxClass(const wchar_t* name, KxRxClass* parent, Constructor constructor, const wchar_t* dxfName)
    : name_(name), dxfName_(dxfName ? dxfName : L""), parent_(parent), constructor_(constructor) {
  classes().push_back(this);
}

// The list holds bare pointers, so a record must leave it when it goes.
KxRxClass::~KxRxClass() { std::erase(classes(), this); }

// A class counts as derived from itself. A null ancestor gives false.
bool KxRxClass::isDerivedFrom(const KxRxClass* ancestor) const {
  for (const KxRxClass* c = this; c; c = c->parent_)
    if (c == ancestor) return true;
  return false;
}

// The earlier extension goes first, so that the ledger doesn't hold two for one place; it is
// handed back, or null.
KxRxObject* KxRxClass::addX(KxRxClass* protocol, KxRxObject* extension) {
  KxRxObject* earlier = delX(protocol);
  Machine::current().ledger.take(kExtension, extension);
  rx().extensions[{this, protocol}] = extension;
  return earlier;
}

// Looks at this class alone, unlike getX(): an extension that comes from a parent stays and null
// is returned.
KxRxObject* KxRxClass::delX(KxRxClass* protocol) {
  const auto found = rx().extensions.find({this, protocol});
  if (found == rx().extensions.end()) return nullptr;
  KxRxObject* extension = found->second;
  rx().extensions.erase(found);
  Machine::current().ledger.give(kExtension, extension);
  return extension;
}

// The nearest class on the way up wins, so a class can override its parent's extension. Without a
// host the answer is null, which is why this doesn't go through rx().
KxRxObject* KxRxClass::getX(const KxRxClass* protocol) const {
  const Host* host = Host::find();
  if (!host) return nullptr;
  for (const KxRxClass* c = this; c; c = c->parent_) {
    const auto found = host->rx.extensions.find({c, protocol});
    if (found != host->rx.extensions.end()) return found->second;
  }
  return nullptr;
}

// Searched from the back, so of two classes with one name the later one is found. Null is looked
// for as an empty name.
KxRxClass* kxrxFindKxRxClass(const wchar_t* name) {
  const std::wstring_view wanted = name ? name : L"";
  const auto found =
      std::find_if(classes().rbegin(), classes().rend(), [&](KxRxClass* c) { return c->name() == wanted; });
  return found == classes().rend() ? nullptr : *found;
}

// The parent must be registered already, or nothing is made and null returned. The host's Rx owns
// the record, and the record's constructor enters it in the list that the search reads.
KxRxClass* newKxRxClass(const wchar_t* name, const wchar_t* parentName, int,
                        KxRxClass::Constructor constructor, const wchar_t* dxfName, const wchar_t*) {
  KxRxClass* parent = kxrxFindKxRxClass(parentName);
  if (!parent) return nullptr;
  rx().addedClasses.push_back(std::make_unique<KxRxClass>(name, parent, constructor, dxfName));
  Machine::current().ledger.take(
      kClass, {rx().addedClasses.back().get(), reinterpret_cast<const void*>(constructor)});
  return rx().addedClasses.back().get();
}

// Only for records made by newKxRxClass(); others and null are passed over. Derived classes must
// go first, as they hold a bare pointer to their parent.
void deleteKxRxClass(KxRxClass* record) {
  auto& added = rx().addedClasses;
  const auto found =
      std::find_if(added.begin(), added.end(), [&](const auto& known) { return known.get() == record; });
  if (found == added.end()) return;
  Machine::current().ledger.give(kClass, {record, record});
  // Destroys the record, whose destructor takes it off the list of classes.
  added.erase(found);
}

void kxrx_abort(const wchar_t* text) { throw HostAborted{text ? text : L""}; }

KxRxObject::~KxRxObject() = default;
// References are only counted in the ledger: the last release() doesn't destroy the object.
void KxRxObject::addRef() { Machine::current().ledger.take(L"reference"); }
void KxRxObject::release() { Machine::current().ledger.give(L"reference"); }
KxRxClass* KxRxObject::desc() {
  // The root of the classes, without a parent, where the walks up through parent_ end. It
  // registers itself on the first call.
  static KxRxClass record(L"KxRxObject", nullptr, nullptr, nullptr);
  return &record;
}
KxRxClass* KxRxObject::isA() const { return desc(); }

void kxrxAddRef(KxRxObject* object) { object->addRef(); }
void kxrxRelease(KxRxObject* object) { object->release(); }

KXRX_DEFINE(KxRxDictionary, KxRxObject, nullptr)

KxRxObject* KxRxDictionary::at(const wchar_t* key) const {
  const std::wstring_view wanted = key ? key : L"";
  const auto found =
      std::find_if(entries_.begin(), entries_.end(), [&](const auto& e) { return e.first == wanted; });
  return found == entries_.end() ? nullptr : found->second;
}

// A key has one entry at most, since the earlier one is removed and its object returned. A null
// object is entered too, but the ledger isn't told, and at() then gives null as for a missing key.
KxRxObject* KxRxDictionary::atPut(const wchar_t* key, KxRxObject* object) {
  KxRxObject* earlier = remove(key);
  // Asked with find(), as a dictionary also works without a machine.
  if (Machine* machine = Machine::find(); machine && object) machine->ledger.own(kEntry, object);
  entries_.emplace_back(key, object);
  return earlier;
}

KxRxObject* KxRxDictionary::remove(const wchar_t* key) {
  KxRxObject* object = at(key);
  // The object is looked up before the entry is erased, since it is both reported and returned.
  if (Machine* machine = Machine::find(); machine && object) machine->ledger.disown(kEntry, object);
  std::erase_if(entries_, [&](const auto& e) { return e.first == key; });
  return object;
}

KxRxDictionary* kxrxSysRegistry() { return &rx().registry; }

KxRxObject* kxrxGetService(int number) {
  const auto found = rx().services.find(number);
  return found == rx().services.end() ? nullptr : found->second;
}

// A null service frees the number. The earlier one is given back to the ledger before the new one
// is taken, so setting the same service again leaves the count as it was.
KxRxObject* kxrxSetService(int number, KxRxObject* service) {
  KxRxObject* earlier = kxrxGetService(number);
  if (service)
    rx().services[number] = service;
  else
    rx().services.erase(number);
  if (earlier) Machine::current().ledger.give(kService, earlier);
  if (service) Machine::current().ledger.take(kService, service);
  return earlier;
}
