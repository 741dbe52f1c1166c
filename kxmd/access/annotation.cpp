#include "access/annotation.h"

#include "access/current_document.h"
#include "kxdb/annotation.h"
#include "kxdb/open.h"

namespace {

template <typename Protocol>
Protocol* protocolOf(const KxDbObject* object) {
  return Protocol::cast(const_cast<KxDbObject*>(object));
}

}  // namespace

bool isAnnotative(const KxDbObject* object) {
  const auto* protocol = protocolOf<KxDbAnnotativeObjectPE>(object);
  return protocol && protocol->annotative(object);
}

bool isAnnotativeById(KxDbObjectId id) { return isAnnotative(KxDbObjectPointer<KxDbObject>(id).get()); }

void setAnnotative(KxDbObject* object, bool annotative) {
  if (const auto* protocol = protocolOf<KxDbAnnotativeObjectPE>(object))
    protocol->setAnnotative(object, annotative);
}

bool isPaperOriented(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbObject> object(id);
  const auto* protocol = protocolOf<KxDbPaperOrientationPE>(object.get());
  return protocol && protocol->paperOriented(object.get());
}

void setPaperOriented(KxDbObject* object) {
  if (const auto* protocol = protocolOf<KxDbPaperOrientationPE>(object))
    protocol->setPaperOriented(object, true);
}

double currentAnnotationScale() {
  const auto scale = kxdbCurrentAnnotationScale(currentDrawing());
  return scale ? scale->factor : 1;
}

std::optional<double> getObjectAnnotationScale(const KxDbObject* object) {
  const auto* contexts = protocolOf<KxDbObjectContextInterface>(object);
  if (!contexts || !object->database()) return {};
  const auto current = kxdbCurrentAnnotationScale(object->database());
  if (current && contexts->hasContext(object, *current)) return current->factor;
  for (const KxDbAnnotationScale& scale : kxdbAnnotationScales())
    if (contexts->hasContext(object, scale)) return scale.factor;
  return {};
}
