/*
 * Runs a spreadsheet program through automation and makes sure that it ends. The workbook that
 * openSheet stores is closed by the destructor before the program itself quits.
 */
#include "clipboard/spreadsheet/spreadsheet_program.h"

#include "access/leading_number.h"

using namespace sheet_members;

namespace {

// A program that was busy gets a second chance.
template <typename Call>
void insist(Call call) noexcept {
  // A second failure is swallowed as well, because an exception that left a destructor would end
  // the process.
  for (int i = 0; i < 2; ++i) try {
      call();
      return;
    } catch (const AutomationError&) {
    }
}

}  // namespace

SpreadsheetProgram::~SpreadsheetProgram() {
  // False drops changes, so that no question about saving holds up the quit.
  if (workbook_) insist([this] { workbook_.call(kClose, false, KxString(), 0); });
  if (application_) insist([this] { application_.call(kQuit); });
}

AutomationObject SpreadsheetProgram::openSheet(const KxString& path) {
  constexpr int kNoMacros = 3;
  // Must come before the workbook is added, since it acts on files opened afterwards.
  application_.putByName(L"AutomationSecurity", kNoMacros);
  workbook_ = AutomationObject(application_.object(kWorkbooks).call(kAdd, path));
  return workbook_.object(kWorksheets).object(kItem, 1);
}

void SpreadsheetProgram::allowClipboardFiles() const {
  constexpr int kLastWithoutCheck = 12;
  // Version "14.0" gives 14 and sets the property, "12.0" doesn't.
  if (leadingNumber(fetchApplicationVersion(application_)) > kLastWithoutCheck)
    application_.putByName(L"FileValidation", 1);
}

KxString fetchApplicationVersion(const AutomationObject& application) {
  return application.get(kVersion).text();
}
