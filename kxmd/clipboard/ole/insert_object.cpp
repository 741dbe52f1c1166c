#include "clipboard/ole/insert_object.h"

#include <memory>
#include <string_view>

#include "access/host_access.h"
#include "access/local_message.h"
#include "clipboard/ole/ole_frames.h"
#include "kxcore/frame_services.h"
#include "kxcore/main_frame.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "strings/characters.h"
#include "win/dialog.h"

namespace {

// The host's own drawings: one isn't offered, the other can't be made here.
constexpr GUID kUnlistedClass{0x3F9D7020, 0x7AAE, 0x4491, {0x88, 0xA6, 0xB3, 0x59, 0x41, 0xEA, 0x9C, 0xF3}};
constexpr GUID kRefusedClass{0x29266006, 0x7C30, 0x47F5, {0xA5, 0xCF, 0xB9, 0x42, 0xDF, 0x6D, 0xA5, 0x54}};

bool isDrawingFile(std::wstring_view file) {
  const std::wstring_view ending = file.substr(file.size() - std::min<std::size_t>(file.size(), 4));
  for (const wchar_t* drawing : {L".dwg", L".dxf", L".dwt", L".dws"})
    if (text::equalNoCase(ending, drawing)) return true;
  return false;
}

void showMessage(const KxString& message) {
  if (CVrFrameServices* frame = hostFrameServices()) frame->messageBox(nullptr, message, MB_ICONEXCLAMATION);
}

void refuseDrawing() { showMessage(messageText(32083, L"不能将图形文件作为 OLE 对象插入。")); }
void reportFailure() { showMessage(messageText(32082, L"无法创建对象，请确认对象已在系统注册表中注册。")); }

// Nobody is asked about a slow application while it makes the object.
class PatientApplications {
 public:
  PatientApplications() : filter_(AfxOleGetMessageFilter()) {
    if (filter_) filter_->EnableNotRespondingDialog(FALSE);
  }
  ~PatientApplications() {
    if (filter_) filter_->EnableNotRespondingDialog(TRUE);
  }
  PatientApplications(const PatientApplications&) = delete;
  PatientApplications& operator=(const PatientApplications&) = delete;

 private:
  COleMessageFilter* filter_;
};

// A frame with a copy of the item, in the space in which the user works; null when there is none.
KxDbObjectPointer<KxDbOle2Frame> addFrame(KxApDocument& document, const COleClientItem& source, DWORD aspect,
                                          COleInsertDialog::Selection selection) {
  const KxDbDatabase& drawing = *document.documentDatabase();
  const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.currentSpaceId(), KxDb::kForWrite);
  KxDbObjectPointer<KxDbOle2Frame> frame(new KxDbOle2Frame);
  frame->setDatabaseDefaults(&drawing);
  COleClientItem* item = frame->getOleClientItem();
  if (!space || !item || !tryOle([&] { return item->CreateCloneFrom(&source); })) return {};
  item->SetDrawAspect(aspect);
  placeOleFrame(document, *frame, *item, selection);
  if (space->appendKxDbEntity(frame.get()) != Kstx::eOk) return {};
  return frame;
}

}  // namespace

void cmdInsertobj() {
  KxApDocument* document = currentDocument();
  if (!document) return;
  COleInsertDialog dialog(IOF_SELECTCREATENEW);
  dialog.ExcludeClass(kUnlistedClass);
  if (dialog.DoModal() != IDOK) return;
  const COleInsertDialog::Selection selection = dialog.GetSelectionType();
  if (selection == COleInsertDialog::createFromFile &&
      isDrawingFile(static_cast<const wchar_t*>(dialog.GetPathName())))
    return refuseDrawing();

  COleDocument container;
  COleClientItem made(&container);
  const PatientApplications patient;
  if (dialog.GetClassID() == kRefusedClass || !tryOle([&] { return dialog.CreateItem(&made); }))
    return reportFailure();
  const DWORD aspect = dialog.GetFlags() & IOF_CHECKDISPLAYASICON ? DVASPECT_ICON : DVASPECT_CONTENT;
  KxDbObjectPointer<KxDbOle2Frame> frame = addFrame(*document, made, aspect, selection);
  COleClientItem* item = frame ? frame->getOleClientItem() : nullptr;
  frame.close();  // its application changes it from now on
  if (item && selection == COleInsertDialog::createNewItem) item->DoVerb(OLEIVERB_OPEN, kxedGetKstxDwgView());
}

bool CVrOleDropFile::dropFile(const KxString& file) {
  KxApDocument* document = currentDocument();
  if (!document) return false;
  if (isDrawingFile(file.view())) return refuseDrawing(), false;
  COleDocument container;
  COleClientItem made(&container);
  if (!tryOle([&] { return made.CreateFromFile(file); })) return reportFailure(), false;
  return bool(addFrame(*document, made, made.GetDrawAspect(), COleInsertDialog::createFromFile));
}
