#include "kxdb/mtext.h"

#include "host/text/mtext_state.h"

const wchar_t* const KxDbMText::paragraphBreak = L"\\P";

KxDbMText::KxDbMText() : state_(std::make_unique<MTextState>()) {}
KxDbMText::~KxDbMText() = default;

Kstx::ErrorStatus KxDbMText::contents(KxString& contents) const {
  contents = contents_;
  return Kstx::eOk;
}

Kstx::ErrorStatus KxDbMText::setContents(const KxString& contents) { return change(contents_, contents); }

double KxDbMText::getColumnHeight(int column) const {
  return column >= 0 && column < columnHeights_.length() ? columnHeights_[column] : 0;
}

Kstx::ErrorStatus KxDbMText::setColumnHeight(int column, double height) {
  if (column < 0) return Kstx::eOutOfRange;
  KxArray<double> heights = columnHeights_;
  while (heights.length() <= column) heights.append(0);
  heights[column] = height;
  return change(columnHeights_, heights);
}

void KxDbMText::setTextEditorServices(KxDbTextEditorServices* services) { state_->services = services; }
