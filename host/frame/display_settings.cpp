/*
 * Serves the display options of layouts, the smoothness of circles in the current viewport, the
 * command line's font, and requests to show or redraw parts of the frame. Options and font live in
 * the profile, the number of circle sides in the drawing itself. The requests for dialogs and
 * redrawing are only logged.
 */
#include "kxcore/display_settings.h"

#include "host/frame/command_font.h"
#include "host/host.h"
#include "host/kxcore/general_services.h"
#include "host/kxcore/system.h"
#include "host/kxdb/drawings.h"
#include "kxbase/status.h"
#include "kxcore/documents.h"
#include "kxcore/general_services.h"
#include "kxdb/database.h"
#include "kxdb/open.h"
#include "kxdb/services.h"
#include "kxdb/view_records.h"
#include "kxdb/viewport.h"
#include "kxgi/selection_style.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

CVrLayoutDisplay::~CVrLayoutDisplay() = default;

namespace {

constexpr const wchar_t* kDisplaySection = L"Layout Display";

class LayoutDisplay : public CVrLayoutDisplay {
 public:
  bool option(int number) const override {
    constexpr int kMakesViewport = 6;
    // Without an entry in the profile, option 6 is off and the others are on.
    int on = number != kMakesViewport;
    Host::current().system.profileValues.readInt(kDisplaySection, nameOf(number).c_str(), on);
    return on != 0;
  }
  void setOption(int number, bool on) override {
    Host::current().system.profileValues.writeInt(kDisplaySection, nameOf(number).c_str(), on);
  }

 private:
  // Reading and writing share this name, so option 3 is found again under Option3. Another pattern
  // would lose what profiles hold.
  static std::wstring nameOf(int number) { return text::format(L"Option%d", number); }
};

// Calls this with the viewport where the user works, of either kind.
template <typename Use>
int withCurrentViewport(KxDb::OpenMode mode, Use use) {
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  if (!drawing) return RTERROR;
  const KxDbObjectId id = Host::current().generalServices.currentViewport(drawing);
  // The id may belong to a record of the viewport table or to a viewport object, and opening it as
  // the wrong kind fails. The first pointer is gone before the second opens the same id. What the
  // callback returns is dropped.
  if (const KxDbObjectPointer<KxDbViewportTableRecord> record(id, mode); record) return use(*record), RTNORM;
  if (const KxDbObjectPointer<KxDbViewport> viewport(id, mode); viewport) return use(*viewport), RTNORM;
  return RTERROR;
}

void log(const wchar_t* call) { Machine::current().calls.add(call); }

}  // namespace

CVrLayoutDisplay* kxedLayoutDisplay() { return &Host::current().part<LayoutDisplay>(); }

int kxedGetCurVportCircleSides(int& sides) {
  // The number is left alone when there is no viewport to read.
  return withCurrentViewport(KxDb::kForRead, [&](const auto& viewport) { sides = viewport.circleSides(); });
}

int kxedSetCurVportCircleSides(int sides) {
  int before = 0;
  const int status = kxedGetCurVportCircleSides(before);
  // Passes on a failed reading, and opens nothing for writing when the number is the same already.
  if (status != RTNORM || before == sides) return status;
  // Must live until the writing is over, so that a locked layer doesn't hinder it.
  const LockedLayersOpen all;
  return withCurrentViewport(KxDb::kForWrite, [&](auto& viewport) { viewport.setCircleSides(sides); });
}

void kxedGetCmdBarFont(LOGFONTW& font) { font = Host::current().part<CommandFont>().read(); }
void kxedSetCmdBarFont(const LOGFONTW& font) { Host::current().part<CommandFont>().write(font); }

bool kxedHidesFileTabs() { return Machine::current().calls.answer(L"kxedHidesFileTabs", 0) != 0; }

void kxedUpdateScrollBars(KxApDocument* document) {
  // The document must not be null, for its title is taken at once.
  Machine::current().calls.add(L"kxedUpdateScrollBars", L"%s", document->documentTitle());
}
void kxedRefreshDocumentWindows(KxApDocument* document) {
  Machine::current().calls.add(L"kxedRefreshDocumentWindows", L"%s", document->documentTitle());
}

void kxedEnvColorDialog(int context, int element) {
  Machine::current().calls.add(L"kxedEnvColorDialog", L"%d, %d", context, element);
}
void kxedBeditSettingsDialog() { log(L"kxedBeditSettingsDialog"); }
void kxedLWeightDialog() { log(L"kxedLWeightDialog"); }
// Only hands out the function; the log has an entry once the caller runs it.
KxScaleListDialog getScaleListEditDialogFun() {
  return [] { log(L"the dialog for scales"); };
}

// A fixed blue, which no setting in the profile changes.
COLORREF KxGiSelectionStyle::defalutHLColor() { return RGB(0, 120, 215); }
