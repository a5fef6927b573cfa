#pragma once

#include "ui/core/stil/ResourceDictionary.h"
#include "ui/media/Brush.h"

namespace Tervan::UI::Themes {

/// What differs between the variants of the theme.
struct Variante {
    bool Dunkel;
    Media::Color Akzent;
};

/// Something that every Fluent theme holds under a key. Each stands as a static object beside what uses it;
/// there is no list to keep.
class Themenwert {
public:
    Themenwert(const Themenwert&) = delete;
    /// Writes the values of all keys of the program.
    static void TrageAlle(ResourceDictionary& ressourcen, const Variante& variante);
    /// The keys.
    static std::vector<const RessourcenSchluessel<>*> Schluessel();

protected:
    explicit Themenwert(const RessourcenSchluessel<>& fuer)
        : fuer_(fuer), naechster_(std::exchange(erster_, this)) {}
    ~Themenwert() = default;
    /// False when it needs another value first.
    virtual bool Trage(ResourceDictionary& ressourcen, const Variante& variante) const = 0;

private:
    static constinit inline const Themenwert* erster_ = nullptr;
    const RessourcenSchluessel<>& fuer_;
    const Themenwert* const naechster_;
};

using Farbschluessel = RessourcenSchluessel<Ref<Media::Brush>>;

/// The user's accent colour.
inline constexpr struct {
} Akzentfarbe{};

/// The brush of a key that is declared elsewhere.
class Farbwert : Themenwert {
public:
    /// Colours are 0xAARRGGBB.
    Farbwert(const Farbschluessel& schluessel, uint32_t hell, uint32_t dunkel)
        : Themenwert(schluessel), schluessel_(schluessel), hell_(hell), dunkel_(dunkel) {}
    Farbwert(const Farbschluessel& schluessel, decltype(Akzentfarbe), uint8_t alpha = 255)
        : Themenwert(schluessel), schluessel_(schluessel), alpha_(alpha) {}
    /// The very brush of another key.
    Farbwert(const Farbschluessel& schluessel, const Farbschluessel& wie)
        : Themenwert(schluessel), schluessel_(schluessel), wie_(&wie) {}
    /// No brush at all, but an entry.
    Farbwert(const Farbschluessel& schluessel, std::nullptr_t)
        : Themenwert(schluessel), schluessel_(schluessel) {}

private:
    bool Trage(ResourceDictionary& ressourcen, const Variante& variante) const override;

    const Farbschluessel& schluessel_;
    const Farbschluessel* wie_ = nullptr;
    std::optional<uint32_t> hell_;
    uint32_t dunkel_ = 0;
    std::optional<uint8_t> alpha_;
};

/// A colour of the theme, in one line:
///
///     const Farbe Rand{u"Fluent.Rand", 0x0F000000, 0x12FFFFFF};
class Farbe : public Farbschluessel, Farbwert {
public:
    template <typename... Wert>
    explicit Farbe(std::u16string_view name, const Wert&... wert)
        : Farbschluessel(name), Farbwert(*this, wert...) {}
};

/// The value of a key that is declared elsewhere; the same in light and dark.
template <typename T>
class Masswert : Themenwert {
public:
    Masswert(const RessourcenSchluessel<T>& schluessel, std::type_identity_t<T> wert)
        : Themenwert(schluessel), schluessel_(schluessel), wert_(std::move(wert)) {}
    const T& Wert() const { return wert_; }

private:
    bool Trage(ResourceDictionary& ressourcen, const Variante&) const override {
        ressourcen.Setze(schluessel_, wert_);
        return true;
    }
    const RessourcenSchluessel<T>& schluessel_;
    const T wert_;
};

/// A size, a distance or a switch of the theme: `const Mass<double> Punkt{u"Theme.Punkt", 12};`
template <typename T>
class Mass : public RessourcenSchluessel<T>, Masswert<T> {
public:
    Mass(std::u16string_view name, std::type_identity_t<T> wert)
        : RessourcenSchluessel<T>(name), Masswert<T>(*this, std::move(wert)) {}
    using Masswert<T>::Wert;
};

} // namespace Tervan::UI::Themes
