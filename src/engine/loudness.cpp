/*
 * Turns samples into loudness in two steps: blocks() filters each channel the way an ear would and
 * sums its power per 0.1 s, then loudnessOver() averages these powers over sliding windows. Short
 * windows give the loudness figures; long ones tell a real beginning from a stray noise. The end
 * is found by the same search over the reversed blocks.
 */
#include "loudness.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <numeric>
#include <vector>

namespace {

constexpr double kRate = 44100, kBlock = 0.1;
constexpr size_t kMoment = 4, kPhrase = 30;  // in blocks
constexpr double kSilence = -70, kQuiet = 10, kSoft = 3;

// One stage of the ear, for one channel.
struct Filter {
  std::array<double, 3> in;
  std::array<double, 2> out, kept{};
  double operator()(double x) {
    const double y = in[0] * x + kept[0];
    // The right side is complete before it is assigned, so kept[1] is still the old value here.
    kept = {in[1] * x - out[0] * y + kept[1], in[2] * x - out[1] * y};
    return y;
  }
};

// The head makes high tones 4 dB louder.
Filter head() {
  const double k = std::tan(std::numbers::pi * 1681.97 / kRate), damping = k / 0.7072;
  const double high = std::pow(10, 4.0 / 20), middle = std::sqrt(high), all = 1 + damping + k * k;
  // The lowest tones pass with gain 1, the highest with `high`, which is 10^(4/20), about 1.585.
  return {{(high + middle * damping + k * k) / all, 2 * (k * k - high) / all, (high - middle * damping + k * k) / all},
          {2 * (k * k - 1) / all, (1 - damping + k * k) / all}};
}

// Very low tones are hardly heard.
Filter ear() {
  const double k = std::tan(std::numbers::pi * 38.135 / kRate), damping = k / 0.5003, all = 1 + damping + k * k;
  // 1 - 2 + 1 is 0: a constant offset in the samples adds nothing to the loudness.
  return {{1, -2, 1}, {2 * (k * k - 1) / all, (1 - damping + k * k) / all}};
}

// A power of 0 has the logarithm minus infinity; the maximum turns that into -70.
double lufs(double power) { return std::max(kSilence, 10 * std::log10(power) - 0.691); }

std::vector<double> blocks(std::span<const float> samples) {
  constexpr auto kPairs = size_t(kRate * kBlock);
  // The extra block takes the remainder and keeps the list from being empty: 44100 pairs make 10
  // full blocks and one of power 0, no samples at all make one block.
  std::vector<double> powers(samples.size() / 2 / kPairs + 1);
  for (size_t channel : {0, 1}) {
    // Filters remember earlier samples, so each channel starts with fresh ones.
    Filter first = head(), second = ear();
    for (size_t i = 0; i < samples.size() / 2; ++i) {
      const double heard = second(first(samples[2 * i + channel]));
      powers[i / kPairs] += heard * heard / double(kPairs);
    }
  }
  return powers;
}

// How loud the `length` blocks are that begin at each block.
std::vector<double> loudnessOver(size_t length, const std::vector<double>& powers) {
  // Windows overlap, one starting at each block. Near the end they are cut short but still divided
  // by the full length, as if silence followed.
  std::vector<double> all;
  for (auto at = powers.begin(); at != powers.end(); ++at)
    all.push_back(lufs(std::accumulate(at, at + std::min<long>(length, powers.end() - at), 0.0) / double(length)));
  return all;
}

// The mean of all that is louder than `limit`.
double meanAbove(double limit, const std::vector<double>& moments) {
  double sum = 0, count = 0;
  for (const double moment : moments)
    if (moment > limit) {
      // Averages powers, not decibels: -10 and -20 give (0.1 + 0.01) / 2 = 0.055, which is -12.6
      // and not -15.
      sum += std::pow(10, moment / 10);
      ++count;
    }
  return count ? 10 * std::log10(sum / count) : kSilence;
}

// Seconds until the first phrase that isn't soft.
double wait(const std::vector<double>& powers, double soft) {
  const auto isLoud = [soft](double loudness) { return loudness > soft; };
  const auto phrases = loudnessOver(kPhrase, powers), moments = loudnessOver(kMoment, powers);
  // A short click doesn't lift a whole 3 s phrase. The phrase that passes may still start before
  // the sound does, so the shorter moments then find the place. If no phrase passes, the result is
  // the full length.
  const auto phrase = std::ranges::find_if(phrases, isLoud) - phrases.begin();
  return kBlock * double(std::find_if(moments.begin() + phrase, moments.end(), isLoud) - moments.begin());
}

}  // namespace

Heard listenTo(std::span<const float> samples) {
  auto powers = blocks(samples);
  const auto moments = loudnessOver(kMoment, powers);
  // The inner mean leaves out silence, the outer one also what lies more than 10 below that mean:
  // with -20 inside, only moments above -30 count. For pure silence the limit is -80, so the
  // result is about -70.
  const double whole = meanAbove(meanAbove(kSilence, moments) - kQuiet, moments), soft = whole - kSoft;
  const double begin = wait(powers, soft), length = kBlock * double(powers.size());
  // `begin` and `length` must be worked out before this.
  std::ranges::reverse(powers);
  return {whole, *std::ranges::max_element(moments), begin, length - wait(powers, soft)};
}
