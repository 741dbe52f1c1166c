#pragma once

#include <optional>
#include <string>

#include "access/replaced_file.h"
#include "kxdb/audit.h"

class KxEdGeneralServices;

// Shows each finding of an audit on the command line and, as AUDITCTL says, writes it to a file beside the
// drawing. The host reports to this object for as long as it lives.
class KstxAuditInfo : public KxDbAuditInfo, public KxDbAuditReporter {
 public:
  KstxAuditInfo(KxDbDatabase* database, KxEdGeneralServices& services);
  ~KstxAuditInfo() override;
  KstxAuditInfo(const KstxAuditInfo&) = delete;
  KstxAuditInfo& operator=(const KstxAuditInfo&) = delete;

  void passToHost(int errors, int fixes) override;
  void reportFinding(const wchar_t* name, const wchar_t* value, const wchar_t* validation,
                     const wchar_t* defaultValue) override;

 private:
  void openReport(const KxDbDatabase& database);
  void write(std::wstring text) const;

  KxEdGeneralServices& services_;
  std::optional<ReplacedFile> report_;
  KxString reportPath_;
};
