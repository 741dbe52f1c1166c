#include <benchmark/benchmark.h>
#include <malloc.h>

// Memory stays with the process, since a virtual machine may take longer to hand it out than the code to use
// it.
int main(int argc, char** argv) {
  mallopt(M_MMAP_MAX, 0);
  mallopt(M_TRIM_THRESHOLD, -1);
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
