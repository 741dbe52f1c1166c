/*
 * Works out where a table cell lies and builds the texts that show its contents. boxOf measures
 * the cell's merged block within a fragment, and textIn makes a text from such a box, the cell's
 * look and what cellContents returns. cellText does this for one content as if it were alone;
 * CellTexts does it for all contents but blocks, measures them, and then moves them so that they
 * stand below each other as one stack.
 */
#include "host/kxdb/entities/cell_texts.h"

#include <algorithm>
#include <cmath>

#include "host/kxdb/cell_values.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/entities/table_grid.h"
#include "host/kxdb/entities/table_look.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/text_field.h"

KxCellRange blockAt(const KxDbTable& table, int row, int column) {
  KxCellRange block{row, column, row, column};
  table.isMergedCell(row, column, &block.topRow, &block.bottomRow, &block.leftColumn, &block.rightColumn);
  return block;
}

CellBox boxOf(const KxDbTable& table, int row, int column, int fragment) {
  const auto [firstRow, firstColumn, lastRow, lastColumn] = blockAt(table, row, column);
  const TableGrid& grid = table.grid();
  const TableGrid::Band* band = grid.bandWith(fragment, firstRow);
  if (!band) {
    // Set anew together with the band, because the offset below is looked up by it as well.
    fragment = grid.fragmentOf(firstRow);
    band = &grid.ownRows(fragment);
  }
  // A block that runs past the end of the band is cut off there: rows 3 to 8 in a band whose last
  // row is 5 get the height of rows 3 to 5. The columns are not cut.
  return {grid.fragments[static_cast<std::size_t>(fragment)].offset + grid.columnsBetween(0, firstColumn),
          band->start + grid.rowsBetween(band->first, firstRow),
          grid.columnsBetween(firstColumn, lastColumn + 1),
          grid.rowsBetween(firstRow, std::min(lastRow, band->last) + 1)};
}

KxGePoint3d upperLeft(const KxDbTable& table, const CellBox& box) {
  const bool runsUp = table.flowDirection() == KxDbTable::kRowsRunUp;
  // When rows run up, the far edge of the box is the upper one: a box at 2 with height 1 has its
  // upper left corner at 3.
  return TableFrame(table).at(box.along, runsUp ? box.down + box.height : box.down);
}

KxString cellContents(const KxDbTable& table, int row, int column, int content) {
  const auto* field = liveObject<KxDbField>(table.fieldId(row, column, content));
  const KxValue value = table.value(row, column, content);
  const KxString* text = value.get<KxString>();
  // A string with a field among other text has the field's value put into it. With nothing but a
  // field, or with a value that isn't a string, the table's own text is taken and given the look
  // of the value; a string without a field is returned as it is stored.
  if (text && field && !isNothingButField(*field)) return withFieldValues(*field, fieldValueInContents);
  const KxString shown = table.textString(row, column, content);
  if (field) return inLookOf(value, fieldValueInContents(shown.view()));
  return text ? *text : inLookOf(value, shown);
}

namespace {

std::unique_ptr<KxDbMText> textIn(const KxDbTable& table, int row, int column, int content,
                                  const CellBox& box, const CellLook& look) {
  const double left = look.margin(KxDb::kCellMarginLeft), right = look.margin(KxDb::kCellMarginRight),
               top = look.margin(KxDb::kCellMarginTop), bottom = look.margin(KxDb::kCellMarginBottom);
  // Margins wider than the box would leave a width of zero or less, and zero means a single line,
  // as in turn. A box of 10 with margins of 6 and 5 gets 1 instead of -1.
  const double width = std::max(box.width - left - right, box.width / 10);
  const int alignment = look.alignment();
  const KxGeVector3d across = table.direction().normal();
  const KxGeVector3d down = across.crossProduct(table.normal()).normal();
  auto text = std::make_unique<KxDbMText>();
  text->setTextStyle(look.textStyle());
  text->setTextHeight(look.textHeight(content));
  text->setNormal(table.normal());
  text->setDirection(across);
  text->setWidth(width);
  text->setAttachment(alignment);
  // The location is the point that the attachment refers to, not a corner: with a share of 0.5, a
  // width of 8 and a left margin of 1 it lies 5 along the row.
  text->setLocation(upperLeft(table, box) + across * (left + width * shareLeftOf(alignment)) +
                    down * (top + (box.height - top - bottom) * shareAbove(alignment)));
  text->setContents(cellContents(table, row, column, content));
  return text;
}

}  // namespace

std::unique_ptr<KxDbMText> cellText(const KxDbTable& table, int row, int column, int content,
                                    const CellBox& box) {
  return textIn(table, row, column, content, box, CellLook(table, row, column));
}

namespace {

struct Size {
  double width, height;
};

// One that is turned stays on one line.
void turn(KxDbMText& text, double angle) {
  text.setWidth(0);
  text.setDirection(KxGeMatrix3d::rotation(angle, text.normal()) * text.direction());
}

// What a text takes up in its cell.
Size sizeOf(const KxDbMText& text, double angle) {
  if (angle == 0) return {text.actualWidth(), text.actualHeight()};
  const double along = text.actualWidth(), across = text.actualHeight();
  const double cosine = std::abs(std::cos(angle)), sine = std::abs(std::sin(angle));
  // The upright rectangle around the turned one: 4 by 1 after a quarter turn takes up 1 by 4.
  // Absolute values keep it positive in every quadrant.
  return {along * cosine + across * sine, along * sine + across * cosine};
}

}  // namespace

CellTexts::CellTexts(const KxDbTable& table, int row, int column, const CellBox& box) {
  const CellLook look(table, row, column);
  const double spacing = look.margin(KxDb::kCellMarginVertSpacing);
  std::vector<Size> sizes;
  std::vector<bool> isTurned;
  double taken = 0;
  for (int i = 0; i < table.numContents(row, column); ++i) {
    if (table.contentType(row, column, i) == KxDb::kCellContentBlock) continue;
    // Spacing stands between texts, so the first one adds none.
    if (!texts.empty()) taken += spacing;
    const double angle = table.rotation(row, column, i);
    texts.push_back(textIn(table, row, column, i, box, look));
    if (angle != 0) turn(*texts.back(), angle);
    measured_.emplace(*texts.back());
    sizes.push_back(sizeOf(*texts.back(), angle));
    isTurned.push_back(angle != 0);
    taken += sizes.back().height;
  }
  height = taken + look.margin(KxDb::kCellMarginTop) + look.margin(KxDb::kCellMarginBottom);
  // A single upright text is already in its place, so its measurement may stay; the others are
  // moved below, and it must be given up first.
  if (texts.size() == 1 && !isTurned[0]) return;
  measured_.reset();
  // From where a single text of that height would start.
  const int alignment = look.alignment();
  const KxGeVector3d across = table.direction().normal();
  const KxGeVector3d down = across.crossProduct(table.normal()).normal();
  // Each text was placed as if alone, so the stack is moved up by its share of the height taken.
  // In a free height of 10 with a share of 0.5 that place is at 5; a stack of 4 starts 2 higher
  // and reaches from 3 to 7.
  double below = -taken * shareAbove(alignment);
  for (std::size_t i = 0; i < texts.size(); ++i) {
    const auto [width, high] = sizes[i];
    constexpr int kMiddle = 5;
    // Upright texts hang from their top and keep their column of the nine attachments: 5 becomes
    // 2, and 9 becomes 3.
    texts[i]->setAttachment(isTurned[i] ? kMiddle : 1 + (alignment - 1) % 3);
    texts[i]->setLocation(texts[i]->location() + down * below);
    // A turned text is held by its middle, so it goes down by half its height, and across by half
    // its width to the right when the share is 0, to the left when it is 1.
    if (isTurned[i])
      texts[i]->setLocation(texts[i]->location() + down * (high / 2) +
                            across * (width * (0.5 - shareLeftOf(alignment))));
    below += high + spacing;
  }
}
