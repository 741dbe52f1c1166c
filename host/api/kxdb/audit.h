#pragma once

#include "kxbase/string.h"

class KxDbDatabase;

// What an audit may do, and what it has found so far.
class KxDbAuditInfo {
 public:
  bool fixErrors() const { return fixErrors_; }
  int numErrors() const { return errors_; }
  int numFixes() const { return fixes_; }

 private:
  friend class KxDbAuditImp;

  bool fixErrors_ = false;
  int errors_ = 0;
  int fixes_ = 0;
};

// One error: what has it, the value that is wrong, what the value has to be, and what it becomes.
struct KxDbAuditFinding {
  KxString name;
  KxString value;
  KxString validation;
  KxString defaultValue;
};

class KxDbAuditImp {
 public:
  static void setFixErrors(KxDbAuditInfo& info, bool fix);
  // Counts so many errors like this one.
  static void setLastInfo(KxDbAuditInfo& info, const KxDbAuditFinding& finding, int count);
};

// Hears from the host's auditor.
class KxDbAuditReporter {
 public:
  virtual ~KxDbAuditReporter();
  // The result at the end.
  virtual void passToHost(int errors, int fixes) = 0;
  virtual void reportFinding(const wchar_t* name, const wchar_t* value, const wchar_t* validation,
                             const wchar_t* defaultValue) = 0;
};

class KxDbAuditor {
 public:
  virtual ~KxDbAuditor();
  virtual void auditDatabase(KxDbDatabase* database, KxDbAuditInfo& info) = 0;
};
