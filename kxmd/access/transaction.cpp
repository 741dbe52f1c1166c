#include "access/transaction.h"

#include <utility>

#include "kxdb/database.h"
#include "kxdb/transaction.h"

DrawingTransaction::DrawingTransaction(const KxDbDatabase* database)
    : manager_(database ? database->transactionManager() : nullptr) {
  if (manager_) manager_->startTransaction();
}

DrawingTransaction::~DrawingTransaction() {
  if (manager_) manager_->abortTransaction();
}

void DrawingTransaction::keep() {
  if (KxDbTransactionManager* manager = std::exchange(manager_, nullptr)) manager->endTransaction();
}
