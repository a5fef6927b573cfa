/*
 * Nests three split containers into four places and keeps for each place a list of contents and
 * the one in front. Waehle is where the front changes: it fills the frame and then folds away the
 * side places that have nothing to show. Zeige and Schliesse go on from there to the active
 * content and the keyboard, while Bringe leaves both as they are. The active content is held
 * weakly, so being active doesn't keep a closed one alive.
 */
#include "app/fenster/Arbeitsflaeche.h"

#include "ui/core/Fensterwurzel.h"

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
    Teile(*mitte_, Orientation::Horizontal, gruppe(Platz::Dokument).Rahmen, gruppe(Platz::Unten).Rahmen,
          FixedPanel::Panel2, Fenster.Height - Unten);
    // innen_ begins right of the left panel, so both side widths come off: 1400 - 280 - 300 = 820
    // for the middle.
    Teile(*innen_, Orientation::Vertical, mitte_, gruppe(Platz::Rechts).Rahmen, FixedPanel::Panel2,
          Fenster.Width - Links - Rechts);
    Teile(*aussen_, Orientation::Vertical, gruppe(Platz::Links).Rahmen, innen_, FixedPanel::Panel1, Links);
    // The handler keeps the index and reads Vorn when the focus comes, so it needn't be renewed
    // when another content moves to the front.
    for (size_t i = 0; i < gruppen_.size(); i++)
        gruppen_[i].Rahmen->AddHandler(
            UI::UIElement::GotFocusEvent,
            [this, i](UI::UIElement&, UI::RoutedEventArgs&) { SetzeAktiven(gruppen_[i].Vorn); }, true);
    Klappe();
}

void Arbeitsflaeche::Klappe() {
    // The place for documents is missing here: it stays open even when empty.
    aussen_->SetPanel1Collapsed(!gruppe(Platz::Links).Vorn);
    innen_->SetPanel2Collapsed(!gruppe(Platz::Rechts).Vorn);
    mitte_->SetPanel2Collapsed(!gruppe(Platz::Unten).Vorn);
}

void Arbeitsflaeche::Stelle(const Ref<Fensterinhalt>& inhalt, Platz platz) {
    gruppe(platz).Inhalte.push_back(inhalt);
}

void Arbeitsflaeche::Zeige(Fensterinhalt& inhalt) {
    Gruppe* gruppe = GruppeVon(inhalt);
    if (!gruppe)
        return;
    Waehle(*gruppe, Ref(&inhalt));
    SetzeAktiven(gruppe->Vorn);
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
    // Taken off first, so there is one more try after the layout and not one after each.
    UI::Fensterwurzel::Von(*aussen_)->NachLayout -= {this, &Arbeitsflaeche::NachLayout};
    if (const auto aktiver = Aktiver())
        aktiver->Fokussiere();
}

void Arbeitsflaeche::Waehle(Gruppe& gruppe, Ref<Fensterinhalt> inhalt) {
    if (gruppe.Vorn == inhalt)
        return;
    gruppe.Vorn = std::move(inhalt);
    gruppe.Rahmen->SetContent(gruppe.Vorn ? Ref<Objekt>(&gruppe.Vorn->Element()) : nullptr);
    Klappe();
}

bool Arbeitsflaeche::Schliesse(Ref<Fensterinhalt> inhalt) {
    UI::CancelEventArgs frage;
    inhalt->Schliesst(frage);
    // Looked up after the question, as its handlers may have changed the groups.
    Gruppe* gruppe = GruppeVon(*inhalt);
    if (frage.Cancel || !gruppe)
        return false;
    const auto ort = std::ranges::find(gruppe->Inhalte, inhalt) - gruppe->Inhalte.begin();
    gruppe->Inhalte.erase(gruppe->Inhalte.begin() + ort);
    if (gruppe->Vorn == inhalt) {
        // The one that followed moves up, or the new last one: closing index 2 of 3 gives min(2,
        // 1) = 1. With an empty list the subtraction wraps round, but then naechster isn't used.
        const size_t naechster = std::min(size_t(ort), gruppe->Inhalte.size() - 1);
        Waehle(*gruppe, gruppe->Inhalte.empty() ? nullptr : gruppe->Inhalte[naechster]);
        SetzeAktiven(gruppe->Vorn);
        Fokussiere();
    }
    inhalt->Geschlossen();
    return true;
}

void Arbeitsflaeche::Bringe(Fensterinhalt& inhalt, bool nachVorn) {
    // Taking away a content that isn't in front changes nothing. One in front leaves its frame
    // empty but stays in Inhalte.
    if (Gruppe* gruppe = GruppeVon(inhalt); gruppe && (nachVorn || gruppe->Vorn == &inhalt))
        Waehle(*gruppe, nachVorn ? Ref(&inhalt) : nullptr);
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

Arbeitsflaeche::Gruppe* Arbeitsflaeche::GruppeVon(const Fensterinhalt& inhalt) {
    for (Gruppe& gruppe : gruppen_)
        if (std::ranges::any_of(gruppe.Inhalte, [&](const auto& i) { return i == &inhalt; }))
            return &gruppe;
    return nullptr;
}

void Arbeitsflaeche::SetzeAktiven(const Ref<Fensterinhalt>& inhalt) {
    aktiver_ = inhalt;
    AktiverGeaendert();
}

} // namespace Tervan::Studio::App
