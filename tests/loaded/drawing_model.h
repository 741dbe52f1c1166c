#pragma once

#include <algorithm>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "host/host.h"
#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "kxdb/view_records.h"

// What stands in a drawing, as plainly as it can be said: the things of each block by its name, those of
// model space under none and the view that it was left with under kView.
struct Thing {
  std::wstring text;
  std::wstring block;  // that a reference shows

  friend bool operator==(const Thing&, const Thing&) = default;
  friend std::ostream& operator<<(std::ostream& out, const Thing& thing) {
    return out << text::toUtf8(thing.text + L" " + thing.block);
  }
};
using Things = std::vector<Thing>;
using Contents = std::map<std::wstring, Things>;
constexpr const wchar_t* kView = L"*view";

inline Thing thingOf(KxDbEntity& entity) {
  const auto at = [](const KxGePoint3d& p) { return text::format(L"%g,%g", p.x, p.y); };
  if (const auto* line = KxDbLine::cast(&entity))
    return {L"line " + at(line->startPoint()) + L" " + at(line->endPoint()), L""};
  if (const auto* circle = KxDbCircle::cast(&entity))
    return {text::format(L"circle %s %g", at(circle->center()), circle->radius()), L""};
  const auto* reference = KxDbBlockReference::cast(&entity);
  const KxDbObjectPointer<KxDbBlockTableRecord> block(reference->blockTableRecord());
  return {L"insert " + at(reference->position()), std::wstring(block->getName().view())};
}

inline Contents modelOf(const KxDbDatabase& drawing) {
  Contents contents;
  const KxDbObjectPointer<KxDbBlockTable> blocks(drawing.symbolTableId(KxDbBlockTable::desc()));
  for (const KxDbObjectId id : blocks->recordIds()) {
    const KxDbObjectPointer<KxDbBlockTableRecord> block(id);
    if (block->getName() == kKxDbPaperSpace) continue;
    Things& things =
        contents[block->getName() == kKxDbModelSpace ? L"" : std::wstring(block->getName().view())];
    const std::wstring path(block->pathName().view());  // C:\name.dwg
    if (!path.empty()) things = {{L"=" + path.substr(3, path.size() - 7), L""}};
    for (const KxDbObjectId entity : block->entityIds())
      things.push_back(thingOf(*KxDbObjectPointer<KxDbEntity>(entity)));
  }
  const KxDbObjectPointer<KxDbViewportTableRecord> view(kxdbGetCurVportTableRecordId(&drawing));
  const KxGePoint3d target = view->target();
  contents[kView] = {
      {text::format(L"%.17g %.17g %.17g,%.17g", view->width(), view->height(), target.x, target.y), L""}};
  return contents;
}

// The drawing that a block stands for; empty for one with things of its own.
inline std::wstring attachedTo(const Things& block) {
  return !block.empty() && block[0].text.starts_with(L"=") ? block[0].text : L"";
}
