/*
 * Defines the root classes' destructors, which add no work of their own.
 */
#include "afx/object.h"

CObject::~CObject() = default;
CCmdTarget::~CCmdTarget() = default;
