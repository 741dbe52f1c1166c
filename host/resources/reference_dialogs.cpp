#include "host/resources/resources.h"
#include "win/dialog.h"

using enum ControlKind;

const DialogTable referenceDialogs = {
    {42850, {L"参照编辑", {{42853, Tabs}, {IDOK, DefaultPush, L"确定"}, {IDCANCEL, Push, L"取消"}}}},
    {42851, page({{kNoId, Label, L"参照名(&N):"},
                  {42854, Tree},
                  {42862, Label, L"预览:"},
                  {42858, Picture, L"", 0, {214, 20, 314, 120}},
                  {42863, Label, L"路径:"},
                  {42855, Label},
                  {42856, Radio, L"自动选择所有嵌套的对象(&A)"},
                  {42857, Radio, L"提示选择嵌套的对象(&P)"}})},
    {42852, page({{42859, Check, L"创建唯一图层、样式和块名(&C)"},
                  {42860, Check, L"显示属性定义以供编辑(&D)"},
                  {42861, Check, L"锁定不在工作集中的对象(&L)"}})},
};
