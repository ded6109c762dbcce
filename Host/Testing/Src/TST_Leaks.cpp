/// Asked by the leak sanitizer, where that is built in: the fonts that pictures of maps are written with stay loaded
/// until the end. A source of its own, because benchmarks have a main function of theirs.
extern "C" __attribute__((visibility("default"))) const char* __lsan_default_suppressions()
{
    return "leak:libfontconfig";
}
