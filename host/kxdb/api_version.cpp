// The version of the interfaces that a library was built for and may ask for.
extern "C" int kxrxGetApiVersion() { return 27; }
