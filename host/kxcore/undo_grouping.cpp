#include "host/kxcore/undo_grouping.h"

#include "host/host.h"
#include "host/kxcore/system.h"

namespace {

constexpr const wchar_t* kSection = L"Editor Configuration";

constexpr struct {
  int bit;
  const wchar_t* value;  // of the profile
} kGroupings[] = {{kGroupsZooms, L"UndoZoomPanGrouping"}, {kGroupsLayers, L"UndoLayerGrouping"}};

constexpr struct {
  std::wstring_view command;
  int bit;
} kGrouped[] = {{L"ZOOM", kGroupsZooms},   {L"RTZOOM", kGroupsZooms}, {L"PAN", kGroupsZooms},
                {L"-PAN", kGroupsZooms},   {L"RTPAN", kGroupsZooms},  {L"LAYER", kGroupsLayers},
                {L"-LAYER", kGroupsLayers}};

}  // namespace

int undoGrouping() {
  int bits = 0;
  for (const auto& [bit, value] : kGroupings) {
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

int groupingOf(std::wstring_view command) {
  for (const auto& grouped : kGrouped)
    if (grouped.command == command) return grouped.bit;
  return 0;
}
