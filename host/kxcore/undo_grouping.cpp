/*
 * Translates between the grouping bits of the undo control and the values of the profile, one
 * value for each bit, and recognises commands that only change the view.
 */
#include "host/kxcore/undo_grouping.h"

#include <algorithm>

#include "host/host.h"
#include "host/kxcore/system.h"

namespace {

constexpr const wchar_t* kSection = L"Editor Configuration";

constexpr struct {
  int bit;
  const wchar_t* value;  // of the profile
} kGroupings[] = {{kGroupsZooms, L"UndoZoomPanGrouping"}, {kGroupsLayers, L"UndoLayerGrouping"}};

constexpr std::wstring_view kZooms[] = {L"ZOOM", L"RTZOOM", L"PAN", L"-PAN", L"RTPAN"};

}  // namespace

int undoGrouping() {
  int bits = 0;
  for (const auto& [bit, value] : kGroupings) {
    // Starts as wanted, so a value that the read leaves untouched switches the grouping on.
    int isWanted = 1;
    Host::current().system.profileValues.readInt(kSection, value, isWanted);
    if (isWanted) bits |= bit;
  }
  return bits;
}

void setUndoGrouping(int undoControl) {
  for (const auto& [bit, value] : kGroupings)
    Host::current().system.profileValues.writeInt(kSection, value, (undoControl & bit) != 0);
}

bool isZoom(std::wstring_view command) {
  // Compares the whole name exactly, so a name in small letters isn't found.
  return std::find(std::begin(kZooms), std::end(kZooms), command) != std::end(kZooms);
}
