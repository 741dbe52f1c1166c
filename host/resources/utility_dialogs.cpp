#include "host/resources/resources.h"
#include "win/controls.h"
#include "win/dialog.h"

using enum ControlKind;

const DialogTable utilityDialogs = {
    // Customisation files.
    {40050,
     {L"加载/卸载自定义设置",
      {{kNoId, Label, L"已加载的自定义组(&C):"},
       {40055, List, L"", LBS_NOTIFY},
       {40052, Push, L"卸载(&U)"},
       {kNoId, Label, L"文件名(&F):"},
       {40056, Edit},
       {40053, DefaultPush, L"加载(&L)"},
       {40054, Push, L"浏览(&B)..."},
       {IDCANCEL, Push, L"关闭"},
       {IDHELP, Push, L"帮助(&H)"}}}},

    // Toolbars.
    {40400,
     {L"工具栏",
      {{40401, List}, {IDOK, DefaultPush, L"确定"}, {IDCANCEL, Push, L"取消"}, {IDHELP, Push, L"帮助(&H)"}}}},

    // New layers.
    {42735,
     {L"新图层通知设置",
      {{42736, Check, L"计算新图层(&E)"},
       {42737, Check, L"检查图形中的新图层(&C)"},
       {42739, Radio, L"仅限来自其他图形的图层(&X)", WS_GROUP},
       {42740, Radio, L"所有新图层(&A)"},
       {42741, Check, L"存在新图层时通知(&N)", WS_GROUP},
       {42742, Check, L"打开图形时(&O)"},
       {42743, Check, L"保存图形时(&S)"},
       {42744, Check, L"附着或重载外部参照时(&R)"},
       {42745, Check, L"插入图形时(&I)"},
       {42746, Check, L"恢复图层状态时(&L)"},
       {42747, Check, L"打印图形时(&P)"},
       {IDOK, DefaultPush, L"确定"},
       {IDCANCEL, Push, L"取消"},
       {IDHELP, Push, L"帮助(&H)"}}}},

    // How views are drawn. The reason against acceleration stands in the place of its description.
    {43000,
     {L"图形性能",
      {{43001, Label, L"", 0, {10, 10, 390, 26}},
       {43002, Label, L"", 0, {10, 30, 390, 46}},
       {43004, Label, L"", 0, {10, 50, 390, 66}},
       {43020, Check, L"硬件加速(&H)", 0, {10, 80, 390, 96}},
       {43103, Push, L"", 0, {10, 100, 22, 112}},
       {43003, Label, L"", 0, {26, 100, 390, 116}},
       {43104, Label, L"由显卡绘制视图。", 0, {26, 100, 390, 116}},
       {43019, Check, L"平滑线显示(&S)", 0, {10, 130, 390, 146}},
       {43102, Label, L"斜线和曲线没有锯齿。", 0, {26, 150, 390, 166}},
       {43021, Check, L"高质量几何图形(&Q)", 0, {10, 180, 390, 196}},
       {43105, Label, L"曲线更精细，绘制较慢。", 0, {26, 200, 390, 216}},
       {IDOK, DefaultPush, L"确定", 0, {110, 230, 190, 250}},
       {IDCANCEL, Push, L"取消", 0, {210, 230, 290, 250}},
       {IDHELP, Push, L"帮助(&H)", 0, {310, 230, 390, 250}}}}},
};
