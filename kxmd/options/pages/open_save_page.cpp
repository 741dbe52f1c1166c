#include "options/pages/open_save_page.h"

#include <cwchar>

#include "access/host_access.h"
#include "access/local_message.h"
#include "access/named_service.h"
#include "afx/data_exchange.h"
#include "kstx/message_box.h"
#include "kxcore/profile_values.h"
#include "kxcore/save_formats.h"
#include "kxcore/security_options.h"
#include "options/pages/thumbnail_dialog.h"

namespace {

constexpr int kFormat = 42142, kThumbnails = 42147, kSavesByItself = 42150, kMinutes = 42151,
              kChecksObjects = 42153, kExtension = 42155, kSecurity = 42156, kXrefLoading = 42167,
              kDemandLoading = 42174, kProxies = 42176;
constexpr int kCheckedMode = -1, kUncheckedMode = -2, kMostOfExtension = 3;
constexpr const wchar_t *kGeneral = L"General", *kConfiguration = L"General Configuration",
                        *kExtensionValue = L"PlotSpoolerNode", *kUsualExtension = L"sv$";

// clang-format off
constexpr Setting kSettings[] = {
    {.control = 42143, .kind = Setting::Check, .variable = L"SAVEFIDELITY", .unread = 1, .help = {30613, L"保存图形时保持注释性对象的视觉逼真度。（SAVEFIDELITY 系统变量）"}},
    {.control = 42144, .kind = Setting::Check, .variable = L"LARGEOBJECTSUPPORT", .unread = 1, .on = 0, .off = 1, .help = {30614, L"保持图形与大小限制的兼容性。（LARGEOBJECTSUPPORT 系统变量）"}},
    {.control = 42148, .kind = Setting::Number, .variable = L"ISAVEPERCENT", .unread = 50, .most = 100, .help = {30616, L"设置图形文件中潜在浪费空间的百分比。（ISAVEPERCENT 系统变量）"}},
    {.control = kSavesByItself, .kind = Setting::Check, .help = {30617, L"以指定的时间间隔自动保存图形。（SAVETIME 系统变量）"}},
    {.control = kMinutes, .kind = Setting::Number, .variable = L"SAVETIME", .unread = 10, .most = 600, .help = {30618, L"指定自动保存的间隔分钟数。（SAVETIME 系统变量）"}},
    {.control = 42152, .kind = Setting::Check, .variable = L"ISAVEBAK", .unread = 1, .help = {30619, L"保存图形时创建备份副本。（ISAVEBAK 系统变量）"}},
    {.control = 42154, .kind = Setting::Check, .variable = L"LOGFILEMODE", .help = {30621, L"将文本窗口的内容写入日志文件。（LOGFILEMODE 系统变量）"}},
    {.control = 42157, .kind = Setting::Check, .variable = L"SIGWARN", .unread = 1, .help = {30624, L"打开带有数字签名的文件时显示警告。（SIGWARN 系统变量）"}},
    {.control = kXrefLoading, .kind = Setting::Choice, .variable = L"XLOADCTL", .unread = 2, .help = {30628, L"控制外部参照的按需加载。（XLOADCTL 系统变量）"}},
    {.control = 42169, .kind = Setting::Check, .variable = L"VISRETAIN", .unread = 1, .help = {30629, L"保留对外部参照图层所做的更改。（VISRETAIN 系统变量）"}},
    {.control = 42171, .kind = Setting::Check, .variable = L"XEDIT", .unread = 1, .help = {30630, L"允许其他用户在位编辑当前图形。（XEDIT 系统变量）"}},
    {.control = kDemandLoading, .kind = Setting::Choice, .variable = L"DEMANDLOAD", .unread = 3, .help = {30631, L"指定何时加载自定义对象的应用程序。（DEMANDLOAD 系统变量）"}},
    {.control = kProxies, .kind = Setting::Choice, .variable = L"PROXYSHOW", .unread = 1, .help = {30632, L"控制自定义对象的代理图像。（PROXYSHOW 系统变量）"}},
    {.control = 42177, .kind = Setting::Check, .variable = L"PROXYNOTICE", .unread = 1, .help = {30633, L"打开包含自定义对象的图形时显示通知。（PROXYNOTICE 系统变量）"}},
    {.control = kFormat, .kind = Setting::Choice, .help = {30612, L"指定保存图形时默认使用的文件格式。"}},
    {.control = kChecksObjects, .kind = Setting::Check, .variable = L"ModeBits", .section = kConfiguration, .unread = kUncheckedMode, .on = kCheckedMode, .off = kUncheckedMode, .help = {30620, L"每次将对象读入图形时执行循环冗余校验。"}},
    {.control = kExtension, .kind = Setting::Own, .help = {30622, L"指定临时保存文件的扩展名。"}},
    {.control = 42159, .kind = Setting::Number, .variable = L"MRUFilesToList", .section = kGeneral, .unread = 9, .most = 9, .help = {30625, L"指定菜单中列出的最近使用的文件数。"}},
    {.control = 42161, .kind = Setting::Check, .variable = L"ShowFullPathInTitle", .section = kGeneral, .help = {30626, L"在标题栏中显示图形的完整路径。"}},
    {.control = 42163, .kind = Setting::Number, .variable = L"MRUFilesToAppMenu", .section = kGeneral, .unread = 50, .most = 50, .help = {30627, L"指定应用程序菜单中列出的最近使用的文件数。"}},
    {.control = 42179, .kind = Setting::Number, .variable = L"NETWORKTIMEOUT", .unread = 100, .least = 1, .most = 60000, .help = {30646, L"指定网络超时的毫秒数。（NETWORKTIMEOUT 系统变量）"}},
    {.control = kThumbnails, .help = {30615, L"显示“缩略图预览设置”对话框。"}},
    {.control = kSecurity, .help = {30623, L"显示安全选项。"}},
};
// clang-format on

}  // namespace

BEGIN_MESSAGE_MAP(COptionsPageOpenSave, CSettingsPage)
ON_BN_CLICKED(kThumbnails, &COptionsPageOpenSave::OnThumbnails)
ON_BN_CLICKED(kSecurity, &COptionsPageOpenSave::OnSecurity)
END_MESSAGE_MAP()

COptionsPageOpenSave::COptionsPageOpenSave() : CSettingsPage(kSettings) {
  kxapSaveFormats().formats(formats_);
}

void COptionsPageOpenSave::initHelpTexts() {
  CSettingsPage::initHelpTexts();
  letFollow(kWidens, 50, {42141, 42142, 42149, 42158, 42162, 42165, 42167, 42172, 42174, 42176});
  letFollow(kMovesRight, 50, {42158, 42162, 42165, 42172, 42159, 42160, 42161, 42163, 42164, 42166,
                              42167, 42168, 42169, 42170, 42171, 42173, 42174, 42175, 42176, 42177});
  letFollow(kWidens, 50, {42178});
  letFollow(kMovesRight, 50, {42178, 42179, 42180});
  fillList(kXrefLoading,
           {messageText(30634, L"禁用"), messageText(30635, L"启用"), messageText(30636, L"使用副本")});
  fillList(kDemandLoading, {messageText(30637, L"关闭按需加载"), messageText(30638, L"自定义对象检测"),
                            messageText(30639, L"命令调用"), messageText(30640, L"对象检测和命令调用")});
  fillList(kProxies, {messageText(30641, L"不显示代理图形"), messageText(30642, L"显示代理图形"),
                      messageText(30643, L"显示代理边框")});
  const KxApSaveFormats& all = kxapSaveFormats();
  for (const std::uint32_t code : formats_)
    fillList(kFormat, {KxString().format(L"%s(*%s)", all.description(code), all.extension(code))});
}

void COptionsPageOpenSave::DoDataExchange(CDataExchange* exchange) {
  CSettingsPage::DoDataExchange(exchange);
  DDX_Text(exchange, kExtension, extension_);
  DDV_MaxChars(exchange, extension_, kMostOfExtension);
}

void COptionsPageOpenSave::loadSettings() {
  CSettingsPage::loadSettings();
  loadFormat();
  loadExtension();
}

void COptionsPageOpenSave::loadExtension() {
  KxString stored;
  hostProfileValues()->readString(kConfiguration, kExtensionValue, stored);
  extension_ = stored.isEmpty() ? kUsualExtension : stored.view().substr(0, kMostOfExtension);
}

void COptionsPageOpenSave::load(const Setting& setting) {
  // Any other value leaves the box as it is.
  const int mode = setting.control == kChecksObjects ? readSetting(setting).value_or(kUncheckedMode) : 0;
  if (setting.control == kChecksObjects && mode != kCheckedMode && mode != kUncheckedMode) return;
  CSettingsPage::load(setting);
  if (setting.control != kMinutes) return;
  shown(kSavesByItself) = shown(kMinutes) > 0;
  enable(kMinutes, isOn(kSavesByItself));
  if (!isOn(kSavesByItself)) shown(kMinutes) = setting.unread;  // what it has when it is on again
}

void COptionsPageOpenSave::loadFormat() {
  int code = static_cast<int>(KxApSaveFormats::kOwn);
  constexpr const wchar_t* kValue = L"DefaultFormatForSave";
  KxString text;
  if (!hostProfileValues()->readInt(kGeneral, kValue, code) &&
      hostProfileValues()->readString(kGeneral, kValue, text))
    code = static_cast<int>(std::wcstol(text, nullptr, 10));
  shown(kFormat) = formats_.find(static_cast<std::uint32_t>(code));
}

void COptionsPageOpenSave::onChanged(int control) {
  if (control == kSavesByItself) enable(kMinutes, IsDlgButtonChecked(kSavesByItself) != 0);
}

void COptionsPageOpenSave::save(const Setting& setting) {
  switch (setting.control) {
    case kMinutes:
      return saveInterval(setting);
    case kFormat:
      if (const int format = shown(kFormat); format >= 0 && format < formats_.length())
        kxapSaveFormats().setDefaultFormat(formats_[format]);
      return;
    case kExtension:
      return saveExtension();
    default:
      return CSettingsPage::save(setting);
  }
}

void COptionsPageOpenSave::saveInterval(const Setting& minutes) {
  const bool isOff = isOn(kSavesByItself) && shown(kMinutes) == 0;
  if (isOff)
    KxUiMessageBox(
        messageText(30645, L"Turning off Automatic Save File.\n\nThe time interval is set to zero."), nullptr,
        MB_ICONEXCLAMATION);
  writeSetting(minutes, isOn(kSavesByItself) ? shown(kMinutes) : 0);
}

void COptionsPageOpenSave::saveExtension() {
  if (!extension_.IsEmpty()) {
    hostProfileValues()->writeString(kConfiguration, kExtensionValue, extension_);
    return;
  }
  KxUiMessageBox(messageText(30644, L"未指定 网络节点名。\n恢复原值。"), nullptr, MB_ICONEXCLAMATION);
  loadExtension();
  UpdateData(FALSE);
}

BOOL COptionsPageOpenSave::OnThumbnails() {
  CThumbPreviewDlg().DoModal();
  setModified();
  return TRUE;
}

BOOL COptionsPageOpenSave::OnSecurity() {
  CVrSecurity* security = namedService<CVrSecurity>(CVrSecurity::kName);
  if (!security) return TRUE;
  security->showOptions(1);
  setModified();
  return TRUE;
}
