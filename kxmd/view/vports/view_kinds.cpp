#include "view/vports/view_kinds.h"

#include <iterator>

#include "access/local_message.h"

namespace {

constexpr std::uint32_t kFirstIsometric = 7;
constexpr KxGeVector3d kIsometric[] = {{-1, -1, 1}, {1, -1, 1}, {1, 1, 1}, {-1, 1, 1}};

// By kind; the string ids follow each other.
constexpr std::uint32_t kFirstNameId = 30022;
constexpr const wchar_t* kNames[] = {L"*当前*",     L"*俯视*",     L"*仰视*",    L"*前视*",
                                     L"*后视*",     L"*左视*",     L"*右视*",    L"西南等轴测",
                                     L"东南等轴测", L"东北等轴测", L"西北等轴测"};

}  // namespace

std::optional<KxGeVector3d> isometricDirection(std::uint32_t kind) {
  if (kind < kFirstIsometric || kind - kFirstIsometric >= std::size(kIsometric)) return std::nullopt;
  return kIsometric[kind - kFirstIsometric];
}

KxString presetViewName(std::uint32_t kind) {
  const std::uint32_t named = kind < std::size(kNames) ? kind : kCurrentView;
  return messageText(kFirstNameId + named, kNames[named]);
}
