#include <cstdint>

// GCC calls a function at every branch, where libFuzzer wants counters. So these are counted here.

extern "C" void __sanitizer_cov_8bit_counters_init(uint8_t* anfang, uint8_t* ende);

namespace {

uint8_t zaehler[1 << 16];
[[maybe_unused]] const bool angemeldet =
    (__sanitizer_cov_8bit_counters_init(zaehler, zaehler + sizeof zaehler), true);

} // namespace

extern "C" void __sanitizer_cov_trace_pc() {
    const auto ort = reinterpret_cast<uintptr_t>(__builtin_return_address(0));
    zaehler[(ort ^ ort >> 16) & 0xFFFF]++;
}

// Comparisons of floats, which libFuzzer does not know.
extern "C" void __sanitizer_cov_trace_cmpf(float, float) {}
extern "C" void __sanitizer_cov_trace_cmpd(double, double) {}
