#pragma once

#include "ui/core/TervanObject.h"

#include <functional>

/// The way from an object of a program's data to one of its values, as columns of
/// tables and nodes of trees need it:
///
///     auto name = BindingPath::Stufe<Kunde, std::u16string>(
///         u"Name", [](Kunde& k) { return k.Name(); }, [](Kunde& k, const auto& wert) { k.SetName(wert); });
///
/// Longer ones are chained: `Dann(Dann(kunde, adresse), ort)`. A path can be shared by any number of views.
/// Errors of its functions reach the caller.
namespace Tervan::UI::Bindung {

/// A subscription that follows its view from one source to the next. Dispose ends it for good.
class IUmhaengbaresAbo : public Griff {
public:
    /// Null: to none.
    virtual void Haenge(Objekt* quelle) = 0;
};

class IUmhaengbarerPfad {
public:
    /// Watches what lies behind the first step, hanging nowhere yet; null when there is nothing.
    virtual Ref<IUmhaengbaresAbo> NeuesRestAbo(const Rueckruf<>& geaendert) const = 0;

protected:
    virtual ~IUmhaengbarerPfad() = default;
};

template <typename TQuelle, typename TWert>
class IBindingPath : public Objekt {
public:
    /// Nothing where there is no source.
    virtual std::optional<TWert> TryGet(TQuelle* quelle) const = 0;
    /// False where there is no source, or nothing can be written.
    virtual bool TrySet(TQuelle* quelle, const TWert& wert) const = 0;
    /// Calls whenever the value may have changed, until the handle is disposed of.
    virtual Ref<Griff> Abonniere(TQuelle* quelle, const Rueckruf<>& geaendert) const = 0;
};

class BindingPath {
public:
    template <typename TQuelle, typename TWert>
    class EinzelStufe;

    /// Listens to one member of one object: to the changes of its items if it is a collection, else to those
    /// of the member, if it tells of any.
    class StufenAbo final : public IUmhaengbaresAbo {
    public:
        StufenAbo(std::u16string name, Rueckruf<> geaendert)
            : name_(std::move(name)), geaendert_(std::move(geaendert)) {}
        void Haenge(Objekt* quelle) override;
        void Dispose() override;

    private:
        void Schalte(bool ein);

        const std::u16string name_;
        Rueckruf<> geaendert_; // empty once the subscription has ended
        // The source owns the subscription through its handlers, not the other way round.
        Schwach<Objekt> quelle_;
    };

    /// A step as subscriptions see it.
    struct Glied {
        std::function<Ref<Griff>(Objekt& quelle, const Rueckruf<>& geaendert)> Abonniere;
        std::function<Ref<Objekt>(Objekt& quelle)> Lies; // where the next one begins; not asked of the last
    };
    using Glieder = std::vector<Glied>;
    /// Watches steps that follow each other, also when an object between them is replaced. Hangs nowhere yet.
    static Ref<IUmhaengbaresAbo> NeuesAbo(std::span<const Glied> glieder, const Rueckruf<>& geaendert);

    /// A path of one step to the member of that name. Without a writer it can only be read.
    template <typename TQuelle, typename TWert>
    static Ref<IBindingPath<TQuelle, TWert>>
    Stufe(std::u16string name, std::type_identity_t<std::function<TWert(TQuelle&)>> lesen,
          std::type_identity_t<std::function<void(TQuelle&, const TWert&)>> schreiben = nullptr) {
        return Neu<EinzelStufe<TQuelle, TWert>>(std::move(name), std::move(lesen), std::move(schreiben));
    }

    /// A step to a registered property: `Eigenschaft<Slider>(Slider::ValueProperty)`.
    template <typename TQuelle, typename TWert>
    static Ref<IBindingPath<TQuelle, TWert>> Eigenschaft(const TervanProperty<TWert>& feld) {
        return Neu<Eigenschaftsstufe<TQuelle, TWert, TWert>>(feld,
                                                             [](Lesart<TWert> wert) { return TWert(wert); });
    }
    /// The same for a value of another type. It can only be read.
    template <typename TQuelle, typename TFeld, typename TWert>
    static Ref<IBindingPath<TQuelle, TWert>>
    Eigenschaft(const TervanProperty<TFeld>& feld,
                std::type_identity_t<std::function<TWert(Lesart<TFeld>)>> wandle) {
        return Neu<Eigenschaftsstufe<TQuelle, TFeld, TWert>>(feld, std::move(wandle));
    }

    /// The second path begins at the object to which the first one leads.
    template <typename TQuelle, typename TMitte, typename TWert>
    static Ref<IBindingPath<TQuelle, TWert>> Dann(Ref<IBindingPath<TQuelle, Ref<TMitte>>> erst,
                                                  Ref<IBindingPath<TMitte, TWert>> dann) {
        return Neu<Kette<TQuelle, TMitte, TWert>>(std::move(erst), std::move(dann));
    }

private:
    template <typename TQuelle, typename TFeld, typename TWert>
    class Eigenschaftsstufe;
    class Stufenfolge;
    template <typename TQuelle, typename TMitte, typename TWert>
    class Kette;
};

template <typename TQuelle, typename TWert>
class BindingPath::EinzelStufe final : public IBindingPath<TQuelle, TWert>, public IUmhaengbarerPfad {
public:
    EinzelStufe(std::u16string name, std::function<TWert(TQuelle&)> lesen,
                std::function<void(TQuelle&, const TWert&)> schreiben)
        : name_(std::move(name)), lesen_(std::move(lesen)), schreiben_(std::move(schreiben)) {
        if (!lesen_)
            throw ArgumentNullException(u"lesen");
    }

    std::optional<TWert> TryGet(TQuelle* quelle) const override {
        return quelle ? std::optional<TWert>(lesen_(*quelle)) : std::nullopt;
    }
    bool TrySet(TQuelle* quelle, const TWert& wert) const override {
        if (!quelle || !schreiben_)
            return false;
        schreiben_(*quelle, wert);
        return true;
    }
    Ref<Griff> Abonniere(TQuelle* quelle, const Rueckruf<>& geaendert) const override {
        auto abo = Neu<StufenAbo>(name_, geaendert);
        abo->Haenge(quelle);
        return abo;
    }
    Ref<IUmhaengbaresAbo> NeuesRestAbo(const Rueckruf<>&) const override { return nullptr; }

private:
    const std::u16string name_;
    const std::function<TWert(TQuelle&)> lesen_;
    const std::function<void(TQuelle&, const TWert&)> schreiben_;
};

template <typename TQuelle, typename TFeld, typename TWert>
class BindingPath::Eigenschaftsstufe final : public IBindingPath<TQuelle, TWert>, public IUmhaengbarerPfad {
public:
    Eigenschaftsstufe(const TervanProperty<TFeld>& feld, std::function<TWert(Lesart<TFeld>)> wandle)
        : feld_(feld), wandle_(std::move(wandle)) {}

    std::optional<TWert> TryGet(TQuelle* quelle) const override {
        return quelle ? std::optional<TWert>(wandle_(quelle->GetValue(feld_))) : std::nullopt;
    }
    bool TrySet(TQuelle* quelle, const TWert& wert) const override {
        if constexpr (std::is_same_v<TFeld, TWert>)
            if (quelle && !feld_.ReadOnly()) {
                quelle->SetValue(feld_, wert);
                return true;
            }
        return false;
    }
    Ref<Griff> Abonniere(TQuelle* quelle, const Rueckruf<>& geaendert) const override {
        return quelle
                   ? quelle->TervanObject::Abonniere(static_cast<const TervanProperty<>&>(feld_), geaendert)
                   : Neu<StufenAbo>(u"", geaendert);
    }
    Ref<IUmhaengbaresAbo> NeuesRestAbo(const Rueckruf<>&) const override { return nullptr; }

private:
    const TervanProperty<TFeld>& feld_;
    const std::function<TWert(Lesart<TFeld>)> wandle_;
};

class BindingPath::Stufenfolge : public IUmhaengbarerPfad {
public:
    Ref<IUmhaengbaresAbo> NeuesRestAbo(const Rueckruf<>& geaendert) const override {
        return NeuesAbo(std::span(Stufen).subspan(1), geaendert);
    }

protected:
    template <typename TQuelle, typename TWert>
    void Nimm(const Ref<IBindingPath<TQuelle, TWert>>& pfad) {
        if (auto* folge = dynamic_cast<const Stufenfolge*>(pfad.get())) {
            Stufen.insert(Stufen.end(), folge->Stufen.begin(), folge->Stufen.end());
            return;
        }
        Glied glied{[pfad](Objekt& quelle, const Rueckruf<>& geaendert) {
                        return pfad->Abonniere(Als<TQuelle>(&quelle), geaendert);
                    },
                    nullptr};
        if constexpr (std::is_convertible_v<TWert, Ref<Objekt>>)
            glied.Lies = [pfad](Objekt& quelle) -> Ref<Objekt> {
                return pfad->TryGet(Als<TQuelle>(&quelle)).value_or(nullptr);
            };
        Stufen.push_back(std::move(glied));
    }

    Glieder Stufen;
};

template <typename TQuelle, typename TMitte, typename TWert>
class BindingPath::Kette final : public IBindingPath<TQuelle, TWert>, public Stufenfolge {
public:
    Kette(Ref<IBindingPath<TQuelle, Ref<TMitte>>> erst, Ref<IBindingPath<TMitte, TWert>> dann)
        : erst_(std::move(erst)), dann_(std::move(dann)) {
        Nimm(erst_);
        Nimm(dann_);
    }

    std::optional<TWert> TryGet(TQuelle* quelle) const override {
        return dann_->TryGet(erst_->TryGet(quelle).value_or(nullptr).get());
    }
    bool TrySet(TQuelle* quelle, const TWert& wert) const override {
        return dann_->TrySet(erst_->TryGet(quelle).value_or(nullptr).get(), wert);
    }
    Ref<Griff> Abonniere(TQuelle* quelle, const Rueckruf<>& geaendert) const override {
        auto abo = NeuesAbo(Stufen, geaendert);
        abo->Haenge(quelle);
        return abo;
    }

private:
    const Ref<IBindingPath<TQuelle, Ref<TMitte>>> erst_;
    const Ref<IBindingPath<TMitte, TWert>> dann_;
};

} // namespace Tervan::UI::Bindung
