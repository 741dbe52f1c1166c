#include "host/files/file_choice.h"

#include <utility>

#include "host/files/file_names.h"
#include "host/files/named_file.h"
#include "host/host.h"
#include "host/kstx/typed_file_name.h"
#include "host/kxcore/commands.h"
#include "host/kxcore/first_word.h"
#include "host/kxcore/scripts.h"
#include "host/kxcore/variables.h"
#include "kstx/message_box.h"
#include "kstx/nav_dialog.h"
#include "kxbase/status.h"
#include "kxcore/path_parts.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/strings/file_names.h"
#include "platform/user/user.h"
#include "strings/width.h"
#include "win/dialog.h"

namespace {

bool isScriptRunning() { return Host::current().machine.user.script.has_value(); }

// The keyword, or the other one for Enter; empty when the user gives up. Who has written the next word before
// and answers something else didn't expect the question, and nothing more of his is done.
std::wstring keyword(const std::wstring& question, const wchar_t* otherwise) {
  for (;;) {
    const bool isUnseen = isAnsweredUnseen();
    kxedInitGet(isUnseen ? RSG_OTHER : 0, L"Yes No");
    KxString answer;
    const int status = kxedGetKword(question.c_str(), answer);
    if (status != RTNORM) return status == RTNONE ? otherwise : L"";
    if (answer == L"Yes" || answer == L"No") return std::wstring(answer.view());
    kxutPrintf(L"Invalid option keyword.\n");
    if (!isUnseen || !isAnsweredUnseen()) continue;
    stopTyping(GoesOn::WithTheAnswer);
    return L"";
  }
}

std::optional<std::size_t> sumOf(std::wstring_view path) { return Host::current().machine.files.sum(path); }

bool isOwn(const FileQuestion& question, std::wstring_view file) {
  return !question.own.empty() && Host::current().machine.files.isSame(question.own, file);
}

// Whether the name was written for the command that asks for it.
bool standsOnItsLine() { return !text::trim(restOfLine()).empty(); }

// Empty when the answer is a name. One with a folder or an ending can't be meant otherwise.
std::wstring complaintOfMeaning(const FileQuestion& question, std::wstring_view typed) {
  typed = text::trim(typed);
  const bool isWholeName =
      typed.find_first_of(L"\\/") != typed.npos || text::hasExtension(typed, question.extension);
  if (!question.mayBeMisplaced || isWholeName) return L"";
  if (typed.starts_with(L';'))
    return text::format(L"This is a comment. Type %s%s for a file of that name.", typed, question.extension);
  const std::wstring called = text::inPlainWidth(typed.substr(typed.starts_with(L'\'')));
  const HostCommand* command =
      Host::current().commands.find(std::wstring_view(called).substr(0, called.find_first_of(User::kBlanks)));
  return command ? text::format(L"%s is a command. Type %s%s for a file of that name.",
                                text::upper(command->global), typed, question.extension)
                 : L"";
}

class FileDialog : public CKxUiNavDialog {
 public:
  FileDialog(FileQuestion& question, CNavDataArray& chosen, const CNavFilterArray& filters)
      : CKxUiNavDialog(chosen, filters), question_(question) {}

 protected:
  bool OnFileNameOk(HWND dialog, KxString& path) override {
    const std::wstring wrong =
        std::exchange(isOnItsLine_, false) ? L"" : complaintOfMeaning(question_, typedFileName(dialog));
    if (!wrong.empty()) {
      refuseFileName(dialog, path + L"\n" + wrong, question_.extension);
      return false;
    }
    if (question_.saves) question_.replaced = sumOf(path.view());
    SetConfirmReplace(!isOwn(question_, path.view()));
    return true;
  }

 private:
  FileQuestion& question_;
  bool isOnItsLine_ = standsOnItsLine();  // the first name
};

std::optional<std::wstring> askInDialog(FileQuestion& question) {
  std::wstring pattern = std::wstring(L"*") + question.extension;
  if (question.otherExtension) pattern += std::wstring(L";*") + question.otherExtension;
  CNavFilterArray filters{CNavFilter(pattern.c_str())};
  CNavDataArray chosen;
  FileDialog dialog(question, chosen, filters);
  dialog.SetDialogCaption(question.caption);
  dialog.SetInitialFileName(question.offered.c_str());
  dialog.SetDefaultExtension(pattern.c_str());
  dialog.SetAcceptAnyFileExtension(false);
  dialog.SetCreatingFile(question.saves);
  dialog.SetReadOnlyHidden(question.saves);
  if (dialog.DoModal() != 1) return std::nullopt;
  question.readOnly = dialog.GetReadOnly();
  return std::wstring(chosen.first().GetText().view());
}

std::optional<std::wstring> askOnCommandLine(FileQuestion& question) {
  const std::wstring offered = question.offered.empty() ? L"" : L" <" + question.offered + L">";
  const bool isOnItsLine = standsOnItsLine();
  KxString typed;
  if (kxedGetString(1, (question.caption + offered + L": ").c_str(), typed) != RTNORM) return std::nullopt;
  if (typed == L"~") return askInDialog(question);
  KxString name(text::trim(typed.view(), L" \""));
  if (name.isEmpty()) name = question.offered;
  if (name.isEmpty()) return std::nullopt;
  const std::wstring known = question.saves ? L"" : findNamedFile(name.view(), question.extension);
  if (kxutPathFindExtension(name).compareNoCase(question.extension) != 0) name += question.extension;
  const KxString beside = folderOf(question.offered);
  const std::wstring file = known.empty() ? Host::current().machine.files.fullName(newFileNamed(
                                                std::wstring(beside.view()), std::wstring(name.view())))
                                          : known;
  std::wstring wrong = isOnItsLine ? L"" : complaintOfMeaning(question, typed.view());
  if (wrong.empty()) wrong = fileComplaint(file, question.saves);
  if (!wrong.empty()) {
    kxedAlert((file + L"\n" + wrong).c_str());
    stopTyping(GoesOn::WithTheCommand, Failure::OfDrawing);
    return std::nullopt;
  }
  if (question.saves) question.replaced = sumOf(file);
  const bool mayTake =
      !question.saves || !Host::current().machine.files.exists(file) || isOwn(question, file);
  return mayTake || keyword(file + L" already exists. Do you want to replace it? [Yes/No] <N>: ", L"No") ==
                        L"Yes"
             ? std::optional(file)
             : std::nullopt;
}

}  // namespace

std::optional<std::wstring> chooseFile(FileQuestion& question) {
  const bool usesDialog = !isScriptRunning() && Host::current().variables.integer(L"FILEDIA") != 0;
  auto chosen = usesDialog ? askInDialog(question) : askOnCommandLine(question);
  if (!chosen)
    stopTyping(GoesOn::WithTheCommand,
               isOfDrawings(question.extension) ? Failure::OfDrawing : Failure::OfCommand);
  return chosen;
}

int askYesNoCancel(const std::wstring& question) {
  if (!isScriptRunning()) return KxUiMessageBox(question.c_str(), L"", MB_YESNOCANCEL | MB_ICONQUESTION);
  const std::wstring answer = keyword(question + L" [Yes/No] <Y>: ", L"Yes");
  return answer == L"Yes" ? IDYES : answer == L"No" ? IDNO : IDCANCEL;
}

bool confirmUnforeseen(const std::wstring& question) {
  if (!isAnsweredUnseen()) return confirm(question);
  kxedAlert((question + L" No, since nobody has read the question.").c_str());
  return false;
}

bool confirm(const std::wstring& question) {
  if (isScriptRunning()) return keyword(question + L" [Yes/No] <N>: ", L"No") == L"Yes";
  return KxUiMessageBox(question.c_str(), L"", MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2) == IDYES;
}
