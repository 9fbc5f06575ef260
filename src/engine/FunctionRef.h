#pragma once
// A parameter for something to call during the call, and no longer: nothing is copied or allocated.
//
//   void ForEachNear(glm::vec2 point, FunctionRef<void(int id)> visit);

#include <memory>
#include <type_traits>

namespace Engine {

template <class Signature>
class FunctionRef;

template <class R, class... A>
class FunctionRef<R(A...)> {
 public:
  template <class F>
  requires(!std::is_same_v<std::remove_cvref_t<F>, FunctionRef> && std::is_invocable_r_v<R, F&, A...>)
      FunctionRef(F&& function)
      : _function(const_cast<void*>(static_cast<const void*>(std::addressof(function)))),
        _call([](void* f, A... arguments) -> R {
          return (*static_cast<std::remove_reference_t<F>*>(f))(std::forward<A>(arguments)...);
        }) {}

  R operator()(A... arguments) const { return _call(_function, std::forward<A>(arguments)...); }

 private:
  void* _function;
  R (*_call)(void*, A...);
};

}  // namespace Engine
