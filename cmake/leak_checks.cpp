// Linked into every program that is built with the memory checkers.

// The font library, the graphics driver, the desktop's message bus and what opens a window under Wayland keep
// memory until the end.
extern "C" __attribute__((visibility("default"), used)) const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\nleak:_dri.so\nleak:libEGL\nleak:libdbus\n"
           "leak:libSDL2\nleak:libdecor\nleak:libwayland\n";
}

// Libraries stay loaded: the leaks of one that is gone can't be told by its name.
extern "C" __attribute__((visibility("default"), used)) int dlclose(void*) {
    return 0;
}

// The checker guesses the size of a loaded library's thread-local storage, and now and then
// crashes on a wrong guess. Without the guess that storage still counts as reachable.
extern "C" __attribute__((visibility("default"), used)) const char* __asan_default_options() {
    return "intercept_tls_get_addr=0";
}
