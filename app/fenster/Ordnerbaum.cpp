/*
 * Shows the open folder as a tree and reads each folder only when its children are asked for. The
 * root node itself isn't shown, its children are the items of the tree. A refresh visits just the
 * folders that were read before and merges the disk into their lists, so that nodes which stay
 * keep their identity and their own children. That merge needs the list and the new entries in one
 * and the same strict order.
 */
#include "app/fenster/Ordnerbaum.h"

#include "basis/Ausnahme.h"
#include "basis/Datei.h"
#include "basis/Pfad.h"
#include "basis/Text.h"
#include "ui/core/eingabe/GestenEventArgs.h"
#include "ui/core/eingabe/KeyEventArgs.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;

// The files -------------------------------------------------------------------------------------

std::u16string Dateiknoten::ToString() const { return std::u16string(Pfad::Name(Pfad)); }

namespace {

/// Folders first, then by name as people read it.
bool StehtVor(const Ordnereintrag& a, const Ordnereintrag& b) {
    if (a.istOrdner != b.istOrdner)
        return a.istOrdner;
    // Names that differ only in case come out equal here, so the whole path decides between
    // "a.txt" and "A.txt". Without that, GleicheAb would take the two for the same entry.
    const int folge = Vergleiche(Pfad::Name(a.pfad), Pfad::Name(b.pfad), GrossKlein::Egal);
    return folge ? folge < 0 : a.pfad < b.pfad;
}

std::vector<Ordnereintrag> LiesGeordnet(const std::u16string& ordner) {
    std::vector<Ordnereintrag> eintraege;
    try {
        eintraege = LiesOrdner(ordner);
    } catch (const Ausnahme&) {
        // Gone, or not for this user: it shows as empty.
    }
    // Goes by the name alone and in every folder, be it a folder or a file.
    std::erase_if(eintraege, [](const Ordnereintrag& e) { return Pfad::Name(e.pfad) == u".git"; });
    std::ranges::sort(eintraege, StehtVor);
    return eintraege;
}

} // namespace

const Ref<UI::ObservableCollection>& Dateiknoten::Kinder() {
    // The list is made on the first call and kept. GleicheAb then fills it, as a merge into an
    // empty one.
    if (IstOrdner && !kinder_) {
        kinder_ = Neu<UI::ObservableCollection>();
        GleicheAb();
    }
    return kinder_;
}

void Dateiknoten::Aktualisiere() {
    // What was never read needs no refresh: Kinder reads it when it is wanted.
    if (!kinder_)
        return;
    // This level comes first, so no time goes into children that are gone. New nodes have no list
    // yet and return at once.
    GleicheAb();
    for (int32_t i = 0; i < kinder_->Count(); i++)
        Kind(i).Aktualisiere();
}

/// Both lists have the same order; who stays, stays the same node.
void Dateiknoten::GleicheAb() {
    // All before this index is already in line with the disk. With a, c, d in the list and b, c on
    // the disk: a goes, b is inserted at 0, c stays, and d goes at the end.
    int32_t stelle = 0;
    auto eintrag = [&] { return Ordnereintrag{Kind(stelle).Pfad, Kind(stelle).IstOrdner, false}; };
    for (const Ordnereintrag& neuer : LiesGeordnet(Pfad)) {
        while (stelle < kinder_->Count() && StehtVor(eintrag(), neuer))
            kinder_->RemoveAt(stelle);
        // Neither stands before the other only when path and kind are the same; then the node
        // stays. A file that has become a folder gets a new node.
        if (stelle == kinder_->Count() || StehtVor(neuer, eintrag()))
            kinder_->Insert(stelle, Neu<Dateiknoten>(neuer.pfad, neuer.istOrdner));
        stelle++;
    }
    while (kinder_->Count() > stelle)
        kinder_->RemoveAt(stelle);
}

// The tree ----------------------------------------------------------------------------------------

void Ordnerbaum::Aufbau() {
    DockPane::Aufbau();
    SetId(u"studio.ordner");
    SetTitle(u"Ordner");
    SetContent(Ref<Objekt>(baum_));
    baum_->SetBaum(
        Neu<BaumdatenVon<Dateiknoten>>([](Dateiknoten& k) -> Ref<UI::IList> { return k.Kinder(); }));
    baum_->AddHandler(UI::UIElement::DoubleTappedEvent,
                      [this](UI::UIElement&, UI::Eingabe::TappedEventArgs&) { Oeffne(); });
    // The preview comes before the tree's own handling. Enter on a folder isn't marked as handled,
    // so the tree still gets it.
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
    // Listeners get a copy, which stays valid even if one of them sets another folder and the node
    // goes.
    Geoeffnet(std::u16string(knoten->Pfad));
    return true;
}

void Ordnerbaum::SetOrdner(const std::u16string& ordner) {
    // Each call starts with a new root, for the same folder too, and its first level is read right
    // here.
    wurzel_ = ordner.empty() ? nullptr : Neu<Dateiknoten>(ordner, true);
    baum_->SetItemsSource(wurzel_ ? wurzel_->Kinder() : nullptr);
}

void Ordnerbaum::Aktualisiere() {
    if (wurzel_)
        wurzel_->Aktualisiere();
}

} // namespace Tervan::Studio::App
