#pragma once

class KxDbDatabase;
class KxDbTransactionManager;

// Takes all changes of a drawing back at its end, unless they are to be kept.
class DrawingTransaction {
 public:
  explicit DrawingTransaction(const KxDbDatabase* database);
  ~DrawingTransaction();
  DrawingTransaction(const DrawingTransaction&) = delete;
  DrawingTransaction& operator=(const DrawingTransaction&) = delete;

  void keep();

 private:
  KxDbTransactionManager* manager_;
};
