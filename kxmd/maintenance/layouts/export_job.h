#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>

#include "kxdb/database.h"

// What was copied of the model behind one viewport.
struct ExportedViewport {
  double factor = 0;  // how many units of the model are one of the paper
  std::set<KxDbObjectId> clonedIds;
};

// A layout on its way into a drawing that has everything in model space.
struct ExportLayoutJob {
  KxDbObjectId paperId;
  KxDbDatabase& sourceDb;
  std::unique_ptr<KxDbDatabase> targetDb = {};
  KxDbObjectId overallViewportId = {};
  KxArray<KxDbObjectId> viewportIds = KxArray<KxDbObjectId>();  // without the overall one
  KxString fileName = {};
  KxArray<ExportedViewport> exports = KxArray<ExportedViewport>();
  // By the layers that viewports freeze, and the blocks' own names: those that they got when parts on these
  // layers were left out.
  std::map<std::set<KxDbObjectId>, std::map<std::wstring, KxString>> blocksWithout = {};
  int lostViewports = 0;                           // whose contents couldn't be copied
  std::set<KxDbObjectId> repeatedReferences = {};  // that an earlier viewport has brought
  bool fromLisp = false;
};
