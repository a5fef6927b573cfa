#pragma once

#include "basis/objekte/Objekt.h"

#include <functional>
#include <typeinfo>

namespace Tervan {

/// A callback with identity: two are equal when they call the same function on
/// the same target. Made from an object and a method, it only watches the object
/// and is skipped once that is gone. Made from a lambda, it owns what the lambda
/// captures, and only copies of it are equal to it.
template <typename... Args>
class Rueckruf {
public:
    Rueckruf() = default;

    template <typename T, typename U>
    requires std::is_base_of_v<Objekt, T> && std::is_base_of_v<U, T> Rueckruf(T* objekt,
                                                                              void (U::*methode)(Args...))
        : ziel_(Neu<Methode<T>>(objekt, methode)) {}

    template <typename F>
    requires std::is_invocable_v<F&, Args...> &&
        (!std::is_same_v<std::decay_t<F>, Rueckruf>)Rueckruf(F funktion)
        : ziel_(Neu<Funktion<F>>(std::move(funktion))) {}

    explicit operator bool() const { return bool(ziel_); }
    void operator()(Args... args) const {
        if (!ziel_)
            return;
        Lebensbereich bereich; // the call may replace this very callback
        ziel_->Rufe(args...);
    }
    friend bool operator==(const Rueckruf& a, const Rueckruf& b) {
        return a.ziel_ == b.ziel_ || (a.ziel_ && b.ziel_ && a.ziel_->Equals(*b.ziel_));
    }
    /// The same for equal callbacks.
    size_t GetHashCode() const { return ziel_ ? ziel_->GetHashCode() : 0; }

private:
    struct Ziel : Objekt {
        virtual void Rufe(Args... args) = 0;
    };

    template <typename T>
    struct Methode final : Ziel {
        Methode(T* objekt, void (T::*methode)(Args...)) : objekt_(objekt), methode_(methode) {}
        void Rufe(Args... args) override {
            if (Ref<T> objekt = objekt_.Hole())
                (objekt.get()->*methode_)(args...);
        }
        bool Equals(const Objekt& anderes) const override {
            auto* m = dynamic_cast<const Methode*>(&anderes);
            return m && m->objekt_ == objekt_ && m->methode_ == methode_;
        }
        size_t GetHashCode() const override { return objekt_.GetHashCode(); }
        Schwach<T> objekt_;
        void (T::*methode_)(Args...);
    };

    template <typename F>
    struct Funktion final : Ziel {
        explicit Funktion(F funktion) : funktion_(std::move(funktion)) {}
        void Rufe(Args... args) override { std::invoke(funktion_, args...); }
        bool Equals(const Objekt& anderes) const override {
            if constexpr (std::is_pointer_v<F> || requires { &F::operator==; }) {
                auto* f = dynamic_cast<const Funktion*>(&anderes);
                return f && f->funktion_ == funktion_;
            } else {
                return this == &anderes;
            }
        }
        size_t GetHashCode() const override {
            if constexpr (std::is_pointer_v<F>)
                return std::hash<F>{}(funktion_);
            else if constexpr (requires { &F::operator==; })
                return typeid(F).hash_code();
            else
                return Ziel::GetHashCode();
        }
        F funktion_;
    };

    Ref<Ziel> ziel_;
};

} // namespace Tervan
