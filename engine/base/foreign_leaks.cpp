// The leak checker of test builds asks here what it shall overlook: a software renderer loses memory of its own, and the
// font library keeps what it has read about fonts.
extern "C" const char* __lsan_default_suppressions() { return "leak:libgallium\nleak:libfontconfig\n"; }
