#pragma once

class KxDbObject;

// Brings what draws a changed object up to date, before it is closed.
void redrawBeforeClosing(KxDbObject& object);
