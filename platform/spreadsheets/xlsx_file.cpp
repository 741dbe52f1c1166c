/*
 * Reads one sheet of an ".xlsx" archive by following the relations between its parts: from the
 * root to the workbook, and from there to styles, sheets and shared texts. The workbook lists
 * sheets by name and relation, and the first wanted one that is a worksheet is read. Its shared
 * texts are filled in afterwards, and its formulas are finished last.
 */
#include "platform/spreadsheets/xlsx_file.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>

#include "platform/spreadsheets/xlsx_sheet.h"
#include "platform/spreadsheets/zip_archive.h"
#include "strings/characters.h"

namespace {

// Which other parts a part names, with the folder of its own before what isn't absolute.
class Relations final : public XmlStream {
 public:
  // "xl/workbook.xml" gives the folder "xl/" and the name "xl/_rels/workbook.xml.rels"; an empty
  // part gives "_rels/.rels", the relations of the whole archive. When there is no such part, the
  // list stays empty and the searches answer null.
  Relations(const ZipArchive& file, const std::string& part) : folder_(part.substr(0, part.rfind('/') + 1)) {
    const std::string name = folder_ + "_rels/" + part.substr(folder_.size()) + ".rels";
    if (file.has(name)) file.read(name, *this);
  }

  struct Relation {
    std::string id, type, part;
  };
  const Relation* withType(std::string_view type) const {
    return find([&](const Relation& relation) { return relation.type == type; });
  }
  const Relation* withId(std::string_view id) const {
    return find([&](const Relation& relation) { return relation.id == id; });
  }

 private:
  void begin(std::string_view name, const XmlAttributes& attributes) override {
    constexpr std::size_t kMost = 65'536;
    if (name != "Relationship" || all_.size() >= kMost) return;
    const std::string_view type = attributes.text("Type"), target = attributes.text("Target");
    // Just the last step of the type is kept, since what stands before it differs between the
    // variants of the format. A target that starts with a slash counts from the archive's root,
    // not from the folder.
    all_.push_back(
        {std::string(attributes.text("Id")), std::string(type.substr(type.rfind('/') + 1)),
         target.starts_with('/') ? std::string(target.substr(1)) : plain(folder_ + std::string(target))});
  }
  // Without steps to folders above or to the same one.
  static std::string plain(const std::string& path) {
    // The slash in front makes the path absolute, so steps up end at the root: "xl/../a.xml"
    // becomes "a.xml". It is cut off again because names in the archive have none.
    return std::filesystem::path("/" + path).lexically_normal().generic_string().substr(1);
  }
  template <typename Is>
  const Relation* find(Is is) const {
    const auto found = std::find_if(all_.begin(), all_.end(), is);
    // Points into the list, which doesn't grow once the constructor is done.
    return found == all_.end() ? nullptr : &*found;
  }

  const std::string folder_;
  std::vector<Relation> all_;
};

// The names of the sheets, and where they are.
class XlsxContents final : public XmlStream {
 public:
  struct Sheet {
    std::wstring name;
    std::string relation;
  };
  std::vector<Sheet> sheets;
  XlsxSheet::Settings settings;

 private:
  void begin(std::string_view name, const XmlAttributes& attributes) override {
    constexpr std::size_t kMost = 65'536;
    if (name == "workbookPr") settings.countsFrom1904 = attributes.isOn("date1904");
    if (name == "calcPr") settings.isCalculatedLater = attributes.isOn("fullCalcOnLoad");
    if (name == "sheet" && sheets.size() < kMost)
      sheets.push_back({text::fromUtf8(attributes.text("name")), std::string(attributes.text("id"))});
  }
};

}  // namespace

Workbook readXlsx(const ZipArchive& file, const WorkbookPart& wanted) {
  const Relations roots(file, "");
  const auto* start = roots.withType("officeDocument");
  const std::string main = start ? start->part : "xl/workbook.xml";
  XlsxContents contents;
  file.read(main, contents);
  const Relations relations(file, main);

  XlsxStyles styles;
  if (const auto* part = relations.withType("styles")) file.read(part->part, styles);
  for (const XlsxContents::Sheet& listed : contents.sheets) {
    const auto* part = relations.withId(listed.relation);
    // Names alone aren't enough: a chart sheet is listed among the others but has another type.
    if (!wanted.isSheet(listed.name) || !part || part->type != "worksheet") continue;
    XlsxSheet sheet(wanted, styles, contents.settings);
    file.read(part->part, sheet);
    // The list of shared texts is opened just when the sheet has asked for some, and each of them
    // must turn up in it.
    if (!sheet.sharedTexts.empty()) {
      XlsxTexts texts(sheet.sharedTexts, sheet.builder);
      const auto* list = relations.withType("sharedStrings");
      file.read(list ? list->part : "xl/sharedStrings.xml", texts);
      if (!texts.hasAll()) throw std::runtime_error("the file is damaged");
    }
    sheet.builder.finishFormulas();
    sheet.builder.sheet.name = listed.name;
    // The macros are a part of their own, so its relation is enough to tell that there are some.
    return {{std::move(sheet.builder.sheet)}, relations.withType("vbaProject") != nullptr};
  }
  throw MissingSheet();
}
