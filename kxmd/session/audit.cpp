#include "session/audit.h"

#include "access/host_access.h"
#include "access/local_message.h"
#include "access/working_drawing.h"
#include "kxbase/status.h"
#include "kxcore/general_services.h"
#include "kxcore/prompts.h"
#include "session/audit_info.h"

void cmdAudit() {
  KxDbDatabase* database = workingDrawing();
  KxEdGeneralServices* services = hostGeneralServices();
  if (!database || !services) return;
  if (kxedInitGet(0, keywordText(10001, L"Yes No _Yes No")) != RTNORM) return;
  KxString answer;
  const int status =
      kxedGetKword(messageText(32501, L"是否更正检测到的任何错误？[是(Y)/否(N)] <N>: "), answer);
  if (status == RTCAN) return;
  KstxAuditInfo info(database, *services);
  KxDbAuditImp::setFixErrors(info, status == RTNORM && answer.compareNoCase(L"Yes") == 0);
  services->auditor()->auditDatabase(database, info);
}
