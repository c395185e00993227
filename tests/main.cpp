#include <gtest/gtest.h>

#include <cstdlib>

// The address sanitizer holds freed memory back to find late uses. With its usual 256 MB for each process, eight side by side take too much.
extern "C" const char* __asan_default_options() { return "quarantine_size_mb=16:malloc_context_size=8"; }

int main(int argc, char** argv) {
  for (const char* display : {"DISPLAY", "WAYLAND_DISPLAY"}) unsetenv(display);   // no test needs one, and its drivers leak
  setenv("TZ", "UTC0", 1);                                 // the same wherever they run
  setenv("LANG", "zh_CN.UTF-8", 1);
  testing::InitGoogleTest(&argc, argv);
  return RUN_ALL_TESTS();
}
