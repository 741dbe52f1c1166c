/*
 * Edits when thumbnails are saved and updated, what they show and how large they are, all held in
 * four system variables. Opening reads the variables into members, sends these to the controls and
 * then derives the enabled states and texts from the controls. Nothing is written until OK, which
 * collects the members again and packs the update choices into one value.
 */
#include "options/pages/thumbnail_dialog.h"

#include "access/local_message.h"
#include "access/variables.h"
#include "afx/data_exchange.h"
#include "win/dialog.h"

namespace {

constexpr UINT kTemplate = 42500;
constexpr int kSaves = 42501, kLastView = 42502, kHomeView = 42503, kSetHome = 42505, kResetHome = 42506,
              kUpdates = 42507, kTimingLabel = 42508, kTiming = 42509, kTimingName = 42510,
              kTimingText = 42511, kSize = 42512, kSizeText = 42513;

constexpr ControlTip kTips[] = {
    {kSaves, 30601, L"保存图形时保存缩略图预览图像。（THUMBSAVE 系统变量）"},
    {kLastView, 30602, L"缩略图显示上次保存的视图。（PREVIEWTYPE 系统变量）"},
    {kHomeView, 30603, L"缩略图显示主视图。（PREVIEWTYPE 系统变量）"},
    {kSetHome, 30604, L"将当前视图设置为主视图。"},
    {kResetHome, 30605, L"将主视图重置为默认视图。"},
    {kUpdates, 30606, L"更新图纸、图纸视图和模型视图的缩略图。（UPDATETHUMBNAIL 系统变量）"},
    {kTiming, 30607, L"指定更新缩略图的时间。（UPDATETHUMBNAIL 系统变量）"},
    {kSize, 30608, L"指定缩略图的大小。（THUMBSIZE 系统变量）"}};

// UPDATETHUMBNAIL: which thumbnails are updated, and when that happens by itself.
constexpr int kAllThumbnails = 7, kOnAccess = 8, kOnSave = 16;

// THUMBSIZE holds a position in this list and not a number of pixels: 2 means 256. The order is
// therefore fixed, and the slider's range follows the length.
constexpr const wchar_t* kSizes[] = {L"64",   L"128",  L"256",  L"512", L"1024",
                                     L"1440", L"1600", L"1920", L"2560"};

}  // namespace

BEGIN_MESSAGE_MAP(CThumbPreviewDlg, Explained<CKxUiDialog>)
ON_BN_CLICKED(kSaves, &CThumbPreviewDlg::OnSwitched)
ON_BN_CLICKED(kUpdates, &CThumbPreviewDlg::OnSwitched)
ON_WM_HSCROLL()
ON_BN_CLICKED(IDHELP, &CKdUiDialog::DoDialogHelp)
END_MESSAGE_MAP()

CThumbPreviewDlg::CThumbPreviewDlg() : Explained<CKxUiDialog>(kTemplate) {}

void CThumbPreviewDlg::DoDataExchange(CDataExchange* exchange) {
  CKxUiDialog::DoDataExchange(exchange);
  DDX_Control(exchange, kTiming, timingSlider_);
  DDX_Control(exchange, kSize, sizeSlider_);
  DDX_Check(exchange, kSaves, saves_);
  // The index of the chosen button is the value of PREVIEWTYPE: 0 for the last view, 1 for the
  // home view.
  DDX_Radio(exchange, kLastView, view_);
  DDX_Check(exchange, kUpdates, updates_);
  DDX_Slider(exchange, kTiming, timing_);
  DDX_Slider(exchange, kSize, size_);
}

BOOL CThumbPreviewDlg::OnInitDialog() {
  CKxUiDialog::OnInitDialog();
  explainControls(kTips);
  // The ranges are set before the positions are sent, because a slider forces its position into
  // its range. They in turn need the base call above, which attaches the sliders.
  timingSlider_.SetRange(0, 2);
  sizeSlider_.SetRange(0, static_cast<int>(std::size(kSizes)) - 1);
  readVariables();
  // Must come before the next two calls, which read the check boxes and sliders and not the
  // members.
  UpdateData(FALSE);
  enableControls();
  showTexts();
  return TRUE;
}

void CThumbPreviewDlg::readVariables() {
  // A variable that can't be read leaves the member at its default, here and below.
  saves_ = integerVariable(L"THUMBSAVE").value_or(saves_);
  view_ = integerVariable(L"PREVIEWTYPE").value_or(view_);
  size_ = integerVariable(L"THUMBSIZE").value_or(size_);
  const auto updates = integerVariable(L"UPDATETHUMBNAIL");
  if (!updates) return;
  updates_ = (*updates & kAllThumbnails) != 0;
  // 15 = 7 + 8 means updates on access, 23 = 7 + 16 updates on saving, and 7 alone updates by
  // hand. If both timing bits are set, access wins.
  timing_ = *updates & kOnAccess ? 1 : *updates & kOnSave ? 2 : 0;
}

BOOL CThumbPreviewDlg::OnSwitched() {
  enableControls();
  return TRUE;
}

void CThumbPreviewDlg::enableControls() {
  for (const int control : {kLastView, kHomeView})
    GetDlgItem(control)->EnableWindow(IsDlgButtonChecked(kSaves) != 0);
  for (const int control : {kTimingLabel, kTiming, kTimingName, kTimingText})
    GetDlgItem(control)->EnableWindow(IsDlgButtonChecked(kUpdates) != 0);
}

void CThumbPreviewDlg::showTexts() {
  const int size = sizeSlider_.GetPos(), timing = timingSlider_.GetPos();
  // The check keeps a position outside the list from reading past the array.
  if (size >= 0 && size < static_cast<int>(std::size(kSizes))) SetDlgItemText(kSizeText, kSizes[size]);
  SetDlgItemText(kTimingText, timing == 0   ? messageText(30609, L"手动更新缩略图 - 由用户启动")
                              : timing == 1 ? messageText(30610, L"在访问时更新缩略图")
                                            : messageText(30611, L"在保存图形时更新缩略图"));
}

// Which slider moved doesn't matter, as both texts are written anew from the current positions.
void CThumbPreviewDlg::OnHScroll(UINT, UINT, CScrollBar*) { showTexts(); }

void CThumbPreviewDlg::OnOK() {
  if (!UpdateData(TRUE)) return;
  setIntegerVariable(L"THUMBSAVE", saves_);
  // The index is -1 when neither button is chosen, and the variable then keeps its value.
  if (view_ >= 0) setIntegerVariable(L"PREVIEWTYPE", view_);
  setIntegerVariable(L"THUMBSIZE", size_);
  const int when = timing_ == 0 ? 0 : timing_ == 1 ? kOnAccess : kOnSave;
  // With updates on and timing 1 this gives 7 | 8 = 15. With updates off only 16 is stored,
  // whatever the slider says, and readVariables() then shows the box unchecked because none of the
  // lower three bits is set.
  setIntegerVariable(L"UPDATETHUMBNAIL", updates_ ? kAllThumbnails | when : kOnSave);
  CKxUiDialog::OnOK();
}
