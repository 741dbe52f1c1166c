#pragma once

#include "kxbase/geometry.h"
#include "kxbase/rx_object.h"

class KxDbDatabase;
class KxGiTextStyle;

// What drawing and measuring depend on.
class KxGiContext : public KxRxObject {
  KXRX_DECLARE(KxGiContext)
};

class KxGiDefaultContext : public KxGiContext {
  KXRX_DECLARE(KxGiDefaultContext)

 public:
  // The ink of one line of text that starts at the origin, and where a further character would stand. Codes
  // for single characters count as these; those for lines over, under and through the text take no room.
  void textExtentsBox(const KxGiTextStyle& style, const wchar_t* text, int length, int /*flags*/,
                      KxGePoint3d& minimum, KxGePoint3d& maximum, KxGePoint3d* end = nullptr) const;
};

class KxGiContextForDbDatabase : public KxGiDefaultContext {
  KXRX_DECLARE(KxGiContextForDbDatabase)

 public:
  KxDbDatabase* database() const { return database_; }
  void setDatabase(KxDbDatabase* database, bool /*inLayout*/ = false) { database_ = database; }
  // Letters as areas, which all views draw alike.
  void setTtfPolyDrawMode(bool on);

 private:
  KxDbDatabase* database_ = nullptr;
};
