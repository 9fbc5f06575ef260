#include "ecs/ParallelRunner.h"

#include <thread>

#include "engine/Errors.h"
#include "engine/loop/Jobs.h"

namespace Norvec {

ParallelRunner::ParallelRunner() : _degree(std::max(2, static_cast<int>(std::thread::hardware_concurrency()) / 3)) {}

ParallelRunner::ParallelRunner(int degreeOfParallelism) : _degree(degreeOfParallelism) {
  if (_degree < 1) throw Engine::ArgumentError("Argument cannot be inferior to one (degreeOfParallelism)");
}

void ParallelRunner::Run(const std::function<void(int index, int maxIndex)>& slice) const {
  if (_degree == 1) return slice(0, 0);
  Engine::Jobs::runFor(_degree, 1, [&](int index) { slice(index, _degree - 1); }).Complete();
}

}  // namespace Norvec
