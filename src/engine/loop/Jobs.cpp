#include "engine/loop/Jobs.h"

#include <condition_variable>
#include <thread>

namespace Engine {

// Everything in here is guarded by the pool's lock; only `work` runs outside of it.
struct Detail::Job {
  std::function<void(int, int)> work;
  int count = 0;
  int batch = 1;
  int next = 0;        // the first number that no thread has taken
  int unfinished = 0;  // batches
  int blockers = 0;    // jobs this one waits for
  int references = 0;  // handles, and one for the pool until the job has ended
  std::vector<Job*> followers;
  std::exception_ptr error;

  static JobHandle Hold(Job* job) {
    JobHandle handle;
    handle._job = job;
    return handle;
  }
  static Job* Of(const JobHandle& handle) { return handle._job; }
};

namespace {

using Detail::Job;

class Pool {
 public:
  Pool() {
    for (int i = 1; i < threadCount; ++i) _threads.emplace_back([this] { Work(); });
  }
  ~Pool() {
    {
      const std::scoped_lock guard(_lock);
      _ending = true;
    }
    _filled.notify_all();
    for (std::thread& thread : _threads) thread.join();
  }

  JobHandle Add(int count, int batch, std::function<void(int, int)> work, std::span<const JobHandle> after) {
    const std::unique_lock guard(_lock);
    Job* job = Take();
    job->work = std::move(work);
    job->count = count;
    job->batch = std::max(batch, 1);
    job->next = 0;
    job->unfinished = (count + job->batch - 1) / job->batch;
    job->references = 2;
    job->blockers = 0;
    job->error = nullptr;
    for (const JobHandle& handle : after) {
      Job* blocker = Job::Of(handle);
      if (!blocker) continue;
      if (blocker->unfinished < 0) {
        PassError(*blocker, *job);
        continue;
      }
      blocker->followers.push_back(job);
      ++job->blockers;
    }
    if (job->blockers == 0) Release(*job);
    return Job::Hold(job);
  }

  void Complete(Job& job) {
    std::unique_lock guard(_lock);
    while (job.unfinished >= 0)
      if (!RunOne(guard, &job)) _changed.wait(guard);
    if (job.error) std::rethrow_exception(std::exchange(job.error, nullptr));
  }

  bool IsDone(const Job& job) {
    const std::scoped_lock guard(_lock);
    return job.unfinished < 0;
  }
  void Retain(Job& job) {
    const std::scoped_lock guard(_lock);
    ++job.references;
  }
  void Drop(Job& job) {
    const std::scoped_lock guard(_lock);
    DropLocked(job);
  }

  const int threadCount = std::max(2, static_cast<int>(std::thread::hardware_concurrency()));

 private:
  Job* Take() {
    if (_free.empty()) return &_jobs.emplace_back();
    Job* job = _free.back();
    _free.pop_back();
    return job;
  }

  void DropLocked(Job& job) {
    if (--job.references > 0) return;
    _free.push_back(&job);
  }

  // Often only the last job of a chain is completed.
  static void PassError(const Job& from, Job& to) {
    if (!to.error) to.error = from.error;
  }

  // Nothing holds the job back any more.
  void Release(Job& job) {
    if (job.unfinished == 0) return End(job);
    _ready.push_back(&job);
    job.unfinished == 1 ? _filled.notify_one() : _filled.notify_all();
    _changed.notify_all();
  }

  void End(Job& job) {
    job.unfinished = -1;
    for (Job* follower : job.followers) {
      PassError(job, *follower);
      if (--follower->blockers == 0) Release(*follower);
    }
    job.followers.clear();
    _changed.notify_all();
    DropLocked(job);
  }

  static bool LeadsTo(const Job& job, const Job& aim) {
    return &job == &aim || std::ranges::any_of(job.followers, [&](const Job* next) { return LeadsTo(*next, aim); });
  }

  // Runs one batch of the oldest ready job; false when there is none. Whoever waits for a job helps only with what
  // leads to it: another may be reading a file.
  bool RunOne(std::unique_lock<std::mutex>& guard, const Job* awaited = nullptr) {
    const auto next =
        std::ranges::find_if(_ready, [awaited](const Job* job) { return !awaited || LeadsTo(*job, *awaited); });
    if (next == _ready.end()) return false;
    Job& job = **next;
    const int begin = job.next;
    const int end = std::min(begin + job.batch, job.count);
    job.next = end;
    if (end == job.count) _ready.erase(next);
    guard.unlock();
    std::exception_ptr error;
    try {
      job.work(begin, end);
    } catch (...) {
      error = std::current_exception();
    }
    guard.lock();
    if (error && !job.error) job.error = error;
    if (--job.unfinished > 0) return true;
    // What the function holds goes outside of the lock, for it may hold jobs.
    auto done = std::exchange(job.work, nullptr);
    guard.unlock();
    done = nullptr;
    guard.lock();
    End(job);
    return true;
  }

  void Work() {
    std::unique_lock guard(_lock);
    while (!_ending)
      if (!RunOne(guard)) _filled.wait(guard);
  }

  std::mutex _lock;
  std::condition_variable _filled;   // wakes idle threads, and no more of them than there is work for
  std::condition_variable _changed;  // jobs became ready or ended, for those who wait for one
  std::deque<Job> _jobs;
  std::vector<Job*> _free;
  std::vector<Job*> _ready;  // oldest first, and few
  bool _ending = false;
  std::vector<std::thread> _threads;  // last: they use all of the above
};

Pool& pool() {
  static Pool threads;
  return threads;
}

}  // namespace

JobHandle::JobHandle(const JobHandle& other) : _job(other._job) {
  if (_job) pool().Retain(*_job);
}
JobHandle::~JobHandle() {
  if (_job) pool().Drop(*_job);
}
bool JobHandle::IsDone() const { return !_job || pool().IsDone(*_job); }
void JobHandle::Complete() const {
  if (_job) pool().Complete(*_job);
}

JobHandle Jobs::runRanges(int count, int batch, std::function<void(int, int)> work, const JobHandle& after) {
  if (count <= 0) return all({after});
  return pool().Add(count, batch, std::move(work), {&after, 1});
}

JobHandle Jobs::all(std::initializer_list<JobHandle> jobs) { return pool().Add(0, 1, nullptr, jobs); }

}  // namespace Engine
