#include <algorithm>
#include <map>
#include <string_view>

#include "access/host_access.h"
#include "clipboard/copy/copy_clipboard_command.h"
#include "kxbase/rx_class.h"
#include "kxcore/host_ui.h"
#include "maintenance/references/reference_contents.h"
#include "strings/characters.h"
#include "win/running_programs.h"

namespace {

constexpr int kMany = 3001;      // objects whose pictures cost too much to be made on the off chance
constexpr int kManyHeavy = 129;  // the same for those that take long to draw

constexpr std::wstring_view kHeavyClasses[] = {L"KxDbOle2Frame",    L"KxDb3dSolid",  L"KxDbBlockReference",
                                               L"KxDbPolyFaceMesh", L"KxDbSubDMesh", L"KxDbPolygonMesh"};

// Counts up to kMany what is drawn for objects: of a reference all that it shows.
class DrawnObjects {
 public:
  int countFor(const KxArray<KxDbObjectId>& ids) {
    int count = 0;
    for (const KxDbObjectId& id : ids) {
      const KxDbObjectId block = contentsOfReference(id);
      count += block.isNull() ? 1 : countIn(block);
      if (count >= kMany) return kMany;
    }
    return count;
  }

 private:
  int countIn(KxDbObjectId block) {
    if (const auto known = counts_.find(block); known != counts_.end()) return known->second;
    const KxDbObjectPointer<KxDbBlockTableRecord> contents(block);
    counts_[block] = 1;  // also for what shows itself
    return counts_[block] = contents ? countFor(contents->entityIds()) : 1;
  }

  std::map<KxDbObjectId, int> counts_;
};

bool isLarge(const KxArray<KxDbObjectId>& ids) {
  if (DrawnObjects().countFor(ids) >= kMany) return true;
  if (ids.length() < kManyHeavy) return false;
  int heavy = 0;
  for (const KxDbObjectId& id : ids) {
    const KxRxClass* kind = id.objectClass();
    const std::wstring_view name = kind ? kind->name() : L"";
    if (name == L"KxDbRasterImage") return true;
    heavy += std::find(std::begin(kHeavyClasses), std::end(kHeavyClasses), name) != std::end(kHeavyClasses);
    if (heavy == kManyHeavy) return true;
  }
  return false;
}

bool runsAnyOf(std::initializer_list<std::wstring_view> programs) {
  for (const std::wstring& running : GetRunningPrograms())
    for (const std::wstring_view program : programs)
      if (text::equalNoCase(running, program)) return true;
  return false;
}

}  // namespace

void CCopyClipboardCommand::choosePictures(const KxArray<KxDbObjectId>& ids) {
  const bool wantsOldFormat = runsAnyOf({L"CorelPP.exe", L"wordpad.exe"});
  if (wantsOldFormat) {
    metafilePicture = true;
    enhancedMetafile = false;
  }
  if (isLarge(ids)) {
    if (!wantsOldFormat) {
      metafilePicture = false;
      enhancedMetafile = runsAnyOf(
          {L"WINWORD.EXE", L"EXCEL.EXE", L"POWERPNT.EXE", L"wps.exe", L"soffice.exe", L"CorelDRW.exe"});
    }
    bitmap = runsAnyOf({L"MSPAINT.EXE"}) || metafilePicture || enhancedMetafile;
  }
  const CVrHostUi* ui = getHostUiObject();
  const int wanted = ui ? ui->exchangeSettings().pictures : CVrExchangeSettings().pictures;
  if (wanted == 1 && (metafilePicture || enhancedMetafile)) bitmap = false;
  if (wanted == 0) bitmap = metafilePicture = enhancedMetafile = false;
}
