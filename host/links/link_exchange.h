#pragma once

#include "host/links/own_changes.h"
#include "kxdb/data_link.h"

// What is known of the numbers of a list. Another table may show it already.
ListNumbers numbersOfList(const KxDbDataLink& link, const LinkSource& source);

// How those such as 1.250 were read in the cells of a table, but for some places; mostly empty.
std::wstring signsInDoubt(const LinkSource& source, const KxDbTableLink& linked, const LinkedSheet& sheet,
                          const SheetTexts& own);

// A link while it exchanges data with its file. What fails is an exception that says why.
class LinkExchange {
 public:
  LinkExchange(KxDbDataLink& link, const LinkSource& source, const LinkedFileKind& kind);

  // False when the user doesn't want it, and nothing has changed.
  bool run(LinkDirection direction);

  // Whether the file has got anything. Formulas may then have other results, also of what others have
  // written.
  bool hasChangedFile() const { return hasChangedFile_; }
  // What the user has to know beside the success.
  const std::vector<std::wstring>& told() const { return told_; }
  // What the tables don't show or count as the file has it.
  const std::vector<std::wstring>& lacking() const { return lacking_; }

 private:
  // What only the user can decide.
  struct Question {
    SheetTexts contested;
    std::vector<std::wstring> aboutRows, aboutMeaning;

    bool isAboutList() const { return !aboutRows.empty() || !aboutMeaning.empty(); }
    std::wstring sentences() const;

    friend bool operator==(const Question&, const Question&) = default;
  };
  // Whether the other side takes the place of what is contested.
  struct Answer {
    Question asked;
    bool areReplaced = true;
  };

  static Question questionOf(const OwnChanges& own) {
    return {own.contested, own.aboutRows, own.aboutMeaning};
  }
  Question readOthers(const Answer& answer);
  Question writeOwn(const Question& allowed);
  void openForWrite();
  LinkedSheet read(const KxCellRange& range);
  SheetReading read(const LinkedTables& tables);
  void remember(KxDbTable& table, const KxDbTableLink& linked, const LinkedSheet& sheet,
                const SheetTexts& open = {}) const;
  void keepForm();
  bool mayReplace(const Question& asked, LinkDirection direction) const;
  void tell(const OwnChanges& own);
  void tellDoubtful(const KxDbTableLink& linked, const LinkedSheet& sheet, const SheetTexts& own);
  void takeOver(const OwnChanges& own);
  void reopenWithResults(LinkedTables& tables) const;
  void noteWritten(KxDbObjectId table, const OwnChanges& own, const SheetTexts& ofOthers);

  KxDbDataLink& link_;
  const LinkSource& source_;
  const LinkedFileKind& kind_;
  KxDbLinkedFile known_;
  ListForm form_;
  std::wstring otherSheet_;  // what the user has to know when the file's first one has changed
  bool hasChangedFile_ = false;
  std::vector<std::wstring> told_, lacking_;
};
