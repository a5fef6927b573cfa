/*
 * Plays random steps against a window with text boxes, a pane, dialogs, a flyout, a menu and a
 * palette, and checks after each step that a typed letter lands where a small model expects it.
 * The model is gegeben_: per layer, the element last given the keyboard. Handle changes the window
 * and, where the keyboard is handed on, the model; Erwarteter works out from the model and the
 * window's present state who should have it; Schreibe types, compares and empties the fields again
 * for the next step.
 */
#include "app/affe/Los.h"

#include "basis/text/Text.h"
#include "ui/controls/ansichten/SplitView.h"
#include "ui/controls/dialoge/ContentDialog.h"
#include "ui/controls/menues/Menu.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/controls/palette/CommandPalette.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/controls/ueberlagerung/Flyout.h"
#include "ui/core/Baumlauf.h"
#include "ui/core/OverlayEbene.h"
#include "ui/core/animation/Animator.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/StackPanel.h"

namespace Tervan::Affen {
namespace {

using namespace UI;
using namespace UI::Controls;
using Eingabe::Key;

/// Somebody who writes wherever he can, while dialogs, menus and panes come and go. He remembers to whom the
/// keyboard was given, and sees where his letters arrive.
class Schreiber {
public:
    // The order of the Felder calls fixes the indices: A to D are felder_[0] to [3], P and Q are
    // [4] and [5], then come the dialogs and the flyout. Handle relies on [4] being P.
    explicit Schreiber(uint32_t samen) : los_(samen) {
        auto menue = Neu<Menu>();
        menue->SetIsMainMenu(true);
        auto datei = Neu<MenuItem>(), neu = Neu<MenuItem>();
        datei->Items().Add(neu);
        menue->Items().Add(datei);
        auto seite = Neu<Layout::StackPanel>();
        seite->FuegeHinzu(menue);
        seite->FuegeHinzu(palette_);
        seite->FuegeHinzu(Felder(u"A", u"B"));
        seite->FuegeHinzu(Felder(u"C", u"D"));
        // back() is the panel of C and D, since Felder adds its panel last. Being focusable, it
        // can take the keyboard when C or D can't.
        schaltbare_.back()->SetFocusable(true);
        geteilt_->SetContent(seite);
        geteilt_->SetPane(Felder(u"P", u"Q"));
        geteilt_->SetDisplayMode(SplitViewDisplayMode::Overlay);
        for (const auto& dialog : dialoge_) {
            dialog->SetCloseButtonText(u"Zu");
            dialog->SetContent(Felder(u"im Dialog", u"daneben"));
        }
        flyout_->SetContent(Felder(u"im Flyout", u"daneben"));
        fenster_.Wurzel().SetValue(Animation::Bewegung::ReduziertProperty, true);
        fenster_->Bilder();
        Gib(*felder_[0]);
        felder_[0]->Focus();
    }

    // The body runs before the members go, so open dialogs close while the window still exists.
    ~Schreiber() {
        for (const auto& dialog : dialoge_)
            dialog->Schliesse();
    }

    void Spiele(int schritte) {
        for (int i = 0; i < schritte && !testing::Test::HasFailure(); i++) {
            Lebensbereich bereich;
            was_ = "step " + std::to_string(i) + ", ";
            Handle();
            fenster_->Bilder();
            Schreibe();
        }
    }

private:
    Ref<UIElement> Felder(const char16_t* eines, const char16_t* anderes) {
        auto panel = Neu<Layout::StackPanel>();
        for (const char16_t* name : {eines, anderes}) {
            auto feld = Neu<TextBox>();
            feld->Automation().SetName(name);
            panel->FuegeHinzu(feld);
            felder_.push_back(feld);
            schaltbare_.push_back(feld);
        }
        schaltbare_.push_back(panel);
        return panel;
    }

    // What he knows -----------------------------------------------------------------------------

    UIElement* Seitenleiste() const { return geteilt_->GetTemplateChild<UIElement>(u"PART_Ausschnitt"); }
    /// What lies over the page and gives the keyboard back, or the window.
    const Visual& Ebene(const Visual& v) const {
        for (const Visual& ort : Aufwaerts(&v))
            if (Als<OverlayEintrag>(&ort) || &ort == Seitenleiste())
                return ort;
        return fenster_.Wurzel();
    }
    // Counts on overlays being listed from the bottom up. What lies in the page is covered by a
    // modal entry anywhere in the list; what lies in an entry, only by modal ones after it,
    // because darueber turns true once its own entry has been checked. With two modal dialogs
    // open, a field in the first is covered by the second, but one in the second isn't covered.
    bool IstVerdeckt(const Visual& v) const {
        bool darueber = !v.Naechstes<OverlayEintrag>();
        for (const OverlayEintrag& eintrag : fenster_.Wurzel().Overlays().Kinder<OverlayEintrag>()) {
            if (darueber && eintrag.IstModal())
                return true;
            darueber |= eintrag.Enthaelt(&v);
        }
        return geteilt_->IsPaneOpen() && Als<UIElement>(geteilt_->Content())->Enthaelt(&v);
    }
    bool KannTippen(const UIElement& e) const {
        return e.Focusable() && e.IsEnabled() && fenster_.Bindung().EingabeVerwaltung().IstSichtbar(e);
    }
    void Gib(UIElement& e) {
        const Visual& ebene = Ebene(e);
        // Keeps one entry per layer, the latest at the end: A, then a dialog's field, then B
        // leaves the dialog's field and B.
        std::erase_if(gegeben_, [&](const Gabe& g) { return g.Ebene == &ebene; });
        gegeben_.push_back({&ebene, &e});
    }
    UIElement* Erwarteter() {
        // The pane counts as gone as soon as it is closed, even if it is still in the tree.
        std::erase_if(gegeben_, [&](const Gabe& g) {
            return !fenster_.Wurzel().Enthaelt(g.Ebene) ||
                   (g.Ebene == Seitenleiste() && !geteilt_->IsPaneOpen());
        });
        const auto letzte = std::find_if(gegeben_.rbegin(), gegeben_.rend(),
                                         [&](const Gabe& g) { return !IstVerdeckt(*g.An); });
        // If the remembered element can't take the keyboard, the nearest ancestor that can is
        // expected. If that is the panel of C and D, no field may get the letter.
        for (auto& e : Aufwaerts<UIElement>(letzte == gegeben_.rend() ? nullptr : letzte->An))
            if (KannTippen(e))
                return &e;
        return nullptr;
    }

    // What he does ------------------------------------------------------------------------------

    void Handle() {
        const Ref<UIElement> feld = los_.Eines(felder_), eines = los_.Eines(schaltbare_),
                             hier = fenster_.Fokus();
        const bool da = KannTippen(*feld), verdeckt = da && IstVerdeckt(*feld);
        switch (los_.Zahl(9)) {
        case 0:
            was_ += "focus " + Name(feld.get());
            // A covered field is noted too, though Focus must return false: Erwarteter passes over
            // it until what covers it is gone, and expects it then.
            if (da)
                Gib(*feld);
            EXPECT_EQ(feld->Focus(), da && !verdeckt);
            return;
        case 1:
            was_ += "click " + Name(feld.get());
            if (!da || verdeckt || flyout_->IsOpen())
                return;
            fenster_->Klicke(*feld);
            return Gib(*feld);
        case 2:
        case 3:
            was_ += "switch " + Name(eines.get());
            return eines->SetIsEnabled(!eines->IsEnabled());
        case 4:
            was_ += "hide or show " + Name(eines.get());
            return eines->SetVisibility(eines->Visibility() == Visibility::Visible ? Visibility::Collapsed
                                                                                   : Visibility::Visible);
        case 5: {
            const Ref<ContentDialog> dialog = los_.Eines(dialoge_);
            was_ += dialog->IstOffen() ? "close dialog" : "open dialog";
            // Closing needs no word to the model, as Erwarteter drops layers that are gone.
            if (dialog->IstOffen())
                return dialog->Schliesse();
            (void)dialog->ZeigeAsync(hier && los_.Einmal(2) ? *hier : *geteilt_);
            return Geoeffnet(*dialog);
        }
        case 6:
            was_ += flyout_->IsOpen() ? "close flyout" : "open flyout";
            if (flyout_->IsOpen() || !hier)
                return flyout_->Schliesse();
            flyout_->ZeigeAn(*hier);
            return Geoeffnet(*flyout_->Content());
        case 7:
            was_ += "pane";
            if (!geteilt_->IsPaneOpen() && !KannTippen(*felder_[4]))
                return; // it would wait for the first one in there
            geteilt_->SetIsPaneOpen(!geteilt_->IsPaneOpen());
            return Geoeffnet(*Seitenleiste());
        default:
            was_ += "palette, menu, and out";
            // Gib isn't called here: after the escapes the keyboard should be back where it was.
            // Five presses at most keep the loop finite if something doesn't let go.
            if (!IstVerdeckt(*palette_))
                palette_->SetIsOpen(true);
            fenster_->Taste(Key::LeftAlt);
            for (int i = 0; i < 5 && (palette_->IsOpen() || Als<MenuItem>(fenster_.Fokus())); i++)
                fenster_->Taste(Key::Escape);
        }
    }
    /// The first one in there has it, if there is one.
    void Geoeffnet(const UIElement& was) {
        fenster_->Bilder();
        // Takes the window's word for who comes first; only what follows is checked against it. If
        // the focus lies outside, the model stays as it was.
        if (UIElement* fokus = fenster_.Fokus(); was.Enthaelt(fokus))
            Gib(*fokus);
    }

    void Schreibe() {
        UIElement* soll = Erwarteter();
        fenster_->Tippe(u"x");
        // Names alone don't tell the three dialogs apart, whose fields are called the same; the
        // loop below compares the elements themselves.
        EXPECT_EQ(Name(fenster_.Fokus()), Name(soll)) << was_;
        for (const auto& feld : felder_) {
            EXPECT_EQ(feld->Text(), feld.get() == soll ? u"x" : u"") << was_ << ": " << Name(feld.get());
            feld->SetText(u"");
        }
    }
    static std::string Name(UIElement* e) {
        return e ? NachUtf8(e->GetType().Name()) + " " + NachUtf8(e->Automation().Name()) : "nobody";
    }

    struct Gabe {
        const Visual* Ebene;
        UIElement* An;
    };
    Los los_;
    std::string was_;
    std::vector<Ref<TextBox>> felder_;
    std::vector<Ref<UIElement>> schaltbare_;
    const Ref<SplitView> geteilt_ = Neu<SplitView>();
    const Ref<CommandPalette> palette_ = Neu<CommandPalette>();
    const std::array<Ref<ContentDialog>, 3> dialoge_{Neu<ContentDialog>(), Neu<ContentDialog>(),
                                                     Neu<ContentDialog>()};
    const Ref<Flyout> flyout_ = Neu<Flyout>();
    Hosts::Probefenster fenster_{geteilt_, 600, 500};
    std::vector<Gabe> gegeben_; // in the window and in what is open over it, the last one at the end
};

TEST(Affe, SchreibtWoErWar) {
    // Each seed gets a new Schreiber, and with it a new window.
    Spielplan(1'500).Spiele([](uint32_t samen, int) { Schreiber(samen).Spiele(Spielplan::Schritte); });
}

} // namespace
} // namespace Tervan::Affen
