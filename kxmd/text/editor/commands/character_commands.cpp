/*
 * Carries out the commands that format characters and paragraphs or insert special ones.
 * Formatting is handed to an InplaceFormatting made for that one call, while insertions go through
 * the session's keyboard as if they were typed. Where a function serves several commands, the
 * distance of the id from the first of them picks the entry of a table.
 */
#include "text/editor/commands/commands.h"
#include "text/editor/formatting.h"
#include "text/editor/session.h"
#include "text/model/codes.h"

void InplaceCommands::toggleBold(InplaceSession& session, unsigned) {
  InplaceFormatting(session).toggleBold();
}
void InplaceCommands::toggleItalic(InplaceSession& session, unsigned) {
  InplaceFormatting(session).toggleItalic();
}
void InplaceCommands::toggleOverline(InplaceSession& session, unsigned) {
  InplaceFormatting(session).toggleOverline();
}
void InplaceCommands::toggleUnderline(InplaceSession& session, unsigned) {
  InplaceFormatting(session).toggleUnderline();
}
void InplaceCommands::toUpperCase(InplaceSession& session, unsigned) {
  InplaceFormatting(session).toUpperCase();
}
void InplaceCommands::toLowerCase(InplaceSession& session, unsigned) {
  InplaceFormatting(session).toLowerCase();
}
void InplaceCommands::removeCharacterFormatting(InplaceSession& session, unsigned) {
  InplaceFormatting(session).removeCharacterFormatting();
}
void InplaceCommands::removeParagraphFormatting(InplaceSession& session, unsigned) {
  InplaceFormatting(session).removeParagraphFormatting();
}
void InplaceCommands::removeAllFormatting(InplaceSession& session, unsigned) {
  InplaceFormatting(session).removeAllFormatting();
}

void InplaceCommands::setCharset(InplaceSession& session, unsigned id) {
  // The command id is turned into a character set first, so the formatting knows nothing of
  // commands.
  InplaceFormatting(session).setCharset(charsetOfCommand(id));
}

void InplaceCommands::insertColumnBreak(InplaceSession& session, unsigned) {
  // The kind is asked first, so the columns are looked up only for multiline text. Text without
  // columns ignores the command.
  if (session.kind == InplaceSession::Multiline &&
      session.model->mtext()->getColumnType() != KxDbMText::kNoColumns)
    session.keyboard.insertText(kColumnBreak);
}

void InplaceCommands::insertHardSpace(InplaceSession& session, unsigned) {
  // The code is one of multiline text and is not inserted into a single line.
  if (session.kind != InplaceSession::SingleLine) session.keyboard.insertText(kHardSpace);
}

void InplaceCommands::insertSign(InplaceSession& session, unsigned id) {
  constexpr const wchar_t* kSigns[] = {L"%%D", L"%%P", L"%%C"};
  // InsertDegree must be the lowest of three consecutive ids, in the order of the table; nothing
  // here checks the index.
  session.keyboard.insertText(kSigns[id - TextCommand::InsertDegree], true);
}

void InplaceCommands::insertSymbol(InplaceSession& session, unsigned id) {
  constexpr wchar_t kSymbols[] = {0x2248, 0x2220, 0xE100, 0x2104, 0x0394, 0x0278, 0xE101, 0x2261, 0xE200,
                                  0xE102, 0x2260, 0x2126, 0x03A9, 0x214A, 0x2082, 0x00B2, 0x00B3};
  // The table has 17 entries, so the ids may run from InsertAlmostEqual to 16 above it. Every
  // entry fits one wchar_t, which is why a string of length 1 is enough.
  session.keyboard.insertText(std::wstring(1, kSymbols[id - TextCommand::InsertAlmostEqual]), true);
}
