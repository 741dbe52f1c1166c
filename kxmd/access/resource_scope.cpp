#include "access/resource_scope.h"

#include "access/host_access.h"
#include "frame/module.h"
#include "kxcore/documents.h"

ResourceModuleScope::ResourceModuleScope() {
  if (KxApDocManager* documents = vrDocumentServices())
    documents->pushResourceInstance(resourceModuleInstance);
}

ResourceModuleScope::~ResourceModuleScope() {
  if (KxApDocManager* documents = vrDocumentServices()) documents->popResourceInstance();
}
