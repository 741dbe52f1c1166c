#include "host/commands/text_commands.h"

#include "host/commands/new_entity.h"
#include "host/host.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxdb/mtext.h"

namespace {

CVrTextEditor* editor() {
  CVrTextEditor* given = Host::current().system.textEditor();
  if (!given) kxutPrintf(L"There is no editor for texts.\n");
  return given;
}

void newMText() {
  KxGePoint3d location;
  double height = 0;
  const KxDbDatabase* database = kxdbHostApplicationServices()->workingDatabase();
  if (!database || !editor() || kxedGetPoint(nullptr, L"Specify insertion point: ", location) != RTNORM)
    return;
  kxedInitGet(RSG_NOZERO | RSG_NONEG, nullptr);
  const int status = kxedGetDist(&location, L"Specify text height: ", height);
  if (status == RTNONE) height = database->textsize();
  if (status != RTNORM && status != RTNONE) return;
  auto text = std::make_unique<KxDbMText>();
  text->setTextStyle(database->textstyle());
  text->setLocation(location);
  text->setTextHeight(height);
  if (editor()->editMText(text.get(), false, false, false) == kTextEdited) draw(std::move(text));
}

void editText() {
  const std::vector<KxDbObjectId> chosen = Host::current().selection.ask(true);
  if (chosen.empty() || !editor()) return;
  const KxDbObjectPointer<KxDbMText> text(chosen.front(), KxDb::kForWrite);
  if (text)
    editor()->editMText(text.get(), false, false, false);
  else
    kxutPrintf(L"This is no text that can be edited.\n");
}

}  // namespace

void addTextCommands(Commands& commands) {
  const struct {
    const wchar_t* name;
    KxCommandHandler handler;
  } own[] = {{L"NEWMTEXT", newMText}, {L"EDITTEXT", editText}};
  for (const auto& command : own)
    commands.addCommand(L"HOST", command.name, command.name, 0, command.handler, nullptr);
}
