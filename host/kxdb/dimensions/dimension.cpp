/*
 * Supplies what dimensions of different kinds share: saving and reading, values that may come from
 * the style, the text, and moving of points. A value getter looks at the dimension's own value
 * first and then at the style, so callers needn't ask the style themselves. The text is built from
 * measurement(), which comes from the particular kind, together with the factor and decimals those
 * getters return. Work on points goes through visitPoints, and its order gives each stretch point
 * its number.
 */
#include "kxdb/dimension.h"

#include "host/kxdb/dimensions/following.h"
#include "host/kxdb/dimensions/style.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/entities/listing.h"
#include "host/kxdb/extended_data.h"
#include "host/kxdb/file/member_walk.h"
#include "kxcore/print.h"
#include "kxcore/units.h"
#include "kxdb/annotation.h"
#include "kxdb/block.h"
#include "kxdb/database.h"

static auto membersOf(const KxDbDimensionData*) {
  return std::tuple(&KxDbDimensionData::chordPoint, &KxDbDimensionData::farChordPoint,
                    &KxDbDimensionData::textPosition, &KxDbDimensionData::isUsingDefaultTextPosition,
                    &KxDbDimensionData::overrideCenter, &KxDbDimensionData::jogPoint);
}

KXRX_DEFINE_ABSTRACT(KxDbDimension, KxDbEntity)

void KxDbDimension::writeMembers(KxDbDwgFiler& filer) const {
  // The base class comes first, then the class marker, then the members. readMembers has to take
  // them in this same order.
  KxDbEntity::writeMembers(filer);
  filer.writeClass(KxDbDimension::desc());
  KXDB_DIMENSION_MEMBERS(KXDB_WRITE_MEMBER, KXDB_WRITE_MEMBER)
}

void KxDbDimension::readMembers(KxDbDwgFiler& filer) {
  KxDbEntity::readMembers(filer);
  filer.readClass(KxDbDimension::desc());
  KXDB_DIMENSION_MEMBERS(KXDB_READ_MEMBER, KXDB_READ_MEMBER)
  if (earlierExtendedData_.isEmpty()) return;
  // Handed over only after the members have been read, then emptied, so that a later read doesn't
  // apply the same data again.
  takeExtendedData(earlierExtendedData_);
  earlierExtendedData_.removeAll();
}

// Null when the style id leads to no live record, so callers have to test it.
const KxDbDimStyleTableRecord* styleOf(const KxDbDimension& dimension) {
  return liveObject<KxDbDimStyleTableRecord>(dimension.dimensionStyle());
}

// When the style is gone, a newly made record supplies the value, so the result is that of a
// default style.
double styleValue(const KxDbDimension& dimension, double (KxDbDimStyleTableRecord::*value)() const) {
  const auto* style = styleOf(dimension);
  return style ? (style->*value)() : (KxDbDimStyleTableRecord().*value)();
}

// An annotative dimension uses the inverse of a scale's factor: 0.02 gives 50. The current scale
// counts when the dimension has it or has no scales of its own. Otherwise its first own scale is
// looked up by name, and 1 is left if the list has none of that name. Without annotation a
// dimscale of 0 also becomes 1.
double drawnScale(const KxDbDimension& dimension) {
  if (!dimension.isAnnotative()) return dimension.dimscale() > 0 ? dimension.dimscale() : 1;
  const KxArray<KxString> own = dimension.annotationScales();
  const auto current = kxdbCurrentAnnotationScale(dimension.database());
  if (own.isEmpty() || (current && own.contains(current->name))) return current ? 1 / current->factor : 1;
  for (const KxDbAnnotationScale& scale : kxdbAnnotationScales())
    if (scale.name == own[0]) return 1 / scale.factor;
  return 1;
}

Kstx::ErrorStatus KxDbDimension::setTextPosition(const KxGePoint3d& position) {
  // The flag goes first. If that change is refused, the position stays as it was.
  const Kstx::ErrorStatus status = change(isUsingDefaultTextPosition_, false);
  return status == Kstx::eOk ? change(textPosition_, position) : status;
}
// Leaves the stored position alone, and only the flag says that it isn't in use.
Kstx::ErrorStatus KxDbDimension::useDefaultTextPosition() {
  return change(isUsingDefaultTextPosition_, true);
}

// Falls back in three steps: own text style, that of the dimension style, that of the drawing.
// Outside a drawing the last step gives a null id.
KxDbObjectId KxDbDimension::dimtxsty() const {
  const auto* style = styleOf(*this);
  if (!ownDimtxsty_.isNull()) return ownDimtxsty_;
  if (style && !style->dimtxsty().isNull()) return style->dimtxsty();
  return database() ? database()->textstyle() : KxDbObjectId();
}
Kstx::ErrorStatus KxDbDimension::setDimtxsty(KxDbObjectId style) { return change(ownDimtxsty_, style); }
double KxDbDimension::dimtxt() const {
  // A negative own value means that the style decides: own -1 with 2.5 in the style gives 2.5.
  // Zero is a value of its own. The getters for sizes and offsets below follow the same rule, so
  // setting a negative value returns to the style.
  return ownDimtxt_ < 0 ? styleValue(*this, &KxDbDimStyleTableRecord::dimtxt) : ownDimtxt_;
}
Kstx::ErrorStatus KxDbDimension::setDimtxt(double height) { return change(ownDimtxt_, height); }
double KxDbDimension::dimasz() const {
  return ownDimasz_ < 0 ? styleValue(*this, &KxDbDimStyleTableRecord::dimasz) : ownDimasz_;
}
Kstx::ErrorStatus KxDbDimension::setDimasz(double size) { return change(ownDimasz_, size); }
double KxDbDimension::dimexo() const {
  return ownDimexo_ < 0 ? styleValue(*this, &KxDbDimStyleTableRecord::dimexo) : ownDimexo_;
}
Kstx::ErrorStatus KxDbDimension::setDimexo(double offset) { return change(ownDimexo_, offset); }
double KxDbDimension::dimexe() const {
  return ownDimexe_ < 0 ? styleValue(*this, &KxDbDimStyleTableRecord::dimexe) : ownDimexe_;
}
Kstx::ErrorStatus KxDbDimension::setDimexe(double length) { return change(ownDimexe_, length); }
// Without a style as many as the drawing shows anywhere.
int KxDbDimension::dimdec() const {
  const auto* style = styleOf(*this);
  // With own -1 and 4 in the style the result is 4. Without a style the negative number itself is
  // returned, and callers must be ready for it.
  return ownDimdec_ < 0 && style ? style->dimdec() : ownDimdec_;
}
Kstx::ErrorStatus KxDbDimension::setDimdec(int decimals) { return change(ownDimdec_, decimals); }
double KxDbDimension::dimscale() const {
  // Zero marks an annotative dimension, whatever it or its style has stored. drawnScale therefore
  // asks isAnnotative before it uses this value.
  if (isAnnotative()) return 0;
  return ownDimscale_ < 0 ? styleValue(*this, &KxDbDimStyleTableRecord::dimscale) : ownDimscale_;
}
Kstx::ErrorStatus KxDbDimension::setDimscale(double scale) { return change(ownDimscale_, scale); }
double KxDbDimension::dimlfac() const {
  // A flag tells whether there is an own factor, because here a negative number has a meaning and
  // can't stand for "not set".
  return hasOwnDimlfac_ ? ownDimlfac_ : styleValue(*this, &KxDbDimStyleTableRecord::dimlfac);
}
Kstx::ErrorStatus KxDbDimension::setDimlfac(double factor) {
  const Kstx::ErrorStatus status = change(hasOwnDimlfac_, true);
  return status == Kstx::eOk ? change(ownDimlfac_, factor) : status;
}

// Also of a layout that isn't the current one: its dimensions change with the model.
static bool isOnPaper(const KxDbDimension& dimension) {
  const auto* space = liveObject<KxDbBlockTableRecord>(dimension.ownerId());
  // The record of an ordinary block has no layout, so a dimension inside a block doesn't count as
  // on paper.
  return space && !space->getLayoutId().isNull() && space->objectId() != space->database()->modelSpaceId();
}

// A negative factor holds on paper only: -2 gives 2 there and 1 elsewhere. Zero and positive
// factors hold everywhere.
double shownFactor(const KxDbDimension& dimension) {
  const double factor = dimension.dimlfac();
  return factor >= 0 ? factor : isOnPaper(dimension) ? -factor : 1;
}

KxString KxDbDimension::measurementText() const {
  KxString text;
  // The factor is applied before rounding: 12.5 with a factor of 2 is written as 25, with the
  // decimals of dimdec.
  kxdbRToS3(measurement() * shownFactor(*this), -1, dimdec(), text);
  return text;
}

// Only the first <> gives way to the measurement, so "<> typ" becomes "25 typ" when 25 is
// measured. Text without it is shown as it stands, and empty text means the measurement alone.
KxString KxDbDimension::shownText() const {
  constexpr std::wstring_view kMeasured = L"<>";
  std::wstring text(dimensionText().view());
  if (text.empty()) return measurementText();
  const std::size_t place = text.find(kMeasured);
  if (place != std::wstring::npos) text.replace(place, kMeasured.size(), measurementText().view());
  return text;
}

void KxDbDimension::visitConstPoints(
    const std::function<void(const wchar_t* member, const KxGePoint3d& point)>& visit) const {
  // The cast lets one list of points serve both uses. The callback receives constant points, so it
  // can't change the dimension through them.
  const_cast<KxDbDimension*>(this)->visitPoints(visit);
}

Kstx::ErrorStatus KxDbDimension::transformBy(const KxGeMatrix3d& transform) {
  // Refused before anything has changed, since a circle or right angle wouldn't keep its form.
  if (!transform.isUniScaledOrtho()) return Kstx::eCannotScaleNonUniformly;
  const Kstx::ErrorStatus status = setNormal((transform * normal()).normal());
  if (status != Kstx::eOk) return status;
  visitPoints([&](const wchar_t*, KxGePoint3d& point) { point = transform * point; });
  // The text position and the points kept for single scales are moved here by hand. A point left
  // out would stay behind when the dimension moves.
  textPosition_ = transform * textPosition_;
  for (KxDbDimensionData& data : contextData_)
    for (KxGePoint3d* point :
         {&data.chordPoint, &data.farChordPoint, &data.textPosition, &data.overrideCenter, &data.jogPoint})
      *point = transform * *point;
  return status;
}

KxArray<KxGePoint3d> KxDbDimension::getStretchPoints() const {
  KxArray<KxGePoint3d> points;
  visitConstPoints([&](const wchar_t*, const KxGePoint3d& point) { points.append(point); });
  return points;
}

// Numbers the points as getStretchPoints does. No change is begun when there is nothing to move.
Kstx::ErrorStatus KxDbDimension::moveStretchPointsAt(const KxArray<int>& indices,
                                                     const KxGeVector3d& offset) {
  if (indices.isEmpty()) return Kstx::eOk;
  const Kstx::ErrorStatus status = beginChange();
  int index = 0;
  if (status == Kstx::eOk)
    visitPoints([&](const wchar_t*, KxGePoint3d& point) {
      // The count must go on for points that aren't chosen too. An index given twice still moves
      // its point once.
      if (indices.contains(index++)) point = point + offset;
    });
  return status;
}

void KxDbDimension::list() const {
  static const std::map<std::wstring_view, const wchar_t*> kNames{{L"xLine1Point", L"first point"},
                                                                  {L"xLine2Point", L"second point"},
                                                                  {L"dimLinePoint", L"dimension line"},
                                                                  {L"origin", L"origin"},
                                                                  {L"definingPoint", L"feature"},
                                                                  {L"leaderEndPoint", L"leader end"},
                                                                  {L"center", L"center point"},
                                                                  {L"chordPoint", L"chord point"},
                                                                  {L"farChordPoint", L"far point"},
                                                                  {L"overrideCenter", L"shown center"},
                                                                  {L"jogPoint", L"jog"},
                                                                  {L"centerPoint", L"center point"},
                                                                  {L"arcPoint", L"arc point"},
                                                                  {L"xLine1Start", L"first line from"},
                                                                  {L"xLine1End", L"first line to"},
                                                                  {L"xLine2Start", L"second line from"},
                                                                  {L"xLine2End", L"second line to"},
                                                                  {L"leader1Point", L"first leader"},
                                                                  {L"leader2Point", L"second leader"}};
  KxDbEntity::list();
  // The lookup throws for a name that isn't in the table, so a new point member needs an entry
  // there as well.
  visitConstPoints(
      [](const wchar_t* member, const KxGePoint3d& point) { listPoint(kNames.at(member), point); });
  listPoint(L"text position", textPosition());
  kxutPrintf(L"  measured value %s\n", measurementText());
  if (!dimensionText().isEmpty()) kxutPrintf(L"  text: %s\n", shownText());
  listFollowing(*this);
}
