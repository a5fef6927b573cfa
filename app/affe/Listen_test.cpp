/*
 * Plays random user input against a window whose own handlers change the data and the controls in
 * the middle of that input. One seeded Los drives both sides: Nutzer sends the events, and the
 * handlers hung on controls and lists lead through Vielleicht into Antworte, which removes, moves,
 * hides or selects. The controls of a window share one root list, so a single change reaches them
 * all. Odd seeds play a tree, even ones four list controls. A run stops early once the layout has
 * something to report.
 */
#include "app/affe/Nutzer.h"

#include "ui/controls/baeume/Baumprobe.h"
#include "ui/controls/baeume/CheckRegelArgs.h"
#include "ui/controls/baeume/TreeView.h"
#include "ui/controls/klappfelder/ComboBox.h"
#include "ui/controls/listen/CheckedListBox.h"
#include "ui/controls/sammlungen/Carousel.h"
#include "ui/core/Dispatcher.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/layout/UniformGrid.h"

namespace Tervan::Affen {
namespace {

using namespace UI::Controls;
using UI::Bindung::BindingPath;

/// A program whose handlers remove, move and hide what the user has just touched, in a tree or in lists. All
/// that it does is allowed, so nothing may be reported.
class Unruhe {
public:
    // The nodes must exist before the controls, because ZeigeBaum goes through them, and Haenge
    // comes last because it looks at baum_. Inserting already raises handlers, so Antworte may
    // place a node before this loop gets to it; Haenge then leaves it where it is. A node that
    // draws itself as its parent stays out for now.
    Unruhe(uint32_t samen, bool mitBaum) : los_(samen) {
        for (int i = 0; i < 12; i++)
            alle_.push_back(Neu<Knoten>(WertText(i)));
        mitBaum ? ZeigeBaum() : ZeigeListen();
        for (const auto& knoten : alle_)
            Haenge(knoten);
    }

    void Spiele(int schritte) {
        const Layout::Meldungen meldungen;
        Nutzer nutzer(los_, *fenster_.operator->());
        // One step in eight, the program acts without any input. A frame follows only every second
        // step on average, so several events can meet a layout that is out of date.
        for (int i = 0; i < schritte && meldungen.Texte.empty(); i++) {
            Lebensbereich bereich;
            los_.Einmal(8) ? Antworte() : nutzer.Handle();
            if (los_.Einmal(2))
                fenster_->Bilder(1);
        }
        // Lifting keys and pointers can raise handlers again, so it comes before the messages are
        // read.
        nutzer.GehWeg();
        for (const auto& text : meldungen.Texte)
            ADD_FAILURE() << "reported: " << NachUtf8(text);
        wurzeln_->Clear();
        for (const auto& knoten : alle_)
            knoten->Kinder->Clear();
    }

private:
    void ZeigeBaum() {
        auto daten = Neu<BaumdatenVon<Knoten>>([](Knoten& k) { return k.Kinder; });
        // The tick has a getter and a setter, so the tree can write it back into the node. The
        // lock below has only a getter.
        daten->Haken = BindingPath::Stufe<Knoten, std::optional<bool>>(
            u"Haken", [](Knoten& k) { return k.Haken; },
            [](Knoten& k, const std::optional<bool>& haken) { k.Haken = haken; });
        daten->Sperre =
            BindingPath::Stufe<Knoten, std::u16string>(u"Sperre", [](Knoten& k) { return k.Sperre; });
        // In about half of the tree runs the tree is told the way from a node up to its parent; in
        // the others it has only the way down through Kinder.
        if (los_.Einmal(2))
            daten->ElternVon = [this](Knoten& k) { return Eltern(k); };
        for (const auto& knoten : alle_) {
            if (los_.Einmal(6))
                knoten->Sperre = u"gesperrt";
            knoten->Kinder->CollectionChanged += [this](auto&, auto&) { Vielleicht(); };
        }
        baum_ = Neu<TreeView>();
        baum_->SetBaum(daten);
        baum_->SetSelectionMode(SelectionMode(los_.Zahl(3)));
        baum_->AddHandler(TreeView::SelectionChangedEvent, [this](auto&, auto&) { Vielleicht(); });
        baum_->AddHandler(TreeView::CheckStatesChangedEvent, [this](auto&, auto&) { Vielleicht(); });
        Nimm(*baum_);
    }
    void ZeigeListen() {
        auto liste = Neu<ListBox>();
        liste->SetSelectionMode(SelectionMode(los_.Zahl(3)));
        for (const Ref<Selector>& control : std::initializer_list<Ref<Selector>>{
                 liste, Neu<CheckedListBox>(), Neu<ComboBox>(), Neu<Carousel>()}) {
            control->AddHandler(Selector::SelectionChangedEvent, [this](auto&, auto&) { Vielleicht(); });
            control->Abonniere(Selector::SelectedItemProperty, Rueckruf<>([this] { Vielleicht(); }));
            Nimm(*control);
        }
    }
    void Nimm(ItemsControl& control) {
        control.SetItemsSource(wurzeln_);
        control.SetCanReorderItems(true);
        for (const auto* ereignis : {&UIElement::PointerPressedEvent, &UIElement::PointerReleasedEvent})
            control.AddHandler(
                *ereignis, [this](auto&, auto&) { Vielleicht(); }, true);
        for (const auto* ereignis : {&UIElement::GotFocusEvent, &UIElement::LostFocusEvent})
            control.AddHandler(
                *ereignis, [this](auto&, auto&) { Vielleicht(); }, true);
        control.AddHandler(
            UIElement::KeyDownEvent, [this](auto&, auto&) { Vielleicht(); }, true);
        // This reference keeps the control alive while Antworte has it off flaeche_, so that it
        // can be put back later.
        controls_.push_back(&control);
        flaeche_->FuegeHinzu(&control);
    }

    // The data --------------------------------------------------------------------------------------

    /// The list in which a node stands; null for none.
    Ref<ObservableCollection> Ort(const Knoten& knoten) const {
        // A node doesn't know its place, so each call searches the roots and then the children of
        // every node. IndexOf wants a Ref to a non-const object, hence the cast; the node is only
        // looked up.
        auto hat = [&](const Ref<ObservableCollection>& liste) {
            return liste->IndexOf(Ref<Objekt>(const_cast<Knoten*>(&knoten))) >= 0;
        };
        if (hat(wurzeln_))
            return wurzeln_;
        for (const auto& k : alle_)
            if (hat(k->Kinder))
                return k->Kinder;
        return nullptr;
    }
    // Null for a root, since wurzeln_ is nobody's Kinder, and also for a node that stands nowhere.
    Ref<Knoten> Eltern(const Knoten& knoten) const {
        const auto ort = Ort(knoten);
        for (const auto& k : alle_)
            if (k->Kinder == ort)
                return k;
        return nullptr;
    }
    void Entferne(const Ref<Knoten>& knoten) {
        if (const auto ort = Ort(*knoten))
            ort->Remove(knoten);
    }
    /// Into any list that isn't below it.
    void Haenge(const Ref<Knoten>& knoten) {
        Ref<Knoten> eltern = baum_ && los_.Zahl(3) ? los_.Eines(alle_) : nullptr;
        // Goes up from the chosen parent. If the node itself turns up, hanging it there would
        // close a ring, and walks like this one would never end. With B below A, hanging A under B
        // visits B, then A, and gives up.
        for (Ref<Knoten> k = eltern; k; k = Eltern(*k))
            if (k == knoten)
                return;
        const auto& liste = eltern ? eltern->Kinder : wurzeln_;
        // A handler that ran during Entferne may already have hung the node elsewhere, and it may
        // stand in one list only. The place runs from 0 to Count: with three entries 0 to 3, where
        // 3 appends.
        if (!Ort(*knoten))
            liste->Insert(los_.Zahl(liste->Count() + 1), knoten);
    }

    // What the program does --------------------------------------------------------------------------

    void Vielleicht() {
        // Handlers cause events that call handlers. Spiele's call raises tiefe_ to 1, a reaction
        // to it to 2, and there it ends.
        if (tiefe_ < 2 && los_.Einmal(4))
            Antworte();
    }
    void Antworte() {
        tiefe_++;
        const Ref<Knoten> knoten = los_.Eines(alle_);
        const Ref<ItemsControl> control = los_.Eines(controls_);
        switch (los_.Zahl(8)) {
        case 0:
        case 1:
            Entferne(knoten);
            break;
        case 2:
        case 3:
            Entferne(knoten);
            Haenge(knoten);
            break;
        case 4:
            control->SetVisibility(los_.Einmal(3) ? Visibility::Collapsed : Visibility::Visible);
            break;
        case 5:
            if (control->VisualParent())
                flaeche_->Entferne(control.get());
            else
                flaeche_->FuegeHinzu(control);
            break;
        case 6:
            if (los_.Einmal(4))
                wurzeln_->Clear();
            break;
        default:
            // The cast holds because without a tree, controls_ has only what ZeigeListen put
            // there, all of them Selectors. The index goes from -1 to 3, which may lie past the
            // end of a short list.
            if (baum_)
                baum_->SetzeAufgeklappt(knoten, los_.Zahl(3) > 0);
            else
                static_cast<Selector&>(*control).SetSelectedIndex(los_.Zahl(5) - 1);
        }
        tiefe_--;
    }

    Los los_;
    const Ref<ObservableCollection> wurzeln_ = Neu<ObservableCollection>();
    std::vector<Ref<Knoten>> alle_;
    std::vector<Ref<ItemsControl>> controls_;
    Ref<TreeView> baum_;
    const Ref<Layout::UniformGrid> flaeche_ = Neu<Layout::UniformGrid>();
    // Must stand below flaeche_, which its initialiser uses. It is also destroyed before the
    // panel, the controls and the data.
    Hosts::Probefenster fenster_{flaeche_, 400, 300};
    int tiefe_ = 0;
};

// 6000 steps at 300 for each window make 20 seeds unless the environment says otherwise. The
// Unruhe is a temporary, gone with its window before the dispatcher is disposed.
TEST(Affe, WasErBeruehrtDarfVerschwinden) {
    Spielplan(6'000).Spiele([](uint32_t samen, int) {
        const auto dispatcher = Dispatcher::Erzeuge();
        Unruhe(samen, samen % 2).Spiele(Spielplan::Schritte);
        dispatcher->Dispose();
    });
}

} // namespace
} // namespace Tervan::Affen
