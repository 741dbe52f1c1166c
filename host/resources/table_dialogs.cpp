#include "host/resources/resources.h"
#include "win/dialog.h"

using enum ControlKind;

const DialogTable tableDialogs = {
    // A message whose lines the dialog paints.
    {43337, {L"", {{43338, Push}, {43339, Check}, {IDOK, DefaultPush, L"确定"}, {IDCANCEL, Push, L"取消"}}}},

    // The contents of a cell.
    {45000,
     {L"管理单元内容",
      {{kNoId, Label, L"单元内容(&C):"},
       {45001, List},
       {45002, Push, L"上移(&U)"},
       {45003, Push, L"下移(&D)"},
       {45004, Push, L"删除(&L)"},
       {kNoId, Label, L"布局模式"},
       {45005, Radio, L"流动(&F)", WS_GROUP},
       {45006, Radio, L"水平堆叠(&H)"},
       {45007, Radio, L"垂直堆叠(&V)"},
       {kNoId, Label, L"内容间距(&S):", WS_GROUP},
       {45008, Edit},
       {IDOK, DefaultPush, L"确定"},
       {IDCANCEL, Push, L"取消"}}}},
};
