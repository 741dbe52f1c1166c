#include "text/commands/annotation_edit.h"

#include "access/host_access.h"
#include "access/local_message.h"
#include "access/named_service.h"
#include "access/resource_scope.h"
#include "kxcore/documents.h"
#include "kxcore/edit_services.h"
#include "kxcore/general_services.h"
#include "kxcore/print.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "kxdb/dimension.h"
#include "kxdb/leader.h"
#include "kxdb/mtext.h"
#include "kxdb/open.h"
#include "text/commands/attribute_definition_dialog.h"
#include "text/commands/locked_layer.h"
#include "text/commands/text_in_view.h"
#include "text/editor/inplace_editor.h"

namespace {

constexpr unsigned kExistingText = 1;

CVrTextEditor& editor() {
  CVrTextEditor* given = CVrSystem::instance()->textEditor();
  return given ? *given : KxEdInplaceTextEditor::instance();
}

// The editor knows that the text is part of something else.
class HostedEdit {
 public:
  explicit HostedEdit(CVrTextEditor& given) : editor_(given) { given.setDrawTextFlag(true); }
  ~HostedEdit() { editor_.setDrawTextFlag(false); }
  HostedEdit(const HostedEdit&) = delete;
  HostedEdit& operator=(const HostedEdit&) = delete;

 private:
  CVrTextEditor& editor_;
};

bool isOutsideWorkingSet(KxDbObjectId id) {
  const CVrDocContext* context = documentViewContext();
  return context && !context->isInWorkingSet(id);
}

bool editMText(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
  if (!text) return true;
  editor().setUserData(kExistingText);
  editor().editMText(text.get(), true, false, false);
  return true;
}

bool editDefinition(KxDbObjectId id) {
  const ResourceModuleScope resources;
  CAttdefEditDlg dialog(id);
  dialog.load();
  dialog.DoModal();
  return true;
}

bool editLine(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbText> text(id, KxDb::kForWrite);
  if (!text) return true;
  const TextInView shown(*text);
  editor().editText(text.get(), nullptr, false, 0);
  return true;
}

bool editDimension(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbDimension> dimension(id, KxDb::kForWrite);
  const HostedEdit hosted(editor());
  return dimension && editor().editDimensionText(dimension.get(), true) != kTextNotEdited;
}

bool editReference(KxDbObjectId id) {
  auto* service = namedService<CVrEditInteractive>(L"CVrEditInteractive");
  const KxDbObjectPointer<KxDbBlockReference> reference(id, KxDb::kForWrite);
  if (service && reference) service->editBlockReference(*reference);
  return true;
}

bool editLeader(KxDbObjectId id) {
  auto* service = namedService<CVrContentEditInteractive>(L"CVrContentEditInteractive");
  const KxDbObjectPointer<KxDbMLeader> leader(id, KxDb::kForWrite);
  return !service || !leader || service->editContent(*leader);
}

// The first class that fits decides.
struct Editing {
  KxRxClass* (*of)();
  bool (*edit)(KxDbObjectId id);
};
constexpr Editing kEditing[] = {
    {KxDbMText::desc, editMText},
    {KxDbAttributeDefinition::desc, editDefinition},
    {KxDbText::desc, editLine},
    {KxDbDimension::desc, editDimension},
    {KxDbBlockReference::desc, editReference},
    {KxDbMLeader::desc, editLeader},
};

const Editing* editingOf(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbEntity> entity(id, KxDb::kForWrite);
  if (!entity) return nullptr;
  for (const Editing& editing : kEditing)
    if (entity->isKindOf(editing.of())) return &editing;
  return nullptr;
}

}  // namespace

void AnnotationEdits::begin() {
  if (!drawing) return;
  KxEdUndoController* undo = hostGeneralServices()->undoController();
  undo->labelNextEntry(drawing, nullptr);
  undo->placeStep(drawing);
  ++started;
}

bool editAnnotationObject(KxDbObjectId id, AnnotationEdits& edits) {
  if (isOnLockedLayer(id)) {
    kxutPrintf(messageText(31364, L"\n该对象在锁定的图层上。\n"));
    return false;
  }
  if (isOutsideWorkingSet(id)) {
    kxutPrintf(messageText(31365, L"\nThe object is not in the working set.\n"));
    return false;
  }
  const Editing* editing = editingOf(id);
  if (!editing) return false;
  edits.begin();
  return editing->edit(id);
}
