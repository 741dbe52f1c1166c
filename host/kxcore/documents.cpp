#include "host/kxcore/documents.h"

#include <algorithm>

#include "host/host.h"

CVrNamedData::~CVrNamedData() = default;
CVrSecondaryView::~CVrSecondaryView() = default;
CVrDocContext::~CVrDocContext() = default;
KxApDocument::~KxApDocument() = default;
KxApDocManager::~KxApDocManager() = default;

namespace {
constexpr const wchar_t* kLock = L"document lock";
}

KxApDocManager* kxDocManagerPtr() { return &Host::current().documents; }

bool NamedData::getObjectId(const wchar_t* name, KxDbObjectId& id) const {
  const auto found = ids_.find(name);
  if (found == ids_.end()) return false;
  id = found->second;
  return true;
}

CVrCommandLine* DocContext::commandLineOf() { return &Host::current().commandLine; }
CVrCommandRepeater* DocContext::commandRepeaterOf() { return &Host::current().commandLine; }

Document::Document(std::wstring documentName, std::unique_ptr<KxDbDatabase> drawing, CVrScriptRunner& scripts)
    : name(std::move(documentName)), database(std::move(drawing)), context(scripts) {
  context.viewPart = &view;
}

Kstx::ErrorStatus Documents::lockDocument(KxApDocument* document, int, const wchar_t*, const wchar_t*, bool) {
  if (!document) return Kstx::eNoDocument;
  Machine& machine = Machine::current();
  const auto status = static_cast<Kstx::ErrorStatus>(machine.calls.answer(L"lockDocument", Kstx::eOk));
  if (status == Kstx::eOk) machine.ledger.take(kLock);
  return status;
}

Kstx::ErrorStatus Documents::unlockDocument(KxApDocument* document) {
  if (!document) return Kstx::eNoDocument;
  Machine::current().ledger.give(kLock);
  return Kstx::eOk;
}

void Documents::pushResourceInstance(HINSTANCE library) {
  resources_.push_back(library);
  Host::current().machine.ledger.take(L"resource instance");
}

void Documents::popResourceInstance() {
  if (resources_.empty()) return;
  resources_.pop_back();
  Host::current().machine.ledger.give(L"resource instance");
}

Document& Documents::create() {
  return add(text::format(L"Drawing%d.kxd", ++created_), std::make_unique<KxDbDatabase>());
}

Document& Documents::add(std::wstring name, std::unique_ptr<KxDbDatabase> database) {
  documents_.push_back(std::make_unique<Document>(std::move(name), std::move(database), scripts_));
  activate(documents_.back().get());
  return *documents_.back();
}

void Documents::activate(Document* document) {
  current_ = document;
  if (document) SetFocus(document->view.viewWindow());
  kxdbHostApplicationServices()->setWorkingDatabase(document ? document->database.get() : nullptr);
}

void Documents::close(Document& document) {
  if (current_ == &document) activate(nullptr);
  std::erase_if(documents_, [&](const auto& open) { return open.get() == &document; });
  if (!current_ && !documents_.empty()) activate(documents_.back().get());
}

Document* Documents::find(const KxDbDatabase* database) const {
  const auto found = std::find_if(documents_.begin(), documents_.end(),
                                  [&](const auto& document) { return document->database.get() == database; });
  return found == documents_.end() ? nullptr : found->get();
}
