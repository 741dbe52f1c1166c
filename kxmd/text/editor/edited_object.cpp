/*
 * The constructor closes an entity that has an object id, and reopen() takes it back for writing.
 * Without an id isOpen_ is true from the start, so that both leave the entity alone.
 */
#include "text/editor/edited_object.h"

#include "access/complain.h"
#include "access/local_message.h"
#include "kxdb/open.h"

EditedObject::EditedObject(KxDbEntity& entity, bool staysVisible)
    : entity_(entity), id_(entity.objectId()), isOpen_(id_.isNull()) {
  if (isOpen_) return;
  if (!staysVisible) entity.setVisibility(KxDb::kInvisible);
  entity.close();
}

bool EditedObject::reopen() {
  if (isOpen_) return true;
  KxDbObject* object = nullptr;
  // On failure isOpen_ stays false, so a later call, at the latest the destructor's, tries again.
  if (kxdbOpenObject(object, id_, KxDb::kForWrite) != Kstx::eOk) return false;
  isOpen_ = true;
  entity_.setVisibility(KxDb::kVisible);
  return true;
}

void tellOfKeptWords() {
  complain(messageText(35151, L"\n文字不能为空，将保留原来的内容。要删除该文字，请使用 ERASE。\n"));
}
