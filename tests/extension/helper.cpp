// What an extension's author keeps in a library of its own.
int next(int number) { return number + 1; }
