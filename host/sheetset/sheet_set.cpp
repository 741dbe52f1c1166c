/*
 * Turns the JSON text of a sheet-set file into a tree of components and answers questions about
 * it. readSheetSet decodes and parses the file, then SheetSetReader fills the tree from the top
 * down and throws a SheetSetError at the first thing that doesn't fit. Properties and sheets are
 * looked up in the finished tree at each call, with the names of drawings resolved against the
 * folder of the database's file.
 */
#include "host/sheetset/sheet_set.h"

#include <algorithm>

#include "host/host.h"
#include "host/sheetset/sheet_sets.h"
#include "kxcore/path_parts.h"
#include "kxcore/paths.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/strings/text_encoding.h"
#include "strings/json.h"

namespace {

constexpr const wchar_t* kNumberAndTitle = L"NumberAndTitle";

// What the components of a type can tell, by the names that fields use.
const std::vector<std::wstring>& propertiesOf(SMTools::ComponentType type) {
  // The type is the index, so the rows have to stand in the order of SMTools::ComponentType. A
  // name added here is both accepted by the reader and answered by SMComponent::property.
  static const std::vector<std::wstring> known[] = {
      {L"Name", L"Description", L"ProjectNumber", L"ProjectName", L"ProjectPhase", L"ProjectMilestone"},
      {L"Name"},
      {L"Title", L"Number", L"Description", L"RevisionNumber", L"RevisionDate", L"IssuePurpose", L"Category",
       L"Drawing", L"Layout"},
      {L"Name"},
      {L"Title", L"Number", L"Category"}};
  return known[type];
}

bool has(const std::vector<std::wstring>& names, std::wstring_view name) {
  return std::find(names.begin(), names.end(), name) != names.end();
}

class SheetSetReader {
 public:
  void read(const text::Json& from, SMComponent& component) {
    if (from.kind != text::Json::Object)
      throw SheetSetError{L"A part of the sheet set stands as plain text."};
    // The id may stand anywhere among the members, so it is checked only after all of them. The
    // parts nested in this one have entered their ids by then.
    for (const auto& [name, value] : from.members) readMember(name, value, component);
    // Field codes name parts by their ids, between quotation marks.
    if (component.id.empty() || component.id.find(L'"') != component.id.npos)
      throw SheetSetError{text::format(L"\"%s\" is no id.", component.id)};
    // The set spans the whole file, so a view and a subset can't share an id either.
    if (!ids_.insert(component.id).second)
      throw SheetSetError{text::format(L"Two parts have the id \"%s\".", component.id)};
  }

 private:
  static std::wstring textOf(const std::wstring& name, const text::Json& value) {
    if (value.kind != text::Json::Text) throw SheetSetError{text::format(L"\"%s\" has no text.", name)};
    return value.text;
  }

  // What a name means depends on the type of the component that it stands in. One that fits no
  // branch, such as a misspelt one, makes the whole file fail.
  void readMember(const std::wstring& name, const text::Json& value, SMComponent& to) {
    using Tools = SMTools;
    const bool holdsSheets = to.type == Tools::kSheetSet || to.type == Tools::kSubset;
    if (name == L"Id") {
      to.id = textOf(name, value);
    } else if (has(propertiesOf(to.type), name)) {
      to.properties[name] = textOf(name, value);
    } else if (name == L"Custom" && (to.type == Tools::kSheetSet || to.type == Tools::kSheet)) {
      for (const auto& [own, given] : value.members) to.custom[own] = textOf(own, given);
    } else if (name == L"Sheets" && holdsSheets) {
      for (const text::Json& part : value.elements)
        add(part, part.find(name) ? Tools::kSubset : Tools::kSheet, to, to.parts);
    } else if (name == L"Views" && to.type == Tools::kSheet) {
      for (const text::Json& view : value.elements) add(view, Tools::kSheetView, to, to.parts);
    } else if (name == L"ViewCategories" && to.type == Tools::kSheetSet) {
      for (const text::Json& category : value.elements)
        add(category, Tools::kViewCategory, to, to.categories);
    } else {
      throw SheetSetError{text::format(L"\"%s\" is out of place.", name)};
    }
  }

  void add(const text::Json& from, SMTools::ComponentType type, const SMComponent& parent,
           std::vector<std::unique_ptr<SMComponent>>& list) {
    // The component goes into the list before it is read. It has its own place on the heap, so the
    // parent pointers of its children hold while the list grows.
    read(from, *list.emplace_back(std::make_unique<SMComponent>(type, parent.database, &parent)));
  }

  std::set<std::wstring> ids_;
};

}  // namespace

// Number "A-01" and title "Ground floor" give "A-01 - Ground floor" for NumberAndTitle. A name
// that the type knows gives an empty text when the file leaves it out; other names are looked up
// among the custom ones and give none when missing.
std::optional<std::wstring> SMComponent::property(std::wstring_view name) const {
  const bool isNumbered = type == SMTools::kSheet || type == SMTools::kSheetView;
  if (isNumbered && name == kNumberAndTitle) {
    const std::wstring number = text(L"Number");
    return number.empty() ? text(L"Title") : number + L" - " + text(L"Title");
  }
  const bool isOwn = has(propertiesOf(type), name);
  const Texts& all = isOwn ? properties : custom;
  const auto found = all.find(name);
  if (found != all.end()) return found->second;
  return isOwn ? std::optional<std::wstring>(L"") : std::nullopt;
}

// A view leads to its sheet this way. Null when the climb passes the top without a match.
const SMComponent* SMComponent::nearest(SMTools::ComponentType wanted) const {
  return type == wanted ? this : parent ? parent->nearest(wanted) : nullptr;
}

std::wstring SMComponent::drawing() const {
  const std::wstring own = text(L"Drawing");
  // Without this the bare folder would pass for the drawing.
  if (own.empty()) return {};
  KxString path;
  kxutCombinePath(folderOf(database.file), own.c_str(), path);
  return Host::current().machine.files.fullName(path.view());
}

std::vector<SMComponent*> SMDatabase::sheetsOf(std::wstring_view drawing) const {
  std::vector<SMComponent*> sheets;
  // A drawing without a name matches no sheet, not even one that names no drawing itself.
  collect(sheetSet, sheets, [&](const SMComponent& part) {
    return part.type == SMTools::kSheet && !drawing.empty() &&
           Host::current().machine.files.isSame(part.drawing(), drawing);
  });
  return sheets;
}

// One without a layout is the drawing as a whole.
SMComponent* SMDatabase::findSheet(std::wstring_view drawing, std::wstring_view layout) const {
  // A sheet of that very layout comes first, then one that names no layout. For an empty layout
  // the only sheet of a drawing will do as well: with one sheet on Layout1, asking for "" gives
  // that sheet, but asking for Layout2 gives null.
  const std::vector<SMComponent*> sheets = sheetsOf(drawing);
  for (const std::wstring_view wanted : {layout, std::wstring_view()})
    for (SMComponent* sheet : sheets)
      if (text::equalNoCase(sheet->text(L"Layout"), wanted)) return sheet;
  return layout.empty() && sheets.size() == 1 ? sheets.front() : nullptr;
}

std::unique_ptr<SMDatabase> readSheetSet(const std::wstring& path) {
  Files& files = Host::current().machine.files;
  std::string bytes;
  if (files.read(path, bytes) != FileStatus::Ok) throw SheetSetError{L"The file can't be read."};
  const DecodedText decoded = decodeText(bytes);
  const auto json = text::parseJson(decoded.text);
  if (!json) throw SheetSetError{L"The file holds no sheet set."};
  // The components keep a reference to the database and resolve drawings by its file, so it has to
  // exist, with its full path, before the reading starts.
  auto database = std::make_unique<SMDatabase>(files.fullName(path));
  SheetSetReader().read(*json, database->sheetSet);
  // Right letters are passed on too, as they clear an earlier note of the same file.
  sheetSets().tellOfForeign(decoded.letters, database->file);
  return database;
}
