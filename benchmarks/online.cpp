/*
 * Times how long it takes to stop a worker whose request gets no answer. SilentServer listens on
 * the loopback address, and takeClient returns when the first byte of a request has arrived, so
 * the stop begins while the client is really waiting. In each iteration the worker starts, the
 * server takes the client, the worker is stopped and the connection is closed, with the stop alone
 * being timed.
 */
#include <arpa/inet.h>
#include <benchmark/benchmark.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include "online/net/cloud_transfer.h"
#include "online/worker.h"
#include "platform/machine/machine.h"

namespace {

// Takes what clients send, and says nothing.
class SilentServer {
 public:
  SilentServer() {
    // Zeroed, so the port is 0 and the system picks a free one. getsockname reads it back after
    // bind.
    sockaddr_in own{};
    own.sin_family = AF_INET;
    own.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof own;
    if (bind(listener_, reinterpret_cast<sockaddr*>(&own), size) || listen(listener_, 1)) std::abort();
    getsockname(listener_, reinterpret_cast<sockaddr*>(&own), &size);
    address_ = L"http://127.0.0.1:" + std::to_wstring(ntohs(own.sin_port));
  }
  ~SilentServer() { close(listener_); }
  SilentServer(const SilentServer&) = delete;
  SilentServer& operator=(const SilentServer&) = delete;

  const std::wstring& address() const { return address_; }

  // Returns when a client waits for an answer.
  int takeClient() const {
    const int client = accept(listener_, nullptr, nullptr);
    char first = 0;
    if (recv(client, &first, 1, 0) != 1) std::abort();
    return client;
  }

 private:
  const int listener_ = socket(AF_INET, SOCK_STREAM, 0);
  std::wstring address_;
};

// Whoever ends the application waits for it.
void stopWaitingClient(benchmark::State& state) {
  constexpr std::uint32_t kConnectTime = 15'000;
  const Machine machine;
  const SilentServer server;
  for (auto _ : state) {
    state.PauseTiming();
    Worker worker;
    worker.start([&](const std::stop_token& stop) {
      std::wstring reply;
      CCloudTransfer(kConnectTime, stop).post(server.address(), L"", reply);
    });
    const int client = server.takeClient();
    state.ResumeTiming();
    worker.stop();
    // The connection is closed after the stop, since closing it earlier would end the client's
    // wait by itself.
    state.PauseTiming();
    close(client);
    state.ResumeTiming();
  }
}
// The stopping thread mostly sleeps while it waits, which processor time wouldn't show.
BENCHMARK(stopWaitingClient)->UseRealTime()->Unit(benchmark::kMicrosecond);

}  // namespace
