#include "session/applications/file_choice.h"

#include "access/host_access.h"
#include "access/local_message.h"
#include "dialogs/dialog_settings.h"
#include "kstx/nav_dialog.h"
#include "kstx/registry_access.h"
#include "kxcore/system.h"
#include "win/dialog.h"

namespace {

constexpr const wchar_t* kAllTypes = L"*.qlx;*.dll;*.lsp;*.vbi;*.dbx;*.vlx;*.fas;*.py";
constexpr const wchar_t* kFilterIndex = L"FilterIndex";

constexpr struct {
  const wchar_t* type;  // as the host names those that it doesn't offer
  const wchar_t* patterns;
  std::uint32_t message;
  const wchar_t* description;
} kFilters[] = {
    {L"QLX", L"*.qlx;*.dll", 33101, L"QLX 文件"},
    {L"QLX", L"*.dbx", 33105, L"DBX 程序"},
    {L"LSP", L"*.lsp", 33103, L"Lisp 文件"},
    {L"VBI", L"*.vbi", 33104, L"VBA文件"},
    {L"VLX", L"*.vlx", 33106, L"编译的 Lisp 可执行文件"},
    {L"FAS", L"*.fas", 33107, L"快速加载 Lisp 文件"},
    {L"", L"*.py", 33110, L"快速加载 python文件"},
};

void addFilter(CNavFilterArray& filters, const wchar_t* patterns, const KxString& description) {
  CNavFilter filter(patterns);
  filter.SetDescription(description);
  filters.append(filter);
}

KxString productFilter(const CVrAppInfo* application) {
  constexpr std::wstring_view kProduct = L"%KESTRIX%";
  std::wstring description(messageText(42672, L"%KESTRIX% Application").view());
  const std::wstring name = application ? application->productName() : L"";
  for (std::size_t at = 0; (at = description.find(kProduct, at)) != std::wstring::npos; at += name.size())
    description.replace(at, kProduct.size(), name);
  return description;
}

CNavFilterArray offeredFilters() {
  const CVrAppInfo* application = hostAppInfo();
  const std::wstring excluded = text::upper(application ? application->excludedAppTypes() : L"");
  CNavFilterArray filters;
  if (excluded.empty()) addFilter(filters, kAllTypes, productFilter(application));
  for (const auto& filter : kFilters)
    if (!*filter.type || excluded.find(filter.type) == std::wstring::npos)
      addFilter(filters, filter.patterns, messageText(filter.message, filter.description));
  return filters;
}

}  // namespace

void chooseApplicationFiles(KxArray<KxString>& chosen, ApplicationUse use) {
  const KxString key = dialogSettingsPath(L"Appload");
  DWORD filter = 0;
  CKdUiRegistryAccess(HKEY_CURRENT_USER, key).GetDWord(kFilterIndex, filter);
  CNavDataArray files;
  const CNavFilterArray filters = offeredFilters();
  CKxUiNavDialog dialog(files, filters);
  dialog.SetDialogName(L"Appload");
  dialog.SetDialogCaption(use == ApplicationUse::LoadNow ? messageText(33108, L"加载应用程序")
                                                         : messageText(33109, L"将文件添加到启动组中"));
  dialog.SetAcceptAnyFileExtension(false);
  dialog.SetDefaultExtension(kAllTypes);
  dialog.SetMultipleSelection(true);
  dialog.SetPreviewHidden(true);
  dialog.SetReadOnlyHidden(true);
  dialog.SetFilterIndex(static_cast<int>(filter));
  if (dialog.DoModal() != IDOK) return;
  CKdUiRegistryWriteAccess(HKEY_CURRENT_USER, key)
      .SetDWord(kFilterIndex, static_cast<DWORD>(dialog.GetFilterIndex()));
  for (const CNavData& file : files) chosen.append(file.GetText());
}
