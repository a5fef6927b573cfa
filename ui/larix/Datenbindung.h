#pragma once

#include "larix/dokument/Dokument.h"
#include "ui/larix/LarixLaufzeit.h"
#include "ui/larix/LarixLaufzeitLeser.h"

namespace Tervan::UI::Markup::Laufzeit {

enum class Bindungsart { OneWay, TwoWay, OneTime };
TERVAN_AUFZAEHLUNG(Bindungsart, OneWay, TwoWay, OneTime)

/// Keeps a property in step with a value of the view's data. What does not fit is told once.
class Datenbindung final : public Griff {
public:
    Datenbindung(LarixErgebnis& ansicht, Objekt& ziel, const LarixEigenschaft& eigenschaft, LarixPfad pfad,
                 Ref<LarixObjekt> daten, Larix::Ort ort)
        : ansicht_(&ansicht), ziel_(&ziel), eigenschaft_(eigenschaft), pfad_(std::move(pfad)),
          daten_(std::move(daten)), ort_(ort) {}

    void Beginne(Bindungsart art);
    void Dispose() override;

private:
    void Uebernimm();
    void HoleNach();
    void Setze();
    void Merke();
    void ZielGeaendert();
    void Schreibe(LarixErgebnis& ansicht, const TervanObject& ziel);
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
    bool beschaeftigt_ = false; // what changes now comes from here
    bool offen_ = false;        // the element doesn't have the value of the data
    bool gemerkt_ = false;      // and the view knows
    bool gemeldet_ = false;
};

} // namespace Tervan::UI::Markup::Laufzeit
