#include "ui/hosts/Fensterbindung.h"

#include "ui/core/Anwendung.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/dienste/Datei.h"
#include "ui/core/dienste/NativesMenue.h"
#include "ui/core/dienste/Systemansichten.h"
#include "ui/core/dienste/Systemdienste.h"
#include "ui/hosts/barriere/Barrierebaum.h"

namespace Tervan::UI::Hosts {

Fensterbindung::Fensterbindung(Ref<IHostWindow> fenster, Ref<UIElement> inhalt)
    : fenster_(std::move(fenster)), wurzel_(Neu<UI::Fensterwurzel>(*inhalt)), eingabe_(*wurzel_),
      darstellung_(*wurzel_) {}

void Fensterbindung::Aufbau() {
    NimmDienste(fenster_.get());
    fenster_->Eingabe += {this, &Fensterbindung::BeiEingabe};
    fenster_->Geaendert += {this, &Fensterbindung::BeiAenderung};
    fenster_->BildTakt += {this, &Fensterbindung::BeiBildTakt};
    wurzel_->BildAngefordert += {this, &Fensterbindung::FordereBildAn};
    eingabe_.TaktAngefordert += {this, &Fensterbindung::BeiTaktwunsch};
    eingabe_.TexteingabeGeaendert += {this, &Fensterbindung::BeiTexteingabe};
    eingabe_.TexteingabeVerschoben += {this, &Fensterbindung::TextVerschoben};
    eingabe_.CursorGeaendert += {this, &Fensterbindung::BeiCursor};
    if (auto* host = Als<IHostBarriere>(fenster_))
        host->SetzeBarriere(&Barriere());
    UebernimmEinzuege();
    fenster_->FordereBildAn();
}

void Fensterbindung::NimmDienste(IHostWindow* fenster) {
    eingabe_.Dateiauswahl = Als<Dienste::IDateiauswahl>(fenster);
    eingabe_.Zwischenablage = Als<Dienste::IZwischenablage>(fenster);
    eingabe_.Pipette = Als<Dienste::IPipette>(fenster);
    eingabe_.Druckdienst = Als<Dienste::IDruckdienst>(fenster);
    eingabe_.Systemansichten = Als<Dienste::IHostSystemansichten>(fenster);
    eingabe_.Ziehen().SetzeHost(Als<Eingabe::IHostZiehen>(fenster));
}

Barrierebaum& Fensterbindung::Barriere() {
    if (!barriere_) {
        barriere_ = Neu<Barrierebaum>(*wurzel_);
        barriere_->AktualisierungAngefordert += {this, &Fensterbindung::FordereBildAn};
    }
    return *barriere_;
}

void Fensterbindung::FordereBildAn() {
    if (imBild_ || beendet_ || verborgen_)
        return;
    Ermuntere();
    fenster_->FordereBildAn();
}

void Fensterbindung::Ermuntere() {
    ausgesetzt_ = false;
    offeneLayouts_ = 0;
}

/// The window itself has changed, which counts in the middle of a frame, too.
void Fensterbindung::Erneuere() {
    Ermuntere();
    if (!verborgen_)
        fenster_->FordereBildAn();
}

void Fensterbindung::BeiTaktwunsch() {
    taktOffen_ = true;
    FordereBildAn();
}

void Fensterbindung::BeiEingabe(const Eingabe::EingabeEreignis& e) {
    if (beendet_)
        return;
    Ref<Fensterbindung> halt(this); // a handler may close the window
    Ermuntere();
    MerkeZeiger(e);
    const bool behandelt = eingabe_.Verarbeite(e);
    if (beendet_)
        return;
    if (wurzel_->IstLayoutOffen())
        fenster_->FordereBildAn();
    if (e.Art == Eingabe::EingabeArt::Zurueck && !behandelt)
        if (auto* zurueck = Als<IHostZurueck>(fenster_))
            zurueck->ZurueckUnbehandelt();
}

void Fensterbindung::MerkeZeiger(const Eingabe::EingabeEreignis& e) {
    if (!e.IstZeiger() || e.ZeigerArt != Eingabe::ZeigerArt::Maus)
        return;
    maus_ = e;
    maus_->Art = Eingabe::EingabeArt::ZeigerBewegt;
    maus_->Wiederholung = true;
    if (e.Art == Eingabe::EingabeArt::ZeigerVerlassen || e.Art == Eingabe::EingabeArt::ZeigerAbgebrochen)
        maus_.reset();
}

/// The layout may have moved something else under a pointer that rests.
void Fensterbindung::SucheUnterZeiger() {
    if (maus_ && !eingabe_.Fang(maus_->ZeigerId) && !eingabe_.Ziehen().Zeiger())
        eingabe_.Verarbeite(*maus_);
}

void Fensterbindung::BeiAenderung(const FensterAenderung& aenderung) {
    if (beendet_)
        return;
    Ref<Fensterbindung> halt(this);
    switch (aenderung.Art) {
    case FensterAenderungsArt::Einzuege:
        UebernimmEinzuege();
        [[fallthrough]];
    case FensterAenderungsArt::Groesse:
    case FensterAenderungsArt::Skalierung:
    case FensterAenderungsArt::Wiederhergestellt:
    case FensterAenderungsArt::Maximiert:
    case FensterAenderungsArt::Vollbild:
        Erneuere();
        break;
    case FensterAenderungsArt::Deaktiviert:
        maus_.reset();
        eingabe_.SetzeZurueck();
        break;
    case FensterAenderungsArt::Geschlossen:
        Endlich([&] { Dispose(); }, [&] { Geschlossen(); });
        break;
    case FensterAenderungsArt::Verborgen:
        if (!std::exchange(verborgen_, true)) {
            maus_.reset();
            eingabe_.SetzeZurueck();
            darstellung_.GibFrei();
        }
        break;
    case FensterAenderungsArt::Sichtbar:
        if (std::exchange(verborgen_, false))
            Erneuere();
        break;
    case FensterAenderungsArt::Speicherknapp:
        verborgen_ ? darstellung_.GibFrei() : darstellung_.Entlaste();
        break;
    default:
        break;
    }
}

// A frame -----------------------------------------------------------------------------------

void Fensterbindung::BeiBildTakt(int64_t zeit) {
    if (beendet_ || verborgen_)
        return;
    Ref<Fensterbindung> halt(this);
    bool layoutWarOffen = wurzel_->IstLayoutOffen();
    bool bewegt = false;
    taktOffen_ = false;
    imBild_ = true; // what is asked for meanwhile is decided at the end
    Endlich(
        [&] {
            bewegt = eingabe_.Takt(zeit);
            if (beendet_)
                return;
            layoutWarOffen |= wurzel_->IstLayoutOffen();
            const PixelRechteck neu = darstellung_.Zeichne(fenster_->Groesse(), fenster_->Skalierung());
            if (!neu.IstLeer() && !beendet_)
                fenster_->ZeigeBereiche({&neu, 1}, darstellung_.Flaeche());
            if (!beendet_)
                eingabe_.FuehreSystemansichtenNach();
        },
        [&] { imBild_ = false; });
    if (beendet_)
        return;
    if (layoutWarOffen) {
        PruefeSystemmenue();
        SucheUnterZeiger();
    }
    if (barriere_)
        barriere_->Aktualisiere();
    if (beendet_)
        return;
    PruefeLayoutSchleife();
    if (bewegt || taktOffen_ || (!ausgesetzt_ && (wurzel_->HatSchmutz() || wurzel_->IstLayoutOffen())))
        fenster_->FordereBildAn();
    else if (const auto naechster = eingabe_.NaechsterTakt())
        fenster_->FordereBildAnIn(*naechster - zeit);
}

void Fensterbindung::PruefeLayoutSchleife() {
    if (darstellung_.LayoutFertig()) {
        offeneLayouts_ = 0;
        gemeldet_ = false;
        return;
    }
    if (++offeneLayouts_ < 2 || ausgesetzt_)
        return;
    ausgesetzt_ = true;
    if (!std::exchange(gemeldet_, true))
        Anwendung::Melde(std::make_exception_ptr(
            InvalidOperationException(u"Der Baum bleibt nach dem Layout ungültig (Layout-Schleife oder "
                                      u"behandelte Ausnahme); es werden keine "
                                      u"weiteren Bilder angefordert, bis sich etwas ändert.")));
}

// What the elements tell the window -----------------------------------------------------------

void Fensterbindung::BeiTexteingabe(const Eingabe::TexteingabeZustand& zustand) {
    TextVerschoben(zustand);
    if (!beendet_ && zustand.Aktiv)
        wurzel_->ZeigeFokus();
}

/// Whoever scrolls it out of sight wants to see something else.
void Fensterbindung::TextVerschoben(const Eingabe::TexteingabeZustand& zustand) {
    if (auto* texteingabe = beendet_ ? nullptr : Als<IHostTexteingabe>(fenster_))
        texteingabe->SetzeTexteingabe(zustand);
}

void Fensterbindung::BeiCursor(Eingabe::Cursor& cursor) {
    if (auto* host = Als<IHostCursor>(fenster_))
        host->SetzeCursor(cursor);
}

void Fensterbindung::UebernimmEinzuege() {
    if (auto* host = Als<IHostEinzuege>(fenster_)) {
        const Einzuege einzuege = host->Einzuege().Begrenzt(fenster_->Groesse());
        wurzel_->SetzeEinzuege(einzuege.Sicher, einzuege.Tastatur);
    }
}

void Fensterbindung::PruefeSystemmenue() {
    auto* leiste = Als<Dienste::IMenueleiste>(fenster_);
    if (leiste && leiste->ZeigtMenue() && Dienste::ISystemmenue::Suche)
        SetzeSystemmenue(Dienste::ISystemmenue::Suche(*wurzel_));
}

void Fensterbindung::SetzeSystemmenue(Ref<Objekt> menue) {
    if (menue == systemmenue_)
        return;
    if (const Ref<Objekt> altes = std::exchange(systemmenue_, std::move(menue)))
        Als<Dienste::ISystemmenue>(altes)->SetzeImSystem(false);
    auto* neues = Als<Dienste::ISystemmenue>(systemmenue_);
    Als<Dienste::IMenueleiste>(fenster_)->SetzeMenue(neues);
    if (neues) // last: who hears of it may close the window
        neues->SetzeImSystem(true);
}

void Fensterbindung::Dispose() {
    if (std::exchange(beendet_, true))
        return;
    Endlich(
        [&] {
            eingabe_.TrenneSystemansichten();
            eingabe_.SetzeZurueck();
        },
        [&] {
            NimmDienste(nullptr);
            fenster_->Eingabe -= {this, &Fensterbindung::BeiEingabe};
            fenster_->Geaendert -= {this, &Fensterbindung::BeiAenderung};
            fenster_->BildTakt -= {this, &Fensterbindung::BeiBildTakt};
            SetzeSystemmenue(nullptr);
            if (auto* host = Als<IHostBarriere>(fenster_))
                host->SetzeBarriere(nullptr);
            if (barriere_)
                barriere_->Deaktiviere();
            wurzel_->LoeseInhalt();
        });
}

} // namespace Tervan::UI::Hosts
