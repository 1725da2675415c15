// A quest of three waves with a boss at the end, fought by a team of six in auto mode, fighters made anew each time.
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

#include "game/battle/engine/battle_example.h"

namespace {

void battles(benchmark::State& state) {
    Log::enabled = false;
    const battle::BattleExample example;
    uint64_t seed = 0;
    int64_t turns = 0;
    for (auto _ : state) {
        example.SetUp();
        battle::HeadlessBattle battle({});
        if (const auto outcome = battle.Run(battle::BattleRandom(++seed))) turns += outcome->turnCount;
    }
    state.counters["battles"] = benchmark::Counter(static_cast<double>(state.iterations()), benchmark::Counter::kIsRate);
    state.counters["turns"] = benchmark::Counter(static_cast<double>(turns), benchmark::Counter::kIsRate);
    state.counters["turns_a_battle"] = static_cast<double>(turns) / static_cast<double>(state.iterations());
}
BENCHMARK(battles)->Name("battle")->Unit(benchmark::kMicrosecond);

}  // namespace
