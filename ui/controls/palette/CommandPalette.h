#pragma once

#include "ui/controls/menues/MenuItem.h"
#include "ui/controls/palette/Suchtext.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/core/eingabe/Befehl.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI {
class OverlayEintrag;
}

namespace Tervan::UI::Controls {

/// A command in the palette.
class CommandPaletteItem : public Objekt {
    TERVAN_KLASSE(CommandPaletteItem, Objekt, u"Tervan.UI.Controls")

public:
    const std::u16string& Title() const { return titel_; }
    void SetTitle(std::u16string titel);
    /// Stands before the title.
    const std::u16string& Group() const { return gruppe_; }
    void SetGroup(std::u16string gruppe);
    /// The keys that do the same. Only shown.
    const std::u16string& Shortcut() const { return tasten_; }
    void SetShortcut(std::u16string tasten) { tasten_ = std::move(tasten); }

    const Ref<Befehle::ICommand>& Command() const { return befehl_; }
    void SetCommand(Ref<Befehle::ICommand> befehl) { befehl_ = std::move(befehl); }
    const Ref<Objekt>& CommandParameter() const { return parameter_; }
    void SetCommandParameter(Ref<Objekt> parameter) { parameter_ = std::move(parameter); }
    /// Clicked where there is no command.
    const Ref<MenuItem>& SourceMenuItem() const { return menuepunkt_; }
    void SetSourceMenuItem(Ref<MenuItem> menuepunkt) { menuepunkt_ = std::move(menuepunkt); }
    /// For whoever fills the palette.
    const Ref<Objekt>& Tag() const { return notiz_; }
    void SetTag(Ref<Objekt> notiz) { notiz_ = std::move(notiz); }

    /// What is shown and searched.
    const std::u16string& Anzeige() const { return anzeige_; }
    const Suchtext& Gesucht() const { return gesucht_; }
    std::u16string ToString() const override { return anzeige_; }

    bool KannAusfuehren() const;
    /// False when it can't.
    bool Ausfuehren() const;

private:
    void Benenne();
    std::u16string titel_, gruppe_, anzeige_, tasten_;
    Ref<Befehle::ICommand> befehl_;
    Ref<Objekt> parameter_, notiz_;
    Ref<MenuItem> menuepunkt_;
    Suchtext gesucht_;
};

/// Finds a command by a few letters and runs it. Takes no room where it stands;
/// open, it lies over the window:
///
///     palette->Items().Add(eintrag);
///     palette->SetIsOpen(true);
class CommandPalette : public Control {
    TERVAN_KLASSE(CommandPalette, Control, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(ItemInvoked)

public:
    /// Takes back true outside of a window.
    TERVAN_EIGENSCHAFT(bool, IsOpen)
    /// Of CommandPaletteItem.
    ObservableCollection& Items() const { return *eintraege_; }
    /// In the list of what was found; -1 when that is empty.
    int32_t SelectedIndex() const { return gewaehlt_; }
    void SetSelectedIndex(int32_t index);
    /// Raised when an entry has run.
    Ereignis<CommandPalette&, CommandPaletteItem&> ItemInvoked;

    /// An entry that was found, with the places of the letters.
    struct Fund : Objekt {
        Ref<CommandPaletteItem> Eintrag;
        std::vector<int32_t> Stellen;
    };
    const std::vector<Ref<Fund>>& AlleTreffer() const { return treffer_; }

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;

private:
    class Karte;
    class Liste;
    class Eintrag;
    static void RichteKlasseEin();

    void IsOpenGeaendert(bool alt, bool neu);
    void Oeffne();
    void Schliesse();
    void EintraegeGeaendert(IEnumerable&, const NotifyCollectionChangedEventArgs&);
    void Filtere();
    void FiltereWennNoetig();
    void SageGewaehltenAn();
    bool FuehreAus(int32_t index);
    void BeiTaste(Eingabe::KeyEventArgs& e);

    const Ref<ObservableCollection> eintraege_ = Neu<ObservableCollection>();
    std::vector<Ref<CommandPaletteItem>> zuletzt_; // that ran, the latest first
    std::vector<Ref<Fund>> treffer_;
    Ref<CommandPaletteItem> angesagt_; // to assistive programs
    int32_t gewaehlt_ = -1;
    bool veraltet_ = false; // the entries have changed since they were searched
    Ref<Karte> karte_;      // since it was first opened
    Ref<OverlayEintrag> offen_;
};

} // namespace Tervan::UI::Controls
