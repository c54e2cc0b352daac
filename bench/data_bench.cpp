// Tables: parsing, and looking a field up.
#include <benchmark/benchmark.h>

#include "table.h"

namespace {

// A table like the card table, of about a megabyte.
std::string cards(int count) {
  // The identifiers run on from 10010000 without gaps, so lookUpField can name any row by adding
  // an index below count.
  std::string json = "{";
  for (int i = 0; i < count; ++i)
    json += fmt::format(
        "{}\n  \"{}\": {{\"id\": {}, \"cardName\": \"海上的人{}\", \"colorID\": {}, \"raceID\": {}, "
        "\"factor\": {}.25, \"cardDesc\": \"他在风暴里出生，在码头上长大，谁也不怕。\", "
        "\"items\": [{{\"itemID\": 10300001, \"itemNum\": 5}}, {{\"itemID\": 10300002, \"itemNum\": 1}}]}}",
        i ? "," : "", 10010000 + i, 10010000 + i, i, i % 6 + 1, i % 5 + 1, i % 7);
  return json + "\n}\n";
}

// The text is built once, before the timed loop, so only parsing is measured.
void parseTable(benchmark::State& state) {
  const std::string json = cards(4000);
  size_t bytes = 0;
  for (auto _ : state) {
    std::string error;
    bytes = TableFile::parse("cards", json, error)->bytes();
  }
  state.SetBytesProcessed(int64_t(state.iterations() * json.size()));
  // The counter is turned over from a rate into a cost. Seconds for each round, divided by the
  // size in thousands of millions of bytes, equal milliseconds for each million: 2 ms for 1 MB is
  // 0.002 / 0.001 = 2.
  state.counters["ms/MB"] = benchmark::Counter(
      double(json.size()) / 1e9, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
  state.counters["size"] = double(bytes) / double(json.size());
}
BENCHMARK(parseTable)->Unit(benchmark::kMillisecond);

void lookUpField(benchmark::State& state) {
  std::string error;
  const auto file = TableFile::parse("cards", cards(int(state.range(0))), error);
  int id = 0, sum = 0;
  for (auto _ : state) {
    // 7919 shares no factor with 50 or 4000, so the walk jumps about and meets each row once
    // before it repeats.
    id = (id + 7919) % int(state.range(0));
    sum += file->root()[10010000 + id].num("raceID");
  }
  // Without a use of the sum the compiler could drop the lookups.
  benchmark::DoNotOptimize(sum);
}
BENCHMARK(lookUpField)->Arg(50)->Arg(4000);

}  // namespace
