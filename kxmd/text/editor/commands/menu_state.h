#pragma once

#include "dialogs/menu_row.h"
#include "kxdb/mtext.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/model/tolerance.h"

unsigned listTypeAtSelection(const InplaceSession& session);
// None when the selected paragraphs are in lists of several types.
unsigned commonListType(const InplaceSession& session);

// What the items of a context menu depend on.
struct InplaceMenuState {
  InplaceMenuState(InplaceSession& edited, bool fromRightButton);

  const KxDbMText& text() const { return *session.model->mtext(); }
  const InplaceOptions& options() const { return session.editor.options; }
  bool hasColumns() const { return text().getColumnType() != KxDbMText::kNoColumns; }

  InplaceSession& session;
  const bool isForText;  // opened over it, with the right button
  const bool hasSelection;
  const bool hasClipboardText;
  const bool isField;        // is selected, and nothing else
  const bool isMeasurement;  // the mark of a dimension's value is
  const bool canStack;
  const bool isStack;
  const unsigned listType;
  const bool isListTypeCommon;  // to all selected paragraphs
};

using InplaceMenuRow = MenuRow<InplaceMenuState>;
using InplaceMenu = MenuRows<InplaceMenuState>;

// --- by what they are for
extern const InplaceMenu kTextMenu, kDimensionMenu, kLineMenu, kShortLineMenu;
extern const InplaceMenu kFrameMenu, kDimensionFrameMenu, kStackMenu, kListMenu, kPlainParagraphMenu,
    kStoppedListsMenu;
// --- of the panel's buttons
extern const InplaceMenu kColumnsMenu, kAttachmentMenu, kLineSpacingMenu, kNumberingMenu, kSymbolMenu;
