#pragma once

#include "ui/controls/baeume/Hakenplan.h"
#include "ui/core/RoutedEvent.h"

namespace Tervan::UI::Controls {

/// What rules are told before check boxes change, and what they may ask for. They
/// are called again until nothing new comes of it.
class CheckRegelArgs : public RoutedEventArgs {
public:
    using Haken = std::optional<bool>;
    CheckRegelArgs(const UI::RoutedEvent<CheckRegelArgs>& ereignis, const Hakenaenderung& ausloeser)
        : RoutedEventArgs(ereignis, Abgeleitet()), Knoten(ausloeser.Knoten), Alt(ausloeser.Alt),
          Neu(ausloeser.Neu) {}

    /// The first node that the user or the program changes.
    const Ref<Objekt> Knoten;
    const Haken Alt, Neu;
    /// From 1 on.
    int32_t Runde = 0;

    /// Everything that is going to change.
    std::vector<Hakenaenderung> Plan() const { return plan_ ? plan_->Aenderungen() : Liste(); }
    /// What has changed about that since the rules were last called.
    std::vector<Hakenaenderung> Neuerungen() const { return plan_ ? plan_->Neuerungen(seit_) : Liste(); }

    /// Asks for a state; the last wish for a node counts.
    void Setze(const Ref<Objekt>& knoten, Haken haken) { wuensche_.Merke(knoten, haken); }
    /// Locks the node once all is written; with an empty reason, it is open from now on.
    void SetzeSperre(const Ref<Objekt>& knoten, const std::u16string& grund) {
        sperren_.Merke(knoten, grund);
    }
    /// Derives everything anew from what was asked for.
    void BerechneNeu() { neuBerechnen_ = true; }
    /// Nothing changes at all.
    void Abbrechen() { abgebrochen_ = true; }
    /// The operation is over: nothing that is asked for now will happen.
    bool Abgeschlossen() const { return !plan_; }

    bool IstEntsperrt(const Ref<Objekt>& knoten) const {
        const auto ort = sperren_.Orte.find(knoten);
        return ort != sperren_.Orte.end() && sperren_.Folge[ort->second].second.empty();
    }

private:
    friend class Baumhaken;
    using Liste = std::vector<Hakenaenderung>;

    /// One wish for each node, in the order in which the nodes were first named.
    template <typename T>
    struct Wuensche {
        std::vector<std::pair<Ref<Objekt>, T>> Folge;
        std::unordered_map<Ref<Objekt>, size_t> Orte;

        void Merke(const Ref<Objekt>& knoten, const T& wert) {
            if (!knoten)
                throw ArgumentNullException(u"knoten");
            const auto [ort, neu] = Orte.try_emplace(knoten, Folge.size());
            if (neu)
                Folge.emplace_back(knoten, wert);
            else
                Folge[ort->second].second = wert;
        }
    };

    const Hakenplan* plan_ = nullptr;
    size_t seit_ = 0;
    Wuensche<Haken> wuensche_;
    Wuensche<std::u16string> sperren_;
    bool neuBerechnen_ = false, abgebrochen_ = false;
};

/// Check boxes have changed.
class CheckStatesChangedArgs : public RoutedEventArgs {
public:
    CheckStatesChangedArgs(const UI::RoutedEvent<CheckStatesChangedArgs>& ereignis,
                           const std::vector<Hakenaenderung>& aenderungen,
                           const std::vector<Ref<Objekt>>& geaenderteSperren)
        : RoutedEventArgs(ereignis, Abgeleitet()), Aenderungen(aenderungen),
          GeaenderteSperren(geaenderteSperren) {}

    const std::vector<Hakenaenderung>& Aenderungen;
    const std::vector<Ref<Objekt>>& GeaenderteSperren;
};

} // namespace Tervan::UI::Controls
