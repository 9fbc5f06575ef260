#pragma once
// Splits one update into slices that run at the same time, and returns when all have ended; the first error of a slice
// is raised then. A slice may write the values of its own entities. It must not change the world: what it records or
// posts instead comes in no fixed order.

#include <functional>

namespace Norvec {

class ParallelRunner {
 public:
  // A third of the processors, at least two.
  ParallelRunner();
  // With degree 1 everything runs on the calling thread.
  explicit ParallelRunner(int degreeOfParallelism);

  int DegreeOfParallelism() const { return _degree; }
  // Calls `slice(index, maxIndex)` for every index from 0 to maxIndex.
  void Run(const std::function<void(int index, int maxIndex)>& slice) const;

 private:
  int _degree;
};

}  // namespace Norvec
