// What the sanitizer builds let pass, in every program.

#ifdef __SANITIZE_ADDRESS__
// SDL connects to the desktop's message bus and never shuts that library down.
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:libdbus-1.so\n";
}

// The address sanitizer guesses where the thread-local data of libraries lie that are loaded at run time. A wrong guess
// crashes its search for leaks.
extern "C" const char* __asan_default_options()
{
    return "intercept_tls_get_addr=0";
}
#endif

#ifdef __SANITIZE_THREAD__
// The thread sanitizer doesn't see the locks and atomic counts inside these libraries. What it finds in the software
// renderer is true, but the renderer's own fault: see tools/soak/run.sh.
extern "C" const char* __tsan_default_suppressions()
{
    return "race:libopenal.so\nrace:libpulse\nrace:swrast_dri.so\nrace:libavcodec.so\ncalled_from_lib:libavutil.so\n";
}
#endif
