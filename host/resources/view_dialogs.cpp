#include "host/resources/resources.h"
#include "win/list_view.h"

using enum ControlKind;

const DialogTable viewDialogs = {
    // Viewports: the dialog with its two pages.
    {40430,
     {L"视口",
      {{40431, Tabs}, {40432, DefaultPush, L"确定"}, {40433, Push, L"取消"}, {40434, Push, L"帮助(&H)"}}}},
    {40450, page({{40451, Label, L"新名称(&N):"},
                  {40458, Edit},
                  {40457, Label},
                  {kNoId, Label, L"标准视口(&V):"},
                  {40459, Rows, L"", LVS_SINGLESEL},
                  {kNoId, Label, L"预览"},
                  {40461, Push, L"", 0, {220, 7, 460, 187}},
                  {40453, Label, L"视口间距(&S):"},
                  {40464, Choice},
                  {40462, Edit},
                  {40463, Spin},
                  {kNoId, Label, L"设置(&T):"},
                  {40465, Choice},
                  {kNoId, Label, L"修改视图(&C):"},
                  {40466, Choice},
                  {kNoId, Label, L"视觉样式(&U):"},
                  {40467, Choice}})},
    {40480, page({{40483, Label, L"当前名称:"},
                  {40484, Label},
                  {40485, Rows, L"", LVS_SINGLESEL | LVS_EDITLABELS},
                  {40487, Push, L"", 0, {220, 7, 460, 187}},
                  {40488, Label},
                  {40489, Label}})},
};
