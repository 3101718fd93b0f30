#pragma once

#include <concepts>
#include <cstddef>
#include <functional>
#include <type_traits>
#include <utility>

namespace ruxi {

// Base of all reference-counted objects. The count is
// plain, not atomic: all of the program runs on one thread.
class RefCounted {
  public:
    RefCounted() { ++liveObjects_; }
    RefCounted(const RefCounted&) = delete;
    RefCounted& operator=(const RefCounted&) = delete;

    // How many objects of this kind exist. Tests use it to prove that nothing
    // is kept alive by a reference cycle.
    static int liveObjects() { return liveObjects_; }

  protected:
    virtual ~RefCounted() { --liveObjects_; }
    // Called when the last reference is released, before the destructor. The object is deleted
    // right after, unless it gets a new reference.
    virtual void onLastRelease() {}

  private:
    template <class T>
    friend class Ref;
    void retain() const { ++holders_; }
    void release() const {
        if (--holders_ > 0) return;
        holders_ = 1;
        const_cast<RefCounted*>(this)->onLastRelease();
        if (--holders_ == 0) delete this;
    }

    mutable int holders_ = 0;
    inline static int liveObjects_ = 0;
};

namespace detail {
[[noreturn]] void throwEmptyRef();
}

// A counted reference to a RefCounted object. Empty by default. Made from a plain pointer
// or reference at any time: the count lies in the object itself.
template <class T>
class Ref {
  public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : object_(object) { retain(); }
    Ref(const Ref& other) : Ref(other.object_) {}
    Ref(Ref&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
    template <class U>
    requires std::convertible_to<U*, T*> Ref(const Ref<U>& other) : Ref(other.get()) {}
    ~Ref() { release(); }

    Ref& operator=(Ref other) noexcept {
        std::swap(object_, other.object_);
        return *this;
    }

    T* get() const { return object_; }
    // Both throw a ProgramError when the Ref is empty.
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!object_) detail::throwEmptyRef();
        return *object_;
    }
    explicit operator bool() const { return object_ != nullptr; }

    // The same object as another kind, or an empty Ref when it is none.
    template <class U>
    Ref<U> as() const {
        return Ref<U>(dynamic_cast<U*>(object_));
    }

    friend bool operator==(const Ref& a, const Ref& b) { return a.object_ == b.object_; }
    friend bool operator==(const Ref& a, const T* b) { return a.object_ == b; }

  private:
    void retain() const {
        if (object_) static_cast<const RefCounted*>(object_)->retain();
    }
    void release() const {
        if (object_) static_cast<const RefCounted*>(object_)->release();
    }

    T* object_ = nullptr;
};

}  // namespace ruxi

template <class T>
struct std::hash<ruxi::Ref<T>> {
    std::size_t operator()(const ruxi::Ref<T>& ref) const { return std::hash<T*>()(ref.get()); }
};
