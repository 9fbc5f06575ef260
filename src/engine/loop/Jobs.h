#pragma once
// Short pieces of computation, spread over all processors. A job may wait for others; whoever needs its result
// completes it and lends a hand meanwhile. Work that waits for files or the network belongs to Background.h.
//
//   const JobHandle moved = Jobs::runFor(agents.size(), 32, [this](int i) { Move(i); });
//   Jobs::run([this] { Sort(); }, moved).Complete();
//
// Nothing is allocated per job as long as its function captures no more than a pointer or two.

#include <functional>
#include <initializer_list>

namespace Engine {

namespace Detail {
struct Job;
}

class JobHandle {
 public:
  JobHandle() = default;  // stands for a job that has ended
  JobHandle(const JobHandle& other);
  JobHandle(JobHandle&& other) noexcept : _job(std::exchange(other._job, nullptr)) {}
  JobHandle& operator=(JobHandle other) noexcept {
    std::swap(_job, other._job);
    return *this;
  }
  ~JobHandle();

  bool IsDone() const;
  // Returns when the job has ended; raises the first error that it met, or a job that it waited for.
  void Complete() const;

 private:
  friend struct Detail::Job;
  Detail::Job* _job = nullptr;
};

namespace Jobs {

// Calls `work` with the ranges [begin, end) of up to `batch` numbers that together make [0, count).
JobHandle runRanges(int count, int batch, std::function<void(int begin, int end)> work, const JobHandle& after = {});
// Calls `work` with each number of [0, count); `batch` of them go to a thread at a time.
template <class Work>
JobHandle runFor(int count, int batch, Work work, const JobHandle& after = {}) {
  return runRanges(
      count, batch,
      [work = std::move(work)](int begin, int end) {
        for (int i = begin; i < end; ++i) work(i);
      },
      after);
}
template <class Work>
JobHandle run(Work work, const JobHandle& after = {}) {
  return runRanges(
      1, 1, [work = std::move(work)](int, int) { work(); }, after);
}
// Ends when all of them have ended.
JobHandle all(std::initializer_list<JobHandle> jobs);

}  // namespace Jobs
}  // namespace Engine
