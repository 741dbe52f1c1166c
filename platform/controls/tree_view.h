#pragma once

#include <list>
#include <unordered_set>

#include "platform/controls/label_edit.h"
#include "win/tree_view.h"

struct TreeItem {
  std::wstring text;
  HTREEITEM parent = nullptr;
  int image = 0;
  int selectedImage = 0;
  UINT state = 0;
  std::uintptr_t data = 0;
  std::list<std::unique_ptr<TreeItem>> children = {};
  std::list<std::unique_ptr<TreeItem>>::iterator place = {};  // among its siblings
};

// Items below items. One is the selected one; code may mark others as selected too.
class TreeView : public LabelledControl {
 public:
  static constexpr int kItemHeight = 16, kIndent = 16;
  static constexpr UINT kUnchecked = 0x1000, kChecked = 0x2000;

  using LabelledControl::LabelledControl;

  LRESULT handle(UINT message, WPARAM wParam, LPARAM lParam) override;
  std::function<void()> action(std::wstring_view verb, const std::wstring& argument) override;
  std::wstring look() const override;

  // Whether the item is still there.
  bool has(HTREEITEM item) const { return items_.contains(item); }
  int count() const { return static_cast<int>(items_.size()); }
  HTREEITEM insert(std::unique_ptr<TreeItem> item, HTREEITEM after);
  bool remove(HTREEITEM item);
  void select(HTREEITEM item);
  void expand(HTREEITEM item, UINT how);
  // To the next of its state pictures, and after the last to the first.
  void turnCheck(HTREEITEM item);
  // Among its siblings; null at the end.
  HTREEITEM next(HTREEITEM item) const;
  HTREEITEM previous(HTREEITEM item) const;

  // Those that the user sees, from the top.
  std::vector<HTREEITEM> shown() const;
  RECT rectOf(HTREEITEM item) const;
  HTREEITEM itemAt(POINT point) const;
  // Whether the item has a check box there.
  bool isOnCheck(HTREEITEM item, POINT point) const;
  HWND editLabel(HTREEITEM item);

  int states = 2;  // pictures of check boxes
  TreeItem root;
  HTREEITEM selected = nullptr;

 protected:
  void takeLabel(std::wstring* typed) override;
  UINT colorMessage() const override { return 0; }
  void paint(HDC) override {}

 private:
  LRESULT notifyOf(UINT code, HTREEITEM before, HTREEITEM item, UINT what = 0);
  HTREEITEM named(std::wstring_view path) const;
  void press(HTREEITEM item, int x, UINT message, WPARAM keys);
  void pressKey(WPARAM key);
  void forget(const TreeItem& item);

  std::unordered_set<const TreeItem*> items_;
  HTREEITEM edited_ = nullptr;
};
