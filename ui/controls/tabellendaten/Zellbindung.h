#pragma once

#include "ui/controls/tabellendaten/Zellwert.h"
#include "ui/core/daten/BindingPath.h"

#include <span>

namespace Tervan::UI::Controls {

/// What a check box in a cell shows.
enum class KaestchenZustand : uint8_t { Keins, Aus, An, Unbestimmt };
TERVAN_AUFZAEHLUNG(KaestchenZustand, Keins, Aus, An, Unbestimmt)

/// The way from a row to the value of one of its cells:
///
///     spalte->SetBinding(Zellbindung::Aus(BindingPath::Stufe<Kunde, std::u16string>(u"Name", …), true));
///
/// It reads, compares, writes and parses the value. What fails is told in words for the user; errors of the
/// program's own functions go to the application first.
class Zellbindung : public Objekt {
    TERVAN_KLASSE(Zellbindung, Objekt, u"Tervan.UI.Controls")

public:
    template <typename TZeile, typename TWert>
    static Ref<Zellbindung> Aus(Ref<Bindung::IBindingPath<TZeile, TWert>> pfad, bool bearbeitbar);

    virtual const Typ& Werttyp() const = 0;
    /// Also for one that may be absent.
    virtual bool IstWahrheitswert() const = 0;
    /// Whether values may be absent although their type has no null.
    virtual bool DarfFehlen() const = 0;
    bool IstBearbeitbar() const { return bearbeitbar_; }

    /// Nothing where the row has no such value; null is a value.
    std::optional<Ref<Objekt>> Lies(Objekt* zeile) const;
    /// Writes the text of the value, as much as there is room for, and answers its length.
    size_t Formatiere(Objekt* zeile, std::span<char16_t> ziel, std::u16string_view format,
                      const Kultur& kultur) const;
    KaestchenZustand LiesKaestchen(Objekt* zeile) const;
    /// Less than, equal to or greater than 0. Rows without a value come first. Throws what reading throws.
    virtual int Vergleiche(Objekt* a, Objekt* b) const = 0;
    /// The values of all these rows, for a long sort. Throws what reading throws.
    virtual std::unique_ptr<Zellwert::Reihe> LiesReihe(std::span<const Ref<Objekt>> zeilen) const = 0;

    // These answer why it failed, or an empty text. -----------------------------------------

    std::u16string Schreibe(Objekt* zeile, const Ref<Objekt>& wert) const;
    /// The text has that format, if any.
    std::u16string SchreibeText(Objekt* zeile, std::u16string_view text, const Kultur& kultur,
                                std::u16string_view format = {}) const;

    /// Calls whenever the value of the row changes on which it hangs; null when nothing can tell.
    virtual Ref<Bindung::IUmhaengbaresAbo> NeuesZellAbo(const Rueckruf<>& geaendert) const = 0;

    static constexpr size_t MaxText = 65'536;

protected:
    explicit Zellbindung(bool bearbeitbar) : bearbeitbar_(bearbeitbar) {}

    // With all errors of the program's functions.
    virtual size_t FormatiereWert(Objekt* zeile, std::span<char16_t> ziel, std::u16string_view format,
                                  const Kultur& kultur) const = 0;
    virtual std::optional<Ref<Objekt>> LiesWert(Objekt* zeile) const = 0;
    virtual bool PasstZeile(Objekt* zeile) const = 0;
    /// False when the row takes no value. `fehler` says so when it isn't this one that is wrong.
    virtual bool SchreibeWert(Objekt* zeile, const Ref<Objekt>& wert, std::u16string& fehler) const = 0;
    virtual bool SchreibeGelesenen(Objekt* zeile, std::u16string_view text, const Kultur& kultur,
                                   std::u16string_view format, std::u16string& fehler) const = 0;

private:
    template <typename F>
    std::u16string Versuche(Objekt* zeile, F&& schreibe) const;

    const bool bearbeitbar_;
};

/// The binding for one type of rows and one of values.
template <typename TZeile, typename TWert>
class Pfadbindung final : public Zellbindung {
    TERVAN_KLASSE(Pfadbindung, Zellbindung, u"Tervan.UI.Controls")

public:
    using Pfad = Bindung::IBindingPath<TZeile, TWert>;
    Pfadbindung(Ref<Pfad> pfad, bool bearbeitbar) : Zellbindung(bearbeitbar), pfad_(std::move(pfad)) {
        if (!pfad_)
            throw ArgumentNullException(u"pfad");
    }

    const Typ& Werttyp() const override { return TypVon<TWert>(); }
    bool IstWahrheitswert() const override { return TypVon<TWert>() == TypVon<bool>(); }
    bool DarfFehlen() const override { return IstOptional<TWert>; }

    int Vergleiche(Objekt* a, Objekt* b) const override {
        return Zellwert::VergleicheWerte(pfad_->TryGet(Zeile(a)), pfad_->TryGet(Zeile(b)));
    }
    std::unique_ptr<Zellwert::Reihe> LiesReihe(std::span<const Ref<Objekt>> zeilen) const override {
        auto reihe = std::make_unique<Zellwert::Wertereihe<TWert>>(zeilen.size());
        for (const auto& zeile : zeilen)
            reihe->HaengeAn(pfad_->TryGet(Zeile(zeile.get())));
        return reihe;
    }
    Ref<Bindung::IUmhaengbaresAbo> NeuesZellAbo(const Rueckruf<>& geaendert) const override {
        const Bindung::BindingPath::Glied glied{[pfad = pfad_](Objekt& zeile, const Rueckruf<>& ruf) {
                                                    return pfad->Abonniere(Zeile(&zeile), ruf);
                                                },
                                                nullptr};
        return Bindung::BindingPath::NeuesAbo(std::span(&glied, 1), geaendert);
    }

private:
    static TZeile* Zeile(Objekt* zeile) {
        if constexpr (requires { typename TZeile::DieseKlasse; })
            return Als<TZeile>(zeile);
        else
            return dynamic_cast<TZeile*>(zeile);
    }

    size_t FormatiereWert(Objekt* zeile, std::span<char16_t> ziel, std::u16string_view format,
                          const Kultur& kultur) const override {
        const auto wert = pfad_->TryGet(Zeile(zeile));
        return wert ? Zellwert::FormatiereWert(*wert, ziel, format, kultur) : 0;
    }
    std::optional<Ref<Objekt>> LiesWert(Objekt* zeile) const override {
        const auto wert = pfad_->TryGet(Zeile(zeile));
        return wert ? std::optional(Verpacke(*wert)) : std::nullopt;
    }
    bool PasstZeile(Objekt* zeile) const override { return Zeile(zeile) != nullptr; }
    bool SchreibeWert(Objekt* zeile, const Ref<Objekt>& wert, std::u16string& fehler) const override {
        const auto ausgepackt = wert ? PackeAus<TWert>(wert) : std::optional<TWert>(std::in_place);
        if (!ausgepackt)
            fehler = u"Der Wert vom Typ " + std::u16string(wert->GetType().Name()) + u" passt nicht zu " +
                     std::u16string(Werttyp().Name()) + u".";
        return ausgepackt && pfad_->TrySet(Zeile(zeile), *ausgepackt);
    }
    bool SchreibeGelesenen(Objekt* zeile, std::u16string_view text, const Kultur& kultur,
                           std::u16string_view format, std::u16string& fehler) const override {
        std::optional<TWert> wert;
        if constexpr (std::is_same_v<TWert, std::u16string>)
            wert = std::u16string(text);
        else if (text = Trimme(text); text.empty())
            wert.emplace();
        else
            wert = Zellwert::LiesWert<TWert>(text, kultur, format, fehler);
        return wert && pfad_->TrySet(Zeile(zeile), *wert);
    }

    const Ref<Pfad> pfad_;
};

template <typename TZeile, typename TWert>
Ref<Zellbindung> Zellbindung::Aus(Ref<Bindung::IBindingPath<TZeile, TWert>> pfad, bool bearbeitbar) {
    return Neu<Pfadbindung<TZeile, TWert>>(std::move(pfad), bearbeitbar);
}

} // namespace Tervan::UI::Controls
