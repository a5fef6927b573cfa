#include "app/werkzeuge/Ordnerbaum.h"

#include "app/kern/Arbeitsbereich.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/text/Kollation.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/GestenEventArgs.h"
#include "ui/core/eingabe/KeyEventArgs.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;

// The files -------------------------------------------------------------------------------------

Dateiknoten::Dateiknoten(std::u16string pfad, bool istOrdner)
    : Pfad(std::move(pfad)), IstOrdner(istOrdner), schluessel_(Namensschluessel(Pfad::Name(Pfad))) {}

std::u16string Dateiknoten::ToString() const { return std::u16string(Pfad::Name(Pfad)); }

bool Dateiknoten::StehtVor(const Dateiknoten& anderer) const {
    if (IstOrdner != anderer.IstOrdner)
        return IstOrdner;
    return std::tie(schluessel_, Pfad) < std::tie(anderer.schluessel_, anderer.Pfad);
}

std::vector<Ref<Dateiknoten>> Dateiknoten::Lies(const std::u16string& ordner) {
    std::vector<Ref<Dateiknoten>> knoten;
    try {
        for (const Ordnereintrag& e : LiesOrdner(ordner))
            if (Pfad::Name(e.pfad) != u".git")
                knoten.push_back(Neu<Dateiknoten>(e.pfad, e.istOrdner));
    } catch (const Ausnahme&) {
        // Gone, or not for this user: it shows as empty.
    }
    std::ranges::sort(knoten, [](const auto& a, const auto& b) { return a->StehtVor(*b); });
    return knoten;
}

const Ref<UI::ObservableCollection>& Dateiknoten::Kinder() {
    if (IstOrdner && !kinder_) {
        kinder_ = Neu<UI::ObservableCollection>();
        GleicheAb();
    }
    return kinder_;
}

void Dateiknoten::Aktualisiere() {
    if (!kinder_)
        return;
    GleicheAb();
    for (int32_t i = 0; i < kinder_->Count(); i++)
        Kind(i).Aktualisiere();
}

/// Both lists have the same order; who stays, stays the same node.
void Dateiknoten::GleicheAb() {
    int32_t stelle = 0;
    for (const Ref<Dateiknoten>& neuer : Lies(Pfad)) {
        while (stelle < kinder_->Count() && Kind(stelle).StehtVor(*neuer))
            kinder_->RemoveAt(stelle);
        if (stelle == kinder_->Count() || neuer->StehtVor(Kind(stelle)))
            kinder_->Insert(stelle, neuer);
        stelle++;
    }
    while (kinder_->Count() > stelle)
        kinder_->RemoveAt(stelle);
}

// The tree ----------------------------------------------------------------------------------------

static const Werkzeug<Ordnerbaum>
    werkzeug({.Id = u"studio.ordner", .Titel = u"Ordner", .Platz = Werkzeugplatz::Links, .Rang = 10});

void Ordnerbaum::Aufbau() {
    Werkzeugfenster::Aufbau();
    studio_.Ordner().Geaendert += {this, &Ordnerbaum::WechsleOrdner};
    studio_.DateienGeaendert += {this, &Ordnerbaum::Aktualisiere};
    SetContent(Ref<Objekt>(baum_));
    baum_->Automation().SetName(u"Ordner");
    baum_->SetBaum(
        Neu<BaumdatenVon<Dateiknoten>>([](Dateiknoten& k) -> Ref<UI::IList> { return k.Kinder(); }));
    baum_->AddHandler(UI::UIElement::DoubleTappedEvent,
                      [this](UI::UIElement&, UI::Eingabe::TappedEventArgs&) { Oeffne(); });
    baum_->AddHandler(UI::UIElement::PreviewKeyDownEvent,
                      [this](UI::UIElement&, UI::Eingabe::KeyEventArgs& e) {
                          if (e.Key == UI::Eingabe::Key::Enter && Oeffne())
                              e.Handled = true;
                      });
}

/// False for folders.
bool Ordnerbaum::Oeffne() {
    const auto* knoten = Als<Dateiknoten>(baum_->SelectedItem());
    if (!knoten || knoten->IstOrdner)
        return false;
    studio_.OeffneDatei(std::u16string(knoten->Pfad));
    return true;
}

/// Without a folder there is nothing to show.
void Ordnerbaum::WechsleOrdner() {
    const std::u16string& ordner = studio_.Ordner().Ordner();
    wurzel_ = ordner.empty() ? nullptr : Neu<Dateiknoten>(ordner, true);
    baum_->SetItemsSource(wurzel_ ? wurzel_->Kinder() : nullptr);
    if (!wurzel_)
        Close();
    else if (!studio_.Andockung().Gehoert(*this))
        studio_.Andockung().Show(Ref(this));
}

void Ordnerbaum::Aktualisiere() {
    if (wurzel_)
        wurzel_->Aktualisiere();
}

} // namespace Tervan::Studio::App
