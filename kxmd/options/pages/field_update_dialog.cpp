/*
 * Supplies CheckBitsDialog with the variable FIELDEVAL, boxes for the bits 1 to 16 and a tip for
 * each; the base class does the reading and writing.
 */
#include "options/pages/field_update_dialog.h"

namespace {

constexpr UINT kTemplate = 42461;

// Has to outlive the dialog, since the base class keeps just a span of it.
constexpr CheckBitsDialog::Box kBoxes[] = {{42463, 1}, {42464, 2}, {42465, 4}, {42466, 8}, {42467, 16}};

constexpr ControlTip kTips[] = {{42463, 30210, L"打开图形时更新字段。（FIELDEVAL 系统变量）"},
                                {42464, 30211, L"保存图形时更新字段。（FIELDEVAL 系统变量）"},
                                {42465, 30212, L"打印图形时更新字段。（FIELDEVAL 系统变量）"},
                                {42466, 30213, L"使用 ETRANSMIT 时更新字段。（FIELDEVAL 系统变量）"},
                                {42467, 30214, L"重生成图形时更新字段。（FIELDEVAL 系统变量）"}};

}  // namespace

CFieldUpdateDialog::CFieldUpdateDialog() : CheckBitsDialog(kTemplate, L"FIELDEVAL", kBoxes, kTips) {}
