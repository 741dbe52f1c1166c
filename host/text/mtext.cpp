/*
 * Keeps the contents of a multiline text in step with its fields, its lines and the services of an
 * editor. The setters of contents first ask for the change, then exchange the fields and only then
 * lay the text out, because a layout reads contents(), which prefers the values of a field to
 * contents_. Fields that were replaced are dropped last. Rotation is worked out from the normal
 * and the direction, and columns without a height of their own count as 0.
 */
#include "kxdb/mtext.h"

#include <cmath>

#include "host/kxdb/drawings.h"
#include "host/kxdb/fields/text_field.h"
#include "host/text/escaped_text.h"
#include "host/text/mtext_state.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

// A backslash goes before backslashes and braces, so that a value such as a{b becomes a\{b and
// stays text. Control characters turn into spaces, since a line feed would otherwise begin a new
// paragraph.
std::wstring escapedForContents(std::wstring_view text) {
  std::wstring escaped;
  for (const wchar_t c : text) {
    if (c == L'\\' || c == L'{' || c == L'}') escaped += L'\\';
    escaped += c < L' ' ? L' ' : c;
  }
  return escaped;
}

const wchar_t* const KxDbMText::paragraphBreak = L"\\P";

KxDbMText::KxDbMText() : state_(std::make_unique<MTextState>()) {}
KxDbMText::~KxDbMText() = default;

KxString KxDbMText::contents() const {
  const KxDbField* field = textFieldOf(*this);
  return field ? withFieldValues(*field, escapedForContents) : contents_;
}

Kstx::ErrorStatus KxDbMText::contents(KxString& text) const {
  text = contents();
  return Kstx::eOk;
}

Kstx::ErrorStatus KxDbMText::setContents(const KxString& text) {
  const Kstx::ErrorStatus status = change(contents_, text);
  if (status != Kstx::eOk) return status;
  const KxDbObjectId fields = exchangeTextField(*this, {});
  if (state_->services()) state_->layOut(*this);
  dropFields({fields});
  return status;
}

Kstx::ErrorStatus KxDbMText::setContents(const KxString& text, const KxArray<KxDbField*>& fields) {
  const Kstx::ErrorStatus status = beginChange();
  if (status != Kstx::eOk) {
    closeFields(fields);
    return status;
  }
  const KxArray<KxDbObjectId> earlier = setTextFields(*this, text, fields);
  contents_ = contents();  // for a copy without the fields
  if (state_->services()) state_->layOut(*this);
  dropFields(earlier);
  return status;
}

// False can also mean that only the lines were left as they are: by then the contents and the code
// of the field are already changed.
bool KxDbMText::updateContents(const KxString& text) {
  if (change(contents_, text) != Kstx::eOk) return false;
  KxDbObjectId id;
  if (getField(L"TEXT", id) == Kstx::eOk)
    if (const KxDbObjectPointer<KxDbField> field(id, KxDb::kForWrite); field)
      field->setFieldCode(text, KxDbField::kFieldCode | KxDbField::kTextField);
  contents_ = contents();
  // Nobody sees the lines before the next key changes them again.
  if (state_->services() && state_->services()->consumePendingKey()) return false;
  state_->layOut(*this);
  return true;
}

Kstx::ErrorStatus ObjectAccess::setContents(KxDbMText& text, const KxString& contents) {
  return text.contents_ == contents ? Kstx::eOk : text.change(text.contents_, contents);
}

double KxDbMText::rotation() const {
  const KxGeVector3d zero = normal_.perpVector();
  // The first argument is the sine and the second the cosine, both times the lengths of zero and
  // direction_, which atan2 cancels. The normal must have length 1, as it is in just one of them.
  return std::atan2(normal_.normal().dotProduct(zero.crossProduct(direction_)), zero.dotProduct(direction_));
}

Kstx::ErrorStatus KxDbMText::setRotation(double angle) {
  return setDirection(KxGeMatrix3d::rotation(angle, normal_) * normal_.perpVector());
}

double KxDbMText::getColumnHeight(int column) const {
  return column >= 0 && column < columnHeights_.length() ? columnHeights_[column] : 0;
}

Kstx::ErrorStatus KxDbMText::setColumnHeight(int column, double height) {
  if (column < 0) return Kstx::eOutOfRange;
  // Columns in between get 0: with a single height h, setting column 3 to 5 gives h, 0, 0, 5.
  KxArray<double> heights = columnHeights_;
  while (heights.length() <= column) heights.append(0);
  heights[column] = height;
  return change(columnHeights_, heights);
}

Kstx::ErrorStatus KxDbMText::setColumnsOf(const KxDbMText& other) {
  setColumnType(other.getColumnType());
  setColumnCount(other.getColumnCount());
  setColumnWidth(other.getColumnWidth());
  setColumnGutterWidth(other.getColumnGutterWidth());
  setColumnAutoHeight(other.getColumnAutoHeight());
  return change(columnHeights_, other.columnHeights_);
}

void KxDbMText::setTextEditorServices(KxDbTextEditorServices* services) { state_->setServices(services); }
void KxDbMText::setStaysOnOneLine(bool stays) { state_->setStaysOnOneLine(stays); }

void kxdbPrepareCellText(KxDbMText&) { Machine::current().calls.add(L"kxdbPrepareCellText"); }
