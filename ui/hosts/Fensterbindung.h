#pragma once

#include "ui/core/Fensterwurzel.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/hosts/Darstellung.h"
#include "ui/hosts/IHostWindow.h"

namespace Tervan::UI::Hosts {

/// Joins a window of the platform to a tree of elements: its input goes to the
/// elements, their picture to the window. Lives until the window is closed.
class Fensterbindung final : public Objekt {
    TERVAN_KLASSE(Fensterbindung, Objekt, u"Tervan.UI.Hosts")

public:
    Fensterbindung(Ref<IHostWindow> fenster, Ref<UIElement> inhalt);
    UI::Fensterwurzel& Fensterwurzel() const { return *wurzel_; }
    Eingabe::EingabeVerwaltung& EingabeVerwaltung() { return eingabe_; }
    /// The window for assistive programs, made when first asked for.
    Barrierebaum& Barriere();
    /// Raised once, when the window is closed.
    Ereignis<> Geschlossen;

    void FordereBildAn();
    void Dispose();

protected:
    void Aufbau() override;

private:
    void BeiEingabe(const Eingabe::EingabeEreignis& e);
    void BeiAenderung(const FensterAenderung& aenderung);
    void BeiBildTakt(int64_t zeit);
    void BeiTaktwunsch();
    void BeiTexteingabe(const Eingabe::TexteingabeZustand& zustand);
    void TextVerschoben(const Eingabe::TexteingabeZustand& zustand);
    void BeiCursor(Eingabe::Cursor& cursor);
    void UebernimmEinzuege();
    void PruefeSystemmenue();
    void SetzeSystemmenue(Ref<Objekt> menue);
    void NimmDienste(IHostWindow* fenster);
    /// Something has changed, so it is worth drawing again.
    void Ermuntere();
    void Erneuere();
    void PruefeLayoutSchleife();
    void MerkeZeiger(const Eingabe::EingabeEreignis& e);
    void SucheUnterZeiger();

    const Ref<IHostWindow> fenster_;
    const Ref<UI::Fensterwurzel> wurzel_;
    Eingabe::EingabeVerwaltung eingabe_;
    Darstellung darstellung_;
    Ref<Barrierebaum> barriere_;
    Ref<Objekt> systemmenue_;                      // the one in the system's bar
    std::optional<Eingabe::EingabeEreignis> maus_; // where it was last seen in the window
    int offeneLayouts_ = 0;                        // frames in a row after which the layout was not settled
    bool imBild_ = false;
    bool taktOffen_ = false; // something has begun to move
    bool beendet_ = false;
    bool ausgesetzt_ = false; // no more frames until something changes
    bool gemeldet_ = false;
    bool verborgen_ = false;
};

} // namespace Tervan::UI::Hosts
