#pragma once

#include <string>
#include <vector>

#include "platform/controls/label_edit.h"
#include "win/list_view.h"

// A list of rows with a text for each column. Any number of rows may be selected; one has the focus.
class ListView : public LabelledControl {
 public:
  struct Column {
    std::wstring text;
    int width = 0;
    int format = LVCFMT_LEFT;
  };
  struct Row {
    std::vector<std::wstring> texts;
    std::uintptr_t data = 0;
    int image = 0;
    UINT state = 0;
  };

  static constexpr UINT kUnchecked = INDEXTOSTATEIMAGEMASK(1), kChecked = INDEXTOSTATEIMAGEMASK(2);

  using LabelledControl::LabelledControl;

  LRESULT handle(UINT message, WPARAM wParam, LPARAM lParam) override;
  std::function<void()> action(std::wstring_view verb, const std::wstring& argument) override;
  std::wstring look() const override;

  int count() const { return static_cast<int>(rows.size()); }
  bool has(int row) const { return row >= 0 && row < count(); }
  Row& row(int at) { return rows[static_cast<std::size_t>(at)]; }
  const std::wstring& text(int row, int column) const;

  int insert(int at, const Row& row);
  bool remove(int at);
  void clear();
  void setText(int row, int column, const std::wstring& text);
  // Of one row, or of all when it is -1. The parent learns of each row that changes.
  void setState(int row, UINT state, UINT mask);
  // The next row after the given one that has all of these states, or -1.
  int next(int after, UINT state) const;

  DWORD extendedStyle() const { return extendedStyle_; }
  // Answers the one that was set before.
  DWORD setExtendedStyle(DWORD style);

  // Of a whole row, or of one of its columns.
  RECT rectOf(int row) const;
  RECT rectOf(int row, int column) const;
  int rowAt(POINT point) const;

  // The edit in which the user changes a row's first text; none when the parent refuses.
  HWND editLabel(int row);

  std::vector<Column> columns;
  std::vector<Row> rows;
  int rowHeight = 16;

 protected:
  void paint(HDC context) override;
  UINT colorMessage() const override { return 0; }
  void takeLabel(std::wstring* typed) override;

 private:
  LRESULT notifyOf(UINT code, int row, UINT changed = 0, UINT newState = 0, UINT oldState = 0);
  void select(const std::vector<int>& chosen);
  bool chosenRows(std::wstring_view argument, std::vector<int>& chosen) const;
  void pressKey(WPARAM key);

  void turnCheck(int row);

  DWORD extendedStyle_ = 0;
  int editedRow_ = -1;
};
