#pragma once

#include "host/links/own_changes.h"
#include "kxdb/data_link.h"

// A link while it exchanges data with its file. What fails is an exception that says why.
class LinkExchange {
 public:
  LinkExchange(KxDbDataLink& link, const LinkSource& source, const LinkedFileKind& kind);

  // False when the user doesn't want it, and nothing has changed.
  bool run(LinkDirection direction);

  // What the user has to know beside the success.
  const std::vector<std::wstring>& told() const { return told_; }

 private:
  // What the user was asked for, and whether the other side takes its place.
  struct Answer {
    SheetTexts contested;
    bool areReplaced = true;
  };

  SheetTexts readOthers(const Answer& answer);
  SheetTexts writeOwn(const SheetTexts& allowed);
  void openForWrite();
  LinkedSheet read(const KxCellRange& range);
  void remember(KxDbTable& table, const KxDbTableLink& linked, const LinkedSheet& sheet,
                const SheetTexts& open = {}) const;
  void keepForm();
  bool mayReplace(const SheetTexts& contested, LinkDirection direction) const;
  void takeOver(const SheetTexts& written);

  KxDbDataLink& link_;
  const LinkSource& source_;
  const LinkedFileKind& kind_;
  KxDbLinkedFile known_;
  ListForm form_;
  std::wstring otherSheet_;  // what the user has to know when the file's first one has changed
  bool areLinesMoved_ = false;
  std::vector<std::wstring> told_;
};
