#include "access/resource_scope.h"

#include "access/host_access.h"
#include "access/resource_modules.h"
#include "kxcore/documents.h"

ResourceModuleScope::ResourceModuleScope() {
  if (KxApDocManager* documents = vrDocumentServices())
    documents->pushResourceInstance(resourceModuleInstance);
}

ResourceModuleScope::~ResourceModuleScope() {
  if (KxApDocManager* documents = vrDocumentServices()) documents->popResourceInstance();
}
