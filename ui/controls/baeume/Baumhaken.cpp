#include "ui/controls/baeume/Baumhaken.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/controls/baeume/CheckRegelArgs.h"
#include "ui/controls/baeume/TreeView.h"
#include "ui/core/Anwendung.h"

namespace Tervan::UI::Controls {

namespace {
constexpr int MaxRunden = 8;
constexpr int MaxVerschachtelung = 16;
} // namespace

// States ---------------------------------------------------------------------------------------------

const Baumzeilen& Baumhaken::Zeilen() const { return baum_.Zeilen(); }

Baumhaken::Haken Baumhaken::Lies(const Ref<Objekt>& knoten) const {
    if (const Ref<Baumdaten> daten = baum_.Baum())
        if (const auto haken = Anwendung::Versuche([&] { return daten->LiesHaken(knoten.get()); },
                                                   std::optional<Haken>(false)))
            return *haken;
    const auto eigener = eigeneHaken_.find(knoten);
    return eigener != eigeneHaken_.end() ? eigener->second : false;
}

std::u16string Baumhaken::LiesSperre(const Ref<Objekt>& knoten) const {
    if (const Ref<Baumdaten> daten = baum_.Baum())
        if (const auto grund = Anwendung::Versuche([&] { return daten->LiesSperre(knoten.get()); },
                                                   std::optional<std::u16string>(u"")))
            return IstLeer(*grund) ? u"" : *grund;
    const auto eigene = eigeneSperren_.find(knoten);
    return eigene != eigeneSperren_.end() ? eigene->second : u"";
}

void Baumhaken::SchreibeHaken(const Ref<Objekt>& knoten, Haken haken) {
    const Ref<Baumdaten> daten = baum_.Baum();
    if (!daten || !daten->SchreibeHaken(knoten.get(), haken))
        eigeneHaken_[knoten] = haken;
}

void Baumhaken::SchreibeSperre(const Ref<Objekt>& knoten, const std::u16string& grund) {
    const Ref<Baumdaten> daten = baum_.Baum();
    if (daten && daten->SchreibeSperre(knoten.get(), grund))
        return;
    if (grund.empty())
        eigeneSperren_.erase(knoten);
    else
        eigeneSperren_[knoten] = grund;
}

Ref<Objekt> Baumhaken::Eltern(const Ref<Objekt>& knoten) {
    const Ref<Baumdaten> daten = baum_.Baum();
    if (daten && daten->HatElternZugriff())
        return Anwendung::Versuche([&] { return daten->Eltern(knoten.get()); }, nullptr);
    if (const auto ort = Elternkarte().find(knoten); ort != elternkarte_.end())
        return ort->second;
    if (!std::exchange(elternFehltGemeldet_, true))
        Anwendung::MeldeGrenze(u"Kontrollkästchen: Die Vorfahren eines nicht sichtbaren Knotens sind nicht "
                               u"ermittelbar (Baumdaten.ElternVon fehlt); sie werden nicht neu berechnet.");
    return nullptr;
}

void Baumhaken::MerkeEltern(const Ref<Objekt>& knoten, const Ref<Objekt>& eltern) {
    if (const Ref<Baumdaten> daten = baum_.Baum(); !daten || !daten->HatElternZugriff())
        Elternkarte().try_emplace(knoten, eltern);
}

/// Begins with the rows.
std::unordered_map<Ref<Objekt>, Ref<Objekt>>& Baumhaken::Elternkarte() {
    if (elternkarte_.empty()) {
        Elemente weg; // from the root to the row
        for (int32_t i = 0; i < Zeilen().Count(); i++) {
            const auto& [k, tiefe] = Zeilen().An(i);
            weg.resize(tiefe);
            elternkarte_[k] = weg.empty() ? nullptr : weg.back();
            weg.push_back(k);
        }
    }
    return elternkarte_;
}

void Baumhaken::Vergiss() {
    eigeneHaken_.clear();
    eigeneSperren_.clear();
    elternFehltGemeldet_ = false;
}

// The operation ----------------------------------------------------------------------------------------

HakenErgebnis Baumhaken::Setze(const Elemente& knoten, Haken neu, bool trotzSperre) {
    const HakenErgebnis ergebnis = Beginne(knoten, neu, trotzSperre);
    if (const std::u16string grund = std::exchange(verstoss_, {}); !grund.empty())
        Anwendung::Versuche([&] { throw InvalidOperationException(grund); });
    return ergebnis;
}

HakenErgebnis Baumhaken::Schalte(const Elemente& knoten, Haken neu) {
    const HakenErgebnis ergebnis = Beginne(knoten, neu, false);
    if (const std::u16string grund = std::exchange(verstoss_, {}); !grund.empty())
        Anwendung::MeldeGrenze(grund);
    return ergebnis;
}

HakenErgebnis Baumhaken::Verwirf(std::u16string grund) {
    verstoss_ = std::move(grund);
    return HakenErgebnis::Verworfen;
}

HakenErgebnis Baumhaken::Verstoss(std::u16string_view text) {
    return Verwirf(Verbinde(u"Kontrollkästchen: ", text, u" Die ganze Änderung wird verworfen."));
}

HakenErgebnis Baumhaken::ZuVieleFolgen(int32_t maxFolgen) {
    return Verstoss(Formatiere(u"Mehr als {0} Folgeänderungen.", maxFolgen));
}

HakenErgebnis Baumhaken::Beginne(const Elemente& knoten, Haken neu, bool trotzSperre) {
    if (phase_ != Phase::Ruhe)
        return Verwirf(u"SetzeHaken während der Planung, der Regeln oder des Schreibens eines "
                       u"Vorgangs: nicht ausgeführt. Folgeänderungen meldet der Handler mit "
                       u"CheckRegelArgs.Setze an, Neues gehört in CheckStatesChanged.");
    if (verschachtelung_ >= MaxVerschachtelung)
        return std::exchange(verschachtelungGemeldet_, true)
                   ? HakenErgebnis::Verworfen
                   : Verwirf(Formatiere(u"Kontrollkästchen: Vorgänge sind über {0} Stufen verschachtelt (ein "
                                        u"Handler ändert in der Meldung immer wieder); der Rest entfällt.",
                                        MaxVerschachtelung));
    const int32_t maxFolgen = baum_.MaxFolgeaenderungen();
    if (knoten.size() > size_t(maxFolgen))
        return Verstoss(
            Formatiere(u"{0} Auslöser, erlaubt sind höchstens {1}.", int64_t(knoten.size()), maxFolgen));

    std::vector<Hakenaenderung> ausloeser;
    Hakenplan::Menge gesehen;
    bool gesperrt = false;
    for (const auto& k : knoten) {
        if (!k || !gesehen.insert(k).second || Lies(k) == neu)
            continue;
        if (!trotzSperre && !LiesSperre(k).empty())
            gesperrt = true;
        else
            ausloeser.push_back({k, Lies(k), neu});
    }
    if (ausloeser.empty())
        return gesperrt ? HakenErgebnis::Gesperrt : HakenErgebnis::Unveraendert;

    HakenErgebnis ergebnis;
    verschachtelung_++;
    auto karte = std::exchange(elternkarte_, {});
    Endlich([&] { ergebnis = Fuehre(ausloeser, trotzSperre, maxFolgen); },
            [&] {
                phase_ = Phase::Ruhe;
                elternkarte_ = std::move(karte);
                if (--verschachtelung_ == 0)
                    verschachtelungGemeldet_ = false;
            });
    return ergebnis;
}

/// False when a rule has failed, or has started an operation of its own.
bool Baumhaken::RufeRegeln(CheckRegelArgs& regeln) {
    int gemeldete = 0;
    const Rueckruf<UnbehandelteAusnahmeEventArgs&> zaehle =
        [&gemeldete, faden = FadenId()](UnbehandelteAusnahmeEventArgs&) { gemeldete += faden == FadenId(); };
    Anwendung::UnhandledException += zaehle;
    Endlich(
        [&] {
            for (const auto* ereignis :
                 {&TreeView::PreviewCheckRegelnAnwendenEvent, &TreeView::CheckRegelnAnwendenEvent}) {
                regeln.Wechsle(*ereignis);
                baum_.RaiseEvent(regeln);
            }
        },
        [&] { Anwendung::UnhandledException -= zaehle; });
    return gemeldete == 0;
}

HakenErgebnis Baumhaken::Fuehre(const std::vector<Hakenaenderung>& ausloeser, bool trotzSperre,
                                int32_t maxFolgen) {
    CheckRegelArgs regeln(TreeView::PreviewCheckRegelnAnwendenEvent, ausloeser.front());
    Hakenplan plan(*this, regeln, maxFolgen);
    regeln.plan_ = &plan;
    struct Abschluss {
        CheckRegelArgs& Regeln;
        ~Abschluss() { Regeln.plan_ = nullptr; }
    } abschluss{regeln};

    for (const auto& [knoten, alt, neu] : ausloeser)
        plan.Ausdruecklich(knoten, alt, neu, true);
    phase_ = Phase::Plan;
    const bool standard = baum_.StandardRegelAktiv();
    if (standard && !plan.GibWeiter())
        return ZuVieleFolgen(maxFolgen);

    std::unordered_map<Ref<Objekt>, Haken> fruehere; // wishes of the rounds before
    Hakenplan::Menge alleGeaenderten, alleVerlangten;
    for (size_t gesehen = 0; regeln.Runde < MaxRunden;) {
        regeln.Runde++;
        regeln.Handled = false;
        regeln.seit_ = std::exchange(gesehen, plan.Schritte());
        if (!RufeRegeln(regeln))
            return HakenErgebnis::Verworfen;
        if (regeln.abgebrochen_)
            return HakenErgebnis::Abgebrochen;

        Hakenplan::Menge geaenderte, verlangte;
        bool etwasNeues = false;
        for (const auto& [knoten, wunsch] : regeln.wuensche_.Folge) {
            const Haken jetzt = Lies(knoten);
            const std::u16string sperre = LiesSperre(knoten);
            if (!sperre.empty() && !regeln.IstEntsperrt(knoten) &&
                !(trotzSperre && plan.IstAusloeser(knoten))) {
                if (wunsch != jetzt)
                    return Verstoss(Verbinde(u"Die Regel ändert den gesperrten Knoten „", WertText(knoten),
                                             u"“ (", sperre, u")."));
                continue;
            }
            const auto [ort, neu] = fruehere.try_emplace(knoten, wunsch);
            if (neu || std::exchange(ort->second, wunsch) != wunsch) {
                verlangte.insert(knoten);
                if (plan.Geplant(knoten) != wunsch)
                    geaenderte.insert(knoten);
            }
            etwasNeues |= plan.Ausdruecklich(knoten, jetzt, wunsch, false);
        }
        const bool frisch = std::exchange(regeln.neuBerechnen_, false);
        if (frisch)
            plan.BeginneNeu();
        else if (!etwasNeues)
            return Schreibe(plan, regeln, trotzSperre);
        alleGeaenderten.insert(geaenderte.begin(), geaenderte.end());
        alleVerlangten.insert(verlangte.begin(), verlangte.end());
        if (standard &&
            !plan.GibWeiter(frisch ? &alleGeaenderten : &geaenderte, frisch ? &alleVerlangten : &verlangte))
            return ZuVieleFolgen(maxFolgen);
        if (plan.SindZuViele())
            return ZuVieleFolgen(maxFolgen);
    }
    return Verstoss(Formatiere(u"Die Regeln kommen nach {0} Runden nicht zur Ruhe.", MaxRunden));
}

// Writing ------------------------------------------------------------------------------------------------

HakenErgebnis Baumhaken::Schreibe(const Hakenplan& plan, const CheckRegelArgs& regeln, bool trotzSperre) {
    const auto aenderungen = plan.Aenderungen();
    for (const auto& [knoten, alt, neu] : aenderungen)
        if (const std::u16string sperre = LiesSperre(knoten);
            !sperre.empty() && !regeln.IstEntsperrt(knoten) && !(trotzSperre && plan.IstAusloeser(knoten)))
            return Verstoss(Verbinde(u"Der Plan ändert den gesperrten Knoten „", WertText(knoten), u"“ (",
                                     sperre, u")."));

    Elemente sperren;
    Ruecknahme zurueck;
    auto setzeSperren = [&](bool entsperren) {
        for (const auto& [knoten, grund] : regeln.sperren_.Folge) {
            const std::u16string alt = LiesSperre(knoten);
            if (grund.empty() != entsperren || grund == alt)
                continue;
            zurueck.push_back([this, knoten, alt] {
                if (LiesSperre(knoten) != alt)
                    SchreibeSperre(knoten, alt);
            });
            SchreibeSperre(knoten, grund);
            sperren.push_back(knoten);
        }
    };
    auto schreibe = [&] {
        setzeSperren(true);
        for (const auto& aenderung : aenderungen) {
            zurueck.push_back([this, aenderung] {
                if (Lies(aenderung.Knoten) != aenderung.Alt)
                    SchreibeHaken(aenderung.Knoten, aenderung.Alt);
            });
            SchreibeHaken(aenderung.Knoten, aenderung.Neu);
        }
        setzeSperren(false);
    };
    phase_ = Phase::Schreiben;
    const bool geschrieben = Anwendung::Versuche([&] {
        try {
            schreibe();
        } catch (...) {
            Endlich([&] { NimmZurueck(zurueck); },
                    [&] {
                        phase_ = Phase::Ruhe;
                        baum_.ZeigeHaken();
                    });
            throw;
        }
    });
    if (!geschrieben)
        return HakenErgebnis::Verworfen;
    phase_ = Phase::Ruhe;
    baum_.ZeigeHaken();
    if (aenderungen.empty() && sperren.empty())
        return HakenErgebnis::Unveraendert;
    CheckStatesChangedArgs e(TreeView::CheckStatesChangedEvent, aenderungen, sperren);
    baum_.RaiseEvent(e);
    return HakenErgebnis::Geschrieben;
}

/// Called while the failure of the write is on its way.
void Baumhaken::NimmZurueck(const Ruecknahme& schritte) {
    Sammler fehler;
    for (auto schritt = schritte.rbegin(); schritt != schritte.rend(); ++schritt)
        fehler.Versuche(*schritt);
    if (fehler.Erster())
        std::throw_with_nested(InvalidOperationException(Verbinde(
            u"Kontrollkästchen: Das Zurücknehmen scheiterte teilweise; die Daten können einen Zwischenstand "
            u"zeigen. (",
            Beschreibe(fehler.Erster()).Nachricht, u")")));
}

} // namespace Tervan::UI::Controls
