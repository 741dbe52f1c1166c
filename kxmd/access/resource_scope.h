#pragma once

// Code that shows a dialog finds its template and texts in the module's resources for as long as this lives.
class ResourceModuleScope {
 public:
  ResourceModuleScope();
  ~ResourceModuleScope();
  ResourceModuleScope(const ResourceModuleScope&) = delete;
  ResourceModuleScope& operator=(const ResourceModuleScope&) = delete;
};
