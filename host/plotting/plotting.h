/*
 * Keeps plotters and plot style tables as lists in memory, which is why refreshing has nothing to
 * do. Being public, the lists can be replaced by other code in the host.
 */
#pragma once

#include <string>
#include <vector>

#include "kxcore/plotting.h"

class PlotterList : public CVrPlotterList {
 public:
  void refresh() override {}
  void names(KxArray<KxString>& names) const override;

  std::vector<std::wstring> all{L"None", L"Office printer", L"Large plotter.pc3", L"PDF.pc3"};
};

class PlotStyleTables : public CVrPlotStyleTables {
 public:
  void refresh() override {}
  int count() const override { return static_cast<int>(all.size()); }
  /* The index isn't checked; it has to be from 0 to count() - 1. */
  KxString path(int index) const override { return all[static_cast<std::size_t>(index)].path; }
  std::unique_ptr<CVrPlotStyleTable> open(const wchar_t* name) override;

  struct Table {
    std::wstring path;
    std::vector<std::wstring> styles;
  };
  /* The .ctb tables have no named styles, so they open with a styleCount() of 0. */
  std::vector<Table> all{{L"C:\\Plot styles\\black.ctb", {}},
                         {L"C:\\Plot styles\\grey.ctb", {}},
                         {L"C:\\Plot styles\\office.stb", {L"Normal", L"Thin", L"Thick"}}};
};

class PlotService : public CVrPlotSvr {
 public:
  void showPlotStamp() override;
  void showAutoPublish() override;
  void showPlotterManager() override;
  void showPlotStyleManager() override;
};
