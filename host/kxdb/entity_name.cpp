#include "kxdb/entity_name.h"

Kstx::ErrorStatus kxdbGetGdsName(KxGdsName& name, KxDbObjectId id) {
  if (!id.isValid()) return Kstx::eInvalidInput;
  name = {{static_cast<long long>(id.number()), 0}};
  return Kstx::eOk;
}

Kstx::ErrorStatus kxdbGetObjectId(KxDbObjectId& id, const KxGdsName& name) {
  const KxDbObjectId named(static_cast<std::uint64_t>(name.words[0]));
  if (name.words[1] != 0 || !named.isValid()) return Kstx::eInvalidInput;
  id = named;
  return Kstx::eOk;
}
