/*
 * Works out which row of the catalogue, and so which page of the dialog, an existing field belongs
 * to, and takes its code apart into what that page shows. The entry point stores the raw code and
 * format, then a short-lived reader picks a branch by the evaluator and fills in expression and
 * objects. Data stored beside the field is preferred where it names a variable, property or
 * object; the rest is cut out of the raw code. A row of -1 means that no page can show the field.
 */
#include "fields/existing_field.h"

#include <algorithm>

#include "access/local_message.h"
#include "access/working_drawing.h"
#include "fields/field_code.h"
#include "fields/formula_text.h"
#include "fields/sheet_component.h"
#include "kstx/message_box.h"
#include "kxbase/status.h"
#include "kxcore/files.h"
#include "kxcore/variables.h"
#include "kxdb/entity.h"
#include "kxdb/field.h"
#include "kxdb/object_list.h"
#include "kxdb/open.h"
#include "win/dialog.h"

namespace {

constexpr auto kNone = std::wstring_view::npos;

// Missing data, data that holds no text and an empty text all come back as an empty string, so
// callers test just for that.
KxString textData(const KxDbField& field, const wchar_t* name) {
  const auto data = field.getData(name);
  const KxString* text = data ? data->get<KxString>() : nullptr;
  return text ? *text : KxString();
}

bool holds(const KxString& text, std::wstring_view part) { return text.view().find(part) != kNone; }

// What stands between two marks; none when one of them is missing.
std::optional<KxString> between(const KxString& text, std::wstring_view start, std::wstring_view end) {
  const std::size_t from = text.view().find(start);
  if (from == kNone) return std::nullopt;
  const std::size_t to = text.view().find(end, from + start.size());
  if (to == kNone) return std::nullopt;
  return KxString(text.view().substr(from + start.size(), to - from - start.size()));
}

// The value isn't used; what counts is whether the host knows the name. The text it hands out
// still has to be released here.
bool isSystemVariable(const KxString& name) {
  KxResBuf value;
  if (kxedGetVar(name, &value) != RTNORM) return false;
  kxutDelBuffer(value.text);
  return true;
}

// Tells the user why the object can't be used, but doesn't stop the reading: the field still gets
// its page. Reading a field can therefore open a message box.
void warnOfObject(KxDbObjectId id) {
  if (id.isNull())
    KxUiMessageBox(messageText(33021, L"The object referenced by the field is not a valid object"), nullptr,
                   MB_ICONEXCLAMATION);
  else if (id.isErased())
    KxUiMessageBox(messageText(33005, L"The object referenced by the field has been erased"), nullptr,
                   MB_ICONEXCLAMATION);
}

// Writes its findings straight into the result it was given and returns the row. The raw code is a
// reference into that same result, so it must be stored there before the reader starts and stay
// unchanged until it is done.
class Reader {
 public:
  Reader(ExistingField& read, const KxDbField& field, const KxArray<FieldCatalogueRow>& catalogue)
      : read_(read), field_(field), catalogue_(catalogue), raw_(read.existingRawCode) {}

  // The row of the catalogue, or -1.
  int recognise() {
    // The names are looked for within the identifier, so one that carries more, such as a version,
    // still matches.
    const KxString evaluator = field_.evaluatorId();
    if (holds(evaluator, L"AcVar")) return variable();
    if (holds(evaluator, L"AcDiesel")) return expression();
    if (holds(evaluator, L"AcObjProp")) return objectProperty();
    if (holds(evaluator, L"AcExpr")) return formula();
    if (holds(evaluator, L"AcSm")) return holds(raw_, L"Database(\"") ? sheetComponent() : sheetProperty();
    return -1;
  }

 private:
  // Gives the first row of that kind, so it is meant for pages that have a single row; with
  // several, such as the text page, it couldn't tell them apart.
  int rowOfPage(unsigned pageKind) const {
    return firstRow([&](const FieldCatalogueRow& row) { return row.pageKind == pageKind; });
  }

  template <typename Condition>
  int firstRow(Condition condition) const {
    const auto found = std::find_if(catalogue_.begin(), catalogue_.end(), condition);
    return found == catalogue_.end() ? -1 : static_cast<int>(found - catalogue_.begin());
  }

  // Tries from the most to the least specific: a row with a fixed name, a system variable, then a
  // Lisp variable. An AcVar field without a variable name is taken for a hyperlink.
  int variable() {
    const KxString name = textData(field_, L"Variable");
    if (name.isEmpty()) return hyperlink();
    read_.existingExpression = name;
    // Rows whose template has no fixed name ask for an empty text and can't match here. PlotDate
    // stands in the catalogue twice; the earlier row, that of the plot fields, wins.
    const int row = firstRow([&](const FieldCatalogueRow& each) {
      return holds(each.codeTemplate, L"\\AcVar") && each.request() == name;
    });
    if (row >= 0) return row;
    if (isSystemVariable(name)) return rowOfPage(kSystemVariablePage);
    constexpr std::wstring_view kLisp = L"Lisp.";
    if (!name.view().starts_with(kLisp)) return -1;
    // The page shows the bare name: "Lisp.width" becomes "width".
    read_.existingExpression = name.view().substr(kLisp.size());
    return rowOfPage(kLispVariablePage);
  }

  // \href "address##text#0"
  int hyperlink() {
    constexpr std::wstring_view kStart = L"\\href \"", kMiddle = L"##";
    const std::size_t start = raw_.view().find(kStart);
    const std::size_t middle = start == kNone ? kNone : raw_.view().find(kMiddle, start + kStart.size());
    // Searched from the end, since the text of the link may itself contain this sign.
    const std::size_t end = raw_.view().rfind(L'#');
    // Without a sign after the middle mark, the last one found is the second half of that mark,
    // and the test fails. In "a##b#0" the middle is at 1 and the end at 4, which leaves "b"; an
    // empty text, "a###0", passes as well, with the end at 3.
    if (middle != kNone && end >= middle + kMiddle.size()) {
      const auto part = [&](std::size_t from, std::size_t to) {
        return unescapeQuotes(raw_.view().substr(from, to - from));
      };
      read_.existingFormat = unescapeAddress(part(start + kStart.size(), middle));
      read_.existingExpression = part(middle + kMiddle.size(), end);
    }
    return rowOfPage(kHyperlinkPage);
  }

  int expression() {
    read_.existingExpression = text::trim(requestIn(raw_).view(), L" ");
    return rowOfPage(kDieselPage);
  }

  // A block placeholder names no real object yet, so it gets no warning and goes to its own page.
  int objectProperty() {
    const bool isPlaceholder = holds(raw_, L"?BlockRefId");
    read_.existingObjectId = namedObject();
    if (!isPlaceholder) warnOfObject(read_.existingObjectId);
    const KxString property = textData(field_, L"ObjectPropertyName");
    read_.existingExpression = property;
    // The stored property name may lack the parameter it belongs to, which then comes from the
    // code: "Parameter(12)." is put before the name, unless the name already begins that way.
    if (const auto parameter = between(raw_, L"Parameter(", L").");
        parameter && !property.view().starts_with(L"Parameter("))
      read_.existingExpression = KxString(L"Parameter(") + parameter->view() + L")." + property.view();
    if (isPlaceholder) return rowOfPage(kBlockPlaceholderPage);
    // Entities have names too, so the property alone doesn't decide. Name goes to the page of
    // named objects when the object can't be opened as an entity.
    const bool isNamed = property.compareNoCase(L"Name") == 0 &&
                         !KxDbObjectPointer<KxDbEntity>(read_.existingObjectId, KxDb::kForRead, true);
    return rowOfPage(isNamed ? kNamedObjectPage : kObjectPage);
  }

  // A code that was typed has no data beside it. Its number may be no object's, so it is only compared.
  KxDbObjectId namedObject() const {
    const auto data = field_.getData(L"ObjectPropertyId");
    // The stored id is taken first, since the number in the code has to be matched against the
    // objects of the working drawing.
    if (const auto* id = data ? data->get<KxDbSoftPointerId>() : nullptr) return *id;
    const auto named = findPlaceholders(raw_.view(), CodePlaceholder::ObjectId);
    if (named.empty()) return {};
    const KxArray<KxDbObjectId> known = kxdbObjectsOf(*workingDrawing());
    const auto found = std::find_if(known.begin(), known.end(), [&](const KxDbObjectId& id) {
      return id.number() == named.front().number;
    });
    return found == known.end() ? KxDbObjectId() : *found;
  }

  // Turns the stored formula into what the page edits: format clause and parentheses go, and an
  // object's placeholder becomes its plain number, so that the one for object 12 reads 12.
  int formula() {
    read_.existingObjectIds = kxdbGetFieldObjectIds(&field_);
    KxString formula = requestIn(raw_);
    // The last clause is the formula's own when it has a format. Without this test, the clause of
    // a field within would be taken for it and the formula cut off there.
    if (!read_.existingFormat.isEmpty())  // a field within may have one too
      formula = formula.view().substr(0, formula.view().rfind(L" \\f \""));
    formula = text::trim(formula.view(), L" ");
    read_.existingExpression =
        replacePlaceholders(withinParentheses(formula.view()), CodePlaceholder::ObjectId,
                            [](std::uint64_t id) { return std::to_wstring(id); });
    return rowOfPage(kFormulaPage);
  }

  // Placeholders come first, then fixed properties by their full name, such as "Sheet.Number".
  // What remains is taken for a custom property of the set or sheet; other components have no page
  // for those.
  int sheetProperty() {
    if (holds(raw_, L"?Sheet") || holds(raw_, L"?View")) return rowOfPage(kSheetPlaceholderPage);
    const KxString component = textData(field_, L"SheetSetCompName");
    const KxString property = textData(field_, L"SheetSetPropertyName");
    const KxString whole = component + L"." + property.view();
    const int row = firstRow([&](const FieldCatalogueRow& each) {
      return each.category == kSheetSetFields && each.request() == whole;
    });
    if (row >= 0) return row;
    read_.existingExpression = property;
    if (component == L"SheetSet") return rowOfPage(kSheetSetPropertyPage);
    return component == L"Sheet" ? rowOfPage(kSheetPropertyPage) : -1;
  }

  int sheetComponent() {
    constexpr std::wstring_view kEnd = L"\")";
    const std::optional<KxString> file = between(raw_, L"Database(\"", kEnd);
    // The sheet set file must still exist, otherwise the field isn't offered for editing.
    if (!file || !kxutPathExists(KxString(text::trim(file->view(), L" ")))) return -1;
    // A code that names just the file refers to the sheet set itself, which the sheet page shows.
    if (!holds(raw_, L"Component(\"")) return rowOfPage(kSheetPage);
    const std::optional<KxString> id = between(raw_, L"Component(\"", kEnd);
    if (!id) return -1;
    return rowOfPage(isSheetViewComponent(text::trim(file->view(), L" "), *id) ? kSheetViewPage : kSheetPage);
  }

  ExistingField& read_;
  const KxDbField& field_;
  const KxArray<FieldCatalogueRow>& catalogue_;
  const KxString& raw_;
};

}  // namespace

// Starts from a blank result, so nothing of an earlier field is left over. The editing flag is set
// after a row was found; until then isExisting() answers no for each page.
void ExistingField::read(const KxDbField& field, const KxArray<FieldCatalogueRow>& catalogue) {
  *this = ExistingField();
  existingRawCode = kxdbGetTextFieldRawCode(&field);
  if (existingRawCode.isEmpty()) return;
  existingFormat = field.getFormat();
  // The reader uses the raw code and the format stored above, so this can't move before them.
  existingRow = Reader(*this, field, catalogue).recognise();
  if (existingRow < 0) return;
  editingExistingField = true;
  existingCategory = catalogue[existingRow].category;
  existingPageKind = catalogue[existingRow].pageKind;
}
