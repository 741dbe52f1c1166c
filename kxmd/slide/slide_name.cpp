/*
 * Asks the user which slide file to create or to show. getSlideFileName chooses between the file
 * dialog and the command line, where typing ~ leads to the dialog after all. A typed name is then
 * either searched for by foundSlide or, for a new slide, checked by mayWriteSlide before an
 * existing file is given up. Whichever way the name came, a file to create must not be open
 * already.
 */
#include "slide/slide_name.h"

#include <string>

#include "access/complain.h"
#include "access/current_document.h"
#include "access/extras.h"
#include "access/host_view.h"
#include "access/keyword_prompt.h"
#include "access/local_message.h"
#include "access/open_file.h"
#include "access/prompt_buffers.h"
#include "access/variables.h"
#include "kstx/message_box.h"
#include "kxbase/status.h"
#include "kxcore/documents.h"
#include "kxcore/file_dialog.h"
#include "kxcore/files.h"
#include "kxcore/menu_macro.h"
#include "kxcore/paths.h"
#include "kxcore/prompts.h"
#include "slide/slide.h"
#include "slide/slide_stream.h"

namespace {

constexpr const wchar_t* kExtension = L".sld";

// The drawing's own name, without the extension of a drawing.
KxString defaultName() {
  KxApDocument* document = currentDocument();
  KxString name = document ? document->documentName() : L"";
  const KxString extension = kxutPathFindExtension(name);
  // Only these extensions are cut off: plan.dwg becomes plan, while plan.v2 keeps its ending.
  for (const wchar_t* known : {L".dwg", L".dxf", L".dwt", L".dws"})
    if (extension.compareNoCase(known) == 0) kxutPathRenameExtension(name, L"");
  return name;
}

// All the conditions must hold. A FILEDIA that can't be read counts as 0, and having no view is no
// obstacle.
bool usesDialog() {
  const CVrInputCenter* view = currentDrawingView();
  return kxedIsDialogInteractive() && integerVariable(L"FILEDIA").value_or(0) != 0 &&
         !(view && view->prefersCommandLine());
}

KxString nameFromDialog(bool create) {
  const KxString select = messageText(31462, L"选择幻灯文件");
  const KxString title = create ? messageText(31461, L"创建幻灯文件") : select;
  KxResBuf* chosen = nullptr;
  const int status = kxedGetFileNavDialog(title, defaultName() + kExtension, L"sld", select,
                                          create ? kFileToCreate : 0, &chosen);
  const KxString name = status == RTNORM && chosen ? chosen->text : L"";
  // The text belongs to this result, so the name has to be taken before it is released.
  kxutRelRb(chosen);
  return name;
}

// Where the file of this name is; the user hears when there is none.
KxString foundSlide(const KxString& name) {
  if (name.view().find_first_of(L"*?\"<>|") != std::wstring_view::npos) {
    complain(L"\n\"%s\": %s", name, messageText(11094, L"文件名无效。"));
    return {};
  }
  wchar_t path[260];
  // The extension goes on a separate string, so the error message shows the name as it was given.
  KxString wanted = name;
  if (kxutPathFindExtension(wanted).isEmpty()) wanted += kExtension;
  if (findFileBuf260(wanted, path) == RTNORM) return path;
  showSlideOpenError(name);
  return {};
}

// A failed read is not taken for an empty file. The rewind matters to mayWriteSlide, which has
// isSlideFile read the same stream from its start next.
bool isEmpty(std::FILE* file) {
  const bool isAtEnd = std::fgetc(file) == EOF && !std::ferror(file);
  std::rewind(file);
  return isAtEnd;
}

// Slides are made again and again; any other file may only have been named by mistake.
bool mayWriteSlide(const KxString& path) {
  if (!kxutPathExists(path)) return true;
  SlideStream earlier = openSlideStream(path, L"rb");
  // A file that can't be opened counts as holding something else, so the user is asked.
  const bool hasNothingElse = earlier && (isEmpty(earlier.get()) || isSlideFile(earlier.get()));
  // Closes the file before the question and before the caller writes to it.
  earlier.reset();
  return hasNothingElse || mayReplaceFile(path);
}

KxString nameFromCommandLine(bool create) {
  KxString proposed = defaultName();
  // A bare name gets the working folder in front, so the prompt shows where the file would go.
  if (!proposed.isEmpty() && proposed.find(L"\\") < 0) {
    KxString folder;
    if (GetCurntWorkingDirectory(folder)) kxutCombinePath(folder, KxString(proposed), proposed);
  }
  KxString prompt = create ? messageText(31463, L"\n输入要创建的幻灯文件的名称")
                           : messageText(31464, L"\n输入要选择的幻灯文件的名称");
  prompt += proposed.isEmpty() ? std::wstring(L":") : text::format(L"<%s>:", proposed);

  wchar_t typed[260];
  kxedInitGet(RSG_NONULL, nullptr);
  if (getStringBuf260(1, prompt, typed) != RTNORM) return {};
  // Quotes at the ends go as well, so a path pasted with them is accepted.
  KxString name = text::trim(typed, L"\r\n\t \"");
  if (name == L"~") return nameFromDialog(create);
  // An empty answer takes the proposal, which has no extension yet.
  if (name.isEmpty() && !proposed.isEmpty()) name = proposed + kExtension;
  if (name.isEmpty()) return {};
  if (!create) return foundSlide(name);
  if (kxutPathFindExtension(name).isEmpty()) name += kExtension;
  const KxString path = newFilePath(name);
  return mayWriteSlide(path) ? path : KxString();
}

}  // namespace

bool getSlideFileName(bool create, KxString& name, bool forceDialog) {
  name = forceDialog || usesDialog() ? nameFromDialog(create) : nameFromCommandLine(create);
  // To show a slide, any name will do. When an open file is refused, the result is false but the
  // name stays set, so callers must go by the result.
  if (name.isEmpty() || !create || !isOpenFile(name)) return !name.isEmpty();
  refuseOpenFile();
  return false;
}

void showSlideOpenError(const KxString& name) {
  const KxString form = messageText(31465, L"Error opening slide file: %s");
  KxUiMessageBox(text::format(form.view(), name).c_str(), nullptr, 0);
}
