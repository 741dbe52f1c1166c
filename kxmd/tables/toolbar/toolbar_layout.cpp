#include "tables/toolbar/toolbar_layout.h"

#include <numeric>
#include <vector>

namespace {

using Row = ToolbarButton;
using namespace TableTool;

constexpr Row kGap{Row::Gap, Gap};

constexpr Row kButtons[] = {
    {Row::Push, RowsAbove, 0, 45136, L"Insert row(s) above"},
    {Row::Push, RowsBelow, 2, 45137, L"Insert row(s) below"},
    {Row::Push, DeleteRows, 4, 45138, L"Delete row(s)"},
    kGap,
    {Row::Push, ColumnsLeft, 6, 45135, L"Insert column(s) left"},
    {Row::Push, ColumnsRight, 8, 45134, L"Insert column(s) right"},
    {Row::Push, DeleteColumns, 10, 45139, L"Delete column(s)"},
    kGap,
    {Row::Menu, Merge, 12, 45140, L"Merge cells"},
    {Row::Push, Unmerge, 14, 45147, L"Unmerge cells"},
    kGap,
    {Row::Place, Background, 110},
    kGap,
    {Row::Push, Borders, 16, 45228, L"Cell Borders..."},
    {Row::WithMenu, Alignment, 17, 45149, L"Alignment"},
    {Row::Menu, Locking, 26, 45150, L"Locking"},
    {Row::WithMenu, DataFormat, 27, 45219, L"Data Format..."},
    kGap,
    {Row::Push, Block, 28, 45151, L"Insert Block…"},
    {Row::Push, Field, 29, 45152, L"Insert Field…"},
    {Row::Menu, Formula, 30, 45208, L"Insert Formula…"},
    {Row::Push, Contents, 31, 45146, L"Manage cell content"},
    kGap,
    {Row::Push, MatchCell, 33, 45220, L"Match Cell"},
    {Row::Place, Style, 175},
    kGap,
    {Row::Push, LinkCell, 34, 45221, L"Link Cell..."},
    {Row::Push, UpdateLink, 35, 45231, L"Download changes from source file"},
};

constexpr int kFirstIcon = 64656;

}  // namespace

void addTableButtons(CToolBar& bar) { addButtons(bar, kButtons); }

void loadTablePictures(CImageList& pictures, SIZE size) {
  std::vector<int> icons(64683 - kFirstIcon + 1);
  std::iota(icons.begin(), icons.end(), kFirstIcon);
  icons.insert(icons.end(), {64685, 64687, 64689, 64691, 64692, 64693, 64694, 72000, 72001});
  loadPictures(pictures, size, icons);
}

// The icons go down the columns of places in a cell, the alignments along its rows.
int alignmentPicture(int alignment) {
  constexpr int kIcons[] = {64673, 64676, 64679, 64674, 64677, 64680, 64675, 64678, 64681};
  return alignment >= 1 && alignment <= 9 ? kIcons[alignment - 1] - kFirstIcon : -1;
}
