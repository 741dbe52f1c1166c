#pragma once

#include "kxbase/array.h"
#include "kxbase/rx_object.h"
#include "kxbase/string.h"

class KxDbDatabase;
class SMComponent;  // a sheet set or a part of one; lives as long as its database is open
class SMDatabase;   // an open sheet-set file

// Who opens sheet sets for others. Counts its users.
class SMManager : public KxRxObject {
  KXRX_DECLARE(SMManager)
};

// Views that belong together. Those of no category have one without a name.
struct SMViewCategory {
  SMComponent* category;
  KxString name;
  KxString id;
};

// Reads sheet sets, which tell what sheets a project has and which layout of which drawing is which sheet.
// What has no answer gives null or an empty text.
class SMTools : public KxRxObject {
  KXRX_DECLARE(SMTools)

 public:
  // In the system registry.
  static constexpr const wchar_t* kName = L"KX_SM_TOOLS";

  enum ComponentType { kSheetSet = 0, kSubset = 1, kSheet = 2, kViewCategory = 3, kSheetView = 4 };

  // The caller releases it.
  virtual SMManager* getSheetSetManager() = 0;
  // Throws when the file holds no sheet set. Whoever opens one closes it.
  virtual SMDatabase* openDatabase(SMManager* manager, const wchar_t* file) = 0;
  virtual void closeDatabase(SMManager* manager, SMDatabase* database) = 0;

  virtual KxString getDatabaseFileName(const SMDatabase* database) const = 0;
  virtual SMComponent* getSheetSet(const SMDatabase* database) const = 0;
  // The sheet that a layout is; without a layout's name that of a drawing with no other. Null when there is
  // none.
  virtual SMComponent* findSheet(const SMDatabase* database, const wchar_t* drawingFile,
                                 const wchar_t* layoutName) const = 0;

  // As the user knows it.
  virtual KxString getName(const SMComponent* component) const = 0;
  virtual KxString getId(const SMComponent* component) const = 0;
  virtual ComponentType getComponentType(const SMComponent* component) const = 0;
  // Subsets and sheets of a sheet set or a subset, with those within subsets or without.
  virtual void getChildComponents(const SMComponent* container, KxArray<SMComponent*>& components,
                                  bool withinSubsets) const = 0;
  // False for what is neither a subset nor a sheet.
  virtual bool getComponentInfo(const SMComponent* component, KxString& name, KxString& id,
                                bool& isSubset) const = 0;

  // Of everything below the container.
  virtual SMComponent* findSheetView(const SMComponent* container, const wchar_t* id) const = 0;
  virtual void getSheetViews(const SMComponent* sheetSet, KxArray<SMComponent*>& views) const = 0;
  virtual void getViewCategories(const SMComponent* sheetSet, KxArray<SMViewCategory>& categories) const = 0;
  virtual bool getViewInfo(const SMComponent* view, KxString& category, KxString& number,
                           KxString& title) const = 0;

  // Where a sheet or a sheet view is drawn.
  virtual bool getSheetDrawingFile(const SMComponent* component, KxString& file) const = 0;
  // What a link to it names: the drawing, and the layout within.
  virtual bool getHyperlinkParts(const SMComponent* component, KxString& drawing, KxString& layout) const = 0;

  // The properties that the user has added to the component's sheet set, and those of the sheet or of all
  // sheets below the component.
  virtual void getCustomPropertyNames(const SMComponent* component, KxArray<KxString>& ofSheetSet,
                                      KxArray<KxString>& ofSheets) const = 0;
};

// The file of the sheet set that the drawing has a sheet in; false when there is none.
bool kxutGetSheetSetPath(const KxDbDatabase* drawing, KxString& path);
