/*
 * Keeps a tree of values alive while the program behind it moves on. Zeige matches new values to
 * old nodes by name, and Setze gives a node its new value and loads again what is open in it.
 * Children come through LadeSeite in pages, with a last row that fetches the next page when
 * opened. Each new value or first page raises ladung_, and an answer that was asked for under an
 * older number is dropped.
 */
#include "app/werkzeuge/VariablenKnoten.h"

#include "basis/text/Text.h"
#include "ui/core/Nebenbei.h"

#include <unordered_set>

namespace Tervan::Studio::App {

constexpr int32_t Seitenlaenge = 500, MaxAufEinmal = 10'000;
constexpr char16_t Warten[] = u"…";

// Nodes whose names are gone are removed first, then each value is brought to its place. From a,
// b, c to n, c, a: b goes, n is inserted at 0, c moves from 2 to 1, and a is then already at 2.
// The multiset counts equal names, so two values called x keep two nodes and a third one goes.
void VariablenKnoten::Zeige(UI::ObservableCollection& liste, int32_t ab,
                            const std::vector<DapVariable>& werte, int32_t behaelter, const Lader& lader) {
    const auto bei = [&](int32_t ort) { return Ref(Als<VariablenKnoten>(liste.Item(ort).get())); };
    std::unordered_multiset<std::u16string_view> namen;
    for (const DapVariable& wert : werte)
        namen.insert(wert.Name);
    for (int32_t ort = ab; ort < liste.Count();)
        if (const auto name = namen.find(bei(ort)->name_); name != namen.end()) {
            namen.erase(name);
            ort++;
        } else {
            liste.RemoveAt(ort);
        }
    for (const DapVariable& wert : werte) {
        int32_t bisher = ab; // others come into scope in front of it
        while (bisher < liste.Count() && bei(bisher)->name_ != wert.Name)
            bisher++;
        const bool neu = bisher == liste.Count();
        const auto knoten = neu ? Neu<VariablenKnoten>(wert.Name) : bei(bisher);
        knoten->Setze(wert, behaelter, lader);
        if (neu)
            liste.Insert(ab, knoten);
        else if (bisher != ab)
            liste.Move(bisher, ab);
        ab++;
    }
}

void VariablenKnoten::SetzeOeffenbar(bool wert) {
    // A node that stays openable keeps its children and geladene_, from which Lade works out how
    // much to ask for again.
    if (wert == (kinder_->Count() > 0))
        return;
    if (wert)
        kinder_->Add(Neu<VariablenKnoten>(Warten));
    else
        kinder_->Clear();
    geladene_ = 0;
}

/// The row that loads the next page when it is opened.
Ref<VariablenKnoten> VariablenKnoten::Weitere(VariablenKnoten& von) {
    auto weitere = Neu<VariablenKnoten>(u"… weitere");
    // A weak reference, since the owner's list already holds this row.
    weitere->seiteVon_ = &von;
    weitere->SetzeOeffenbar(true);
    return weitere;
}

void VariablenKnoten::Setze(std::u16string VariablenKnoten::*feld, const char16_t* name,
                            std::u16string wert) {
    if (std::exchange(this->*feld, wert) != wert)
        PropertyChanged(*this, name);
}

void VariablenKnoten::Setze(const DapVariable& variable, int32_t behaelter, const Lader& lader) {
    Setze(&VariablenKnoten::wert_, u"Wert",
          std::u16string(Trimme(variable.Wert))); // some put a blank in front
    Setze(&VariablenKnoten::typ_, u"Typ", variable.Typ.value_or(u""));
    behaelter_ = behaelter;
    referenz_ = variable.Referenz;
    elemente_ = variable.Indiziert;
    lader_ = lader;
    angefangen_ = false;
    ladung_++; // what is still to come is of the former value
    SetzeOeffenbar(referenz_ > 0 && lader_);
    // aufgeklappt_ outlives a value without children, so the node loads at once when a later value
    // has some.
    if (aufgeklappt_)
        Lade();
}

void VariablenKnoten::SetzeAufgeklappt(bool wert) {
    if (std::exchange(aufgeklappt_, wert) == wert)
        return;
    PropertyChanged(*this, u"Aufgeklappt");
    if (wert && !angefangen_)
        Lade();
}

void VariablenKnoten::Lade() {
    angefangen_ = true;
    const auto besitzer = seiteVon_.Hole();
    if (besitzer) {
        Nebenbei(LadeSeite(besitzer, besitzer->geladene_, Seitenlaenge));
    } else if (kinder_->Count() > 0) { // what had been loaded stays in sight
        // Asks again for as many pages as were in sight: 1200 loaded rows make 3 pages, so 1500.
        // With 0 loaded it is one page of 500, and 12000 are cut to 10000.
        const int32_t seiten = (geladene_ + Seitenlaenge - 1) / Seitenlaenge;
        Nebenbei(LadeSeite(Ref(this), 0, std::clamp(seiten * Seitenlaenge, Seitenlaenge, MaxAufEinmal)));
    }
}

Aufgabe<> VariablenKnoten::LadeSeite(Ref<VariablenKnoten> ich, int32_t anfang, int32_t anzahl) {
    constexpr int64_t Geduld = 200;
    const int32_t ladung = anfang == 0 ? ++ich->ladung_ : ich->ladung_; // a further page replaces nothing
    const auto antwort = ich->lader_(ich->referenz_, anfang, anzahl);
    // Old values give way to the waiting sign only if the answer is slower than the delay, so
    // quick steps don't flicker.
    if (anfang == 0 && co_await Erste(antwort, Verzoegerung(Geduld)) != 0)
        if (ladung == ich->ladung_)
            ich->Veralte();
    auto seite = co_await antwort;
    if (seite && ladung == ich->ladung_)
        ich->Nimm(*std::move(seite), anfang, anzahl);
}

/// The values in sight are of the last stop. Their rows stay, and what is open among them.
void VariablenKnoten::Veralte() {
    // Stops at geladene_, because the rows behind it stand for no value.
    for (int32_t i = 0; i < geladene_; i++) {
        auto& kind = *Als<VariablenKnoten>(kinder_->Item(i).get());
        kind.Setze(&VariablenKnoten::wert_, u"Wert", Warten);
        kind.Veralte();
    }
}

void VariablenKnoten::Nimm(std::vector<DapVariable> seite, int32_t anfang, int32_t anzahl) {
    const bool voll = int32_t(seite.size()) == anzahl;
    // An adapter without pages that holds exactly 500 values fills the first page and sends it
    // again for the second. Emptied, that page adds nothing and ends the paging.
    if (anfang > 0 && IstWiederholung(seite))
        seite.clear();
    geladene_ = anfang + int32_t(seite.size());
    // Also clears away the row that stood at this place, be it the waiting sign or the one for the
    // next page, as its name isn't among the values.
    Zeige(*kinder_, anfang, seite, referenz_, lader_);
    if (geladene_ == 0)
        kinder_->Add(Neu<VariablenKnoten>(u"(keine)"));
    // An unknown count is unequal to any number, so a full page then offers another.
    if (voll && !seite.empty() && geladene_ != elemente_) // some adapters count wrongly
        kinder_->Add(Weitere(*this));
}

/// Not every adapter knows of pages: some send the first one again.
bool VariablenKnoten::IstWiederholung(const std::vector<DapVariable>& seite) const {
    return !seite.empty() && seite[0].Name == Als<VariablenKnoten>(kinder_->Item(0).get())->name_;
}

} // namespace Tervan::Studio::App
