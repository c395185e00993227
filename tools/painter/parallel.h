#pragma once
#include <atomic>
#include <exception>
#include <mutex>
#include <thread>
#include <vector>

// Calls work(i) for each i below count, on all cores. Throws the first thing that one of them throws.
template <class Work>
void inParallel(size_t count, Work work) {
  std::atomic<size_t> next = 0;
  std::exception_ptr error;
  std::mutex guard;
  const auto run = [&] {
    try {
      for (size_t i = next++; i < count; i = next++) work(i);
    } catch (...) {
      const std::lock_guard lock(guard);
      if (!error) error = std::current_exception();
      next = count;
    }
  };
  std::vector<std::jthread> others;
  for (size_t i = 1; i < std::min<size_t>(count, std::thread::hardware_concurrency()); i++) others.emplace_back(run);
  run();
  others.clear();
  if (error) std::rethrow_exception(error);
}
