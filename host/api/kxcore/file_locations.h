#pragma once

#include "kxbase/array.h"
#include "kxbase/string.h"

class CWnd;

// A place where the application looks for files, or a heading above such places.
class FileLocationNode {
 public:
  enum Flags { kReadOnly = 1, kContainer = 2 };  // under a container, nodes can be added

  FileLocationNode() = default;
  FileLocationNode(const FileLocationNode&) = delete;
  FileLocationNode& operator=(const FileLocationNode&) = delete;
  // With its children.
  virtual ~FileLocationNode();

  virtual const wchar_t* label() const = 0;
  virtual void setLabel(const wchar_t* text) = 0;
  virtual int collapsedIcon() const = 0;
  virtual int expandedIcon() const = 0;
  virtual int flags() const = 0;
  virtual const wchar_t* helpText() const = 0;  // or null
  // The two that only those without a parent know: the stored values come in afresh, and go back.
  virtual void prepare() = 0;
  virtual void commit() = 0;
  virtual bool isShared() const = 0;
  virtual bool validate(const wchar_t* text) const = 0;
  // Lets the user choose. Answers whether he did.
  virtual bool browse(KxString& text, CWnd* owner) = 0;
  virtual FileLocationNode* createChild() = 0;  // or null

  // In the order in which the user sees them.
  KxArray<FileLocationNode*> children;
};

// Looks for files where the profile says now.
void kxedUpdatePathEnv();
void kxedRefreshFonts();
