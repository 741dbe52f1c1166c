/*
 * Commands that lead to the text editor which the system offers: one for a new paragraph text, one
 * for new single lines and one for text already drawn. The two that make text share askPlace for
 * the point and the height, and newText for the style. Without an editor they print a message and
 * change nothing.
 */
#include "host/commands/text_commands.h"

#include "host/commands/new_entity.h"
#include "host/host.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxdb/mtext.h"
#include "kxdb/text.h"

namespace {

CVrTextEditor* editor() {
  CVrTextEditor* given = Host::current().system.textEditor();
  if (!given) kxutPrintf(L"There is no editor for texts.\n");
  return given;
}

struct Place {
  KxGePoint3d at;
  double height;
};

// The editor is tested before the first question, so newMText and newLines can use it without
// testing again.
std::optional<Place> askPlace() {
  const KxDbDatabase* database = kxdbHostApplicationServices()->workingDatabase();
  Place place;
  if (!database || !editor() || kxedGetPoint(nullptr, L"Specify start point: ", place.at) != RTNORM)
    return std::nullopt;
  // Zero and negative heights are refused, but Enter is allowed: it comes back as RTNONE and
  // stands for the text size of the drawing.
  kxedInitGet(RSG_NOZERO | RSG_NONEG, nullptr);
  const int status = kxedGetDist(&place.at, L"Specify text height: ", place.height);
  if (status == RTNONE) place.height = database->textsize();
  return status == RTNORM || status == RTNONE ? std::optional(place) : std::nullopt;
}

// The two kinds of text name their height setter differently, so the choice has to be made while
// compiling.
template <typename Text>
std::unique_ptr<Text> newText(double height) {
  auto text = std::make_unique<Text>();
  text->setTextStyle(kxdbHostApplicationServices()->workingDatabase()->textstyle());
  if constexpr (std::is_same_v<Text, KxDbMText>)
    text->setTextHeight(height);
  else
    text->setHeight(height);
  return text;
}

void newMText() {
  const auto place = askPlace();
  if (!place) return;
  auto text = newText<KxDbMText>(place->height);
  text->setLocation(place->at);
  // Unless the editor reports kTextEdited, the text is freed with its pointer and is not drawn.
  if (editor()->editMText(text.get(), false, false, false) == kTextEdited) draw(std::move(text));
}

void newLines() {
  const auto place = askPlace();
  if (!place) return;
  auto first = newText<KxDbText>(place->height);
  first->setPosition(place->at);
  KxArray<KxDbText*> lines;
  // The first line is given up to the editor with release. What comes back in lines is drawn, each
  // line under a new owner.
  editor()->editText(first.release(), &lines, false, 0);
  for (KxDbText* line : lines) draw(std::unique_ptr<KxDbText>(line));
}

void editText() {
  const std::vector<KxDbObjectId> chosen = Host::current().selection.ask(true);
  if (chosen.empty() || !editor()) return;
  const KxDbObjectPointer<KxDbEntity> object(chosen.front(), KxDb::kForWrite);
  if (KxDbMText* text = KxDbMText::cast(object.get()))
    editor()->editMText(text, false, false, false);
  else if (KxDbText* line = KxDbText::cast(object.get()))
    editor()->editText(line, nullptr, false, 0);
  else
    kxutPrintf(L"This is no text that can be edited.\n");
}

}  // namespace

void addTextCommands(Commands& commands) {
  const struct {
    const wchar_t* name;
    KxCommandHandler handler;
  } own[] = {{L"NEWMTEXT", newMText}, {L"NEWTEXT", newLines}, {L"EDITTEXT", editText}};
  for (const auto& command : own)
    commands.addCommand(L"HOST", command.name, command.name, 0, command.handler, nullptr);
}
