#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "host/kxdb/file/shared_members.h"

class KxDbDwgFiler;

// What linked cells last had in common with their file, by the rows and columns of its sheet, which count
// from 0. It never changes, so that a table shares it with what is kept for undo.
class ExchangedTexts : public KxDbSharedMembers {
 public:
  using Texts = std::map<std::pair<int, int>, std::wstring>;

  explicit ExchangedTexts(std::optional<Texts> exchanged) : texts(std::move(exchanged)) {}

  void writeTo(KxDbDwgFiler& filer) const override;
  bool isSame(const KxDbSharedMembers& other) const override;
  std::size_t size() const override;

  const std::optional<Texts> texts;  // none before the first time
};

void writeMember(KxDbDwgFiler& filer, const std::shared_ptr<const ExchangedTexts>& exchanged);
void readMember(KxDbDwgFiler& filer, std::shared_ptr<const ExchangedTexts>& exchanged);
