/*
 * Inserts the pane on construction and hides the one at a fixed index, then reverses both on
 * destruction; without a status bar it does nothing.
 */
#include "view/dview/dview_pane.h"

namespace {
constexpr int kReplaced = 1;  // its place while the value isn't shown
}

CKxDviewPane::CKxDviewPane(int width) {
  hostPane_.leastWidth = hostPane_.mostWidth = width;
  if (!bar_) return;
  if (KxPane* replaced = bar_->pane(kReplaced)) {
    replaced->isVisible = false;
    replaced->text.setEmpty();
  }
  bar_->insert(0, hostPane_, true);
}

CKxDviewPane::~CKxDviewPane() {
  if (!bar_) return;
  // Taken out first, so that the index finds the hidden pane again.
  bar_->remove(hostPane_, true);
  if (KxPane* replaced = bar_->pane(kReplaced)) replaced->isVisible = true;
}
