#include "host/commands/properties_command.h"

#include "host/commands/own_commands.h"
#include "kxbase/status.h"
#include "kxcore/prompts.h"
#include "kxdb/services.h"
#include "kxdb/summary_info.h"

namespace {

const struct {
  const wchar_t* keyword;
  KxString KxDbSummaryInfo::*value;
} kProperties[] = {
    {L"Title", &KxDbSummaryInfo::title},       {L"Subject", &KxDbSummaryInfo::subject},
    {L"Author", &KxDbSummaryInfo::author},     {L"Keywords", &KxDbSummaryInfo::keywords},
    {L"Comments", &KxDbSummaryInfo::comments}, {L"Hyperlinkbase", &KxDbSummaryInfo::hyperlinkBase},
};

// One without a value goes.
void setCustom(KxDbSummaryInfo& info, const KxString& name, const KxString& value) {
  for (int i = 0; i < info.custom.length(); ++i) {
    if (info.custom[i].name.compareNoCase(name.view()) != 0) continue;
    info.custom[i].value = value;
    if (value.isEmpty()) info.custom.removeAt(i);
    return;
  }
  if (!value.isEmpty()) info.custom.append({name, value});
}

void setProperties() {
  KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  KxDbSummaryInfo info;
  while (kxdbGetSummaryInfo(drawing, info) == Kstx::eOk) {
    KxString keyword, name, value;
    kxedInitGet(0, L"Title Subject Author Keywords Comments Hyperlinkbase cUstom");
    if (kxedGetKword(L"Enter property [Title/Subject/Author/Keywords/Comments/Hyperlinkbase/cUstom] <done>: ",
                     keyword) != RTNORM)
      return;
    const bool isCustom = keyword == L"cUstom";
    if (isCustom && (kxedGetString(1, L"Enter its name: ", name) != RTNORM || name.isEmpty())) return;
    if (kxedGetString(1, L"Enter its value: ", value) != RTNORM) return;
    if (isCustom) setCustom(info, name, value);
    for (const auto& property : kProperties)
      if (keyword == property.keyword) info.*property.value = value;
    kxdbPutSummaryInfo(drawing, info);
  }
}

}  // namespace

void addPropertiesCommand(Commands& commands) { addOwnCommands(commands, {{L"DOCPROPS", setProperties}}); }
