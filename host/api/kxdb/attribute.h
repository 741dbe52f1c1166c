#pragma once

#include <memory>

#include "kxbase/array.h"
#include "kxdb/text.h"

class KxDbField;
class KxDbMText;

// What a text has more when it takes several lines.
struct KxDbAttributeLines {
  KxString contents;
  double width = 0;
  int attachment = 1;

  friend bool operator==(const KxDbAttributeLines&, const KxDbAttributeLines&) = default;
};

#define KXDB_ATTRIBUTE_MEMBERS(F, OWN)      \
  F(KxString, tag, setTag, {})              \
  F(bool, isInvisible, setInvisible, false) \
  OWN(bool, hasLines, false)                \
  OWN(KxDbAttributeLines, lines, {})

// A text that belongs to a block reference.
class KxDbAttribute : public KxDbText {
  KXRX_DECLARE(KxDbAttribute)
  KXDB_MEMBERS(KXDB_ATTRIBUTE_MEMBERS)

 public:
  bool isMTextAttribute() const { return hasLines_; }
  // Its lines as a text of their own, which belongs to the caller; null when it has none.
  std::unique_ptr<KxDbMText> getMTextAttribute() const;
  // With their place and the height of their letters.
  Kstx::ErrorStatus setMTextAttribute(const KxDbMText& text);
  // Has the line of text say what the lines do.
  Kstx::ErrorStatus updateMTextAttribute();

  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  void list() const override;

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;
};

#define KXDB_ATTRIBUTE_DEFINITION_MEMBERS(F, OWN) \
  KXDB_ATTRIBUTE_MEMBERS(F, OWN)                  \
  F(KxString, prompt, setPrompt, {})

// Stands in a block for a text that each reference gets; its own is the value that is proposed.
class KxDbAttributeDefinition : public KxDbText {
  KXRX_DECLARE(KxDbAttributeDefinition)
  KXDB_MEMBERS(KXDB_ATTRIBUTE_DEFINITION_MEMBERS)

 public:
  bool isMTextAttributeDefinition() const { return hasLines_; }
  std::unique_ptr<KxDbMText> getMTextAttributeDefinition() const;
  Kstx::ErrorStatus setMTextAttributeDefinition(const KxDbMText& text);
  Kstx::ErrorStatus updateMTextAttributeDefinition();

  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  void list() const override;

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;
  KxString shownText() const override { return tag(); }
};
