/*
 * Refines the kind of a property's value by the property's name, so that, say, a real number can
 * be treated as an angle, an area or a scale. A single table holds the exceptions, and
 * propertyValueKind searches it from the top. What is not in it keeps the kind it came with.
 */
#include <algorithm>

#include "fields/object_properties.h"

namespace {

// These numbers are returned through the same unsigned result as the kinds from the header, so a
// new one must differ from those too.
constexpr unsigned kOpenOrClosed = 12, kShownOrHidden = 13, kGeneratedOrNot = 14, kAlignment = 16,
                   kLineSpacing = 17, kHatchStyle = 19, kPatternType = 20, kPolylineType = 21;

// A row applies only when both the kind and the name agree, which is why Lineweight has two rows,
// one for integers and one for names. Some rows lead back to a general kind: DrawingDirection
// arrives as a name and is treated as an integer.
constexpr struct {
  unsigned kindOfValue;
  const wchar_t* name;
  unsigned kind;
} kKinds[] = {
    {kRealProperty, L"Angle", kAngleProperty},
    {kRealProperty, L"StartAngle", kAngleProperty},
    {kRealProperty, L"EndAngle", kAngleProperty},
    {kRealProperty, L"Rotation", kAngleProperty},
    {kRealProperty, L"TotalAngle", kAngleProperty},
    {kRealProperty, L"ObliqueAngle", kAngleProperty},
    {kRealProperty, L"GradientAngle", kAngleProperty},
    {kRealProperty, L"TextRotation", kAngleProperty},
    {kRealProperty, L"PatternAngle", kAngleProperty},
    {kRealProperty, L"HotSpot", kAngleProperty},
    {kRealProperty, L"FallOff", kAngleProperty},
    {kRealProperty, L"UpdatedAngle", kAngleProperty},
    {kRealProperty, L"Area", kAreaProperty},
    {kRealProperty, L"CustomScale", kScaleProperty},
    {kIntegerProperty, L"Lineweight", kLineweightProperty},
    {kNameProperty, L"Lineweight", kLineweightProperty},
    {kNameProperty, L"Alignment", kAlignment},
    {kNameProperty, L"LineSpacingStyle", kLineSpacing},
    {kNameProperty, L"HatchStyle", kHatchStyle},
    {kNameProperty, L"PatternType", kPatternType},
    {kNameProperty, L"DrawingDirection", kIntegerProperty},
    {kNameProperty, L"ArrowheadType", kIntegerProperty},
    {kNameProperty, L"Arrowhead1Type", kIntegerProperty},
    {kNameProperty, L"Arrowhead2Type", kIntegerProperty},
    {kBooleanProperty, L"UpsideDown", kOpenOrClosed},
    {kBooleanProperty, L"Backward", kOpenOrClosed},
    {kBooleanProperty, L"Closed", kOpenOrClosed},
    {kBooleanProperty, L"AssociativeHatch", kOpenOrClosed},
    {kBooleanProperty, L"GradientCentered", kOpenOrClosed},
    {kBooleanProperty, L"MClose", kOpenOrClosed},
    {kBooleanProperty, L"NClose", kOpenOrClosed},
    {kBooleanProperty, L"PatternDouble", kOpenOrClosed},
    {kBooleanProperty, L"IsPlanar", kOpenOrClosed},
    {kBooleanProperty, L"ExtLine1Suppress", kShownOrHidden},
    {kBooleanProperty, L"ExtLine2Suppress", kShownOrHidden},
    {kBooleanProperty, L"DimLine1Suppress", kShownOrHidden},
    {kBooleanProperty, L"DimLine2Suppress", kShownOrHidden},
    {kBooleanProperty, L"DimLineInside", kShownOrHidden},
    {kBooleanProperty, L"ForceLineInside", kShownOrHidden},
    {kBooleanProperty, L"AltUnits", kShownOrHidden},
    {kBooleanProperty, L"TextInsideAlign", kShownOrHidden},
    {kBooleanProperty, L"TextOutsideAlign", kShownOrHidden},
    {kBooleanProperty, L"TextInside", kShownOrHidden},
    {kBooleanProperty, L"ToleranceDisplay", kShownOrHidden},
    {kBooleanProperty, L"LinetypeGeneration", kGeneratedOrNot},
    {kBooleanProperty, L"FillPath", kTextProperty},
};

}  // namespace

// With kRealProperty, "rotation" gives kAngleProperty, as case doesn't matter; with kNameProperty
// it matches no row and stays kNameProperty. Names are compared whole, so a longer name that only
// contains "Angle" is not caught.
unsigned propertyValueKind(const KxString& name, unsigned kindOfValue, bool isPolyline3d) {
  // Handled apart from the table because it depends on the object as well: for other objects
  // "Type" keeps its kind.
  if (isPolyline3d && kindOfValue == kNameProperty && name.compareNoCase(L"Type") == 0) return kPolylineType;
  const auto* found = std::find_if(std::begin(kKinds), std::end(kKinds), [&](const auto& row) {
    return row.kindOfValue == kindOfValue && name.compareNoCase(row.name) == 0;
  });
  return found == std::end(kKinds) ? kindOfValue : found->kind;
}
