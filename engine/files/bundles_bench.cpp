// Fetching 500 small bundles into an empty cache, against curl's own program saving the same files.
#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <memory>
#include <vector>

#include "engine/base/random.h"
#include "engine/files/bundle_cache.h"
#include "engine/files/file.h"
#include "engine/files/temporary_folder.h"
#include "engine/files/zip_writer.h"
#include "engine/net/test_server.h"

namespace {

using Clock = std::chrono::steady_clock;

constexpr size_t kBundles = 500;
constexpr size_t kAtOnce = 50;  // as curl's program does

double SecondsSince(Clock::time_point start) {
    return std::chrono::duration<double>(Clock::now() - start).count();
}

struct Shelf {
    std::string bundle;
    uint32_t crc = 0;

    static const Shelf& Shared() {
        static const Shelf shelf;
        return shelf;
    }

    Shelf() {
        Random random(1);
        std::string picture(20'000, '\0');  // a small picture is about as large, and as dense
        for (char& byte : picture) byte = static_cast<char>(random.Next());
        (void)WriteZip({{"card/icon/icon_0001.png", picture}}, bundle);
        crc = Crc32(bundle);
    }
};

// A server in a process of its own, so that it takes no time from either side, and a new one for each measurement, so
// that nobody finds connections open.
class ServerProcess {
  public:
    ServerProcess() {
        int ends[2];
        if (pipe(ends) != 0) return;
        process_ = fork();
        if (process_ == 0) {
            const TestServer server([](const TestServer::Request&) {
                return TestServer::Answer{.body = Shelf::Shared().bundle};
            });
            const std::string url = server.Url();
            if (write(ends[1], url.data(), url.size()) > 0) pause();
            _exit(1);
        }
        close(ends[1]);
        char url[100];
        const ssize_t length = read(ends[0], url, sizeof url);
        if (length > 0) url_.assign(url, static_cast<size_t>(length));
        close(ends[0]);
    }
    ~ServerProcess() {
        kill(process_, SIGKILL);
        waitpid(process_, nullptr, 0);
    }
    std::string UrlOf(size_t bundle) const { return fmt::format("{}icon_{:04}", url_, bundle); }

  private:
    pid_t process_ = 0;
    std::string url_;
};

void Bundles(benchmark::State& state) {
    const uint32_t crc = Shelf::Shared().crc;
    for (auto _ : state) {
        const ServerProcess server;
        TemporaryFolder folder;
        const BundleCache cache(folder.Path());
        const auto start = Clock::now();
        std::vector<std::unique_ptr<BundleLoad>> loads;
        int good = 0;
        size_t done = 0;
        while (done < kBundles) {
            for (size_t i = loads.size(); i < std::min(kBundles, done + kAtOnce); ++i) {
                loads.push_back(std::make_unique<BundleLoad>(cache, std::to_string(i), server.UrlOf(i), crc));
                loads[i]->then = [&, i] {
                    good += loads[i]->Bundle() != nullptr;
                    loads[i].reset();  // it is in the cache now
                    ++done;
                };
            }
            Http::Work(0.002);
            Http::Poll();
            BackgroundTask::Deliver();
        }
        state.SetIterationTime(SecondsSince(start));
        if (good != int(kBundles)) return state.SkipWithError("a bundle did not arrive");
    }
}

void CurlProgram(benchmark::State& state) {
    for (auto _ : state) {
        const ServerProcess server;
        TemporaryFolder folder;
        std::string list;
        for (size_t i = 0; i < kBundles; ++i)
            list += fmt::format("url = {}\noutput = {}/{}\n", server.UrlOf(i), folder.Path().string(), i);
        const std::string listFile = folder.Path() / "list";
        (void)WriteFile(listFile, list);
        const auto start = Clock::now();
        const char* arguments[] = {"curl",     "--no-progress-meter", "--parallel",
                                   "--config", listFile.c_str(),      nullptr};
        pid_t curl = 0;
        int result = posix_spawnp(&curl, "curl", nullptr, nullptr, const_cast<char**>(arguments), environ);
        if (result == 0) waitpid(curl, &result, 0);
        state.SetIterationTime(SecondsSince(start));
        if (result != 0) return state.SkipWithError("curl failed");
    }
}

BENCHMARK(Bundles)->Name("bundles")->Unit(benchmark::kMillisecond)->UseManualTime();
BENCHMARK(CurlProgram)->Name("bundles/reference")->Unit(benchmark::kMillisecond)->UseManualTime();

}  // namespace
