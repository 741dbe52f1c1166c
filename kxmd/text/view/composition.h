#pragma once

#include "text/view/transient_object.h"
#include "win/input_method.h"
#include "win/messages.h"

// Text that is being composed with an input method. It stands in the edited text, underlined, until it is
// accepted.
class InplaceImeHelper final : public TransientObject {
 public:
  // Composes in the place of what is selected.
  explicit InplaceImeHelper(InplaceSession& session);

  // What the input method has, as it tells with the message.
  void update(DWORD changes);
  // Takes unfinished text out again.
  void removeUnfinished();

  Layer layerKind() const override { return kCaretLayer; }

 protected:
  void draw(KxGiViewportDraw& view) override;

 private:
  void captureRange();
  void setCompositionText(const std::wstring& text);
  void placeCandidateWindow() const;

  std::wstring compositionText_;
  bool isOverSelection_ = false;  // the selection stays until there is text to put in its place
  // Up to the composed text and from it on, so that it is found whatever its length.
  int charsBefore_ = 0;
  int charsAfter_ = 0;
};

// Null while nothing is composed.
InplaceImeHelper* openComposition(const InplaceSession& session);
bool handleComposition(InplaceSession& session, const MSG& message);
// Also when the input method hasn't ended it.
void endComposition(InplaceSession& session);
