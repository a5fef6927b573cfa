#include "app/kern/Einstellungen.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Meldung.h"

namespace Tervan::Studio {

namespace {

constexpr int64_t MaxBytes = 4 << 20;

/// Which programs run isn't for a folder to say that came from somewhere.
bool IstNurFuerBenutzer(std::u16string_view schluessel) { return schluessel == u"terminal.shell"; }

std::optional<Einstellungsdatei> OeffneWennGenannt(const std::u16string& pfad,
                                                   std::vector<std::u16string>& meldungen) {
    return pfad.empty() ? std::nullopt : std::optional<Einstellungsdatei>(std::in_place, pfad, meldungen);
}

} // namespace

void LegeBeiseite(const std::u16string& pfad) {
    std::u16string frei = pfad + u".unlesbar";
    for (int i = 2; ArtVon(frei) != Dateiart::Fehlt; i++)
        frei = Verbinde(pfad, u".unlesbar", i);
    Verschiebe(pfad, frei);
}

// One file -------------------------------------------------------------------------

Einstellungsdatei::Einstellungsdatei(std::u16string pfad, std::vector<std::u16string>& meldungen)
    : pfad_(std::move(pfad)), werte_(Lies(meldungen).value_or(Werte())) {}

std::optional<Einstellungsdatei::Werte>
Einstellungsdatei::Lies(std::vector<std::u16string>& meldungen) const {
    auto melde = [&](const auto&... teile) {
        meldungen.push_back(Verbinde(pfad_, u": ", teile...));
        return std::nullopt;
    };
    try {
        if (ArtVon(pfad_) == Dateiart::Fehlt)
            return Werte();
        Lesedatei datei(pfad_);
        if (datei.Laenge() > MaxBytes)
            return melde(u"grösser als ", MaxBytes, u" Bytes, nicht gelesen.");
        Json json = Json::Lies(datei.Lies(datei.Laenge()), {.Nachsichtig = true});
        if (!json.IstObjekt())
            return melde(u"kein JSON-Objekt, nicht gelesen.");
        Werte werte;
        for (const Json::Mitglied& m : json.AlsObjekt())
            werte.emplace(m.Name, m.Wert);
        return werte;
    } catch (const Ausnahme& e) {
        return melde(e.Nachricht());
    }
}

const Json* Einstellungsdatei::Finde(std::u16string_view schluessel) const {
    auto gefunden = werte_.find(schluessel);
    return gefunden == werte_.end() ? nullptr : &gefunden->second;
}

void Einstellungsdatei::Setze(std::u16string_view schluessel, Json wert) {
    gesetzte_.insert_or_assign(std::u16string(schluessel), std::move(wert));
    werte_ = MitGesetzten(std::move(werte_));
}

Einstellungsdatei::Werte Einstellungsdatei::MitGesetzten(Werte werte) const {
    for (const auto& [schluessel, wert] : gesetzte_)
        if (wert.IstDa())
            werte.insert_or_assign(schluessel, wert);
        else
            werte.erase(schluessel);
    return werte;
}

bool Einstellungsdatei::LiesNeu() {
    std::vector<std::u16string> egal;
    auto jetzige = Lies(egal);
    return jetzige && std::exchange(werte_, MitGesetzten(std::move(*jetzige))) != werte_;
}

void Einstellungsdatei::Speichere(bool legeAn) {
    if (gesetzte_.empty() && (!legeAn || ArtVon(pfad_) != Dateiart::Fehlt))
        return;
    std::vector<std::u16string> egal;
    auto jetzige = Lies(egal);
    if (!jetzige)
        LegeBeiseite(pfad_);
    Werte neue = jetzige ? MitGesetzten(std::move(*jetzige)) : werte_;

    Json::Objekt objekt;
    for (const auto& [name, wert] : neue)
        objekt.push_back({name, wert});
    std::string text = Json(std::move(objekt)).SchreibeEingerueckt();
    LegeOrdnerAn(Tervan::Pfad::Ordner(pfad_));
    ErsetzeDatei(pfad_, AlsBytes(text));
    werte_ = std::move(neue);
    gesetzte_.clear();
}

// All together ------------------------------------------------------------------------

Einstellungen::Einstellungen(std::u16string benutzerDatei, std::u16string arbeitsbereichDatei)
    : benutzer_(std::move(benutzerDatei), meldungen_),
      arbeitsbereich_(OeffneWennGenannt(arbeitsbereichDatei, meldungen_)) {}

const Json* Einstellungen::Finde(std::u16string_view schluessel, Herkunft& herkunft,
                                 bool auchVomArbeitsbereich) const {
    herkunft = Herkunft::Arbeitsbereich;
    if (auchVomArbeitsbereich && arbeitsbereich_ && !IstNurFuerBenutzer(schluessel))
        if (auto* wert = arbeitsbereich_->Finde(schluessel))
            return wert;
    herkunft = Herkunft::Benutzer;
    if (auto* wert = benutzer_.Finde(schluessel))
        return wert;
    herkunft = Herkunft::Vorgabe;
    auto vorgabe = vorgaben_.find(schluessel);
    return vorgabe == vorgaben_.end() ? nullptr : &vorgabe->second;
}

Json Einstellungen::Roh(std::u16string_view schluessel, bool auchVomArbeitsbereich) const {
    std::lock_guard halt(sperre_);
    Herkunft egal;
    const Json* wert = Finde(schluessel, egal, auchVomArbeitsbereich);
    return wert ? *wert : Json();
}

Einstellungen::Herkunft Einstellungen::Von(std::u16string_view schluessel) const {
    std::lock_guard halt(sperre_);
    Herkunft herkunft;
    Finde(schluessel, herkunft);
    return herkunft;
}

std::optional<std::u16string> Einstellungen::LiesText(std::u16string_view schluessel) const {
    Json wert = Roh(schluessel);
    auto text = wert.AlsText();
    return text ? std::optional(std::u16string(*text)) : std::nullopt;
}

void Einstellungen::Setze(const std::u16string& schluessel, Json wert, bool imArbeitsbereich) {
    {
        std::lock_guard halt(sperre_);
        bool dort = imArbeitsbereich && arbeitsbereich_ && !IstNurFuerBenutzer(schluessel);
        (dort ? *arbeitsbereich_ : benutzer_).Setze(schluessel, std::move(wert));
    }
    Geaendert(schluessel);
}

void Einstellungen::SetzeVorgabe(const std::u16string& schluessel, Json wert) {
    std::lock_guard halt(sperre_);
    vorgaben_.insert_or_assign(schluessel, std::move(wert));
}

void Einstellungen::WechsleArbeitsbereich(const std::u16string& datei) {
    if (datei == (arbeitsbereich_ ? arbeitsbereich_->Pfad() : u""))
        return;
    {
        std::lock_guard halt(sperre_);
        try {
            if (arbeitsbereich_)
                arbeitsbereich_->Speichere();
        } catch (const Ausnahme& e) {
            meldungen_.push_back(Verbinde(arbeitsbereich_->Pfad(), u": ", e.Nachricht()));
        }
        arbeitsbereich_ = OeffneWennGenannt(datei, meldungen_);
    }
    Geaendert(u"");
}

void Einstellungen::LiesNeu() {
    bool geaendert;
    {
        std::lock_guard halt(sperre_);
        geaendert = benutzer_.LiesNeu();
        geaendert |= arbeitsbereich_ && arbeitsbereich_->LiesNeu();
    }
    if (geaendert)
        Geaendert(u"");
}

void Einstellungen::Speichere() {
    std::lock_guard halt(sperre_);
    benutzer_.Speichere(true); // people look for it
    if (arbeitsbereich_)
        arbeitsbereich_->Speichere();
}

} // namespace Tervan::Studio
