#include "app/fenster/Arbeitsflaeche.h"

#include "ui/core/Fensterwurzel.h"
#include "ui/core/eingabe/PointerEventArgs.h"

namespace Tervan::Studio::App {

using UI::Controls::FixedPanel;
using UI::Layout::Orientation;

namespace {

constexpr double Links = 280, Rechts = 300, Unten = 220;
constexpr UI::Size Fenster{1400, 800}; // about what there is when the window opens

void Teile(UI::Controls::SplitContainer& teiler, Orientation richtung, const Ref<Objekt>& erste,
           const Ref<Objekt>& zweite, FixedPanel feste, double distanz) {
    teiler.SetOrientation(richtung);
    teiler.SetPanel1(erste);
    teiler.SetPanel2(zweite);
    teiler.SetFixedPanel(feste);
    teiler.SetSplitterDistance(distanz);
    teiler.SetPanel1MinSize(80);
    teiler.SetPanel2MinSize(80);
}

} // namespace

void Arbeitsflaeche::Aufbau() {
    Teile(*mitte_, Orientation::Horizontal, gruppe(Platz::Dokument).Reiter, gruppe(Platz::Unten).Reiter,
          FixedPanel::Panel2, Fenster.Height - Unten);
    Teile(*innen_, Orientation::Vertical, mitte_, gruppe(Platz::Rechts).Reiter, FixedPanel::Panel2,
          Fenster.Width - Links - Rechts);
    Teile(*aussen_, Orientation::Vertical, gruppe(Platz::Links).Reiter, innen_, FixedPanel::Panel1, Links);
    for (const Gruppe& gruppe : gruppen_)
        RichteEin(gruppe);
    Klappe();
}

void Arbeitsflaeche::RichteEin(const Gruppe& gruppe) {
    gruppe.Reiter->SetPadding({});
    gruppe.Reiter->AddHandler(
        UI::UIElement::GotFocusEvent,
        [this, &gruppe](UI::UIElement&, UI::RoutedEventArgs&) { SetzeAktiven(gruppe.Vorn()); }, true);
    gruppe.Reiter->AddHandler(UI::Controls::Selector::SelectionChangedEvent,
                              [this, &gruppe](UI::UIElement&, UI::Controls::SelectionChangedEventArgs& e) {
                                  if (e.Source == gruppe.Reiter.get())
                                      AktiverGeaendert();
                              });
}

void Arbeitsflaeche::Klappe() {
    aussen_->SetPanel1Collapsed(gruppe(Platz::Links).Inhalte.empty());
    innen_->SetPanel2Collapsed(gruppe(Platz::Rechts).Inhalte.empty());
    mitte_->SetPanel2Collapsed(gruppe(Platz::Unten).Inhalte.empty());
}

// Tabs ------------------------------------------------------------------------------------------

Ref<Fensterinhalt> Arbeitsflaeche::Gruppe::Vorn() const {
    const int32_t index = Reiter->SelectedIndex();
    return index >= 0 && size_t(index) < Inhalte.size() ? Inhalte[size_t(index)] : nullptr;
}

int32_t Arbeitsflaeche::Gruppe::IndexVon(const Fensterinhalt& inhalt) const {
    const auto ort = std::ranges::find_if(Inhalte, [&](const auto& i) { return i == &inhalt; });
    return ort == Inhalte.end() ? -1 : int32_t(ort - Inhalte.begin());
}

Arbeitsflaeche::Gruppe* Arbeitsflaeche::GruppeVon(const Fensterinhalt& inhalt) {
    for (Gruppe& gruppe : gruppen_)
        if (gruppe.IndexVon(inhalt) >= 0)
            return &gruppe;
    return nullptr;
}

/// Its title, and for documents the middle button closes it.
Ref<UI::Controls::TabItem> Arbeitsflaeche::NeuerReiter(const Ref<Fensterinhalt>& inhalt, bool schliessbar) {
    auto reiter = Neu<UI::Controls::TabItem>();
    reiter->SetHeader(inhalt->Titel());
    reiter->SetContent(Ref<Objekt>(&inhalt->Element()));
    inhalt->TitelGeaendert += [r = reiter.get(), i = inhalt.get()] { r->SetHeader(i->Titel()); };
    reiter->AddHandler(UI::UIElement::PointerReleasedEvent,
                       [this, schliessbar, schwach = Schwach<Fensterinhalt>(inhalt)](
                           UI::UIElement&, UI::Eingabe::PointerEventArgs& e) {
                           const auto i = schwach.Hole();
                           if (!i)
                               return;
                           if (e.GeaenderteTaste == UI::Eingabe::ZeigerTasten::Links)
                               Zeige(*i);
                           else if (schliessbar && e.GeaenderteTaste == UI::Eingabe::ZeigerTasten::Mitte)
                               Schliesse(i);
                       });
    return reiter;
}

void Arbeitsflaeche::Stelle(const Ref<Fensterinhalt>& inhalt, Platz platz) {
    gruppe(platz).Inhalte.push_back(inhalt);
    gruppe(platz).Reiter->Items().Add(NeuerReiter(inhalt, platz == Platz::Dokument));
    Klappe();
}

void Arbeitsflaeche::Zeige(Fensterinhalt& inhalt) {
    const Gruppe* gruppe = GruppeVon(inhalt);
    if (!gruppe)
        return;
    gruppe->Reiter->SetSelectedIndex(gruppe->IndexVon(inhalt));
    SetzeAktiven(Ref(&inhalt));
    Fokussiere();
}

/// What has just come into the window can take the keyboard only when it is laid out.
void Arbeitsflaeche::Fokussiere() {
    const auto aktiver = Aktiver();
    auto* fenster = UI::Fensterwurzel::Von(*aussen_);
    if (aktiver && fenster && !aktiver->Fokussiere())
        fenster->NachLayout += {this, &Arbeitsflaeche::NachLayout};
}

void Arbeitsflaeche::NachLayout() {
    UI::Fensterwurzel::Von(*aussen_)->NachLayout -= {this, &Arbeitsflaeche::NachLayout};
    if (const auto aktiver = Aktiver())
        aktiver->Fokussiere();
}

bool Arbeitsflaeche::Schliesse(Ref<Fensterinhalt> inhalt) {
    UI::CancelEventArgs frage;
    inhalt->Schliesst(frage);
    if (frage.Cancel)
        return false;
    Entferne(*inhalt);
    inhalt->Geschlossen();
    return true;
}

/// The neighbour comes to the front.
void Arbeitsflaeche::Entferne(Fensterinhalt& inhalt) {
    Gruppe* gruppe = GruppeVon(inhalt);
    if (!gruppe)
        return;
    const int32_t index = gruppe->IndexVon(inhalt), anzahl = int32_t(gruppe->Inhalte.size());
    const bool warVorn = index == gruppe->Reiter->SelectedIndex();
    if (warVorn && anzahl > 1)
        gruppe->Reiter->SetSelectedIndex(index + 1 < anzahl ? index + 1 : index - 1);
    const Ref<Fensterinhalt> halt = gruppe->Inhalte[size_t(index)];
    gruppe->Inhalte.erase(gruppe->Inhalte.begin() + index);
    gruppe->Reiter->Items().RemoveAt(index);
    Klappe();
    if (aktiver_ == &inhalt || warVorn) {
        SetzeAktiven(gruppe->Vorn());
        Fokussiere();
    }
}

std::vector<Ref<Fensterinhalt>> Arbeitsflaeche::Inhalte() const {
    std::vector<Ref<Fensterinhalt>> alle;
    for (const Gruppe& gruppe : gruppen_)
        alle.insert(alle.end(), gruppe.Inhalte.begin(), gruppe.Inhalte.end());
    return alle;
}

Ref<Fensterinhalt> Arbeitsflaeche::Finde(std::u16string_view id) const {
    for (const Gruppe& gruppe : gruppen_)
        for (const auto& inhalt : gruppe.Inhalte)
            if (inhalt->Id == id)
                return inhalt;
    return nullptr;
}

void Arbeitsflaeche::SetzeAktiven(const Ref<Fensterinhalt>& inhalt) {
    aktiver_ = inhalt;
    AktiverGeaendert();
}

} // namespace Tervan::Studio::App
