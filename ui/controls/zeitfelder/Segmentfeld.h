#pragma once

#include "ui/controls/zeitfelder/Segmente.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Layout {
class Panel;
}

namespace Tervan::UI::Controls {

class Segmentfeld;
class Zelltext;

/// Shows one part of the date.
class Segmentzelle final : public Border {
    TERVAN_KLASSE(Segmentzelle, Border, u"Tervan.UI.Controls")

public:
    Segmentzelle(Segmentfeld& feld, int32_t index, Segmentart art);
    Ref<Segmentfeld> Feld() const { return feld_.Hole(); }
    const int32_t Index;
    const Segmentart Art;
    const Ref<Zelltext> Text;

protected:
    void Aufbau() override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    const Schwach<Segmentfeld> feld_;
};

/// A date or a time that is typed piece by piece: digits go on to the next part by themselves, arrows and the
/// wheel turn the one that is marked.
class Segmentfeld : public Control {
    TERVAN_KLASSE(Segmentfeld, Control, u"Tervan.UI.Controls")

public:
    /// Stays between the two others.
    DateTime Wert() const { return wert_; }
    void SetWert(DateTime wert);
    DateTime Minimum() const { return minimum_; }
    DateTime Maximum() const { return maximum_; }
    void SetMinimum(DateTime wert);
    void SetMaximum(DateTime wert);
    /// Empty: that of the short date.
    const std::u16string& Muster() const { return muster_; }
    void SetMuster(std::u16string_view muster);
    /// Null: that of the language in which the controls speak.
    const Ref<Controls::Kalenderformat>& Kalenderformat() const { return format_; }
    void SetKalenderformat(Ref<Controls::Kalenderformat> format);
    /// Shows no value until something is typed.
    bool IstLeer() const { return leer_; }
    void SetIstLeer(bool leer);
    bool IstSchreibgeschuetzt() const { return nurLesbar_; }
    void SetIstSchreibgeschuetzt(bool wert) { nurLesbar_ = wert; }

    /// Also raised when the first thing is typed into an empty field.
    Ereignis<Segmentfeld&> WertGeaendert;

    /// Turns the marked part.
    void Drehe(int32_t schritt);

    // The parts, by their index; those that can't be edited change nothing ------------------------

    size_t Anzahl() const { return teile_.size(); }
    Segmentart Art(int32_t index) const;
    std::u16string TextVon(int32_t index) const;
    /// Of all of them.
    std::u16string Text() const;
    int32_t Zahl(int32_t index) const { return Segmente::Lies(Art(index), wert_); }
    Segmente::Grenzen Bereich(int32_t index) const;
    /// From 1 on among those that can be edited.
    int32_t Position(int32_t index, int32_t& anzahl) const;
    void SetzeSegment(int32_t index, int32_t wert);
    void SetzeSegmentText(int32_t index, std::u16string_view text);
    /// Marks the part and takes the focus.
    bool Aktiviere(int32_t index);
    /// Null without a marked part.
    Segmentzelle* AktiveZelle() const;

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;
    void OnRessourcenGeaendert() override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    const Controls::Kalenderformat& Format() const;
    bool IstBearbeitbar(int32_t index) const { return Segmente::IstBearbeitbar(Art(index)); }
    void BaueTeile();
    void BaueZellen();
    void Zeige();
    void Faerbe();
    void FormatGeaendert();

    void Stelle(DateTime wert);
    void Aendere(DateTime wert);
    void Melde();
    void Tippe(Segmentart art, int32_t zahl);
    int32_t VollesJahr(int32_t zweistellig) const;
    void SchliessePuffer();
    void SchliesseEingabe();
    void VergissEingabe();
    void VergissEntwurf();
    int32_t Naechster(int32_t index, int32_t schritt) const;
    void Markiere(int32_t index);
    void GeheWeiter(int32_t schritt);
    void Rand(bool oben);

    void BeiTaste(Eingabe::KeyEventArgs& e);
    void BeiText(Eingabe::TextInputEventArgs& e);
    void NimmZiffer(int32_t ziffer);
    bool NimmBuchstaben(char16_t buchstabe);
    bool SucheMonat(char16_t buchstabe);
    void BeimDruck(Eingabe::PointerEventArgs& e);
    void BeimRad(Eingabe::PointerWheelEventArgs& e);
    void BeimFokus(RoutedEventArgs& e);

    DateTime wert_, minimum_, maximum_ = DateTime::Max();
    std::u16string muster_;
    Ref<Controls::Kalenderformat> format_;
    bool leer_ = false, nurLesbar_ = false;
    int tiefe_ = 0; // of events in events

    std::vector<Segmentteil> teile_;
    std::vector<Ref<Segmentzelle>> zellen_; // none without a template
    int32_t aktiv_ = -1;

    int32_t zahl_ = 0, ziffern_ = 0; // typed into the marked part so far
    /// What was typed, before the month's length and the limits cut it: the other parts may come yet.
    std::optional<DateTime> entwurf_;
    int32_t gewollterTag_ = 0;
    std::u16string buchstaben_; // the beginning of a month
};

} // namespace Tervan::UI::Controls
