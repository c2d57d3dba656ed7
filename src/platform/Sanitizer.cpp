// What the leak check of the sanitizer build lets pass.

#ifdef __SANITIZE_ADDRESS__
// SDL connects to the desktop's message bus and never shuts that library down.
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:libdbus-1.so\n";
}
#endif
