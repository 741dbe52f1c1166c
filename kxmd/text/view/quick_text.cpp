/*
 * Switches the drawing's quick text off while a QtextGuard lives and back on when it ends. It does
 * so only if the mode was on and either the text is typed with TEXTED at 1 or its style has no
 * typeface.
 */
#include "text/view/quick_text.h"

#include "access/variables.h"
#include "access/working_drawing.h"
#include "kxdb/database.h"
#include "kxdb/text_style.h"
#include "text/editor/session.h"
#include "text/editor/text_lines.h"

namespace {

bool usesTypeface(KxDbObjectId textStyle) {
  const KxDbObjectPointer<KxDbTextStyleTableRecord> style(textStyle);
  // A style that can't be opened counts as having none, so quick text is suspended for it too.
  return style && !style->typeface().isEmpty();
}

}  // namespace

QtextGuard::QtextGuard(const InplaceSession& session, KxDbObjectId textStyle) : drawing_(workingDrawing()) {
  if (!drawing_ || !drawing_->qtextmode()) return;
  const bool isTyped = session.lines && session.lines->isTextEntry && integerVariable(L"TEXTED") == 1;
  isSuspended_ = isTyped || !usesTypeface(textStyle);
  if (isSuspended_) setQuickText(false);
}

QtextGuard::~QtextGuard() {
  if (isSuspended_) setQuickText(true);
}

// The drawing counts as changed only when it was before.
void QtextGuard::setQuickText(bool on) {
  const int modified = kxdbGetDbmod(drawing_);
  drawing_->setQtextmode(on);
  kxdbSetDbmod(drawing_, modified);
}
