#include "access/resource_scope.h"
#include "text/editor/commands/commands.h"
#include "text/editor/text_change.h"
#include "text/model/tolerance.h"
#include "text/view/columns_dialog.h"

// Columns of the whole text.

namespace {

constexpr double kGutterInHeights = 5;

bool hasColumns(const KxDbMText& text) { return text.getColumnType() != KxDbMText::kNoColumns; }

double widthOfColumns(const KxDbMText& text, int count) {
  return (count - 1) * text.getColumnGutterWidth() + count * text.getColumnWidth();
}

// A text without a width of its own is as wide as its lines.
double widthOf(const KxDbMText& text) { return isZero(text.width()) ? text.actualWidth() : text.width(); }

template <typename Change>
void changeColumns(InplaceSession& session, Change apply) {
  changeText(session, InplaceUndo::Columns, InplaceUndoScope::FromStart,
             [&] { apply(*session.model->mtext()); });
  session.notifyObservers(kColumnsChanged | kUndoChanged | kRedoChanged);
}

// All but the last one, which takes what is left.
void setManualHeights(KxDbMText& text) {
  const int last = text.getColumnCount() - 1;
  for (int i = 0; i <= last; ++i) text.setColumnHeight(i, i < last ? text.height() : 0);
}

// Divides the text's width. Gutters get narrower before columns do.
void divideWidth(KxDbMText& text, int count) {
  const double width = widthOf(text), least = text.textHeight();
  double gutter = kGutterInHeights * least;
  double column = (width - (count - 1) * gutter) / count;
  if (column < least - kTolerance) {
    column = std::min(least, width / count);
    gutter = (width - count * column) / (count - 1);
  }
  text.setColumnGutterWidth(gutter);
  text.setColumnWidth(column);
}

}  // namespace

void InplaceCommands::setNoColumns(InplaceSession& session, unsigned) {
  if (!hasColumns(*session.model->mtext())) return;
  changeColumns(session, [&](KxDbMText& text) {
    text.setWidth(widthOfColumns(text, session.model->columns().count()));
    text.setColumnType(KxDbMText::kNoColumns);
  });
}

void InplaceCommands::setDynamicColumns(InplaceSession& session, unsigned id) {
  const KxDbMText& present = *session.model->mtext();
  const bool isAutomatic = id == TextCommand::DynamicColumns;
  const bool isSo =
      present.getColumnType() == KxDbMText::kDynamicColumns && present.getColumnAutoHeight() == isAutomatic;
  if (isSo || !session.hasParagraphFormats()) return;
  changeColumns(session, [&](KxDbMText& text) {
    const bool hadColumns = hasColumns(text);
    const double width = widthOf(text), height = std::max(text.height(), text.actualHeight());
    text.setColumnType(KxDbMText::kDynamicColumns);
    text.setColumnAutoHeight(isAutomatic);
    if (!hadColumns) {
      text.setColumnCount(1);
      text.setColumnGutterWidth(kGutterInHeights * text.textHeight());
      text.setColumnWidth(width);
      text.setHeight(height);
    } else if (!isAutomatic) {
      setManualHeights(text);
    }
  });
}

void InplaceCommands::setStaticColumns(InplaceSession& session, unsigned id) {
  const KxDbMText& present = *session.model->mtext();
  const int count = columnsOfCommand(id);
  const bool isSo = present.getColumnType() == KxDbMText::kStaticColumns && present.getColumnCount() == count;
  if (isSo || !session.hasParagraphFormats()) return;
  changeColumns(session, [&](KxDbMText& text) {
    if (!hasColumns(text)) {
      divideWidth(text, count);
      if (isZero(text.height())) text.setHeight(text.actualHeight());
    }
    text.setColumnType(KxDbMText::kStaticColumns);
    text.setColumnCount(count);
    text.setWidth(widthOfColumns(text, count));
  });
}

namespace {

// As the dialog shows them, with a number of static columns when the user asked for that.
ColumnSettings settingsOf(const KxDbMText& text, int count) {
  ColumnSettings settings{text.getColumnType(), text.getColumnAutoHeight(), text.getColumnCount(),
                          text.height(),        text.getColumnWidth(),      text.getColumnGutterWidth(),
                          widthOf(text)};
  if (count > 0) settings.type = KxDbMText::kStaticColumns;
  if (count > 0) settings.count = count;
  if (isZero(settings.height)) settings.height = text.actualHeight();
  const bool isOfNewType = settings.type != text.getColumnType();
  if (!hasColumns(text) || (isOfNewType && isZero(settings.gutter)))
    settings.gutter = kGutterInHeights * text.textHeight();
  if (settings.type != KxDbMText::kNoColumns && !isZero(settings.width)) {
    settings.total = (settings.count - 1) * settings.gutter + settings.count * settings.width;
  } else if (isZero(settings.width)) {
    const int columns = std::max(settings.count, 1);
    if (settings.total <= (columns - 1) * settings.gutter + kTolerance) settings.gutter = 0;
    settings.width = (settings.total - (columns - 1) * settings.gutter) / columns;
  }
  return settings;
}

void applyStatic(KxDbMText& text, const ColumnSettings& settings) {
  const double height = isZero(settings.height) ? text.actualHeight() : settings.height;
  text.setColumnType(KxDbMText::kStaticColumns);
  text.setColumnCount(settings.count);
  text.setColumnGutterWidth(settings.gutter);
  text.setColumnWidth(std::max(settings.width, text.textHeight()));
  text.setWidth(widthOfColumns(text, settings.count));
  text.setHeight(height);
}

// The heights of single columns stay unless the user has changed how they come about.
void applyDynamic(KxDbMText& text, const ColumnSettings& settings, const ColumnSettings& before) {
  const bool hadColumns = hasColumns(text);
  text.setColumnType(KxDbMText::kDynamicColumns);
  text.setColumnAutoHeight(settings.hasAutoHeight);
  if (!hadColumns) text.setColumnCount(1);
  text.setColumnWidth(settings.width);
  text.setColumnGutterWidth(settings.gutter);
  if (settings.hasAutoHeight)
    text.setHeight(settings.height);
  else if (settings.type != before.type || settings.hasAutoHeight != before.hasAutoHeight)
    setManualHeights(text);
}

}  // namespace

void InplaceCommands::editColumns(InplaceSession& session, unsigned id) {
  if (!session.hasParagraphFormats()) return;
  const KxDbMText& present = *session.model->mtext();
  ColumnSettings settings = settingsOf(present, id == TextCommand::MoreColumns ? 7 : 0);
  const ColumnSettings before = settingsOf(present, 0);
  {
    const ResourceModuleScope resources;
    const InplaceDialogScope input(session);
    if (CColumnsDlg(settings, present.textHeight()).DoModal() != IDOK) return;
  }
  if (settings == before) return;
  changeColumns(session, [&](KxDbMText& text) {
    if (settings.type == KxDbMText::kStaticColumns) return applyStatic(text, settings);
    if (settings.type == KxDbMText::kDynamicColumns) return applyDynamic(text, settings, before);
    if (hasColumns(text)) text.setWidth(widthOfColumns(text, session.model->columns().count()));
    text.setColumnType(KxDbMText::kNoColumns);
  });
}
