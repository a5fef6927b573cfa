#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "global/dap/DapLeser.h"
#include "ui/core/daten/INotifyPropertyChanged.h"
#include "ui/core/daten/ObservableCollection.h"

namespace Tervan::Studio::App {

/// A value of the stopped program in a tree. What it holds is asked for when somebody opens it, 500 at a
/// time. With the next stop it takes over the new value, and stays open.
class VariablenKnoten final : public Objekt, public UI::INotifyPropertyChanged {
    TERVAN_KLASSE(VariablenKnoten, Objekt, u"Tervan.Studio.App")

public:
    using DapVariable = Global::Dap::DapVariable;
    /// Nothing when the program has gone on.
    using Seite = std::optional<std::vector<DapVariable>>;
    /// Asks for what the value with that reference holds.
    using Lader = std::function<Aufgabe<Seite>(int32_t referenz, int32_t anfang, int32_t anzahl)>;

    /// Shows these values in the list from that place on, in the nodes that are there as far as the names are
    /// the same. `behaelter` is the reference of what holds them; 0 for none.
    static void Zeige(UI::ObservableCollection& liste, int32_t ab, const std::vector<DapVariable>& werte,
                      int32_t behaelter, const Lader& lader);

    explicit VariablenKnoten(std::u16string name) : name_(std::move(name)) {}
    const std::u16string& Name() const { return name_; }
    void BenenneUm(std::u16string name) { Setze(&VariablenKnoten::name_, u"Name", std::move(name)); }
    const std::u16string& Wert() const { return wert_; }
    const std::u16string& Typ() const { return typ_; }
    int32_t Behaelter() const { return behaelter_; }

    /// Empty for what can't be opened.
    const Ref<UI::ObservableCollection>& Kinder() const { return kinder_; }
    bool Aufgeklappt() const { return aufgeklappt_; }
    void SetzeAufgeklappt(bool wert);

private:
    static Ref<VariablenKnoten> Weitere(VariablenKnoten& von);
    void SetzeOeffenbar(bool wert);
    void Setze(const DapVariable& variable, int32_t behaelter, const Lader& lader);
    void Setze(std::u16string VariablenKnoten::*feld, const char16_t* name, std::u16string wert);
    void Lade();
    static Aufgabe<> LadeSeite(Ref<VariablenKnoten> ich, int32_t anfang, int32_t anzahl);
    void Veralte();
    void Nimm(std::vector<DapVariable> seite, int32_t anfang, int32_t anzahl);
    bool IstWiederholung(const std::vector<DapVariable>& seite) const;

    std::u16string name_, wert_, typ_;
    int32_t behaelter_ = 0, referenz_ = 0;
    std::optional<int32_t> elemente_; // how many, if the adapter tells
    Lader lader_;
    const Ref<UI::ObservableCollection> kinder_ = Neu<UI::ObservableCollection>();
    Schwach<VariablenKnoten> seiteVon_; // whose next page this row stands for
    int32_t geladene_ = 0;
    int32_t ladung_ = 0; // only the last one counts
    bool aufgeklappt_ = false, angefangen_ = false;
};

} // namespace Tervan::Studio::App
