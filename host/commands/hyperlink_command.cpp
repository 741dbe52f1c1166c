/*
 * Gives all chosen objects the same link, or takes their links away, with the link of the first
 * one as the proposal.
 */
#include "host/commands/hyperlink_command.h"

#include "host/commands/choose_for_more.h"
#include "host/commands/moving_commands.h"
#include "host/commands/own_commands.h"
#include "host/host.h"
#include "host/kxcore/edit_services.h"
#include "host/kxdb/drawings.h"

namespace {

void hyperlink() {
  const auto chosen = chooseForMore();
  if (!chosen) return;
  const auto* first = chosen->isEmpty() ? nullptr : liveObject<KxDbObject>((*chosen)[0]);
  Hyperlink link = first ? hyperlinkOf(*first).value_or(Hyperlink()) : Hyperlink();
  if (!askForLink(L"Enter file or web address, or . for no link", link.url)) return;
  EditInteractive& editor = Host::current().part<EditInteractive>();
  // A point stands for no link. It is handled before the text is asked, which would have no use
  // then.
  if (link.url == L".") {
    for (const KxDbObjectId& id : changeable(*chosen)) editor.removeHyperlink(id);
    return;
  }
  // An empty address changes nothing, and the text isn't asked either.
  if (link.url.isEmpty() || !askForLink(L"Enter text to show", link.text)) return;
  for (const KxDbObjectId& id : changeable(*chosen)) editor.setHyperlink(link.text, link.url, id);
}

}  // namespace

void addHyperlinkCommand(Commands& commands) { addOwnCommands(commands, {{L"HYPERLINK", hyperlink}}); }
