/*
 * Lets the user see and change the drawing's summary properties one after another, until Enter at
 * the choice of property or giving up ends it. A Property stands for either a built-in field, held
 * as a pointer to a member, or one of the user's own, found by its name. setProperties writes the
 * summary back after each change and reads it again for the next question.
 */
#include "host/commands/properties_command.h"

#include <optional>

#include "host/commands/own_commands.h"
#include "kxbase/status.h"
#include "kxcore/prompts.h"
#include "kxdb/services.h"
#include "kxdb/summary_info.h"

namespace {

// The keywords must match those in askProperty's list, or a built-in property would be taken for
// one of the user's own.
const struct {
  const wchar_t* keyword;
  KxString KxDbSummaryInfo::*value;
} kProperties[] = {
    {L"Title", &KxDbSummaryInfo::title},       {L"Subject", &KxDbSummaryInfo::subject},
    {L"Author", &KxDbSummaryInfo::author},     {L"Keywords", &KxDbSummaryInfo::keywords},
    {L"Comments", &KxDbSummaryInfo::comments}, {L"Hyperlinkbase", &KxDbSummaryInfo::hyperlinkBase},
};

struct Property {
  KxString value(const KxDbSummaryInfo& info) const {
    for (const auto& custom : info.custom)
      if (!built && custom.name.compareNoCase(name.view()) == 0) return custom.value;
    return built ? info.*built : KxString();
  }
  // One of the user's own without a value goes.
  void set(KxDbSummaryInfo& info, const KxString& value) const {
    if (built) {
      info.*built = value;
      return;
    }
    // Case doesn't count: with Project stored, PROJECT changes its value and the stored spelling
    // stays. Without a match, at ends as the length.
    int at = 0;
    while (at < info.custom.length() && info.custom[at].name.compareNoCase(name.view()) != 0) ++at;
    const bool isThere = at < info.custom.length();
    if (isThere && value.isEmpty())
      info.custom.removeAt(at);
    else if (isThere)
      info.custom[at].value = value;
    else if (!value.isEmpty())
      info.custom.append({name, value});
  }

  KxString KxDbSummaryInfo::*built = nullptr;  // null for one of the user's own
  KxString name = {};
};

std::optional<Property> askProperty() {
  KxString keyword, name;
  kxedInitGet(0, L"Title Subject Author Keywords Comments Hyperlinkbase cUstom");
  if (kxedGetKword(L"Enter property [Title/Subject/Author/Keywords/Comments/Hyperlinkbase/cUstom] <done>: ",
                   keyword) != RTNORM)
    return std::nullopt;
  for (const auto& property : kProperties)
    if (keyword == property.keyword) return Property{property.value};
  // Of the keywords only cUstom isn't in the table and gets here.
  if (kxedGetString(1, L"Enter its name: ", name) != RTNORM || name.isEmpty()) return std::nullopt;
  return Property{nullptr, name};
}

void setProperties() {
  KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  KxDbSummaryInfo info;
  while (kxdbGetSummaryInfo(drawing, info) == Kstx::eOk) {
    const auto property = askProperty();
    if (!property) return;
    const KxString present = property->value(info);
    KxString typed;
    if (kxedGetString(1, text::format(L"Enter its value, or . for none <%s>: ", present).c_str(), typed) !=
        RTNORM)
      return;
    // Enter keeps the present value. A lone dot clears it, so a dot can't itself be a value.
    if (typed.isEmpty()) continue;
    property->set(info, typed == L"." ? KxString() : typed);
    kxdbPutSummaryInfo(drawing, info);
  }
}

}  // namespace

void addPropertiesCommand(Commands& commands) { addOwnCommands(commands, {{L"DOCPROPS", setProperties}}); }
