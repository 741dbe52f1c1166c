/*
 * Answers the SMTools interface from the component trees. Databases come from sheetSets() and go
 * back to it, while the other methods read components and hand out pointers into a database, which
 * are good only until it is closed. Lists of components are mostly gathered with collect, which
 * goes through the whole tree below a component but leaves out the component itself.
 */
#include "host/sheetset/tools.h"

#include "host/host.h"
#include "host/sheetset/sheet_sets.h"

namespace {

constexpr bool isSheetOrSubset(SMTools::ComponentType type) {
  return type == SMTools::kSubset || type == SMTools::kSheet;
}

class Tools : public SMTools {
 public:
  SMManager* getSheetSetManager() override {
    // Callers share one manager, which is counted once more for each call.
    manager_.addRef();
    return &manager_;
  }

  SMDatabase* openDatabase(SMManager*, const wchar_t* file) override {
    // A null name is passed on as an empty path.
    return sheetSets().lend(file ? file : L"");
  }
  void closeDatabase(SMManager*, SMDatabase* database) override { sheetSets().takeBack(database); }

  KxString getDatabaseFileName(const SMDatabase* database) const override { return database->file; }
  SMComponent* getSheetSet(const SMDatabase* database) const override {
    // The interface hands out changeable components even from a const database.
    return const_cast<SMComponent*>(&database->sheetSet);
  }
  SMComponent* findSheet(const SMDatabase* database, const wchar_t* drawingFile,
                         const wchar_t* layoutName) const override {
    return database->findSheet(KxString(drawingFile).view(), KxString(layoutName).view());
  }

  KxString getName(const SMComponent* component) const override {
    // A subset, category or sheet set with an empty name keeps it, as property still has a value
    // then. Sheets and views don't own a Name and are shown by number and title, unless a sheet
    // has a custom property of that name.
    const bool isNamed = component->property(L"Name").has_value();
    return component->text(isNamed ? L"Name" : L"NumberAndTitle");
  }
  KxString getId(const SMComponent* component) const override { return component->id; }
  ComponentType getComponentType(const SMComponent* component) const override { return component->type; }

  void getChildComponents(const SMComponent* container, KxArray<SMComponent*>& components,
                          bool withinSubsets) const override {
    // The whole tree is walked either way; without withinSubsets the test of the parent keeps just
    // the direct children. Views are passed over.
    append(*container, components, [&](const SMComponent& part) {
      return isSheetOrSubset(part.type) && (withinSubsets || part.parent == container);
    });
  }

  bool getComponentInfo(const SMComponent* component, KxString& name, KxString& id,
                        bool& isSubset) const override {
    // The three results stay untouched when the answer is false.
    if (!isSheetOrSubset(component->type)) return false;
    name = getName(component);
    id = component->id;
    isSubset = component->type == kSubset;
    return true;
  }

  SMComponent* findSheetView(const SMComponent* container, const wchar_t* id) const override {
    KxArray<SMComponent*> views;
    // The reader lets no id occur twice in a file, so at most one view fits, at whatever depth it
    // lies.
    append(*container, views, [&](const SMComponent& part) {
      return part.type == kSheetView && part.id == KxString(id).view();
    });
    return views.isEmpty() ? nullptr : views.first();
  }

  void getSheetViews(const SMComponent* sheetSet, KxArray<SMComponent*>& views) const override {
    append(*sheetSet, views, [](const SMComponent& part) { return part.type == kSheetView; });
  }

  void getViewCategories(const SMComponent* sheetSet, KxArray<SMViewCategory>& categories) const override {
    for (const auto& category : sheetSet->categories)
      categories.append({category.get(), category->text(L"Name"), category->id});
    // An empty category closes the list, so a sheet set without categories still gives one entry.
    categories.append(SMViewCategory{});
  }

  bool getViewInfo(const SMComponent* view, KxString& category, KxString& number,
                   KxString& title) const override {
    if (view->type != kSheetView) return false;
    category = view->text(L"Category");
    number = view->text(L"Number");
    title = view->text(L"Title");
    return true;
  }

  bool getSheetDrawingFile(const SMComponent* component, KxString& file) const override {
    // A view counts with the sheet that it belongs to. Subsets and the sheet set lie above the
    // sheets, so they give an empty file and false.
    const SMComponent* sheet = component->nearest(kSheet);
    file = sheet ? sheet->drawing() : L"";
    return !file.isEmpty();
  }

  bool getHyperlinkParts(const SMComponent* component, KxString& drawing, KxString& layout) const override {
    const SMComponent* sheet = component->nearest(kSheet);
    // Filled even when the result is false: a sheet with a layout but no drawing still tells its
    // layout.
    layout = sheet ? sheet->text(L"Layout") : L"";
    return getSheetDrawingFile(component, drawing);
  }

  void getCustomPropertyNames(const SMComponent* component, KxArray<KxString>& ofSheetSet,
                              KxArray<KxString>& ofSheets) const override {
    // These come from the top of the database, whichever component is asked about.
    for (const auto& property : component->database.sheetSet.custom) ofSheetSet.append(property.first);
    std::vector<SMComponent*> sheets;
    collect(*component, sheets, [](const SMComponent& part) { return part.type == kSheet; });
    // collect leaves out the component itself, so a sheet's own properties go in first. The map
    // keeps each name once and sorted: sheets with Client, Area and Client give Area, Client.
    SMComponent::Texts all = component->type == kSheet ? component->custom : SMComponent::Texts();
    for (const SMComponent* sheet : sheets) all.insert(sheet->custom.begin(), sheet->custom.end());
    for (const auto& property : all) ofSheets.append(property.first);
  }

 private:
  template <typename Fits>
  static void append(const SMComponent& from, KxArray<SMComponent*>& to, const Fits& fits) {
    std::vector<SMComponent*> found;
    collect(from, found, fits);
    for (SMComponent* component : found) to.append(component);
  }

  SMManager manager_;
};

}  // namespace

KXRX_DEFINE_ABSTRACT(SMManager, KxRxObject)
KXRX_DEFINE_ABSTRACT(SMTools, KxRxObject)

SMTools& sheetSetTools() {
  // Made at the first call and kept until the program ends, so the address that the registry holds
  // stays good.
  static Tools tools;
  return tools;
}
