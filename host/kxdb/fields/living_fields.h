#pragma once

#include <cstdint>

class KxDbField;

// While fields are being edited, their codes name each other by their places in memory. Such a number may
// come from anywhere: it means a field only when one is known to live there.
void addLivingField(const KxDbField& field);
void removeLivingField(const KxDbField& field);
const KxDbField* livingField(std::uint64_t place);
