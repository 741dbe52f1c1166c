#pragma once

// Shows a visitor the points that a dimension class lists.
#define KXDB_VISIT_POINT(Type, name, setter, initial) visit(L"" #name, name##_);
#define KXDB_VISIT_POINTS(Class, POINTS) \
  void Class::visitPoints(const VisitPoint& visit) { POINTS(KXDB_VISIT_POINT) }
