/*
 * Lets callers ask and change whether an object is annotative or follows the paper without knowing
 * its class. The templates pass each question on to the class's own methods, and
 * addAnnotationProtocols hangs one instance of each on the class descriptors, which has to happen
 * before anybody looks for them there. Apart from that, a fixed table of scales tells what the
 * name of a drawing's current scale stands for.
 */
#include "kxdb/annotation.h"

#include <algorithm>

#include "host/kxdb/annotation_protocols.h"
#include "host/kxdb/dimensions/style.h"
#include "kxdb/database.h"
#include "kxdb/mtext.h"
#include "kxdb/services.h"
#include "kxdb/text.h"
#include "kxdb/text_style.h"

KXRX_DEFINE_ABSTRACT(KxDbAnnotativeObjectPE, KxRxObject)
KXRX_DEFINE_ABSTRACT(KxDbPaperOrientationPE, KxRxObject)
KXRX_DEFINE_ABSTRACT(KxDbObjectContextInterface, KxRxObject)

namespace {

// The casts are unchecked, so that the object must be a Class or derived from it. Adding the
// protocol to the descriptor of Class itself sees to that.
template <typename Class>
class Annotative : public KxDbAnnotativeObjectPE {
 public:
  bool annotative(const KxDbObject* object) const override {
    return static_cast<const Class*>(object)->isAnnotative();
  }
  void setAnnotative(KxDbObject* object, bool annotative) const override {
    auto* changed = static_cast<Class*>(object);
    const KxDbDatabase* drawing = changed->database();
    // An object that is in no drawing yet takes the scale of the working one.
    if (!drawing) drawing = kxdbHostApplicationServices()->workingDatabase();
    changed->setIsAnnotative(annotative);
    // Switching off drops all scales. Switching on adds the current scale only to an empty list,
    // so that a second call leaves the scales as they are.
    if (!annotative)
      changed->setAnnotationScales(KxArray<KxString>());
    else if (changed->annotationScales().isEmpty() && drawing)
      changed->setAnnotationScales({drawing->cannoscale()});
  }
};

template <typename Class>
class PaperOrientation : public KxDbPaperOrientationPE {
 public:
  bool paperOriented(const KxDbObject* object) const override {
    return static_cast<const Class*>(object)->isPaperOriented();
  }
  void setPaperOriented(KxDbObject* object, bool oriented) const override {
    static_cast<Class*>(object)->setIsPaperOriented(oriented);
  }
};

template <typename Class>
class Contexts : public KxDbObjectContextInterface {
 public:
  bool hasContext(const KxDbObject* object, const KxDbAnnotationScale& scale) const override {
    // The name alone decides; the factor isn't compared.
    return static_cast<const Class*>(object)->annotationScales().contains(scale.name);
  }
};

// One that is made plain keeps its size.
class AnnotativeDimension : public Annotative<KxDbDimension> {
 public:
  void setAnnotative(KxDbObject* object, bool annotative) const override {
    auto* dimension = static_cast<KxDbDimension*>(object);
    // Both are read before the base method changes the state that they describe.
    const double drawn = drawnScale(*dimension);
    const bool wasAnnotative = dimension->isAnnotative();
    Annotative::setAnnotative(object, annotative);
    // If it was drawn at 50 while annotative, its dimscale is 50 from now on. One that was plain
    // before keeps the dimscale it had.
    if (wasAnnotative && !annotative) dimension->setDimscale(drawn);
  }
};

template <typename Class, typename Protocol = Annotative<Class>>
void addProtocols() {
  // The descriptors get the addresses of these, so that they must outlive the call.
  static Protocol annotative;
  static PaperOrientation<Class> orientation;
  static Contexts<Class> contexts;
  Class::desc()->addX(KxDbAnnotativeObjectPE::desc(), &annotative);
  Class::desc()->addX(KxDbPaperOrientationPE::desc(), &orientation);
  Class::desc()->addX(KxDbObjectContextInterface::desc(), &contexts);
}

}  // namespace

const KxArray<KxDbAnnotationScale>& kxdbAnnotationScales() {
  // The factor is the left number over the right one: 1:50 gives 0.02 and 10:1 gives 10.
  static const KxArray<KxDbAnnotationScale> scales{
      {L"1:1", 1},         {L"1:2", 1 / 2.0},     {L"1:5", 1 / 5.0}, {L"1:10", 1 / 10.0}, {L"1:20", 1 / 20.0},
      {L"1:50", 1 / 50.0}, {L"1:100", 1 / 100.0}, {L"2:1", 2},       {L"10:1", 10},
  };
  return scales;
}

// None without a drawing, and none when the name of its current scale isn't in the table.
std::optional<KxDbAnnotationScale> kxdbCurrentAnnotationScale(const KxDbDatabase* database) {
  if (!database) return {};
  for (const KxDbAnnotationScale& scale : kxdbAnnotationScales())
    if (scale.name == database->cannoscale()) return scale;
  return {};
}

void addAnnotationProtocols() {
  addProtocols<KxDbText>();
  addProtocols<KxDbMText>();
  addProtocols<KxDbDimension, AnnotativeDimension>();
  addProtocols<KxDbTextStyleTableRecord>();
}
