#pragma once

#include "kxcore/edit_services.h"
#include "kxdb/object.h"

// Where an object leads, as it is kept with it.
struct Hyperlink {
  KxString url;
  KxString text;
};
std::optional<Hyperlink> hyperlinkOf(const KxDbObject& object);
// Enter keeps what is shown. False when the user cancels.
bool askForLink(const wchar_t* what, KxString& value);

class ContentEditInteractive : public CVrContentEditInteractive {
 public:
  bool editContent(KxDbMLeader& leader) override;
};

class EditInteractive : public CVrEditInteractive {
 public:
  void editBlockReference(KxDbBlockReference& reference) override;
  void editToleranceFrame(KxDbFcf& frame) override;
  bool editHyperlink(KxString& url, KxString& text, CWnd* parent) override;
  void setHyperlink(const KxString& text, const KxString& url, const KxDbObjectId& id) override;

  void removeHyperlink(const KxDbObjectId& id);
};
