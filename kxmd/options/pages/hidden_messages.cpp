#include "options/pages/hidden_messages.h"

#include "access/local_message.h"
#include "dialogs/dialog_settings.h"
#include "kstx/registry_access.h"
#include "options/setting.h"

namespace {

constexpr HelpText kLighting{340781, L"Lighting"}, kReferences{340783, L"References"},
    kFonts{340785, L"Missing SHX Files"}, kLayers{340790, L"Layer Manager"},
    kQuickProperties{34256, L"Quick Properties"}, kHatch{34240, L"Hatch"}, kText{34265, L"Multiline Text"},
    kPlot{340792, L"Plot"}, kSurface{34300, L"Surface Modeing - Cannot Edit Surface"},
    kSpline{34301, L"Conversion Spline"}, kMesh{34321, L"Smooth Mesh"},
    kAssociativity{34324, L"Associativity"}, kConstraint{34327, L"Constraint"}, kCompare{34340, L"Compare"},
    kXrefCompare{34344, L"Xref Compare"}, kAnnotation{34400, L"Annotation Scale"},
    kPublish{34348, L"Publish"};

constexpr struct {
  HelpText category;
  HelpText title;
  const wchar_t* valueName;
} kMessages[] = {
    {kLighting, {340782, L"Lighting - Viewport Lighting Mode"}, L"allowCurSelectDialog"},
    {kLighting, {340796, L"Lighting - Photometric Distant Lights"}, L"allowParallelLightDialog"},
    {kReferences, {340784, L"Always ignore unresovled references and continue"}, L"IsAlwaysIgnoreUpdateXref"},
    {kFonts, {340786, L"Missing SHX Files"}, L"PromptReplaceFontHide"},
    {kLayers, {340791, L"Layer Filter - New Layer"}, L"ShowLayerFilterNoMatch"},
    {kQuickProperties, {34257, L"Quick Properties - Restore Default"}, L"QuickPropertiesResetHide"},
    {kQuickProperties,
     {34258, L"Quick Properties - Remove Undefined Object Types"},
     L"QuickPropertiesRemoveUndefinedHide"},
    {kHatch, {34241, L"Hatch - Frozen layer"}, L"IsAlwaysIgnoreThawLayerMsg"},
    {kText, {34266, L"Multiline Text - Bullets and Lists"}, L"PromptNumbering"},
    {kText, {34267, L"Multiline Text - Text Style Change"}, L"PromptTextStyle"},
    {kText, {34268, L"Multiline Text - Copy and Paste"}, L"PromptCopy"},
    {kText, {34269, L"Multiline Text - Unsaved Changes"}, L"PromptSave"},
    {kPlot, {340793, L"Plot - Plot Scale Confirmation"}, L"ConfirmationPlotScale"},
    {kSurface, kSurface, L"CvaddShowNurbSurfaceWaringDialog"},
    {kSpline, {34302, L"Surface Modeing - Convert to Spline"}, L"CvaddShowConvToSplineWaringDialog"},
    {kMesh, {34322, L"Smooth Mesh - Invalid Selection"}, L"ConvToMeshDialog"},
    {kMesh, {34323, L"Smooth Mesh - Non-primitive Objects Selected"}, L"To3dMeshWarnningDialog"},
    {kMesh, {34326, L"Mesh - Convert to 3D Solid or Surface?"}, L"ConvertMeshTo3dSolidOrSurfaceDlg"},
    {kAssociativity, {34325, L"Surface Modeling - Too Many Control Vertices"}, L"MoreCtrlPointsDlg"},
    {kConstraint, {34328, L"Logical Constraint"}, L"PromptOverDefineDlg"},
    {kConstraint, {34329, L"Parametric"}, L"PromptOverConstrainsNumDlg"},
    {kConstraint, {34330, L"Constraint Parameters"}, L"PromptOverConstrainsParaDlg"},
    {kCompare, {34341, L"Compare - Unsupport Graph"}, L"PromptHideCompareUnsupport"},
    {kCompare, {34343, L"Compare - Compare a Different Drawing"}, L"PromptHideCompareOther"},
    {kXrefCompare, {34345, L"Xref Compare - Compare a Different Xref"}, L"PromptHideXCompareOther"},
    {kAnnotation, {34401, L"Select Annotation Scale"}, L"PromptHideSelectAnnotationScale"},
    {kPublish, {34349, L"Publish - Save Sheet List"}, L"PublishSaveSheet"},
};

constexpr const wchar_t* kDialog = L"Options";

}  // namespace

std::vector<HiddenMessageEntry> readHiddenMessages() {
  const CKdUiRegistryAccess key(HKEY_CURRENT_USER, dialogSettingsPath(kDialog));
  std::vector<HiddenMessageEntry> all;
  for (const auto& [category, title, valueName] : kMessages) {
    DWORD isHidden = 0;
    key.GetDWord(valueName, isHidden);
    all.push_back({.category = messageText(category.id, category.text),
                   .title = messageText(title.id, title.text),
                   .valueName = valueName,
                   .hidden = isHidden != 0});
  }
  return all;
}

void showAgain(const HiddenMessageEntry& message) {
  CKdUiRegistryWriteAccess(HKEY_CURRENT_USER, dialogSettingsPath(kDialog)).SetDWord(message.valueName, 0);
}
