/*
 * Carries properties of a window's elements to new values, one step per frame. Beginne enters a
 * run twice: in laeufe_, the list that a frame walks through, and in laufende_, the map that finds
 * it by element, property and level. Entferne takes it out of the map alone and clears Laeuft; the
 * list is swept at the end of Takt. Writing a value can call back into code that begins or stops
 * runs, so Takt and Verlasse walk over copies and look at Laeuft again for each run.
 */
#include "ui/core/animation/Animator.h"

#include "basis/fehler/Meldung.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/media/Brush.h"

namespace Tervan::UI::Animation {

const TervanProperty<bool> Bewegung::ReduziertProperty{
    Klasse(),
    u"Reduziert",
    {.Changed = [](UIElement& element) { element.InvalidateArrange(); }, .Inherits = true, .Attached = true}};

bool IstDasselbe(const Ref<Media::Brush>& a, const Ref<Media::Brush>& b) {
    auto* x = Als<Media::SolidColorBrush>(a);
    auto* y = Als<Media::SolidColorBrush>(b);
    return a == b || (x && y && x->Color() == y->Color());
}

Animator* Animator::Von(const UIElement& ziel) {
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(ziel);
    return eingabe ? &eingabe->Animationen() : nullptr;
}

void Animator::Pruefe(const UIElement& ziel, const TervanProperty<>& eigenschaft, Vorrang stufe) {
    ziel.PruefeZugriff();
    if (eigenschaft.ReadOnly())
        throw ArgumentException(
            Verbinde(eigenschaft.ToString(), u" ist nur lesbar und kann nicht animiert werden."),
            u"eigenschaft");
    if (stufe < Vorrang::Theme || stufe > Vorrang::Lokal)
        throw ArgumentOutOfRangeException(u"stufe", u"Animierbar sind die Stufen Theme bis Lokal.",
                                          WertText(stufe));
}

Ref<Animator::Lauf> Animator::Finde(const UIElement& ziel, const TervanProperty<>& eigenschaft,
                                    Vorrang stufe) const {
    auto ort = laufende_.find({&ziel, &eigenschaft, stufe});
    return ort != laufende_.end() ? ort->second : nullptr;
}

void Animator::HalteAn(const UIElement& ziel, const TervanProperty<>& eigenschaft, Vorrang stufe) {
    if (Animator* animator = Von(ziel))
        if (auto lauf = animator->Finde(ziel, eigenschaft, stufe))
            animator->Entferne(*lauf);
}

// Does nothing for a run that has already stopped: its key may belong to a newer run by now, which
// must stay in the map.
void Animator::Entferne(Lauf& lauf) {
    if (std::exchange(lauf.Laeuft, false))
        laufende_.erase(lauf.Ziel);
}

void Animator::Beginne(UIElement& ziel, const TervanProperty<>& eigenschaft, Vorrang stufe, Ref<Lauf> lauf) {
    // A negative start lets the next frame set the time. The new generation tells a frame that is
    // just writing this run not to remove it.
    lauf->Start = -1;
    lauf->Generation++;
    const Schluessel schluessel{&ziel, &eigenschaft, stufe};
    if (laufende_.contains(schluessel))
        return; // keeps its place
    lauf->Element = Schwach<UIElement>(&ziel);
    lauf->Ziel = schluessel;
    laeufe_.push_back(lauf);
    laufende_.emplace(schluessel, lauf);
    lauf->Laeuft = true;
    // Only the first run has to ask for frames; while runs remain, Takt answers true.
    if (laufende_.size() == 1)
        if (auto* eingabe = Eingabe::EingabeVerwaltung::Von(ziel))
            eingabe->TaktAngefordert();
}

bool Animator::Takt(int64_t zeit) {
    Sammler fehler;
    const auto laeufe = laeufe_;
    for (const auto& lauf : laeufe) {
        const Ref<UIElement> element = lauf->Element.Hole();
        if (!element || !lauf->Laeuft) {
            Entferne(*lauf); // its element is gone, or somebody has stopped it meanwhile
            continue;
        }
        // Also starts afresh when the clock lies before the start, so that the progress is never
        // negative.
        if (lauf->Start < 0 || lauf->Start > zeit)
            lauf->Start = zeit;
        // Both are in milliseconds: start 0, duration 100 and time 50 give 0.5. Starte lets no
        // duration of zero get here.
        const double t = std::min((zeit - lauf->Start) / lauf->Dauer, 1.0);
        const int generation = lauf->Generation;
        const bool fertig = t >= 1;
        bool gelungen = false;
        SignalArgs::Versuche(fehler, [&] {
            const double e = lauf->Beschleunigung(t);
            if (fertig)
                lauf->Beende(*element);
            else
                lauf->Schreibe(*element, std::isfinite(e) ? e : 1);
            gelungen = true;
        });
        // A frame that fails is the last one: nothing stays half-way.
        if ((gelungen && !fertig) || !lauf->Laeuft || lauf->Generation != generation)
            continue;
        Entferne(*lauf);
        if (!gelungen && !fertig)
            SignalArgs::Versuche(fehler, [&] { lauf->Beende(*element); });
    }
    // Runs begun during this frame are in the list as well and stay, as they have Laeuft set.
    std::erase_if(laeufe_, [](const auto& lauf) { return !lauf->Laeuft; });
    // Thrown only now, so that one failing run does not keep the others from their frame.
    fehler.Wirf();
    return !laeufe_.empty();
}

void Animator::Verlasse(const Visual& teilbaum, Sammler& fehler) {
    const auto laeufe = laeufe_;
    for (const auto& lauf : laeufe) {
        const Ref<UIElement> element = lauf->Element.Hole();
        if (!element || !lauf->Laeuft || !teilbaum.Enthaelt(element.get()))
            continue;
        // Taken out first, so that a callback from Beende finds no run here to take over.
        Entferne(*lauf);
        SignalArgs::Versuche(fehler, [&] { lauf->Beende(*element); });
    }
}

} // namespace Tervan::UI::Animation
