// What something costs in processor time, since other programs may run beside the tests.
#pragma once
#include <cmath>
#include <ctime>

#if defined(__SANITIZE_ADDRESS__)
inline constexpr double kSlower = 10;
#else
inline constexpr double kSlower = 1;
#endif

// Milliseconds of the quickest of several runs.
template <class F> double cost(F run) {
  double least = HUGE_VAL;
  for (int i = 0; i < 5; ++i) {
    const auto start = std::clock();
    run();
    least = std::min(least, double(std::clock() - start) * 1000 / CLOCKS_PER_SEC);
  }
  return least;
}
