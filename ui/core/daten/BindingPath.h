#pragma once

#include "basis/Ausnahme.h"
#include "basis/Kiste.h"
#include "basis/Rueckruf.h"

#include <functional>

/// The way from an object of a program's data to one of its values, as columns of
/// tables and nodes of trees need it:
///
///     auto name = BindingPath::Stufe<Kunde, std::u16string>(
///         u"Name", [](Kunde& k) { return k.Name(); }, [](Kunde& k, const auto& wert) { k.SetName(wert); });
///
/// A path can be shared by any number of views. Errors of its functions reach the caller.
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

    /// A path of one step to the member of that name. Without a writer it can only be read.
    template <typename TQuelle, typename TWert>
    static Ref<IBindingPath<TQuelle, TWert>>
    Stufe(std::u16string name, std::type_identity_t<std::function<TWert(TQuelle&)>> lesen,
          std::type_identity_t<std::function<void(TQuelle&, const TWert&)>> schreiben = nullptr) {
        return Neu<EinzelStufe<TQuelle, TWert>>(std::move(name), std::move(lesen), std::move(schreiben));
    }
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

} // namespace Tervan::UI::Bindung
