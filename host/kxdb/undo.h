/*
 * Ties a drawing's journal to the database library's transaction and undo interfaces: one class
 * may change the journal, the other only reads it.
 */
#pragma once

#include "host/kxdb/journal.h"
#include "kxdb/transaction.h"
#include "kxdb/undo.h"

class DrawingTransactions : public KxDbTransactionManager {
 public:
  explicit DrawingTransactions(Journal& journal) : journal_(journal) {}
  void startTransaction() override;
  void abortTransaction() override;
  void endTransaction() override;

 private:
  /* Held by reference, so the journal must outlive this object. */
  Journal& journal_;
};

class DrawingUndo : public KxDbUndoControllerEx {
 public:
  explicit DrawingUndo(const Journal& journal) : journal_(journal) {}
  int nextUndoEntryKind(KxString& label) const override;

 private:
  const Journal& journal_;
};
