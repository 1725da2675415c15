// Fetching 500 small bundles into an empty cache, against curl's own program saving the same files.
#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <spawn.h>
#include <sys/wait.h>
#include <zlib.h>

#include <list>

#include "engine/base/random.h"
#include "engine/files/bundle_cache.h"
#include "engine/files/file.h"
#include "engine/files/temporary_folder.h"
#include "engine/files/zip_writer.h"
#include "engine/net/test_server.h"

namespace {

constexpr int kBundles = 500;

struct Shelf {
    std::string bundle;
    uint32_t crc = 0;
    TestServer server{[this](const TestServer::Request&) { return TestServer::Answer{.body = bundle}; }};

    static Shelf& Shared() {
        static Shelf shelf;
        return shelf;
    }

    Shelf() {
        Random random(1);
        std::string picture(20'000, '\0');  // a small picture is about as large, and as dense
        for (char& byte : picture) byte = static_cast<char>(random.Next());
        (void)WriteZip({{"card/icon/icon_0001.png", picture}}, bundle);
        crc = static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bundle.data()), bundle.size()));
    }
};

void Bundles(benchmark::State& state) {
    Shelf& shelf = Shelf::Shared();
    for (auto _ : state) {
        state.PauseTiming();
        TemporaryFolder folder;
        const BundleCache cache(folder.Path());
        state.ResumeTiming();

        int done = 0;
        std::list<BundleLoad> loads;
        for (int i = 0; i < kBundles; ++i) {
            const std::string name = fmt::format("icon_{:04}", i);
            loads.emplace_back(cache, name, shelf.server.Url("/" + name), shelf.crc).then = [&] { ++done; };
        }
        while (done < kBundles) {
            Http::Work(0.0005);
            Http::Poll();
            BackgroundTask::Deliver();
        }
        for (const BundleLoad& load : loads)
            if (!load.Bundle()) return state.SkipWithError(load.Error().c_str());
    }
}

void CurlProgram(benchmark::State& state) {
    const TestServer& server = Shelf::Shared().server;
    for (auto _ : state) {
        state.PauseTiming();
        TemporaryFolder folder;
        std::string list;
        for (int i = 0; i < kBundles; ++i)
            list += fmt::format("url = {}\noutput = {}/{}\n", server.Url(fmt::format("/icon_{:04}", i)),
                                folder.Path().string(), i);
        const std::string listFile = folder.Path() / "list";
        (void)WriteFile(listFile, list);
        state.ResumeTiming();

        const char* arguments[] = {"curl",     "--no-progress-meter", "--parallel",
                                   "--config", listFile.c_str(),      nullptr};
        pid_t curl = 0;
        int result = posix_spawnp(&curl, "curl", nullptr, nullptr, const_cast<char**>(arguments), environ);
        if (result == 0) waitpid(curl, &result, 0);
        if (result != 0) return state.SkipWithError("curl failed");
    }
}

BENCHMARK(Bundles)->Name("bundles")->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(CurlProgram)->Name("bundles/reference")->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
