#pragma once

// Takes a command's name away from the user, or gives it back. A point before the name still runs it. Answers
// 0 when there is no such command.
int kxedCmdUndefine(const wchar_t* name, int undefined);
