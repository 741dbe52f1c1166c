#pragma once

// Changes of a drawing that can be taken back as a whole.
class KxDbTransactionManager {
 public:
  virtual ~KxDbTransactionManager();
  // Also inside another one.
  virtual void startTransaction() = 0;
  // Takes back what has changed since the last start.
  virtual void abortTransaction() = 0;
  // Keeps it.
  virtual void endTransaction() = 0;
};
