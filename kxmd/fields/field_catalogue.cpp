/*
 * Holds the table of field kinds that the dialog offers and builds the catalogue from it. The
 * custom properties of the working drawing come first, then the fixed rows with their names
 * translated. A row's template serves two ways: with the page's text put in it gives the code of a
 * new field, and with an empty text it gives the request by which an existing field is recognised.
 * Rows are referred to by their position, so an index is good just for the array it was found in.
 */
#include "fields/field_catalogue.h"

#include "access/local_message.h"
#include "access/replace_text.h"
#include "access/working_drawing.h"
#include "fields/field_code.h"
#include "kxdb/summary_info.h"

namespace {

// clang-format off
constexpr struct {
  // Number of the translated name; the display name beside it is passed along as the default text.
  std::uint32_t message;
  const wchar_t* displayName;
  unsigned category;
  // Recognition looks up several pages by their first row, such as those for formulas, Diesel
  // expressions and hyperlinks. A second row for one of them would not be found that way.
  unsigned pageKind;
  // A format, so a percent sign that belongs to the code is doubled. Where %s follows a name
  // directly, the page's text must bring its own blank: PlotDate with the clause \f "yyyy" needs
  // one between them. Where a blank stands before %s, the text is the request itself.
  const wchar_t* codeTemplate;
  // Keeps the plot date from appearing twice: its second row is listed among the date fields (8)
  // but not in the list of all fields (127), where the first row already stands.
  unsigned hiddenIn = 0;
} kRows[] = {
    {31609, L"打印比例", kPlotFields, kScalePage, L"%%<\\AcVar PlotScale%s>%%"},
    {31610, L"打印方向", kPlotFields, kTextPage, L"%%<\\AcVar PlotOrientation%s>%%"},
    {31611, L"打印日期", kPlotFields, kDatePage, L"%%<\\AcVar PlotDate%s>%%"},
    {31612, L"打印样式表", kPlotFields, kTextPage, L"%%<\\AcVar PlotStyleTable%s>%%"},
    {31613, L"登录", kPlotFields, kTextPage, L"%%<\\AcVar Login%s>%%"},
    {31614, L"设备名称", kPlotFields, kTextPage, L"%%<\\AcVar DeviceName%s>%%"},
    {31615, L"图纸尺寸", kPlotFields, kTextPage, L"%%<\\AcVar PaperSize%s>%%"},
    {31616, L"页面设置名称", kPlotFields, kTextPage, L"%%<\\AcVar PageSetupName%s>%%"},
    {31782, L"对象", kObjectFields, kObjectPage, L"%%<\\AcObjProp %s>%%"},
    {31783, L"公式", kObjectFields, kFormulaPage, L"%%<\\AcExpr%s>%%"},
    {31784, L"块占位符", kObjectFields, kBlockPlaceholderPage, L"%%<\\AcObjProp %s>%%"},
    {31785, L"命名对象", kObjectFields, kNamedObjectPage, L"%%<\\AcObjProp %s>%%"},
    {31618, L"Diesel 表达式", kOtherFields, kDieselPage, L"%%<\\AcDiesel %s>%%"},
    {31619, L"LispVariable", kOtherFields, kLispVariablePage, L"%%<\\AcVar %s>%%"},
    {31617, L"系统变量", kOtherFields, kSystemVariablePage, L"%%<\\AcVar %s>%%"},
    {31620, L"保存日期", kDateFields, kDatePage, L"%%<\\AcVar SaveDate%s>%%"},
    {31621, L"创建日期", kDateFields, kDatePage, L"%%<\\AcVar CreateDate%s>%%"},
    {31622, L"打印日期", kDateFields, kDatePage, L"%%<\\AcVar PlotDate%s>%%", kAllFields},
    {31623, L"日期", kDateFields, kDatePage, L"%%<\\AcVar Date%s>%%"},
    {31624, L"标题", kDocumentFields, kTextPage, L"%%<\\AcVar Title%s>%%"},
    {31625, L"超链接基地址", kDocumentFields, kTextPage, L"%%<\\AcVar HyperlinkBase%s>%%"},
    {31626, L"关键字", kDocumentFields, kTextPage, L"%%<\\AcVar Keywords%s>%%"},
    {31627, L"上次保存者", kDocumentFields, kTextPage, L"%%<\\AcVar LastSavedBy%s>%%"},
    {31628, L"文件大小", kDocumentFields, kFileSizePage, L"%%<\\AcVar Filesize%s>%%"},
    {31629, L"文件名", kDocumentFields, kFileNamePage, L"%%<\\AcVar Filename%s>%%"},
    {31630, L"主题", kDocumentFields, kTextPage, L"%%<\\AcVar Subject%s>%%"},
    {31631, L"注释", kDocumentFields, kTextPage, L"%%<\\AcVar Comments%s>%%"},
    {31632, L"作者", kDocumentFields, kTextPage, L"%%<\\AcVar Author%s>%%"},
    {31781, L"超链接", kLinkedFields, kHyperlinkPage, L"%%<\\AcVar%s>%%"},
    {31786, L"CurrentSheetNumber", kSheetSetFields, kTextPage, L"%%<\\AcSm Sheet.Number%s>%%"},
    {31787, L"CurrentSheetNumberAndTitle", kSheetSetFields, kTextPage, L"%%<\\AcSm Sheet.NumberAndTitle%s>%%"},
    {31788, L"CurrentSheetTitle", kSheetSetFields, kTextPage, L"%%<\\AcSm Sheet.Title%s>%%"},
    {31789, L"CurrentSheetIssuePurpose", kSheetSetFields, kTextPage, L"%%<\\AcSm.16.2 Sheet.IssuePurpose%s>%%"},
    {31790, L"CurrentSheetSet", kSheetSetFields, kTextPage, L"%%<\\AcSm SheetSet.Name%s>%%"},
    {31791, L"CurrentSheetSetDescription", kSheetSetFields, kTextPage, L"%%<\\AcSm SheetSet.Description%s>%%"},
    {31792, L"CurrentSheetSetProjectNumber", kSheetSetFields, kTextPage, L"%%<\\AcSm.16.2 SheetSet.ProjectNumber%s>%%"},
    {31793, L"CurrentSheetSetProjectPhase", kSheetSetFields, kTextPage, L"%%<\\AcSm.16.2 SheetSet.ProjectPhase%s>%%"},
    {31794, L"CurrentSheetSetProjectMilestone", kSheetSetFields, kTextPage, L"%%<\\AcSm.16.2 SheetSet.ProjectMilestone%s>%%"},
    {31795, L"CurrentSheetSetProjectName", kSheetSetFields, kTextPage, L"%%<\\AcSm.16.2 SheetSet.ProjectName%s>%%"},
    {31796, L"CurrentSheetSetCustom", kSheetSetFields, kSheetSetPropertyPage, L"%%<\\AcSm SheetSet.%s>%%"},
    {31797, L"CurrentSheetCategory", kSheetSetFields, kTextPage, L"%%<\\AcSm.16.2 Sheet.Category%s>%%"},
    {31798, L"CurrentSheetDescription", kSheetSetFields, kTextPage, L"%%<\\AcSm Sheet.Description%s>%%"},
    {31799, L"CurrentSheetRevisionDate", kSheetSetFields, kTextPage, L"%%<\\AcSm.16.2 Sheet.RevisionDate%s>%%"},
    {31800, L"CurrentSheetRevisionNumber", kSheetSetFields, kTextPage, L"%%<\\AcSm.16.2 Sheet.RevisionNumber%s>%%"},
    {31801, L"CurrentSheetSubSet", kSheetSetFields, kTextPage, L"%%<\\AcSm Subset.Name%s>%%"},
    {31802, L"CurrentSheetCustom", kSheetSetFields, kSheetPropertyPage, L"%%<\\AcSm Sheet.%s>%%"},
    {31811, L"SheetSet", kSheetSetFields, kSheetPage, L"%%<\\AcSm %s>%%"},
    {31812, L"SheetSetPlaceholder", kSheetSetFields, kSheetPlaceholderPage, L"%%<\\AcSm %s>%%"},
    {31813, L"SheetView", kSheetSetFields, kSheetViewPage, L"%%<\\AcSm %s>%%"},
};
// clang-format on

}  // namespace

// Fills the template with an empty text, strips the outer marks and drops the evaluator. The
// PlotScale row gives "PlotScale", and a versioned row such as that of IssuePurpose gives
// "Sheet.IssuePurpose" without the version. Templates without a fixed name give an empty text.
KxString FieldCatalogueRow::request() const {
  return requestIn(bareCode(KxString().format(codeTemplate, L"")));
}

// With two custom properties the first fixed row has index 2, so indexes shift when the properties
// of the drawing change. Build the catalogue again, and find the rows again, rather than keep an
// index.
KxArray<FieldCatalogueRow> buildFieldCatalogue() {
  KxArray<FieldCatalogueRow> rows;
  KxDbSummaryInfo properties;
  kxdbGetSummaryInfo(workingDrawing(), properties);
  // The name becomes part of a format, so its percent signs are doubled: "100%" would otherwise
  // run into the %s that follows. The CustomDP prefix keeps a custom property named Title apart
  // from the built-in one.
  for (const KxDbCustomProperty& property : properties.custom)
    rows.append(
        {property.name, kDocumentFields, kTextPage,
         KxString(L"%%<\\AcVar CustomDP.") + replaceAllText(property.name, L"%", L"%%").view() + L"%s>%%"});
  // The order of the table is the order in the catalogue, and searches for a request take the
  // first match.
  for (const auto& row : kRows)
    rows.append({messageText(row.message, row.displayName), row.category, row.pageKind, row.codeTemplate,
                 row.hiddenIn});
  return rows;
}
