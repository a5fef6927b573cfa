#include "ui/core/stil/Theme.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/core/Anwendung.h"
#include "ui/core/stil/Style.h"

namespace Tervan::UI {

namespace {

/// The factories of all classes. They are never taken out.
struct Fabriken {
    std::mutex Sperre;
    std::unordered_map<const Typ*, Theme::Stilfabrik> Alle;
    std::atomic<bool> GibtEs = false;
};
Fabriken& DieFabriken() {
    static Fabriken fabriken;
    return fabriken;
}
Theme::Stilfabrik FabrikFuer(const Typ& typ) {
    Fabriken& fabriken = DieFabriken();
    if (!fabriken.GibtEs.load(std::memory_order_relaxed))
        return nullptr;
    std::lock_guard wache(fabriken.Sperre);
    auto eintrag = fabriken.Alle.find(&typ);
    return eintrag != fabriken.Alle.end() ? eintrag->second : nullptr;
}

/// The factories that run on this thread, one inside the other.
thread_local std::vector<std::pair<const Theme*, const Typ*>> laufende;

Ref<Style> Baue(Theme& theme, const Typ& typ, Theme::Stilfabrik fabrik) {
    Ref<Style> stil = fabrik(theme);
    if (stil && !typ.IstEin(stil->TargetType()))
        throw InvalidOperationException(Formatiere(u"Der Standard-Style für {0} in „{1}“ ist für {2} gebaut.",
                                                   typ.Name(), theme, stil->TargetType().Name()));
    if (stil)
        stil->Versiegle();
    return stil;
}

} // namespace

Theme::Theme(std::u16string name) : name_(std::move(name)) {
    if (IstLeer(name_))
        throw ArgumentException(u"Ein Theme braucht einen Namen.", u"name");
}

Theme& Theme::Leer() {
    static const Ref<Theme> leer = [] {
        auto theme = Neu<Theme>(u"leer");
        theme->Ressourcen->FriereEin();
        return theme;
    }();
    return *leer;
}

void Theme::SetzeStil(const Typ& typ, Ref<Style> stil) {
    if (!stil)
        throw ArgumentNullException(u"stil");
    if (Ressourcen->IstEingefroren())
        throw InvalidOperationException(u"Das Theme ist eingefroren und kann nicht geändert werden.");
    if (!typ.IstEin(stil->TargetType()))
        throw ArgumentException(
            Formatiere(u"Der Style für {0} passt nicht auf {1}.", stil->TargetType().Name(), typ.Name()),
            u"stil");
    Ressourcen->PruefeSchreiben();
    stil->Versiegle();
    stile_[&typ] = std::move(stil);
}

Ref<Style> Theme::StilFuer(const Typ& typ) {
    for (const Typ* t = &typ; t; t = t->Basis()) {
        if (auto eintrag = stile_.find(t); eintrag != stile_.end())
            return eintrag->second;
        if (Stilfabrik fabrik = FabrikFuer(*t))
            if (Ref<Style> stil = GebauterStil(*t, fabrik))
                return stil;
    }
    return nullptr;
}

void Theme::RegistriereStandard(const Typ& typ, Stilfabrik fabrik) {
    Fabriken& fabriken = DieFabriken();
    std::lock_guard wache(fabriken.Sperre);
    fabriken.Alle[&typ] = fabrik;
    fabriken.GibtEs.store(true, std::memory_order_relaxed);
}

Ref<Style> Theme::GebauterStil(const Typ& typ, Stilfabrik fabrik) {
    {
        std::lock_guard wache(sperre_);
        if (auto eintrag = gebaute_.find(&typ); eintrag != gebaute_.end())
            return eintrag->second;
    }
    const std::pair<const Theme*, const Typ*> lauf{this, &typ};
    if (std::find(laufende.begin(), laufende.end(), lauf) != laufende.end()) {
        auto fehler = std::make_exception_ptr(InvalidOperationException(Formatiere(
            u"Die Fabrik des Standard-Styles für {0} in „{1}“ ruft sich selbst.", typ.Name(), *this)));
        if (!Anwendung::MeldeAusnahme(fehler))
            std::rethrow_exception(fehler);
        return nullptr;
    }

    Ref<Style> stil;
    Sammler fehler;
    laufende.push_back(lauf);
    fehler.Versuche([&] { stil = Baue(*this, typ, fabrik); });
    laufende.pop_back();
    {
        std::lock_guard wache(sperre_);
        stil = gebaute_.try_emplace(&typ, stil).first->second;
    }
    if (fehler.Erster() && !Anwendung::MeldeAusnahme(fehler.Erster()))
        fehler.Wirf();
    return stil;
}

} // namespace Tervan::UI
