/*
 * Lists the properties of texts, attributes, dimensions and leaders. Modes that are kept as
 * numbers get lists of words, and the order of those lists must agree with the numbers that the
 * getters return. Dimensions of length and of angle share the name Measurement, but differ in type
 * and in how the value is found.
 */
#include <algorithm>

#include "host/kxdb/dimensions/style.h"
#include "host/kxdb/properties/reading.h"
#include "kxdb/angular_dimensions.h"
#include "kxdb/attribute.h"
#include "kxdb/dimension.h"
#include "kxdb/leader.h"
#include "kxdb/mtext.h"

namespace {

using P = ObjectProperty;

const KxDbText& line(const KxDbObject& object) { return static_cast<const KxDbText&>(object); }

// From the baseline up, with those that span two points behind them.
KxValue alignment(const KxDbObject& object) {
  // The index of Aligned in kAlignments, after four rows of three.
  constexpr int kSpanning = 12;
  const KxDbText& text = line(object);
  const int horizontal = text.horizontalMode();
  // Spanning modes count on from 12, and whatever lies more than two past kAligned is taken as
  // Fit. The others make a grid: vertical mode 2 and horizontal mode 1 give 2 * 3 + 1 = 7, Middle
  // center. The limits keep odd modes inside the list.
  return horizontal >= KxDbText::kAligned
             ? kSpanning + std::min(horizontal - KxDbText::kAligned, 2)
             : std::clamp(text.verticalMode(), 0, 3) * 3 + std::max(horizontal, 0);
}

// The text is put into a string that the caller provides, so read cannot be used for it.
KxValue plainText(const KxDbObject& object) {
  KxString plain;
  static_cast<const KxDbMText&>(object).text(plain);
  return plain;
}

// As the dimension shows it.
KxValue measuredLength(const KxDbObject& object) {
  const auto& dimension = static_cast<const KxDbDimension&>(object);
  // A measurement of 2.5 with a factor of 10 is given as 25.
  return dimension.measurement() * shownFactor(dimension);
}

// An angle is not scaled, so the plain measurement is read, and as a turn. Because the name is the
// same, this takes the place of the length that an ancestor lists, and does not stand beside it.
const ObjectProperty kMeasuredAngle{L"Measurement", L"Measurement", P::kTurn,
                                    read<&KxDbDimension::measurement>};

// Indexed by what alignment returns: three each for baseline, bottom, middle and top, then the
// three that span two points. A change of order here needs the same change there.
const std::vector<const wchar_t*> kAlignments{
    L"Left",         L"Center",      L"Right",         L"Bottom left",  L"Bottom center",
    L"Bottom right", L"Middle left", L"Middle center", L"Middle right", L"Top left",
    L"Top center",   L"Top right",   L"Aligned",       L"Middle",       L"Fit"};
// Attachments start at 1, which their row states as its first choice: 5 leads to index 4, Middle
// center.
const std::vector<const wchar_t*> kAttachments{L"Top left",    L"Top center",    L"Top right",
                                               L"Middle left", L"Middle center", L"Middle right",
                                               L"Bottom left", L"Bottom center", L"Bottom right"};

}  // namespace

const std::vector<ClassProperties>& textProperties() {
  // The rows copy the constants above, so the first call has to come after those are built, not
  // from the start of a static object in another file. The line spacing styles count from 1 too: 1
  // is At least, 2 is Exactly. Attributes list just their tag and what else they add; the
  // properties of their ancestors are collected by propertiesOf.
  static const std::vector<ClassProperties> table{
      {KxDbText::desc,
       {{L"TextString", L"Contents", P::kText, read<&KxDbText::textString>},
        {L"StyleName", L"Style", P::kText, read<&KxDbText::textStyle>},
        {L"Alignment", L"Justify", P::kChoice, alignment, kAlignments},
        {L"Height", L"Height", P::kReal, read<&KxDbText::height>},
        {L"Rotation", L"Rotation", P::kDirection, read<&KxDbText::rotation>},
        {L"ScaleFactor", L"Width factor", P::kReal, read<&KxDbText::widthFactor>},
        {L"ObliqueAngle", L"Obliquing", P::kTurn, read<&KxDbText::oblique>},
        {L"InsertionPoint", L"Position", P::kPoint, read<&KxDbText::position>},
        {L"UpsideDown", L"Upside down", P::kSwitch, read<&KxDbText::isMirroredInY>},
        {L"Backward", L"Backward", P::kSwitch, read<&KxDbText::isMirroredInX>},
        {L"Thickness", L"Thickness", P::kReal, read<&KxDbText::thickness>}}},
      {KxDbAttribute::desc,
       {{L"TagString", L"Tag", P::kText, read<&KxDbAttribute::tag>},
        {L"Invisible", L"Invisible", P::kSwitch, read<&KxDbAttribute::isInvisible>}}},
      {KxDbAttributeDefinition::desc,
       {{L"TagString", L"Tag", P::kText, read<&KxDbAttributeDefinition::tag>},
        {L"PromptString", L"Prompt", P::kText, read<&KxDbAttributeDefinition::prompt>}}},
      {KxDbMText::desc,
       {{L"TextString", L"Contents", P::kText, plainText},
        {L"StyleName", L"Style", P::kText, read<&KxDbMText::textStyle>},
        {L"AttachmentPoint", L"Justify", P::kChoice, read<&KxDbMText::attachment>, kAttachments, 1},
        {L"Height", L"Text height", P::kReal, read<&KxDbMText::textHeight>},
        {L"Rotation", L"Rotation", P::kDirection, read<&KxDbMText::rotation>},
        {L"Width", L"Defined width", P::kReal, read<&KxDbMText::width>},
        {L"InsertionPoint", L"Position", P::kPoint, read<&KxDbMText::location>},
        {L"LineSpacingFactor", L"Line space factor", P::kReal, read<&KxDbMText::lineSpacingFactor>},
        {L"LineSpacingStyle",
         L"Line space style",
         P::kChoice,
         read<&KxDbMText::lineSpacingStyle>,
         {L"At least", L"Exactly"},
         1},
        {L"BackgroundFill", L"Background mask", P::kSwitch, read<&KxDbMText::backgroundFillOn>}}},
      {KxDbDimension::desc,
       {{L"Measurement", L"Measurement", P::kLength, measuredLength},
        {L"TextOverride", L"Text override", P::kText, read<&KxDbDimension::dimensionText>},
        {L"StyleName", L"Dim style", P::kText, read<&KxDbDimension::dimensionStyle>},
        {L"TextHeight", L"Text height", P::kReal, read<&KxDbDimension::dimtxt>},
        {L"ScaleFactor", L"Dim scale overall", P::kReal, read<&KxDbDimension::dimscale>},
        {L"LinearScaleFactor", L"Dim scale linear", P::kReal, read<&KxDbDimension::dimlfac>}}},
      {KxDb2LineAngularDimension::desc, {kMeasuredAngle}},
      {KxDb3PointAngularDimension::desc, {kMeasuredAngle}},
      {KxDbLeader::desc, {{L"StyleName", L"Dim style", P::kText, read<&KxDbLeader::dimensionStyle>}}},
      {KxDbMLeader::desc,
       {{L"TextString", L"Contents", P::kText, read<&KxDbMLeader::textContents>},
        {L"TextHeight", L"Text height", P::kReal, read<&KxDbMLeader::textHeight>},
        {L"StyleName", L"Multileader style", P::kText, read<&KxDbMLeader::mleaderStyle>}}},
  };
  return table;
}
