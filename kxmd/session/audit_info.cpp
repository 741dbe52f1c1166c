#include "session/audit_info.h"

#include "access/complain.h"
#include "access/local_message.h"
#include "access/variables.h"
#include "kxcore/general_services.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "kxdb/database.h"
#include "win/time.h"

namespace {

std::wstring now() {
  constexpr const wchar_t* kDays[] = {L"Sun", L"Mon", L"Tue", L"Wed", L"Thu", L"Fri", L"Sat"};
  constexpr const wchar_t* kMonths[] = {L"Jan", L"Feb", L"Mar", L"Apr", L"May", L"Jun",
                                        L"Jul", L"Aug", L"Sep", L"Oct", L"Nov", L"Dec"};
  SYSTEMTIME time;
  GetLocalTime(&time);
  return text::format(L"%s %s %2d %02d:%02d:%02d %d", kDays[time.wDayOfWeek], kMonths[time.wMonth - 1],
                      time.wDay, time.wHour, time.wMinute, time.wSecond, time.wYear);
}

}  // namespace

KstxAuditInfo::KstxAuditInfo(KxDbDatabase* database, KxEdGeneralServices& services) : services_(services) {
  if (integerVariable(L"AUDITCTL").value_or(0) != 0) openReport(*database);
  services_.setAuditReporter(this, kxedPrompt);
}

KstxAuditInfo::~KstxAuditInfo() {
  services_.setAuditReporter(nullptr, nullptr);
  if (report_ && !report_->finish()) complain(messageText(35129, L"\n无法写入核查报告: %s\n"), reportPath_);
}

void KstxAuditInfo::openReport(const KxDbDatabase& database) {
  const KxString drawing = database.getFilename();
  if (drawing.isEmpty()) return;
  KxString path = drawing;
  kxutPathRenameExtension(path, L".adt");
  report_.emplace(path);
  reportPath_ = path;
  write(text::format(L"   %s   %s\n\n", drawing, now()));
}

void KstxAuditInfo::write(std::wstring text) const {
  if (!report_ || !report_->stream()) return;
  for (std::size_t at = 0; (at = text.find(L'\n', at)) != text.npos; at += 2) text.insert(at, 1, L'\r');
  const std::string bytes = text::toAnsi(text);
  std::fwrite(bytes.data(), 1, bytes.size(), report_->stream());
}

void KstxAuditInfo::passToHost(int errors, int fixes) { services_.defaultAuditReport(errors, fixes); }

void KstxAuditInfo::reportFinding(const wchar_t* name, const wchar_t* value, const wchar_t* validation,
                                  const wchar_t* defaultValue) {
  KxDbAuditImp::setLastInfo(*this, {name, value, validation, defaultValue}, 1);
  const struct {
    KxString before;
    const wchar_t *text, *after;
  } parts[] = {
      {L"", name, L", "},
      {L"", value, L", "},
      {messageText(35117, L"Validation: <"), validation, L">, "},
      {fixErrors() ? messageText(35118, L"Replaced by: <") : messageText(35119, L"Default value is: <"),
       defaultValue, L">."}};
  std::wstring line;
  for (const auto& part : parts)
    if (part.text && *part.text) line += text::format(L"%s%s%s", part.before, part.text, part.after);
  line += L'\n';
  kxedPrompt(line.c_str());
  write(line);
}
