/*
 * Holds the two tables from which the panel's toolbars are filled, and loads the pictures for
 * them. The rows stand in the order of the bar. A row for a button gives its kind, its id, the
 * number of its picture, a message number and a text; a Place row keeps room for a control that
 * the panel creates under the same id. Picture numbers count from 0 in the icon lists further
 * down, so a table and its lists have to be changed together.
 */
#include "text/view/panel_buttons.h"

#include "access/display_scale.h"
#include "dialogs/toolbar_buttons.h"

namespace {

using Row = ToolbarButton;

// The gaps share one id, so a single gap can't be told from the others by it.
constexpr Row kGap{Row::Gap, PanelId::Gap};

// In a text with a line break, the part before it names the button and the rest explains it.
constexpr Row kUpper[] = {
    kGap,
    {Row::Place, PanelId::Style, 110},
    kGap,
    {Row::Place, PanelId::Font, 149},
    {Row::Check, PanelId::Annotative, 11, 32752, L"注释性\n为新的或选定的多行文字对象启用或禁用注释性"},
    kGap,
    {Row::Place, PanelId::Height, 84},
    {Row::Check, PanelId::Bold, 0, 32705, L"粗体"},
    {Row::Check, PanelId::Italic, 1, 32706, L"斜体"},
    {Row::Check, PanelId::Strikethrough, 10, 32748, L"删除线"},
    {Row::Check, PanelId::Underline, 2, 32707, L"下划线"},
    {Row::Check, PanelId::Overline, 3, 32708, L"上划线"},
    {Row::Check, PanelId::FormatCopy, 12, 32753,
     L"匹配文字格式\n将现有对象的文字格式应用到其他选定的文字。再次选择该按钮或按ESC键以退出匹配格式。"},
    {Row::Push, PanelId::Undo, 4, 32709, L"放弃"},
    {Row::Push, PanelId::Redo, 5, 32710, L"重做"},
    {Row::Check, PanelId::Stack, 6, 32711, L"堆叠"},
    kGap,
    {Row::Place, PanelId::Color, 110},
    kGap,
    {Row::Check, PanelId::Ruler, 7, 32713, L"标尺"},
    kGap,
    {Row::Push, PanelId::Ok, 9, 32714, L"确定(Ctrl+Enter)"},
    kGap,
    {Row::Push, PanelId::Options, 8, 32715, L"选项"},
};

// The five alignments are neighbours of the kind Group, with no gap among them; a further one
// belongs in the same run. Each number field takes three rows, a label and the places for its edit
// field and its spin control.
constexpr Row kLower[] = {
    {Row::Menu, PanelId::Columns, kNoColumnsPicture, 32751, L"栏数"},
    kGap,
    {Row::Menu, PanelId::Attachment, 16, 32716, L"多行文字对正"},
    kGap,
    {Row::Push, PanelId::Paragraph, 3, 32717, L"段落"},
    kGap,
    {Row::Group, PanelId::Left, 4, 32718, L"左对齐"},
    {Row::Group, PanelId::Centre, 5, 32719, L"居中"},
    {Row::Group, PanelId::Right, 6, 32720, L"右对齐"},
    {Row::Group, PanelId::Justified, 7, 32721, L"对正"},
    {Row::Group, PanelId::Distributed, 8, 32722, L"分布"},
    kGap,
    {Row::Menu, PanelId::LineSpacing, 9, 32723, L"行距"},
    kGap,
    {Row::Menu, PanelId::Numbering, kPlainNumbering, 32724, L"编号"},
    kGap,
    {Row::Push, PanelId::Field, 11, 32725, L"插入字段"},
    kGap,
    {Row::Push, PanelId::UpperCase, 12, 32726, L"全部大写"},
    {Row::Push, PanelId::LowerCase, 13, 32727, L"全部小写"},
    {Row::Check, PanelId::Superscript, 17, 32754, L"上标\n将选定文字转为上标或将其切换为关闭状态"},
    {Row::Check, PanelId::Subscript, 18, 32755, L"下标\n将选定文字转为下标或将其切换为关闭状态"},
    kGap,
    {Row::Check, PanelId::Spelling, 19, 32749, L"Spell Check\nTurns As-You-Type spell checking on or off"},
    {Row::Menu, PanelId::SpellingList, 20, 32750, L"Spell Check\nSpell Check List"},
    kGap,
    {Row::Menu, PanelId::Symbol, 14, 32728, L"符号"},
    kGap,
    {Row::Label, PanelId::ObliqueLabel, 2, 32729, L"倾斜角度"},
    {Row::Place, PanelId::ObliqueEdit, 46},
    {Row::Place, PanelId::ObliqueSpin, 16},
    kGap,
    {Row::Label, PanelId::TrackingLabel, 1, 32730, L"追踪"},
    {Row::Place, PanelId::TrackingEdit, 46},
    {Row::Place, PanelId::TrackingSpin, 16},
    kGap,
    {Row::Label, PanelId::WidthLabel, 0, 32731, L"宽度因子"},
    {Row::Place, PanelId::WidthEdit, 46},
    {Row::Place, PanelId::WidthSpin, 16},
};

}  // namespace

// The whole array is handed over, so a new row needs no count to be changed.
void addUpperButtons(CToolBar& bar) { addButtons(bar, kUpper); }
void addLowerButtons(CToolBar& bar) { addButtons(bar, kLower); }

// Used for the image lists and for the sizes of the bars alike, which keeps the two in step at any
// display scale.
SIZE panelPictureSize() { return {scaleForDpi(16), scaleForDpi(16)}; }

void loadUpperPictures(CImageList& normal) {
  // Thirteen icons for the picture numbers 0 to 12 in kUpper. Annotative, for one, has 11 and so
  // gets 64421. An icon put in between would shift those after it.
  constexpr int kIcons[] = {64385, 64384, 64391, 64383, 64392, 64387, 64390,
                            64389, 64386, 64393, 64416, 64421, 64422};
  loadPictures(normal, panelPictureSize(), kIcons);
}

void loadLowerPictures(CImageList& normal, CImageList& disabled) {
  constexpr int kNormal[] = {64409, 64407, 64403, 64404, 64395, 64394, 64405, 64399, 64397,
                             64400, 64402, 64594, 64408, 64401, 64406, 64396, 64398, 64423,
                             64424, 64417, 64418, 64419, 64420, 64425, 64426, 64427};
  // Has to run parallel to kNormal, as a toolbar looks up a disabled button by the same picture
  // number. UpperCase has 12: 64408 when enabled, 64431 when disabled. Where both lists hold the
  // same icon, as at 14, the picture doesn't change.
  constexpr int kDisabled[] = {64409, 64407, 64403, 64375, 64376, 64377, 64378, 64379, 64380,
                               64381, 64382, 64594, 64431, 64430, 64406, 64374, 64398, 64432,
                               64433, 64417, 64418, 64419, 64420, 64425, 64426, 64427};
  loadPictures(normal, panelPictureSize(), kNormal);
  loadPictures(disabled, panelPictureSize(), kDisabled);
}
