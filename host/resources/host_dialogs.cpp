#include "host/resources/resources.h"
#include "win/dialog.h"

using enum ControlKind;

const DialogTable hostDialogs = {
    {kColorDialog,
     {L"选择颜色",
      {{kNoId, Label, L"索引 (1-255) 或 红,绿,蓝"},
       {kColorField, Edit},
       {IDOK, DefaultPush, L"确定"},
       {IDCANCEL, Push, L"取消"}}}},
};
