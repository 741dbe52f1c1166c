#include "host/resources/resources.h"
#include "win/dialog.h"

using enum ControlKind;

const DialogTable sessionDialogs = {
    {62003,
     {L"VBA 选项",
      {{62030, Check, L"启用自动嵌入(&E)"},
       {62032, Check, L"允许出错时中断(&A)"},
       {62031, Check, L"启用宏病毒防护(&M)"},
       {62033, DefaultPush, L"确定"},
       {62034, Push, L"取消"},
       {62035, Push, L"帮助(&H)"}}}},
};
