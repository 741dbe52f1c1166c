#pragma once

// The application's help: at a topic of a help file, or of its own file when none is given.
int kxedHelp(const wchar_t* file, const wchar_t* topic, int command);
// At its start when there is no topic.
int kxedFunHelp(const wchar_t* topic);
