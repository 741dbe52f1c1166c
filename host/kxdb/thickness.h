#pragma once

class KxDbEntity;

// How far an entity reaches out of its plane; 0 for classes that have no such member.
double thicknessOf(const KxDbEntity& entity);
void setThicknessOf(KxDbEntity& entity, double thickness);
