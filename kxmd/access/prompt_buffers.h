#pragma once

// Prompts that answer into a buffer of the caller. 5100 is a whole answer; -5008 one that was cut to the
// buffer, -5001 none; every other status is the host's, with an empty buffer.
int getKwordBuf132(const wchar_t* prompt, wchar_t* buffer);
int getKwordBuf256(const wchar_t* prompt, wchar_t* buffer);
int getStringBuf132(int allowSpaces, const wchar_t* prompt, wchar_t* buffer);
int getStringBuf256(int allowSpaces, const wchar_t* prompt, wchar_t* buffer);
int getKwordBuf1024(const wchar_t* prompt, wchar_t* buffer);
int getStringBuf1024(int allowSpaces, const wchar_t* prompt, wchar_t* buffer);
int getStringBuf260(int allowSpaces, const wchar_t* prompt, wchar_t* buffer);
int findFileBuf260(const wchar_t* name, wchar_t* buffer);
// The keyword that answered the last prompt, 256 characters.
int readKeywordInput(wchar_t* buffer);
int getInputText(wchar_t* buffer);  // 1024 characters
