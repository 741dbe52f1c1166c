/*
 * Reads and sets the character formats of the edited text. Getters mostly ask typingAttributes and
 * replace a missing value by a default, so the host can't tell "no edit" from "no value". Most
 * setters need a formatted session and silently do nothing in a single line text; strikethrough,
 * underline and overline work there too. The lists of fonts and heights come from the editor's
 * panel and are empty without it.
 */
#include "access/annotation.h"
#include "dialogs/length_field.h"
#include "text/commands/service/editor_service.h"
#include "text/editor/annotative.h"
#include "text/editor/commands/commands.h"
#include "text/editor/formatting.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/editor/text_style.h"
#include "text/model/text_styles.h"
#include "text/view/panel.h"

// How the selected characters look, or those that are typed next.

namespace {

using Text = TextEditorSelectionBase;

// The index of a charset is its distance from the first command, so the commands between these two
// have to stay consecutive and in the order the host expects.
constexpr unsigned kFirstCharset = TextCommand::CharsetCentralEuropean,
                   kLastCharset = TextCommand::CharsetThai;

// Falls back to otherwise in two cases: there are no attributes, or the getter has no value to
// give.
template <typename Value>
Value valueOf(const Text* text, std::optional<Value> (Text::*get)() const, Value otherwise) {
  return text ? (text->*get)().value_or(otherwise) : otherwise;
}

// SHX fonts count as neither bold nor italic, whatever the attributes say, which agrees with
// canBold().
bool hasStyle(const Text* text, TextEditorStyleState (Text::*get)() const) {
  return text && !text->hasShxFont() && (text->*get)().value.value_or(false);
}

}  // namespace

// Without an edit, style keeps what the caller put in.
void KxTextEditorService::getTextStyle(KxDbObjectId& style) const {
  if (const InplaceSession* edit = session()) style = edit->model->mtext()->textStyle();
}
// The editor's function of the same name works with style names, hence the way back from the id.
void KxTextEditorService::setTextStyle(const KxDbObjectId& style) {
  if (InplaceSession* edit = formattedSession()) ::setTextStyle(*edit, textStyleNameOf(style));
}

bool KxTextEditorService::isTextAnnotative() const {
  const InplaceSession* edit = session();
  return edit && ::isAnnotative(edit->model->mtext());
}
void KxTextEditorService::setAnnotative(bool on) {
  InplaceSession* edit = session();
  // Stricter than formattedSession(): only the Multiline kind can change this, not every kind
  // other than SingleLine.
  if (edit && edit->kind == InplaceSession::Multiline) makeTextAnnotative(*edit, on);
}

KxString KxTextEditorService::getTextHeightText() const {
  InplaceSession* edit = session();
  // An edit without a definite height shows the length 0, whereas no edit gives an empty string.
  return edit ? shownLength(InplaceFormatting(*edit).textHeight().value_or(0)) : KxString();
}
void KxTextEditorService::setTextHeight(double height) {
  if (InplaceSession* edit = formattedSession()) InplaceFormatting(*edit).setTextHeight(height);
}
KxArray<KxString> KxTextEditorService::getRecentTextHeights(int& count) const {
  const InplaceSession* edit = session();
  // Leaves count untouched on this path.
  if (!edit || !edit->panel) return KxArray<KxString>();
  KxArray<KxString> heights = edit->panel->heightList();
  count = heights.length();
  return heights;
}

bool KxTextEditorService::isMatchFormatOn() const { return session() && isCopyingFormat(*session()); }
void KxTextEditorService::setMatchFormat(bool on) {
  InplaceSession* edit = formattedSession();
  if (!edit) return;
  // Both calls act on the session's copying state, which isMatchFormatOn() reads back.
  on ? beginFormatCopy(*edit) : endFormatCopy(*edit);
}

// Needs attributes as well as a font that isn't SHX, so it is false while no text is edited.
bool KxTextEditorService::canBold() const { return typingAttributes() && !typingAttributes()->hasShxFont(); }
bool KxTextEditorService::isBold() const { return hasStyle(typingAttributes(), &Text::getBold); }
void KxTextEditorService::setBold(bool on) {
  if (InplaceSession* edit = formattedSession()) InplaceFormatting(*edit).setBold(on);
}
bool KxTextEditorService::isItalic() const { return hasStyle(typingAttributes(), &Text::getItalic); }
void KxTextEditorService::setItalic(bool on) {
  if (InplaceSession* edit = formattedSession()) InplaceFormatting(*edit).setItalic(on);
}

bool KxTextEditorService::isStrikethrough() const {
  return valueOf(typingAttributes(), &Text::getStrikethrough, false);
}
// Uses session(), not formattedSession(), because single line texts can have this line as well as
// those under and over them.
void KxTextEditorService::setStrikethrough(bool on) {
  if (InplaceSession* edit = session()) InplaceFormatting(*edit).setStrikethrough(on);
}
bool KxTextEditorService::isUnderline() const {
  return valueOf(typingAttributes(), &Text::getUnderline, false);
}
void KxTextEditorService::setUnderline(bool on) {
  if (InplaceSession* edit = session()) InplaceFormatting(*edit).setUnderline(on);
}
bool KxTextEditorService::isOverline() const {
  return valueOf(typingAttributes(), &Text::getOverline, false);
}
void KxTextEditorService::setOverline(bool on) {
  if (InplaceSession* edit = session()) InplaceFormatting(*edit).setOverline(on);
}

IKxTextEditorService::Font KxTextEditorService::getFont() const {
  const InplaceSession* edit = session();
  // The panel is required because it turns the font name into a list entry. A name that it doesn't
  // know ends in an empty Font.
  const auto name = edit && edit->panel ? typingAttributes()->getFont() : std::nullopt;
  const KxFontEntry* font = name ? edit->panel->lookupFont(*name) : nullptr;
  // The second member is true for fonts that aren't SHX.
  return font ? Font{font->listName, !font->isShxFont} : Font();
}
void KxTextEditorService::setFont(const KxString& name) {
  if (InplaceSession* edit = formattedSession()) InplaceFormatting(*edit).setFont(name);
}
KxArray<KxString> KxTextEditorService::getFontNames() const {
  const InplaceSession* edit = session();
  return edit && edit->panel ? edit->panel->fontList() : KxArray<KxString>();
}

KxCmColor KxTextEditorService::getColor() const {
  KxCmColor color;
  const auto found = typingAttributes() ? typingAttributes()->getColor() : std::nullopt;
  // Without a definite colour the result stays as KxCmColor constructs it.
  if (found) color.setRGBM(found->getRGBM());
  return color;
}
void KxTextEditorService::setColor(const KxCmColor& color) {
  if (InplaceSession* edit = formattedSession()) InplaceFormatting(*edit).setColor(color);
}

double KxTextEditorService::getObliqueAngle() const {
  return valueOf(typingAttributes(), &Text::getOblique, 0.0);
}
void KxTextEditorService::setObliqueAngle(double degrees) {
  if (InplaceSession* edit = formattedSession()) InplaceFormatting(*edit).setObliqueAngle(degrees);
}
// The neutral factor is 1, not 0, here and for the width.
double KxTextEditorService::getTracking() const {
  return valueOf(typingAttributes(), &Text::getTracking, 1.0);
}
void KxTextEditorService::setTracking(double factor) {
  if (InplaceSession* edit = formattedSession()) InplaceFormatting(*edit).setTracking(factor);
}
double KxTextEditorService::getWidthFactor() const {
  return valueOf(typingAttributes(), &Text::getWidthFactor, 1.0);
}
void KxTextEditorService::setWidthFactor(double factor) {
  if (InplaceSession* edit = formattedSession()) InplaceFormatting(*edit).setWidthFactor(factor);
}

int KxTextEditorService::getCharsetIndex() const {
  const auto charset = typingAttributes() ? typingAttributes()->getCharset() : std::nullopt;
  // Walks the charset commands until one stands for the charset found. The second command, for
  // instance, gives index 1. A charset that is missing or not among them gives 0, the same as the
  // first one.
  for (unsigned id = kFirstCharset; charset && id <= kLastCharset; ++id)
    if (InplaceCommands::charsetOfCommand(id) == *charset) return static_cast<int>(id - kFirstCharset);
  return 0;
}
void KxTextEditorService::setCharsetIndex(int index) {
  const int most = kLastCharset - kFirstCharset;
  // The last index is included: with most at 8, for example, 0 to 8 would pass. The session is
  // checked here because command() would also reach a single line text.
  if (index >= 0 && index <= most && formattedSession())
    command(kFirstCharset + static_cast<unsigned>(index));
}
