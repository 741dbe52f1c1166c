#include "text/commands/attribute_edit.h"

#include <memory>

#include "access/complain.h"
#include "access/editor.h"
#include "access/local_message.h"
#include "access/locked_layer.h"
#include "access/owned.h"
#include "access/variables.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/entity_picking.h"
#include "kxcore/input_state.h"
#include "kxcore/menu_macro.h"
#include "kxdb/attribute.h"
#include "kxdb/entity_name.h"
#include "kxdb/mtext.h"
#include "kxdb/open.h"
#include "text/commands/only_object.h"
#include "text/commands/text_fields.h"
#include "text/editor/inplace_editor.h"

namespace {

std::unique_ptr<CDoubleClickReactor> doubleClickReactor;

// What lies under a point, also inside of blocks.
KxDbObjectId nestedObject(const wchar_t* prompt, KxGePoint3d point, bool isGiven) {
  KxGdsName name;
  KxGeMatrix3d toWorld;
  KxResBuf* containers = nullptr;
  KxDbObjectId id;
  if (kxedNEntSelP(prompt, name, point, isGiven, toWorld, containers, KxDbAttribute::desc()) == RTNORM)
    kxdbGetObjectId(id, name);
  const ResultBuffers released(containers);
  return id;
}

bool isAttribute(KxDbObjectId id) { return bool(KxDbObjectPointer<KxDbAttribute>(id)); }

bool isLocked(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbAttribute> attribute(id);
  const KxDbObjectPointer<KxDbEntity> reference(attribute->ownerId());
  if (!isLayerLocked(attribute->layerId()) && !(reference && isLayerLocked(reference->layerId())))
    return false;
  complain(messageText(43602, L"\nThe attribute is on a locked layer."));
  return true;
}

KxDbObjectId pickAttributeToEdit() {
  for (;;) {
    const KxDbObjectId id = nestedObject(messageText(43600, L"\nSelect attribute to edit :"), {}, false);
    if (id.isNull()) return id;
    if (!isAttribute(id))
      complain(messageText(43601, L"\nThe object is not an attribute"));
    else if (!isLocked(id))
      return id;
  }
}

KxDbObjectId preselectedAttribute() {
  if (integerVariable(L"PICKFIRST") != 1) return {};
  const KxDbObjectId id = onlyObject(L"_I");
  return isAttribute(id) && !isLocked(id) ? id : KxDbObjectId();
}

// Can't be seen while its lines are edited.
class HiddenAttribute {
 public:
  explicit HiddenAttribute(KxDbObjectId id) : id_(id) {
    const KxDbObjectPointer<KxDbAttribute> attribute(id, KxDb::kForWrite);
    wasInvisible_ = attribute->isInvisible();
    attribute->setInvisible(true);
  }
  ~HiddenAttribute() {
    if (const KxDbObjectPointer<KxDbAttribute> attribute(id_, KxDb::kForWrite); attribute)
      attribute->setInvisible(wasInvisible_);
  }
  HiddenAttribute(const HiddenAttribute&) = delete;
  HiddenAttribute& operator=(const HiddenAttribute&) = delete;

 private:
  const KxDbObjectId id_;
  bool wasInvisible_ = false;
};

void editMultilineAttribute(KxDbObjectId id) {
  std::unique_ptr<KxDbMText> lines;
  if (const KxDbObjectPointer<KxDbAttribute> attribute(id, KxDb::kForWrite); attribute)
    lines = attribute->getMTextAttribute();
  if (!lines) return;
  const HiddenAttribute hidden(id);
  if (KxEdInplaceTextEditor::instance().editMText(lines.get(), true, false, false) != kTextEdited) return;
  const bool hasFields = moveFields(*lines, id);
  const KxDbObjectPointer<KxDbAttribute> attribute(id, KxDb::kForWrite);
  if (!attribute) return;
  if (!hasFields && attribute->hasFields()) attribute->removeField(L"TEXT");
  attribute->setHeight(lines->textHeight());
  attribute->setMTextAttribute(*lines);
  if (!hasFields) attribute->updateMTextAttribute();
}

}  // namespace

void cmdAttipedit() {
  KxDbObjectId id = preselectedAttribute();
  if (id.isNull()) id = pickAttributeToEdit();
  if (id.isNull()) return;
  if (KxDbObjectPointer<KxDbAttribute>(id)->isMTextAttribute()) return editMultilineAttribute(id);
  const KxDbObjectPointer<KxDbAttribute> attribute(id, KxDb::kForWrite);
  if (attribute) KxEdInplaceTextEditor::instance().editText(attribute.get(), nullptr, false, 0);
}

void CDoubleClickReactor::beginDoubleClick(const KxGePoint3d& point) {
  if (!vredIsPressCtrl()) return;
  const KxDbObjectId id = nestedObject(nullptr, kxdbWcs2Ucs(point), true);
  KxGdsName name;
  SelectionSet chosen;
  if (!isAttribute(id) || kxdbGetGdsName(name, id) != Kstx::eOk ||
      kxedSSAdd(&name, nullptr, chosen.name) != RTNORM)
    return;
  kxedSSSetFirst(&chosen.name, nullptr);
  kxedMenuMacro(L"^C^C_ATTIPEDIT", false, false);
}

void installDoubleClickReactor() {
  doubleClickReactor = std::make_unique<CDoubleClickReactor>();
  if (KxEditor* editor = hostEditor()) editor->addReactor(doubleClickReactor.get());
}

void withdrawDoubleClickReactor() {
  if (KxEditor* editor = hostEditor(); editor && doubleClickReactor)
    editor->removeReactor(doubleClickReactor.get());
  doubleClickReactor.reset();
}
