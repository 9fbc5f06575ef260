#pragma once
// How components take part in a screen's tree of contexts (UIContext.h). Each names the data it wants to hear of
// (RoutedData.h), every one by its exact type:
//
//   class Scroller final : public AContextableComponent, public IComponent<InputData, SourceChangedData> {
//     bool On(InputData& input) override;  // true claims it: nobody further on hears of it
//     bool On(SourceChangedData& change) override;
//   };

namespace InputRouting {

template <class... D>
class IComponent;

// A datum on its way, until somebody claims it.
class AHandleable {
 public:
  bool handled = false;
  // Most objects of a tree have nobody who takes it: these ask before they go through their components.
  const bool isForFew;

  // The datum, if it is of that type.
  template <class D>
  D* As();
  // Gives the datum to a component that takes it; true when that claims it.
  virtual bool OfferTo(IComponent<>& component) = 0;

 protected:
  explicit AHandleable(bool forFew) : isForFew(forFew) {}
  ~AHandleable() = default;
};

template <class D>
class Handleable final : public AHandleable {
 public:
  explicit Handleable(D& routed) : AHandleable(requires { D::isForFew; }), data(routed) {}
  bool OfferTo(IComponent<>& component) override;

  D& data;
};

// What all components of a context hear of their scene object's place in it.
template <>
class IComponent<> {
 public:
  virtual ~IComponent() = default;

  // The context is now on the way from the root to the selected element, or no longer.
  virtual void OnEnterContext() {}
  virtual void OnExitContext() {}
  // The object is now the selected one of its context, or no longer. True keeps the news from the objects that would
  // hear of it next.
  virtual bool OnBecameActive() { return false; }
  virtual bool OnBecameInactive() { return false; }
  // It is selected once more, and was so already.
  virtual bool OnReselected() { return false; }
};

template <class D>
class IComponent<D> {
 public:
  virtual bool On(D& data) = 0;

 protected:
  ~IComponent() = default;
};

template <class... D>
class IComponent : public IComponent<D>... {};

// For those who pass a datum on: they see whether an earlier component of their object has claimed it, and claim it by
// setting `handled`.
template <class D>
class IDataRouter {
 public:
  virtual void On(Handleable<D>& routed) = 0;

 protected:
  ~IDataRouter() = default;
};

template <class D>
D* AHandleable::As() {
  auto* const typed = dynamic_cast<Handleable<D>*>(this);
  return typed ? &typed->data : nullptr;
}

template <class D>
bool Handleable<D>::OfferTo(IComponent<>& component) {
  if (auto* const taker = dynamic_cast<IComponent<D>*>(&component)) return taker->On(data);
  if (auto* const router = dynamic_cast<IDataRouter<D>*>(&component)) router->On(*this);
  return false;
}

}  // namespace InputRouting
