#pragma once
#include <functional>
#include <memory>
#include <vector>

// Gives its object back by itself.
template <class T> class Lease {
 public:
  Lease() = default;
  Lease(T object, std::function<void(T)> back)
      : held(new T(std::move(object)), [back = std::move(back)](T* it) {
          back(std::move(*it));
          delete it;
        }) {}
  T& operator*() const { return *held; }
  T* operator->() const { return held.get(); }
  explicit operator bool() const { return held != nullptr; }

 private:
  std::shared_ptr<T> held;
};

// Things that cost something to make and are needed again and again. reset runs when one comes back.
template <class T> class Pool {
 public:
  explicit Pool(std::function<T()> maker, std::function<void(T&)> resetter = {})
      : make(std::move(maker)), reset(std::move(resetter)), free(std::make_shared<std::vector<T>>()) {}
  Lease<T> get() {
    T object = free->empty() ? make() : std::move(free->back());
    if (!free->empty()) free->pop_back();
    return {std::move(object), [reset = reset, home = std::weak_ptr(free)](T back) {
              if (reset) reset(back);
              if (const auto shelf = home.lock()) shelf->push_back(std::move(back));
            }};
  }

 private:
  std::function<T()> make;
  std::function<void(T&)> reset;
  std::shared_ptr<std::vector<T>> free;
};
