/*
 * Registers the module's drawable classes with the host as children of KxGiDrawable, and deletes
 * them in reverse order. Each RuntimeClass keeps its descriptor, which tells both functions
 * whether it is registered.
 */
#include "frame/runtime_classes.h"

#include <iterator>
#include <utility>

#include "clipboard/drop/drop_preview.h"
#include "kxgi/drawable.h"
#include "slide/slide_drawable.h"

namespace {

// In the order of their adding; they are deleted the other way round.
RuntimeClass* const kClasses[] = {&slideClass, &databasePreviewClass};

void add(RuntimeClass& own) {
  if (own.descriptor) {
    const KxRxClass* found = kxrxFindKxRxClass(own.name);
    // Already registered, so a repeated call changes nothing. Another class under the same name
    // aborts; a descriptor that the host no longer finds is replaced by a new one below.
    if (found == own.descriptor) return;
    if (found) kxrx_abort(L"Class mismatch");
  }
  own.descriptor = newKxRxClass(own.name, KxGiDrawable::desc()->name(), 0, own.constructor, nullptr, nullptr);
}

}  // namespace

void addRuntimeClasses() {
  for (RuntimeClass* own : kClasses) add(*own);
}

void deleteRuntimeClasses() {
  for (auto own = std::rbegin(kClasses); own != std::rend(kClasses); ++own) {
    KxRxClass*& descriptor = (*own)->descriptor;
    if (!descriptor) descriptor = kxrxFindKxRxClass((*own)->name);
    // The descriptor is cleared as it is handed over, so a later add registers the class again.
    if (descriptor) deleteKxRxClass(std::exchange(descriptor, nullptr));
  }
}
