/*
 * Asks for a command name and undefines or redefines that command; without a name nothing changes,
 * and a name that isn't found brings a message.
 */
#include "utility/undefine.h"

#include "access/complain.h"
#include "access/local_message.h"
#include "access/prompt_buffers.h"
#include "kxbase/status.h"
#include "kxcore/undefined_commands.h"

namespace {

void setUndefined(bool undefined) {
  wchar_t name[256];
  if (getStringBuf256(0, messageText(31871, L"\n输入命令名: "), name) != RTNORM) return;
  if (kxedCmdUndefine(name, undefined) == 0) complain(messageText(31872, L"\n未知命令名。"));
}

}  // namespace

void cmdUndefine() { setUndefined(true); }
void cmdRedefine() { setUndefined(false); }
