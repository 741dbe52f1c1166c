#include "host/resources/resources.h"
#include "win/dialog.h"

using enum ControlKind;

const DialogTable oleDialogs = {
    {42750,
     {L"OLE 文字大小",
      {{kNoId, Label, L"OLE 字体(&F):"},
       {42751, Choice},
       {kNoId, Label, L"OLE 磅值(&P):"},
       {42752, Choice},
       {kNoId, Label, L"文字高度(&T):"},
       {42753, Edit},
       {42754, Push, L"由磅值计算(&S)"},
       {42755, Push, L"× 10"},
       {42756, Push, L"× 0.1"},
       {42757, Push, L"× 0.2"},
       {42760, Push, L"× 5"},
       {IDOK, DefaultPush, L"确定"},
       {IDCANCEL, Push, L"取消"}}}},
};
