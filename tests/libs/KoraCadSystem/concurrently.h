// Lets several threads loose on one thing at the same moment.
#pragma once

#include <atomic>
#include <thread>
#include <vector>

// Returns when all have ended.
template<class Work>
void concurrently(int threadCount, Work work) {
    std::atomic<int> missing = threadCount;
    std::vector<std::jthread> threads;
    for (int i = 0; i < threadCount; ++i) {
        threads.emplace_back([&] {
            for (--missing; missing > 0;) std::this_thread::yield();
            work();
        });
    }
}
