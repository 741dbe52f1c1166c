/*
 * Moves and lists multiline text. A transform changes the facing, the attachment and all the sizes
 * along with the location, so that the text stays readable and keeps its place.
 */
#include "kxdb/mtext.h"

#include "host/kxdb/entities/facing.h"
#include "host/kxdb/entities/listing.h"
#include "host/kxdb/fields/text_field.h"
#include "host/kxdb/file/member_walk.h"
#include "kxcore/print.h"

KXDB_DEFINE(KxDbMText, KxDbEntity, L"MTEXT", KXDB_MTEXT_MEMBERS)

Kstx::ErrorStatus KxDbMText::transformBy(const KxGeMatrix3d& transform) {
  // Text has a single height and can't be stretched or skewed. This is checked before any member
  // is set, so a refusal leaves the text as it was.
  if (!transform.isUniScaledOrtho()) return Kstx::eCannotScaleNonUniformly;
  const TextFacing facing = transformedText(transform, normal(), direction());
  setNormal(facing.normal);
  setDirection(facing.direction);
  // Attachments 1 to 9 run row by row from the top left. When the text is turned upward, row 0
  // becomes row 2, so 1 (top left) becomes 2 * 3 + 0 + 1 = 7 (bottom left), and the text covers
  // the same area as before.
  const int row = (attachment() - 1) / 3, column = (attachment() - 1) % 3;
  setAttachment((facing.turnsUpward ? 2 - row : row) * 3 + (facing.turnsAcross ? 2 - column : column) + 1);
  const double scale = transform.scale();
  setTextHeight(textHeight() * scale);
  setWidth(width() * scale);
  setHeight(height() * scale);
  setColumnWidth(getColumnWidth() * scale);
  setColumnGutterWidth(getColumnGutterWidth() * scale);
  // Only columns with a height of their own are scaled; a height of 0 is left alone.
  for (int i = 0; i < getColumnCount(); ++i)
    if (const double own = getColumnHeight(i); own > 0) setColumnHeight(i, own * scale);
  return setLocation(transform * location());
}

namespace {

const wchar_t* nameOfAttachment(int attachment) {
  constexpr const wchar_t* kNames[] = {L"top left",    L"top centre",    L"top right",
                                       L"middle left", L"middle centre", L"middle right",
                                       L"bottom left", L"bottom centre", L"bottom right"};
  return attachment >= 1 && attachment <= 9 ? kNames[attachment - 1] : L"?";
}

}  // namespace

void KxDbMText::list() const {
  KxDbEntity::list();
  listPoint(L"location", location());
  const KxDbField* field = textFieldOf(*this);
  kxutPrintf(L"  text height %s\n  rotation %s\n  justification %s\n  contents: %s\n",
             shownLength(textHeight()), shownDirection(direction()), nameOfAttachment(attachment()),
             field ? withFieldValues(*field, fieldValueInContents) : contents());
}
