#pragma once

#include "kxbase/string.h"
#include "kxcore/system.h"
#include "kxdb/object_id.h"

class CWnd;
class KxDbBlockReference;
class KxDbFcf;
class KxDbMLeader;

// Edits of objects that other parts of the application do, among the named objects as "CVrEditInteractive".
// The object is open for writing.
class CVrEditInteractive : public CVrUnknown {
 public:
  static constexpr const wchar_t* kName = L"CVrEditInteractive";

  virtual void editBlockReference(KxDbBlockReference& reference) = 0;
  virtual void editToleranceFrame(KxDbFcf& frame) = 0;

  // Lets the user say where a link leads and what it shows; false when he gives up.
  virtual bool editHyperlink(KxString& url, KxString& text, CWnd* parent) = 0;
  // Keeps a link with an object, which is closed.
  virtual void setHyperlink(const KxString& text, const KxString& url, const KxDbObjectId& id) = 0;
};

// Where an object leads.
struct KxEdHyperlink {
  KxString target;
  KxString friendlyName;
  KxString subLocation;  // a place inside the target
  KxString description;
  int nesting = 0;  // how many blocks lie between the object and who has the link
  int isOwn = 0;    // 1 when it is the object's own, which can be changed
};
bool kxedGetHyperlink(KxDbObjectId id, KxEdHyperlink& link);
bool kxedOpenHyperlink(const wchar_t* target, const wchar_t* subLocation);

// The same for what leaders point with, as "CVrContentEditInteractive". Answers whether it was edited.
class CVrContentEditInteractive : public CVrUnknown {
 public:
  virtual bool editContent(KxDbMLeader& leader) = 0;
};
