#include "clipboard/drop/drop_menu.h"

#include <span>

#include "access/host_access.h"
#include "access/local_message.h"
#include "afx/menu.h"
#include "clipboard/drop/drop_geometry.h"
#include "kxcore/frame_services.h"
#include "win/keys.h"

namespace {

struct Row {
  std::uint32_t textId;
  const wchar_t* text;
  int code;
};

constexpr Row kOwnObjects[] = {{43340, L"&Move Here", kMoveHere},
                               {43341, L"&Copy Here", kCopyHere},
                               {43342, L"&Paste as Block", kBlockHere},
                               {43343, L"C&ancel", kNothing}};
constexpr Row kDrawing[] = {{43341, L"&Copy Here", kInsertObjects},
                            {43342, L"&Paste as Block", kInsertBlock},
                            {43344, L"Paste to &Orig Coords", kInsertAtOrigin},
                            {43343, L"C&ancel", kNothing}};
constexpr int kFirstId = 1000000;

}  // namespace

int showDropMenu(bool areOwnObjects) {
  const std::span<const Row> rows = areOwnObjects ? std::span(kOwnObjects) : std::span(kDrawing);
  CMenu menu;
  menu.CreatePopupMenu();
  int id = kFirstId;
  for (const Row& row : rows)
    menu.AppendMenu(MF_STRING, static_cast<UINT>(id++), messageText(row.textId, row.text));
  POINT at{};
  GetCursorPos(&at);
  CVrFrameServices* frame = hostFrameServices();
  const int chosen = frame ? frame->trackPopupMenu(menu.m_hMenu, at.x, at.y, 0, 0) - kFirstId : -1;
  return chosen >= 0 && chosen < 4 ? rows[static_cast<std::size_t>(chosen)].code : kNothing;
}
