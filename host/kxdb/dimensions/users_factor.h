#pragma once

class KxDbDimension;

// The linear factor that the user wants for a dimension in the place of its style's, or the style's. Behind a
// viewport the dimension's own one holds the scale too.
double usersFactor(const KxDbDimension& dimension);
// Of a new one: keeps its factor as the user's if it isn't the style's.
void keepUsersFactor(KxDbDimension& dimension);
// The same as that of another one, also where that has none.
void takeUsersFactor(KxDbDimension& dimension, const KxDbDimension& from);
