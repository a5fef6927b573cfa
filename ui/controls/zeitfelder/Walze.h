#pragma once

#include "ui/core/eingabe/Zeigerfang.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

class Walze;
class Zelltext;

/// A row of a drum.
class Walzenzeile final : public FrameworkElement {
    TERVAN_KLASSE(Walzenzeile, FrameworkElement, u"Tervan.UI.Controls")

public:
    Walzenzeile(Walze& walze, int32_t abstand);
    Ref<Walze> Halter() const { return walze_.Hole(); }
    /// From the selected row in the middle.
    const int32_t Abstand;
    const Ref<Zelltext> Text;

protected:
    void Aufbau() override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    const Schwach<Walze> walze_;
};

/// Entries on a drum that is turned until the wanted one stands in the middle: the hours of a day, for
/// example.
class Walze : public Control {
    TERVAN_KLASSE(Walze, Control, u"Tervan.UI.Controls")

public:
    struct Angaben {
        int32_t Anzahl = 1; // up to 1,000
        /// Behind the last entry comes the first one again.
        bool Umlaufend = true;
        int32_t Erster = 0, Schritt = 1;
        bool Zweistellig = true;
        /// The entries, if they are no numbers.
        std::vector<std::u16string> Texte{};
    };
    explicit Walze(Angaben angaben);

    int32_t Anzahl() const { return angaben_.Anzahl; }
    /// The index of the selected entry.
    int32_t Gewaehlt() const { return gewaehlt_; }
    void SetGewaehlt(int32_t index) { Setze(Index(index), false); }
    /// The number on it.
    int32_t Zahl() const { return angaben_.Erster + gewaehlt_ * angaben_.Schritt; }
    /// Turns by so many entries.
    void Drehe(int32_t weite);
    Ereignis<Controls::Walze&> GewaehltGeaendert;

    /// Nothing where a drum ends.
    std::optional<int32_t> Eintrag(int32_t abstand) const;
    std::u16string TextVon(int32_t index) const;
    /// Of the visible ones; odd.
    int32_t Zeilen() const;
    double Zeilenhoehe() const;
    /// Null without a template.
    UIElement* GewaehlteZeile() const;

    /// By how many rows it is away from where it will come to rest.
    TERVAN_EIGENSCHAFT(double, Versatz)

protected:
    void Aufbau() override;
    void OnApplyTemplate() override;
    void OnRessourcenGeaendert() override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    Size MeasureOverride(Size verfuegbar) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    class Bahn;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    int32_t Index(int64_t index) const;
    void Setze(int32_t index, bool bewegt);
    void ThemaGeaendert();
    void BaueZeilen();
    void Zeige();
    void Faerbe();
    void VersatzGeaendert();
    void NimmZiffer(int32_t ziffer);
    int32_t Suche(int32_t zahl) const;
    bool Beginnt(int32_t zahl) const;
    void BeiTaste(Eingabe::KeyEventArgs& e);
    void BeiText(Eingabe::TextInputEventArgs& e);
    void BeimRad(Eingabe::PointerWheelEventArgs& e);
    void Gedrueckt(Eingabe::PointerEventArgs& e);
    void Bewegt(Eingabe::PointerEventArgs& e);
    void Losgelassen(Eingabe::PointerEventArgs& e);
    void FangVerloren(Eingabe::PointerEventArgs& e);
    void OhneFokus(RoutedEventArgs&) { zahl_ = ziffern_ = 0; }

    Angaben angaben_;
    int32_t gewaehlt_ = 0;
    std::vector<Ref<Walzenzeile>> zeilen_; // the visible ones, and one above and below
    Ref<Bahn> bahn_;
    int32_t zahl_ = 0, ziffern_ = 0; // typed so far
    int tiefe_ = 0;                  // of events in events

    Eingabe::Zeigerfang fang_{*this};
    double zugbeginn_ = 0;
    int32_t gedreht_ = 0; // since then
    bool gezogen_ = false;
};

} // namespace Tervan::UI::Controls
