#include "host/resources/resources.h"
#include "win/controls.h"

using enum ControlKind;

// Only some choices use the control.
// Pages of the dialog for fields that show sheet sets.
const DialogTable sheetDialogs = {
    {40193, page({{kNoId, Label, L"图纸集(&S):"},
                  {40196, Choice},
                  {40197, Push, L"浏览(&B)..."},
                  {40199, Tree},
                  {40216, Group, L"", 0, {215, 7, 425, 230}},
                  {40209, Check, L"关联超链接(&H)", kStartsHidden, {215, 236, 425, 250}}})},
    {40194, page({{40214, Label, L"占位符类型(&T):"},
                  {40215, List},
                  {40220, Label, L"自定义特性名称(&U):", kStartsHidden},
                  {40221, Edit, L"", kStartsHidden},
                  {40222, Label, L"预览:", 0, {215, 7, 425, 21}},
                  {40223, Edit, L"", ES_READONLY, {215, 24, 425, 38}},
                  {40224, Label, L"格式(&F):", 0, {215, 45, 425, 59}},
                  {40225, List, L"", 0, {215, 62, 425, 160}},
                  {40218, Group, L"", 0, {215, 166, 425, 200}},
                  {40219, Check, L"关联超链接(&H)", 0, {221, 176, 419, 190}}})},
    // In the frame of the first.
    {40217, page({{40203, Label},
                  {40204, Edit, L"", ES_READONLY},
                  {kNoId, Label, L"格式(&F):"},
                  {40206, List},
                  {40207, Label, L"特性(&P):"},
                  {40208, List}})},
};
