#pragma once

class KxDbDatabase;

// For a drawing that says what another one did, whatever becomes of that: fields turn into the texts that
// they show, and into numbers where they are all that a cell holds. Formulas of tables stay.
void makeFieldsPlain(KxDbDatabase& drawing);
