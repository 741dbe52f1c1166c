#include "view/vports/view_kinds.h"

#include <iterator>

#include "access/local_message.h"

namespace {

constexpr std::uint32_t kFirstIsometric = 7;
constexpr KxGeVector3d kIsometric[] = {{-1, -1, 1}, {1, -1, 1}, {1, 1, 1}, {-1, 1, 1}};

// By kind.
constexpr struct {
  std::uint32_t id;
  const wchar_t* text;
} kNames[] = {{30022, L"*当前*"},     {30023, L"*俯视*"},     {30024, L"*仰视*"},    {30025, L"*前视*"},
              {30026, L"*后视*"},     {30027, L"*左视*"},     {30028, L"*右视*"},    {30029, L"西南等轴测"},
              {30030, L"东南等轴测"}, {30031, L"东北等轴测"}, {30032, L"西北等轴测"}};

}  // namespace

std::optional<KxGeVector3d> isometricDirection(std::uint32_t kind) {
  if (kind < kFirstIsometric || kind - kFirstIsometric >= std::size(kIsometric)) return std::nullopt;
  return kIsometric[kind - kFirstIsometric];
}

KxString presetViewName(std::uint32_t kind) {
  const std::uint32_t named = kind < std::size(kNames) ? kind : kCurrentView;
  return messageText(kNames[named].id, kNames[named].text);
}
