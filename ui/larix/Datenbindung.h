#pragma once

#include "larix/dokument/Dokument.h"
#include "ui/larix/LarixLaufzeit.h"
#include "ui/larix/LarixLaufzeitLeser.h"

namespace Tervan::UI::Markup::Laufzeit {

enum class Bindungsart { OneWay, TwoWay, OneTime };
TERVAN_AUFZAEHLUNG(Bindungsart, OneWay, TwoWay, OneTime)

/// Keeps a property in step with a value of the view's data. What does not fit is told once.
///
/// Data that change together make one step, in three parts. First every element gets its new value, in
/// whatever order they come. Then one that didn't take it gets it again, as the rest is there now, such as
/// its list; so does one whose new list lacks the item of its row, unless another has taken that place. At
/// last, what elements have chosen by themselves is written to the data, as if somebody had typed it. What an
/// element has never taken isn't written over: it waits for the element's next data.
class Datenbindung final : public Griff {
public:
    Datenbindung(LarixErgebnis& ansicht, Objekt& ziel, const LarixEigenschaft& eigenschaft, LarixPfad pfad,
                 Ref<LarixObjekt> daten, Larix::Ort ort)
        : ansicht_(&ansicht), ziel_(&ziel), eigenschaft_(eigenschaft), pfad_(std::move(pfad)),
          daten_(std::move(daten)), ort_(ort) {}

    void Beginne(Bindungsart art);
    void Dispose() override;

private:
    enum class Stand {
        Gleich,   // the element has what the data say, or they say nothing
        Neu,      // it gets that in this step
        Wartet,   // it hasn't taken it yet
        Verloren, // its new list lacks the item that was in this row
        Eigener   // it has another value, by itself or from a person
    };

    void Uebernimm();
    void Setze();
    std::optional<Ref<Objekt>> Datenwert() const;
    bool HatDatenwert(const Objekt& ziel) const;
    void Merke();
    void HoleNach();
    void Vergleiche();
    void ZielGeaendert();
    bool BehaeltZeile(const Ref<LarixListe>& alte, const LarixListe& neue) const;
    bool Schreibe(LarixErgebnis& ansicht, const Objekt& ziel);
    void MeldeEinmal(const char16_t* id, std::u16string text);

    const Schwach<LarixErgebnis> ansicht_; // it holds this
    const Schwach<Objekt> ziel_;
    const LarixEigenschaft eigenschaft_;
    const LarixPfad pfad_;
    const Ref<LarixObjekt> daten_;
    const Larix::Ort ort_;
    Ref<Griff> datenabo_, zielabo_;
    std::optional<Ref<Objekt>> vorher_; // the element's own value, if it had one
    bool inBeideRichtungen_ = false;
    Stand stand_ = Stand::Gleich;
    bool durchListe_ = false;               // the element has changed by itself, as it got another list
    bool setzt_ = false, schreibt_ = false; // what changes now comes from here
    bool gemeldet_ = false;
};

} // namespace Tervan::UI::Markup::Laufzeit
