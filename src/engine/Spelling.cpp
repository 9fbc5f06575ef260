#include "engine/Spelling.h"

#include <algorithm>
#include <cctype>
#include <vector>

namespace Engine {
namespace {

bool isSame(char a, char b) {
  return std::tolower(static_cast<unsigned char>(a)) == std::tolower(static_cast<unsigned char>(b));
}

// How many letters are wrong, missing, too many, or have changed places with their neighbour.
size_t distance(std::string_view a, std::string_view b) {
  std::vector<size_t> before(b.size() + 1), last(b.size() + 1), row(b.size() + 1);
  for (size_t k = 0; k <= b.size(); ++k) last[k] = k;
  for (size_t i = 1; i <= a.size(); ++i) {
    row[0] = i;
    for (size_t k = 1; k <= b.size(); ++k) {
      row[k] = std::min({last[k] + 1, row[k - 1] + 1, last[k - 1] + !isSame(a[i - 1], b[k - 1])});
      if (i > 1 && k > 1 && isSame(a[i - 1], b[k - 2]) && isSame(a[i - 2], b[k - 1]))
        row[k] = std::min(row[k], before[k - 2] + 1);
    }
    before.swap(last);
    last.swap(row);
  }
  return last[b.size()];
}

}  // namespace

std::string_view closest(std::string_view written, std::span<const std::string_view> names, size_t most) {
  std::string_view best;
  size_t least = std::min<size_t>(most, written.size() < 6 ? 1 : written.size() < 12 ? 2 : 3);
  for (const std::string_view name : names) {
    const size_t gap = name.size() > written.size() ? name.size() - written.size() : written.size() - name.size();
    if (gap > least) continue;
    const size_t difference = distance(written, name);
    if (difference > least || (difference == least && !best.empty())) continue;
    least = difference;
    best = name;
  }
  return best;
}

}  // namespace Engine
