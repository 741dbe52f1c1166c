/*
 * Brings the panel's controls in line with the edited text. update() collects flags of what
 * changed in pending_, then runs the matching rows of kShown, whose methods read the state afresh
 * from the session. While the panel is hidden, flags other than those for font and height wait
 * there until a later update() finds it visible. Some methods also store what the input handlers
 * compare with, such as height_.
 */
#include "access/annotation.h"
#include "text/editor/commands/menu_state.h"
#include "text/editor/formatting.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/model/text_styles.h"
#include "text/model/tolerance.h"
#include "text/view/panel.h"
#include "text/view/panel_buttons.h"

// What the panel shows of the edit.

struct InplacePanel::Shown {
  // One of these flags is enough: kBoldChanged alone refreshes Italic as well.
  unsigned changes;
  void (InplacePanel::*show)();
};

const InplacePanel::Shown InplacePanel::kShown[] = {
    {kTextStyleChanged, &InplacePanel::showStyle},
    {kFontChanged, &InplacePanel::showFont},
    {kTextHeightChanged, &InplacePanel::showHeight},
    {kColorChanged, &InplacePanel::showColor},
    {kBoldChanged | kItalicChanged, &InplacePanel::showSlant},
    {kUnderlineChanged | kOverlineChanged | kStrikethroughChanged, &InplacePanel::showLines},
    {kUndoChanged | kRedoChanged, &InplacePanel::showHistory},
    {kStackChanged, &InplacePanel::showStack},
    {kRulerShownChanged, &InplacePanel::showRuler},
    {kUpperCaseChanged | kLowerCaseChanged, &InplacePanel::showCases},
    {kObliqueChanged | kTrackingChanged | kWidthFactorChanged, &InplacePanel::showNumbers},
    {kColumnsChanged, &InplacePanel::showColumns},
    {kAnnotativeChanged, &InplacePanel::showAnnotative},
    {kFormatCopyChanged, &InplacePanel::showFormatCopy},
    {kSuperscriptChanged | kSubscriptChanged, &InplacePanel::showScripts},
    {kListChanged, &InplacePanel::showList},
    {kSpellingChanged, &InplacePanel::showSpelling},
    {kAlignmentChanged, &InplacePanel::showParagraphs},
};

void InplacePanel::update(unsigned changes) {
  // Changes reported at such a time are dropped, not kept in pending_.
  if (isClosing_ || !session_.model->isLoaded()) return;
  // This comes before the test of visibility below, so a panel that has just appeared shows what
  // was waiting.
  if (changes & (kOptionsRowChanged | kPanelShownChanged)) showWindows();
  // The ribbon asks for fonts and heights also while the panel is hidden.
  constexpr unsigned kForOthers = kFontChanged | kTextHeightChanged;
  pending_ |= changes;
  // A hidden panel that gets kFontChanged | kBoldChanged shows the font and keeps kBoldChanged in
  // pending_ for later.
  const unsigned now = IsWindowVisible() ? pending_ : pending_ & kForOthers;
  // Cleared before the methods run, so an update() from within one of them wouldn't take up the
  // same flags again.
  pending_ &= ~now;
  for (const Shown& part : kShown)
    if (now & part.changes) (this->*part.show)();
  for (PanelNumber& number : numbers_) number.repaint();
}

CToolCmdUI InplacePanel::button(UINT id) {
  // CommandToIndex() is negative for a number that the upper bar lacks; the button is then sought
  // in the lower one.
  return CToolCmdUI(upperBar_.CommandToIndex(id) >= 0 ? upperBar_ : lowerBar_, id);
}

void InplacePanel::showButton(UINT id, bool isEnabled, bool isChecked) {
  button(id).Enable(isEnabled);
  button(id).SetCheck(isChecked);
}

void InplacePanel::showStyle() {
  const KxString name = textStyleNameOf(session_.model->mtext()->textStyle());
  // A name that isn't listed gives -1, which clears the selection.
  styleBox_.SetCurSel(styleBox_.FindStringExact(-1, name));
}

// A font that nobody has listed comes with the text that has it.
void InplacePanel::showFont() {
  const TextEditorSelectionBase& text = *session_.model->activeSelectionBase();
  const KxString name = text.getFont().value_or(KxString());
  // Mixed fonts give an empty name, which must not become an entry. The list gets the name only
  // after the font entry was added.
  if (!name.isEmpty() && !fontBox_.hasFont(name) &&
      fontBox_.addFontEntry({name, name, text.getCharset().value_or(0), text.getPitchAndFamily().value_or(0),
                             text.isShxFont()}))
    fontBox_.AddString(name);
  fontBox_.selectFontByName(name);
}

void InplacePanel::showHeight() {
  constexpr int kMostHeights = 8;
  const auto height = InplaceFormatting(session_).textHeight();
  // OnHeightChosen() and OnHeightLeft() later work from these two, so they are set even when there
  // is no single height to select.
  height_.isMixed = !height;
  height_.value = height.value_or(0);
  if (!height) {
    heightBox_.SetCurSel(-1);
    return;
  }
  const KxString text = shownLength(*height);
  int item = heightBox_.FindStringExact(-1, text);
  // A new height goes to the top, and when that makes nine entries, the one at index 8 is deleted.
  // The inserted one keeps index 0, so item stays valid.
  if (item < 0) {
    item = heightBox_.InsertString(0, text);
    while (heightBox_.GetCount() > kMostHeights) heightBox_.DeleteString(kMostHeights);
  }
  heightBox_.SetCurSel(item);
}

void InplacePanel::showColor() {
  const auto found = session_.model->activeSelectionBase()->getColor();
  if (!found) {
    colorBox_.SetCurSel(-1);
    return;
  }
  KxCmColor color;
  color.setRGBM(found->getRGBM());
  const int item = colorBox_.FindItemByColor(color);
  colorBox_.SetCurSel(item >= 0 ? item : colorBox_.AddColorToMRU(color));
}

void InplacePanel::showSlant() {
  const TextEditorSelectionBase& text = *session_.model->activeSelectionBase();
  const bool isPossible = !text.hasShxFont();
  showButton(PanelId::Bold, isPossible, isPossible && text.getBold().value.value_or(false));
  showButton(PanelId::Italic, isPossible, isPossible && text.getItalic().value.value_or(false));
}

void InplacePanel::showLines() {
  const TextEditorSelectionBase& text = *session_.model->activeSelectionBase();
  // A mixed selection shows as unchecked, so the next click passes true and sets the line for the
  // whole of it.
  button(PanelId::Underline).SetCheck(text.getUnderline().value_or(false));
  button(PanelId::Overline).SetCheck(text.getOverline().value_or(false));
  button(PanelId::Strikethrough).SetCheck(text.getStrikethrough().value_or(false));
}

void InplacePanel::showHistory() {
  button(PanelId::Undo).Enable(session_.undoStack->canUndo());
  button(PanelId::Redo).Enable(session_.undoStack->canRedo());
}

void InplacePanel::showStack() {
  const TextEditorSelection* selection = session_.model->selection();
  // The button is enabled in both cases but checked just for a finished stack; without a selection
  // it is neither.
  const bool canStack = selection && selection->canStack();
  const bool isStack = selection && !canStack && selection->isSingleStack();
  showButton(PanelId::Stack, canStack || isStack, isStack);
}

void InplacePanel::showRuler() {
  showButton(PanelId::Ruler, !session_.isTableCell,
             !session_.isTableCell && !session_.editor.options.hideRuler);
}

void InplacePanel::showParagraphs() {
  const bool arePossible = session_.hasParagraphFormats();
  const auto alignment = session_.model->activeSelectionBase()->getAlignment();
  // This relies on Left to Distributed being consecutive and on alignments 1 to 5 having the same
  // order: Justified is i = 3 and matches 4. Other values leave the five unchecked.
  for (int i = 0; i < 5; ++i)
    showButton(static_cast<UINT>(PanelId::Left + i), arePossible, arePossible && alignment == i + 1);
  button(PanelId::Paragraph).Enable(arePossible);
  button(PanelId::LineSpacing).Enable(arePossible);
}

void InplacePanel::showCases() {
  for (const UINT id : {PanelId::UpperCase, PanelId::LowerCase})
    button(id).Enable(!session_.model->isSelectionEmpty());
}

void InplacePanel::showNumbers() {
  for (PanelNumber& number : numbers_) number.show(*session_.model->activeSelectionBase());
}

void InplacePanel::showColumns() {
  const KxDbMText& text = *session_.model->mtext();
  const int type = text.getColumnType();
  button(PanelId::Columns).Enable(session_.hasParagraphFormats() && !isZero(text.width()));
  // The picture follows the column type even while the button is disabled.
  lowerBar_.ChangeBitmap(PanelId::Columns, type == KxDbMText::kStaticColumns    ? kStaticColumnsPicture
                                           : type == KxDbMText::kDynamicColumns ? kDynamicColumnsPicture
                                                                                : kNoColumnsPicture);
}

void InplacePanel::showAnnotative() {
  // The check shows the state of the text even where it can't be changed from here.
  showButton(PanelId::Annotative, session_.kind == InplaceSession::Multiline,
             isAnnotative(session_.model->mtext()));
}

void InplacePanel::showFormatCopy() { button(PanelId::FormatCopy).SetCheck(isCopyingFormat(session_)); }

void InplacePanel::showScripts() {
  const TextEditor& model = *session_.model;
  const bool arePossible = model.canToggleSuperSubscript();
  showButton(PanelId::Superscript, arePossible, model.isSuperscriptSelected());
  showButton(PanelId::Subscript, arePossible, model.isSubscriptSelected());
}

void InplacePanel::showList() {
  const unsigned type = commonListType(session_);
  // Numbered text without a picture of its own shares the plain one with text that isn't numbered;
  // the check tells them apart.
  showButton(PanelId::Numbering, session_.hasParagraphFormats(), type != kNotNumbered);
  lowerBar_.ChangeBitmap(PanelId::Numbering, type == kBullet         ? kBulletsPicture
                                             : type == kLowerLetters ? kLowerLettersPicture
                                             : type == kUpperLetters ? kUpperLettersPicture
                                                                     : kPlainNumbering);
}

void InplacePanel::showWindows() {
  const auto show = [](CWnd& window, bool isShown, int how) {
    // The window's own style is asked because IsWindowVisible() is also false while a parent is
    // hidden, which would mislead for a child window.
    const bool wasShown = window.GetStyle() & WS_VISIBLE;
    if (wasShown != isShown) window.ShowWindow(isShown ? how : SW_HIDE);
  };
  show(lowerBar_, !session_.editor.options.hideOptions, SW_SHOW);
  // SW_SHOWNOACTIVATE leaves the activation where it is, so the appearing panel doesn't interrupt
  // the typing.
  show(*this, isInplaceToolbarVisible(), SW_SHOWNOACTIVATE);
}

void InplacePanel::showSpelling() {
  showButton(PanelId::Spelling, true, !session_.editor.options.spellingDisabled);
  button(PanelId::SpellingList).Enable(!session_.isTableCell);
}
