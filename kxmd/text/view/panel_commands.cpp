/*
 * Turns what happens to the panel's buttons, lists and number fields into changes of the edited
 * text. A typical handler reads the control, calls the editor or InplaceFormatting, and has
 * update() show what the text then holds. Moving the focus is part of the flow: giveFocusBack()
 * takes the focus from a field that is being typed in, and that field's handler takes or refuses
 * the entry before the button's own work begins. A refusal reaches finish() through acceptFlag_.
 */
#include "access/annotation.h"
#include "access/local_message.h"
#include "afx/menu.h"
#include "dialogs/control_text.h"
#include "kstx/message_box.h"
#include "kxcore/main_frame.h"
#include "text/editor/annotative.h"
#include "text/editor/command_numbers.h"
#include "text/editor/commands/context_menu.h"
#include "text/editor/commands/menu_state.h"
#include "text/editor/formatting.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/editor/spelling.h"
#include "text/editor/stacks.h"
#include "text/editor/text_style.h"
#include "text/model/text_styles.h"
#include "text/model/tolerance.h"
#include "text/view/error_words.h"
#include "text/view/input_session.h"
#include "text/view/panel.h"
#include "text/view/panel_buttons.h"
#include "win/dialog.h"
#include "win/drop_list.h"

// What the user does with the panel.

namespace {

// The range runs from 4003 to 5027 and so spans the colour list and the number fields too. Their
// notices carry a nonzero code, whereas a button's command carries zero, so they don't end up in
// OnButton().
constexpr UINT kFirstButton = PanelId::Bold, kLastButton = PanelId::Subscript;

constexpr struct {
  UINT button;
  unsigned command;  // of the editor
} kCommands[] = {
    {PanelId::Undo, TextCommand::KeyUndo},
    {PanelId::Redo, TextCommand::KeyRedo},
    {PanelId::Stack, TextCommand::ToggleStack},
    {PanelId::Ruler, TextCommand::ToggleRuler},
    {PanelId::Paragraph, TextCommand::EditParagraphs},
    {PanelId::Left, TextCommand::AlignLeft},
    {PanelId::Centre, TextCommand::AlignCentre},
    {PanelId::Right, TextCommand::AlignRight},
    {PanelId::Justified, TextCommand::AlignJustified},
    {PanelId::Distributed, TextCommand::AlignDistributed},
    {PanelId::Field, TextCommand::InsertField},
    {PanelId::UpperCase, TextCommand::UpperCase},
    {PanelId::LowerCase, TextCommand::LowerCase},
    {PanelId::Spelling, TextCommand::ToggleSpelling},
};

constexpr struct {
  UINT button;
  void (InplaceFormatting::*set)(bool on);
} kStyles[] = {
    {PanelId::Bold, &InplaceFormatting::setBold},
    {PanelId::Italic, &InplaceFormatting::setItalic},
    {PanelId::Strikethrough, &InplaceFormatting::setStrikethrough},
    {PanelId::Underline, &InplaceFormatting::setUnderline},
    {PanelId::Overline, &InplaceFormatting::setOverline},
};

// Drop-down buttons with a ready menu. SpellingList has no row because OnDropDown() builds its
// menu anew at each click.
const struct {
  int button;
  const InplaceMenu& menu;
} kMenus[] = {
    {PanelId::Columns, kColumnsMenu},         {PanelId::Attachment, kAttachmentMenu},
    {PanelId::LineSpacing, kLineSpacingMenu}, {PanelId::Numbering, kNumberingMenu},
    {PanelId::Symbol, kSymbolMenu},
};

}  // namespace

// The ranges depend on the order of the numbers in PanelId. Style, Font and Height share
// OnListClosed(), whereas Color has its own handler, which applies the colour first and then calls
// OnListClosed() itself.
BEGIN_MESSAGE_MAP(InplacePanel, FloatingToolbar)
ON_WM_KEYDOWN()
ON_WM_VSCROLL()
ON_MESSAGE(WM_MOUSEACTIVATE, &InplacePanel::OnMouseActivate)
ON_COMMAND(IDOK, &InplacePanel::OnOK)
ON_COMMAND_RANGE(kFirstButton, kLastButton, &InplacePanel::OnButton)
ON_NOTIFY(TBN_DROPDOWN, PanelId::Bar, &InplacePanel::OnDropDown)
ON_CONTROL(CBN_SELENDOK, PanelId::Style, &InplacePanel::OnStyle)
ON_CONTROL(CBN_SELENDOK, PanelId::Font, &InplacePanel::OnFont)
ON_CONTROL(CBN_SELENDOK, PanelId::Height, &InplacePanel::OnHeightChosen)
ON_CBN_KILLFOCUS(PanelId::Height, &InplacePanel::OnHeightLeft)
ON_CONTROL(CBN_DROPDOWN, PanelId::Color, &InplacePanel::OnColorsOpened)
ON_CONTROL(CBN_SELENDOK, PanelId::Color, &InplacePanel::OnColorChosen)
ON_CBN_CLOSEUP(PanelId::Color, &InplacePanel::OnColorsClosed)
ON_CONTROL_RANGE(CBN_SELENDCANCEL, PanelId::Style, PanelId::Color, &InplacePanel::OnListCancelled)
ON_CONTROL_RANGE(CBN_CLOSEUP, PanelId::Style, PanelId::Height, &InplacePanel::OnListClosed)
ON_CONTROL_RANGE(EN_KILLFOCUS, PanelId::ObliqueEdit, PanelId::WidthEdit, &InplacePanel::OnNumberLeft)
END_MESSAGE_MAP()

// The button changes at once, but what stands in a field goes first.
void InplacePanel::OnButton(UINT id) {
  // Read before the focus moves, because an entry taken from a field calls update(), which can set
  // the buttons back to the state of the text.
  const bool isChecked = upperBar_.IsButtonChecked(id) || lowerBar_.IsButtonChecked(id);
  if (id == PanelId::Ok) return finish();
  giveFocusBack();
  run(id, isChecked);
  update(kEverythingChanged);
  giveFocusBack();
}

// An entry that is refused keeps the edit open.
void InplacePanel::finish() {
  // giveFocusBack() can run the handler of the field that is left, and refuse() clears the flag in
  // there. It must therefore be set before and tested after.
  acceptFlag_ = true;
  giveFocusBack();
  if (acceptFlag_) session_.finishEdit(InplaceSession::kDone, true, true);
}

// isChecked is the state after the click: a click on an unchecked Bold passes true. The rows of
// kCommands get no state, and Annotative ignores it and inverts what the text itself says.
void InplacePanel::run(UINT button, bool isChecked) {
  for (const auto& known : kCommands)
    if (known.button == button) session_.onCommand(known.command);
  for (const auto& known : kStyles)
    if (known.button == button) (InplaceFormatting(session_).*known.set)(isChecked);
  if (button == PanelId::Superscript) toggleSuperscript(session_);
  if (button == PanelId::Subscript) toggleSubscript(session_);
  if (button == PanelId::FormatCopy) isChecked ? beginFormatCopy(session_) : endFormatCopy(session_);
  if (button == PanelId::Annotative) makeTextAnnotative(session_, !isAnnotative(session_.model->mtext()));
  if (button == PanelId::Options) showContextMenu(session_, belowButton(upperBar_, button), false);
}

void InplacePanel::OnDropDown(NMTOOLBAR* notice, LRESULT*) {
  giveFocusBack();
  const POINT at = belowButton(lowerBar_, static_cast<UINT>(notice->iItem));
  for (const auto& known : kMenus)
    if (known.button == notice->iItem) showMenu(session_, known.menu, at);
  if (InplaceErrorWords* words = errorWordsOf(&session_); words && notice->iItem == PanelId::SpellingList) {
    CMenu menu;
    menu.CreatePopupMenu();
    words->buildSpellingMenu(menu);
    menu.TrackPopupMenu(0, at.x, at.y, kxedGetKstxFrame());
  }
  giveFocusBack();
}

// Entries that the arrow keys only pass in an open list change nothing, nor does the present one.
void InplacePanel::OnStyle() {
  const KxString chosen = chosenText(styleBox_);
  if (!(chosen == textStyleNameOf(session_.model->mtext()->textStyle()))) setTextStyle(session_, chosen);
}

void InplacePanel::OnFont() {
  const KxFontEntry* font = fontBox_.findByListName(chosenText(fontBox_));
  // With several fonts selected there is no present one, so both comparisons fail and the chosen
  // font is set for the whole selection.
  const auto present = session_.model->activeSelectionBase()->getFont();
  if (!font || present == font->listName || present == font->fontName) return giveFocusBack();
  InplaceFormatting(session_).setFont(font->fontName);
  update(kFontChanged | kBoldChanged | kItalicChanged | kUndoChanged | kRedoChanged | kFormatCopyChanged);
}

// The height that is shown for text of several heights can be chosen for all of it.
void InplacePanel::OnHeightChosen() {
  // Choosing the height already shown skips the parsing and keeps the stored value as it is. For
  // another one a copy is parsed, so a refused entry doesn't touch height_.
  const KxString chosen = chosenText(heightBox_);
  LengthField listed = height_;
  if (height_.isMixed || !(chosen == shownLength(height_.value))) {
    // While CBN_SELENDOK is handled, the edit part can still hold the old text, so the chosen one
    // is written there before it is parsed.
    heightBox_.SetWindowText(chosen);
    if (!listed.take(upperBar_)) return refuse(messageText(32732, L"请提供正值。"));
  }
  setHeight(listed.value);
  giveFocusBack();
}

void InplacePanel::OnHeightLeft() {
  if (!height_.isUntouched(upperBar_)) {
    if (height_.take(upperBar_))
      setHeight(height_.value);
    else
      refuse(messageText(32732, L"请提供正值。"));
  }
  giveFocusBackUnlessUsed();
}

void InplacePanel::setHeight(double height) {
  InplaceFormatting(session_).setTextHeight(height);
  update(kTextHeightChanged);
}

void InplacePanel::refuse(const KxString& message) {
  // The fields go back to the values of the text before the message box moves the focus, so the
  // refused entry is no longer in them. The inner block ends the dialog scope before the focus
  // returns to where it was.
  update(kTextHeightChanged | kObliqueChanged | kTrackingChanged | kWidthFactorChanged);
  acceptFlag_ = false;
  const HWND next = ::GetFocus();
  {
    const InplaceDialogScope input(session_);
    KxUiMessageBox(message, nullptr, MB_ICONEXCLAMATION);
  }
  ::SetFocus(next);
}

void InplacePanel::OnColorsOpened() {
  colorPending_ = false;
  colorBox_.colorChosen = true;
}

void InplacePanel::OnColorsClosed() {
  KxCmColor color;
  // std::exchange comes first, so the flag is cleared even when no colour is applied. After a
  // choice that was given up, update() puts the list back to the colour of the text.
  if (std::exchange(colorPending_, false) && colorBox_.colorChosen && colorBox_.GetCurrentItemColor(color))
    InplaceFormatting(session_).setColor(color);
  update(kColorChanged);
  OnListClosed(PanelId::Color);
}

// The user may have closed it by going on to another control.
void InplacePanel::OnListClosed(UINT id) {
  // An editable list holds the focus in a child window, so its children count as the list itself.
  const HWND list = upperBar_.GetDlgItem(static_cast<int>(id))->m_hWnd, focus = ::GetFocus();
  if (focus == list || ::IsChild(list, focus))
    giveFocusBack();
  else
    giveFocusBackUnlessUsed();
}

void InplacePanel::setNumber(PanelNumber& number, double value) {
  // A mixed selection has no present value and takes the new one in any case. The field is shown
  // anew even when nothing changed, which brings the typed text into its usual form.
  const auto present = (session_.model->activeSelectionBase()->*number.kind.get)();
  if (!present || !isSame(*present, value)) (InplaceFormatting(session_).*number.kind.set)(value);
  number.show(*session_.model->activeSelectionBase());
}

void InplacePanel::OnNumberLeft(UINT id) {
  for (PanelNumber& number : numbers_) {
    if (!number.isFor(static_cast<int>(id)) || number.isUntouched()) continue;
    if (const auto typed = number.typed()) {
      setNumber(number, *typed);
      continue;
    }
    refuse(KxString().format(messageText(32733, L"请提供位于范围 %s 到 %s 中的值。"),
                             formatPanelValue(number.kind.least), formatPanelValue(number.kind.most)));
    ::PostMessageW(session_.drawingView, kEndMouseMessage, 0, 0);
    return giveFocusBack();
  }
  giveFocusBackUnlessUsed();
}

void InplacePanel::OnVScroll(UINT code, UINT, CScrollBar* bar) {
  // Up-down arrows report a new position as SB_THUMBPOSITION and then send SB_ENDSCROLL, which is
  // ignored. With the width arrows at 12, chosen() gives 12 / 10 = 1.2.
  if (code != SB_THUMBPOSITION || !bar) return;
  for (PanelNumber& number : numbers_)
    if (number.isFor(bar->GetDlgCtrlID())) setNumber(number, number.chosen());
  giveFocusBack();
}
