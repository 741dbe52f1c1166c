/*
 * Makes the lines of a text when they are asked for and keeps them until something they depend on
 * changes. layoutOf compares a new Source with the last one and lays out only when they differ;
 * within an UnchangedText the comparison is spared after the first call. With services, the lines
 * are also delivered to them, between beginLayout and endLayout.
 */
#include "host/text/mtext_state.h"

#include "host/kxdb/drawings.h"
#include "host/kxdb/fields/text_field.h"
#include "host/kxdb/packed_values.h"
#include "host/text/delivery.h"
#include "kxdb/mtext.h"
#include "kxdb/text_style.h"

MTextState::Source::Source(const KxDbMText& text) : contents(text.contents()) {
  PackingFiler filer;
  ObjectAccess::write(text, filer);
  if (const auto* style = liveObject<KxDbTextStyleTableRecord>(text.textStyle()))
    ObjectAccess::write(*style, filer);
  members = filer.take();
}

const TextLayout& MTextState::layoutOf(const KxDbMText& text) {
  // isKnown has to come first, since it also marks the lines as asked for; hasLayout_ then covers
  // lines that were dropped meanwhile.
  const bool isSame = UnchangedText::isKnown(text) && hasLayout_;
  if (isLayingOut_ || isSame) return layout_;
  if (!source_ && UnchangedText::is(text))
    layOut(text, std::nullopt);
  else if (Source now(text); source_ != now)
    layOut(text, std::move(now));
  return layout_;
}

void MTextState::layOut(const KxDbMText& text, std::optional<Source> source) {
  struct Busy {
    explicit Busy(bool& flag) : flag_(flag) { flag_ = true; }
    ~Busy() { flag_ = false; }
    bool& flag_;
  } busy(isLayingOut_);
  source_ = std::move(source);
  hasLayout_ = true;
  if (!services_) {
    layout_ = ::layOut(text, ownFormatOf(text), !staysOnOneLine_, kEmptyField);
    return;
  }
  services_->beginLayout();
  const KxDbTextEditorCharAttributes* characters = services_->defaultAttributes();
  if (!characters) return;
  layout_ =
      ::layOut(text, formatOf(*characters), !staysOnOneLine_ && services_->isMultilineKind(), L"", &breaks_);
  breaks_.endLayout();
  // layout_ is already set here, so services that ask for the lines meanwhile get the new ones and
  // start no further layout.
  deliver(layout_, *services_);
  services_->endLayout();
}
