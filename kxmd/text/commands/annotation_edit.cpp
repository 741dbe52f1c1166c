#include "text/commands/annotation_edit.h"

#include "access/complain.h"
#include "access/host_access.h"
#include "access/local_message.h"
#include "access/locked_layer.h"
#include "access/named_service.h"
#include "access/resource_scope.h"
#include "kxbase/registry.h"
#include "kxcore/documents.h"
#include "kxcore/edit_services.h"
#include "kxcore/general_services.h"
#include "kxdb/associative_network.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "kxdb/dimension.h"
#include "kxdb/hosted_texts.h"
#include "kxdb/leader.h"
#include "kxdb/mtext.h"
#include "kxdb/open.h"
#include "kxdb/tolerance_frame.h"
#include "text/commands/dialogs/attribute_definition_dialog.h"
#include "text/commands/text_in_view.h"
#include "text/editor/inplace_editor.h"
#include "text/model/text_use.h"

namespace {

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
  editor().editMText(text.get(), false, false, false);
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

// Where the texts of other parts of the application come from; null when there are none.
KxDbTextRecords* hostedTexts() {
  auto* constraints = KxDbConstraintEvaluator::cast(kxrxGetService(KxDbConstraintEvaluator::kNumber));
  return constraints ? constraints->textRecords() : nullptr;
}

bool isHosted(const KxDbEntity& entity) {
  const auto* hosted = KxDbHostedTexts::cast(kxrxGetService(KxDbHostedTexts::kNumber));
  return hosted && hosted->accepts(entity) && hostedTexts();
}

bool editHosted(KxDbObjectId id) {
  const HostedEdit hosted(editor());
  std::unique_ptr<KxDbEntity> record;
  if (const KxDbObjectPointer<KxDbEntity> entity(id); entity) record = hostedTexts()->record(*entity);
  const int result = editor().editObject(id, record.get(), true);
  if (result == kTextEdited) hostedTexts()->onEdited(id);
  return result != kTextNotEdited;
}

bool editToleranceFrame(KxDbObjectId id) {
  auto* service = namedService<CVrEditInteractive>(L"CVrEditInteractive");
  const KxDbObjectPointer<KxDbFcf> frame(id, KxDb::kForWrite);
  if (service && frame) service->editToleranceFrame(*frame);
  return true;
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

template <typename Class>
bool isA(const KxDbEntity& entity) {
  return entity.isKindOf(Class::desc());
}

// The first one that fits decides.
struct Editing {
  bool (*fits)(const KxDbEntity& entity);
  bool (*edit)(KxDbObjectId id);
};
constexpr Editing kEditing[] = {
    {isA<KxDbMText>, editMText},
    {isA<KxDbAttributeDefinition>, editDefinition},
    {isA<KxDbText>, editLine},
    {isA<KxDbDimension>, editDimension},
    {isHosted, editHosted},
    {isA<KxDbFcf>, editToleranceFrame},
    {isA<KxDbBlockReference>, editReference},
    {isA<KxDbMLeader>, editLeader},
};

const Editing* editingOf(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbEntity> entity(id, KxDb::kForWrite);
  if (!entity) return nullptr;
  for (const Editing& editing : kEditing)
    if (editing.fits(*entity)) return &editing;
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
    tellOfLockedLayer();
    return false;
  }
  if (isOutsideWorkingSet(id)) {
    complain(messageText(31365, L"\nThe object is not in the working set.\n"));
    return false;
  }
  const Editing* editing = editingOf(id);
  if (!editing) {
    complain(messageText(35122, L"\n该对象没有可编辑的文字。\n"));
    return false;
  }
  edits.begin();
  return editing->edit(id);
}
