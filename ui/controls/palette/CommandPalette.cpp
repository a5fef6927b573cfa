/*
 * Lets the user find a command by typing and run it with a key or the pointer. Opening puts a card
 * with a field and a list on the window's overlay layer; each change of the text runs Filtere,
 * which scores the entries, sorts them and hands the best to the list. gewaehlt_ is an index into
 * treffer_ that keys and pointer share, while the focus stays in the field. FuehreAus closes the
 * palette, remembers the entry for later ranking and then runs it.
 */
#include "ui/controls/palette/CommandPalette.h"

#include "ui/controls/listen/ItemsControl.h"
#include "ui/controls/listen/VirtualizingStackPanel.h"
#include "ui/controls/menues/MenuBase.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/controls/ueberlagerung/Flyout.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/stil/Style.h"
#include "ui/layout/DockPanel.h"
#include "ui/text/Inline.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;

namespace {

/// Owners may make their entries anew each time.
bool IstDerselbe(const CommandPaletteItem& a, const CommandPaletteItem& b) {
    // Two different objects count as one entry only if both have tags and these are equal; without
    // a tag an entry equals only itself.
    return &a == &b || (a.Tag() && b.Tag() && Gleich(a.Tag(), b.Tag()));
}

} // namespace

// The entries -----------------------------------------------------------------------------

void CommandPaletteItem::SetTitle(std::u16string titel) {
    titel_ = std::move(titel);
    Benenne();
}

void CommandPaletteItem::SetGroup(std::u16string gruppe) {
    gruppe_ = std::move(gruppe);
    Benenne();
}

void CommandPaletteItem::Benenne() {
    // Group "File" and title "Open" give "File: Open". The search text is built from the same
    // string, so that the positions it finds fit what the row shows.
    anzeige_ = gruppe_.empty() ? titel_ : gruppe_ + u": " + titel_;
    gesucht_ = Suchtext(anzeige_);
}

bool CommandPaletteItem::KannAusfuehren() const {
    // A command takes precedence over a menu item; an entry with neither can't run.
    return befehl_ ? befehl_->CanExecute(parameter_.get()) : menuepunkt_ && menuepunkt_->IsEnabled();
}

bool CommandPaletteItem::Ausfuehren() const {
    // Asked again here, because the state may have changed since the search that listed the entry.
    if (!KannAusfuehren())
        return false;
    if (befehl_)
        befehl_->Execute(parameter_.get());
    else
        menuepunkt_->Betaetige(false);
    return true;
}

// What the window shows -------------------------------------------------------------------

namespace {

const Ref<Style>& Blass() {
    static const auto stil =
        Stil<TextBlock>({{TextElement::ForegroundProperty, Themes::Farben::TextSekundaer}});
    return stil;
}

} // namespace

/// The rows of what was found. Only those in sight exist.
class CommandPalette::Liste final : public ItemsControl {
    TERVAN_KLASSE(Liste, ItemsControl, u"Tervan.UI.Controls")

public:
    // The palette holds the card and the card this list, so a strong reference back would keep all
    // three alive.
    explicit Liste(CommandPalette& palette) : palette_(&palette) {}

    /// Shows which row is selected.
    void Faerbe() {
        const Ref<CommandPalette> palette = palette_.Hole();
        if (!palette)
            return;
        const auto hervor = palette->TryFindResource(Themes::Farben::ZeileUeber).value_or(nullptr);
        FuerContainer([&](UIElement& zeile) {
            const bool gewaehlt = IndexVon(zeile) == palette->gewaehlt_;
            static_cast<Border&>(zeile).SetBackground(gewaehlt ? hervor : Themes::Durchsichtig);
            zeile.Automation().SetZustand(gewaehlt ? Automation::AutomationZustand::Ausgewaehlt
                                                   : Automation::AutomationZustand::Keiner);
        });
    }

protected:
    void Aufbau() override {
        ItemsControl::Aufbau();
        SetFocusable(false);
        SetItemsPanel(Neu<ItemsPanelTemplate>([] { return Neu<VirtualizingStackPanel>(); }));
        Automation().SetRolle(Automation::AutomationRolle::Liste);
    }
    ControlTemplate* StandardVorlage() const override {
        static const auto vorlage = ControlTemplate::Fuer<Liste>([](Liste&, VorlagenKontext& kontext) {
            auto roller = kontext.Teil(u"PART_ScrollViewer", Neu<Layout::ScrollViewer>());
            roller->SetMaxHeight(360);
            roller->SetHorizontalScrollBarVisibility(Layout::ScrollBarVisibility::Disabled);
            roller->SetVerticalScrollBarVisibility(Layout::ScrollBarVisibility::Auto);
            roller->SetContent(ElementPanel(kontext));
            return roller;
        });
        return vorlage.get();
    }
    Size ArrangeOverride(Size endgueltig) override {
        Faerbe(); // rows may have come into sight
        return ItemsControl::ArrangeOverride(endgueltig);
    }

    // Each hit gets a Border of its own as its row, which the casts to Border in this class rely
    // on.
    bool IsItemItsOwnContainerOverride(Objekt*) const override { return false; }
    Ref<UIElement> GetContainerForItemOverride() override {
        auto zeile = Neu<Border>();
        zeile->SetPadding({8, 4, 16, 4});
        zeile->SetCornerRadius({4, 4, 4, 4});
        zeile->Automation().SetRolle(Automation::AutomationRolle::Listeneintrag);
        zeile->Automation().SetAktionen(Automation::AutomationAktionen::Ausloesen);
        // The handler is stored in the row itself, so it holds the row and the list only weakly.
        // Both are held firmly during the call, since running an entry closes the palette.
        zeile->Automation().Aktionshandler = [liste = Schwach<Liste>(this),
                                              z = Schwach<UIElement>(zeile.get())](auto) {
            const Ref<Liste> halt = liste.Hole();
            if (const Ref<UIElement> ziel = z.Hole(); halt && ziel)
                halt->FuehreAus(*ziel);
        };
        zeile->AddHandler(PointerPressedEvent, {this, &Liste::Gedrueckt});
        zeile->AddHandler(PointerMovedEvent, {this, &Liste::Ueberfahren});
        return zeile;
    }
    void PrepareContainerForItemOverride(UIElement& container, Objekt* item) override {
        const auto& treffer = static_cast<const Fund&>(*item);
        const CommandPaletteItem& eintrag = *treffer.Eintrag;
        auto titel = Neu<TextBlock>();
        titel->SetTextTrimming(TextTrimming::CharacterEllipsis);
        Hebe(*titel, eintrag.Anzeige(), treffer.Stellen);
        auto panel = Neu<Layout::DockPanel>();
        panel->Automation().SetVerborgen(true); // the row says all that itself
        // The shortcut is docked before the title is added, so a long title is cut off and the
        // shortcut stays readable.
        if (!eintrag.Shortcut().empty()) {
            auto tasten = Neu<TextBlock>();
            tasten->SetText(eintrag.Shortcut());
            tasten->SetMargin({12, 0, 0, 0});
            tasten->SetStyle(Blass());
            Layout::DockPanel::SetDock(*tasten, Layout::Dock::Right);
            panel->FuegeHinzu(tasten);
        }
        panel->FuegeHinzu(titel);
        static_cast<Border&>(container).SetChild(panel);
        container.Automation().SetName(eintrag.Anzeige());
        container.Automation().SetHelpText(eintrag.Shortcut());
    }
    void ClearContainerForItemOverride(UIElement& container, Objekt*) override {
        static_cast<Border&>(container).SetChild(nullptr);
    }

private:
    /// Shows the letters that were found in bold.
    static void Hebe(TextBlock& block, const std::u16string& text, const std::vector<int32_t>& stellen) {
        // Text before ort has already been added, and bis cuts the next piece and moves ort on.
        // For "File: Open" with the positions 0, 6 and 7 the pieces are bold "F", plain "ile: ",
        // bold "Op" and plain "en"; neighbouring positions share one bold piece. The positions
        // must rise without repeats, because the loop advances only when a position equals ende.
        size_t ort = 0;
        auto bis = [&](size_t ende) {
            auto stueck = Neu<Run>();
            stueck->SetText(text.substr(ort, ende - ort));
            ort = ende;
            return stueck;
        };
        for (size_t i = 0; i < stellen.size();) {
            if (ort < size_t(stellen[i]))
                block.Inlines().Add(bis(stellen[i]));
            size_t ende = ort;
            while (i < stellen.size() && size_t(stellen[i]) == ende)
                i++, ende++;
            auto fett = Neu<Bold>();
            fett->Inlines.Add(bis(ende));
            block.Inlines().Add(fett);
        }
        if (ort < text.size())
            block.Inlines().Add(bis(text.size()));
    }

    int32_t IndexVon(const UIElement& zeile) const {
        // Asked at the time of the event rather than kept in the row, because the index of a row
        // changes with the hits.
        return ItemContainerGenerator.IndexFromContainer(zeile);
    }
    void FuehreAus(const UIElement& zeile) {
        if (const Ref<CommandPalette> palette = palette_.Hole())
            palette->FuehreAus(IndexVon(zeile));
    }
    void Gedrueckt(UIElement& zeile, Eingabe::PointerEventArgs& e) {
        e.Handled = true;
        FuehreAus(zeile);
    }
    void Ueberfahren(UIElement& zeile, Eingabe::PointerEventArgs&) {
        if (const Ref<CommandPalette> palette = palette_.Hole())
            palette->SetSelectedIndex(IndexVon(zeile));
    }

    const Schwach<CommandPalette> palette_;
};

/// The card with the field and the list.
class CommandPalette::Karte final : public Border {
    TERVAN_KLASSE(Karte, Border, u"Tervan.UI.Controls")

public:
    explicit Karte(CommandPalette& palette) : Zeilen(Neu<Liste>(palette)) {}

    const Ref<TextBox> Feld = Neu<TextBox>();
    const Ref<Liste> Zeilen;

    void Aktualisiere(const CommandPalette& palette) {
        // Runs at each opening, so a card that is reused takes on the present look and texts.
        Flyout::GestalteFlaeche(*this, palette);
        SetBorderThickness({1, 1, 1, 1});
        Feld->SetPlaceholderText(Standardtexte::Text(Standardtext::BefehlEingeben));
        Feld->Automation().SetName(Feld->PlaceholderText());
        Automation().SetName(Standardtexte::Text(Standardtext::Befehlspalette));
        leer_->SetText(Standardtexte::Text(Standardtext::KeineTreffer));
    }
    void Zeige(const std::vector<Ref<Fund>>& treffer) {
        auto liste = Neu<ObservableCollection>();
        for (const auto& t : treffer)
            liste->Add(Ref<Objekt>(t));
        Zeilen->SetItemsSource(liste);
        leer_->SetVisibility(treffer.empty() ? UI::Visibility::Visible : UI::Visibility::Collapsed);
    }

protected:
    void Aufbau() override {
        Border::Aufbau();
        SetWidth(560);
        SetPadding({6, 6, 6, 6});
        Automation().SetRolle(Automation::AutomationRolle::Dialog);
        Feld->SetMargin({0, 0, 0, 6});
        leer_->SetMargin({8, 6, 8, 6});
        leer_->SetStyle(Blass());
        auto panel = Neu<Layout::DockPanel>();
        for (const Ref<UIElement>& oben : {Ref<UIElement>(Feld), Ref<UIElement>(leer_)}) {
            Layout::DockPanel::SetDock(*oben, Layout::Dock::Top);
            panel->FuegeHinzu(oben);
        }
        panel->FuegeHinzu(Zeilen);
        SetChild(panel);
    }

private:
    const Ref<TextBlock> leer_ = Neu<TextBlock>();
};

/// Carries the card on the layer of the window, near its upper edge.
class CommandPalette::Eintrag final : public OverlayEintrag {
    TERVAN_KLASSE(Eintrag, OverlayEintrag, u"Tervan.UI.Controls")

public:
    explicit Eintrag(CommandPalette& palette) : OverlayEintrag(palette) { SetSchliesstAusserhalb(true); }

protected:
    Size MeasureOverride(Size verfuegbar) override {
        // The cast relies on Oeffne putting nothing but the card into this entry. The limit lets
        // the card shrink in a window narrower than its 560.
        static_cast<Karte&>(*Child()).SetMaxWidth(verfuegbar.Width);
        return OverlayEintrag::MeasureOverride({verfuegbar.Width, verfuegbar.Height - Oben(verfuegbar)});
    }
    Point Platziere(Size ebene, Size& karte) override {
        return {(ebene.Width - karte.Width) * 0.5, Oben(ebene)};
    }
    void OnSchliessenVerlangt() override { SchliessePalette(); }
    void OnBesitzerVerloren() override { SchliessePalette(); }

private:
    // A height of 900 gives 48, one of 300 gives 30. Measuring subtracts the same distance that
    // placing adds, so the card isn't offered room beyond the lower edge.
    static double Oben(Size ebene) { return std::min(48.0, ebene.Height / 10); }
    void SchliessePalette() {
        if (auto* palette = Als<CommandPalette>(Besitzer()))
            palette->Schliesse();
    }
};

// Opening and closing ---------------------------------------------------------------------------

TERVAN_DEFINIERE(CommandPalette, IsOpenProperty, .Changed = &CommandPalette::IsOpenGeaendert);

void CommandPalette::RichteKlasseEin() { FocusableProperty.OverrideMetadata(Klasse(), false); }

void CommandPalette::Aufbau() {
    Control::Aufbau();
    eintraege_->CollectionChanged += {this, &CommandPalette::EintraegeGeaendert};
}

void CommandPalette::IsOpenGeaendert(bool, bool neu) { neu ? Oeffne() : Schliesse(); }

void CommandPalette::Oeffne() {
    // Without a layer the property goes back to false. That calls Schliesse, which returns at once
    // because offen_ is null.
    OverlayEbene* ebene = OverlayEbene::FuerNeues(*this);
    if (!ebene)
        return SetIsOpen(false);
    if (offen_)
        return;
    MenuBase::SchliesseOffene(*Fensterwurzel::Von(*this));
    // The card is made once and kept. Its handlers hold the palette weakly, as the palette owns
    // the card.
    if (!karte_) {
        karte_ = Neu<Karte>(*this);
        karte_->AddHandler(TextBoxBase::TextChangedEvent,
                           [ich = Schwach<CommandPalette>(this)](UIElement&, RoutedEventArgs&) {
                               if (const auto halt = ich.Hole(); halt && halt->offen_)
                                   halt->Filtere();
                           });
        karte_->AddHandler(PreviewKeyDownEvent,
                           [ich = Schwach<CommandPalette>(this)](UIElement&, Eingabe::KeyEventArgs& e) {
                               if (const auto halt = ich.Hole())
                                   halt->BeiTaste(e);
                           });
    }
    karte_->Aktualisiere(*this);
    // The text is emptied while offen_ is still null, so the change handler doesn't search;
    // Filtere runs once below, when the entry is open.
    karte_->Feld->SetText(u"");
    offen_ = Neu<Eintrag>(*this);
    offen_->SetChild(karte_);
    try {
        ebene->Oeffne(offen_);
    } catch (...) {
        // The card is taken out so that the next opening can use it again, and offen_ is null
        // before the property changes, which keeps Schliesse from doing anything.
        std::exchange(offen_, nullptr)->SetChild(nullptr);
        SetIsOpen(false);
        throw;
    }
    Filtere();
    karte_->Feld->Focus();
}

void CommandPalette::Schliesse() {
    // Taking offen_ out first makes nested calls harmless: SetIsOpen(false) below leads back here
    // and finds nothing left to close.
    const Ref<OverlayEintrag> eintrag = std::exchange(offen_, nullptr);
    if (!eintrag)
        return;
    SignalArgs::Bereich bereich;
    if (auto* ebene = Als<OverlayEbene>(eintrag->VisualParent()))
        ebene->Schliesse(*eintrag);
    eintrag->SetChild(nullptr);
    SetIsOpen(false);
}

Size CommandPalette::MeasureOverride(Size) {
    // The palette takes no room itself; its measuring only serves to make up for a postponed
    // search before the next frame.
    FiltereWennNoetig();
    return {};
}

// Searching -------------------------------------------------------------------------------------

/// Programs fill the list entry by entry: it is searched once, when the next frame or key needs that.
void CommandPalette::EintraegeGeaendert(IEnumerable&, const NotifyCollectionChangedEventArgs&) {
    veraltet_ = true;
    if (offen_)
        InvalidateMeasure();
}

void CommandPalette::FiltereWennNoetig() {
    if (veraltet_ && offen_)
        Filtere();
}

void CommandPalette::Filtere() {
    constexpr size_t hoechstens = 200;
    veraltet_ = false;
    const std::u16string muster = Suchtext::Muster(karte_->Feld->Text());

    struct Wertung {
        int Punkte;
        size_t Rang; // among those that ran last
        int32_t Index;
        // Higher scores come first, hence the minus sign; then entries run more recently, then the
        // order of the list. Scores 5, 7 and 7 with ranks 0, 3 and 1 are sorted as the third, the
        // second and the first. The index settles every tie, which partial_sort alone would leave
        // open.
        bool operator<(const Wertung& b) const {
            return std::tuple(-Punkte, Rang, Index) < std::tuple(-b.Punkte, b.Rang, b.Index);
        }
    };
    std::vector<Wertung> funde;
    std::vector<int32_t> stellen;
    for (int32_t i = 0; i < eintraege_->Count(); i++) {
        const auto eintrag = Als<CommandPaletteItem>(eintraege_->Item(i));
        // Anything that isn't a CommandPaletteItem scores -1 and is skipped before eintrag is
        // used.
        const int punkte = eintrag ? eintrag->Gesucht().Bewerte(muster, stellen) : -1;
        if (punkte < 0 || !eintrag->KannAusfuehren())
            continue;
        // The most recent entry has rank 0. One that isn't remembered gets the size of zuletzt_
        // and so comes after all that are.
        const size_t rang =
            std::ranges::find_if(zuletzt_, [&](const auto& z) { return IstDerselbe(*z, *eintrag); }) -
            zuletzt_.begin();
        funde.push_back({punkte, rang, i});
    }
    const size_t anzahl = std::min(funde.size(), hoechstens);
    std::partial_sort(funde.begin(), funde.begin() + anzahl, funde.end());

    treffer_.clear();
    for (size_t i = 0; i < anzahl; i++) {
        auto treffer = Neu<Fund>();
        treffer->Eintrag = Als<CommandPaletteItem>(eintraege_->Item(funde[i].Index));
        // Scored a second time to get the positions for the bold letters, which only the hits that
        // are shown need.
        treffer->Eintrag->Gesucht().Bewerte(muster, treffer->Stellen);
        treffer_.push_back(treffer);
    }
    gewaehlt_ = treffer_.empty() ? -1 : 0;
    karte_->Zeige(treffer_);
    karte_->Zeilen->BringIndexIntoView(gewaehlt_);
    SageGewaehltenAn();
}

/// The focus stays in the field, so assistive programs don't see what the keys choose.
void CommandPalette::SageGewaehltenAn() {
    const Ref<CommandPaletteItem> eintrag = gewaehlt_ < 0 ? nullptr : treffer_[size_t(gewaehlt_)]->Eintrag;
    // Only a different entry is announced, so a new search that leaves the same one on top stays
    // silent.
    if (std::exchange(angesagt_, eintrag) != eintrag)
        karte_->Feld->Automation().Melde(eintrag ? eintrag->Anzeige()
                                                 : Standardtexte::Text(Standardtext::KeineTreffer),
                                         Automation::AutomationLiveSetting::Polite);
}

void CommandPalette::SetSelectedIndex(int32_t index) {
    // With three hits 5 becomes 2 and -4 becomes 0; without hits the index is -1.
    index = treffer_.empty() ? -1 : Begrenze(index, 0, int32_t(treffer_.size()) - 1);
    if (std::exchange(gewaehlt_, index) == index || !karte_)
        return;
    karte_->Zeilen->Faerbe();
    karte_->Zeilen->BringIndexIntoView(index);
    SageGewaehltenAn();
}

void CommandPalette::BeiTaste(Eingabe::KeyEventArgs& e) {
    constexpr int32_t seite = 12;
    if (e.Handled)
        return;
    // A key must act on the present entries, so a postponed search is made up for first.
    FiltereWennNoetig();
    // After a move SetSelectedIndex has already announced the entry, and the second call stays
    // silent. At the end of the list it returns early, and the second call speaks.
    const auto gehe = [this](int32_t weit) {
        angesagt_ = nullptr; // at the end of the list, too, a key says where it is
        SetSelectedIndex(gewaehlt_ + weit);
        SageGewaehltenAn();
    };
    switch (e.Key) {
    case Key::Enter:
        FuehreAus(gewaehlt_);
        break;
    case Key::Up:
        gehe(-1);
        break;
    case Key::Down:
        gehe(1);
        break;
    case Key::PageUp:
        gehe(-seite);
        break;
    case Key::PageDown:
        gehe(seite);
        break;
    default:
        // Other keys stay unhandled, so that the field receives them as text.
        return;
    }
    e.Handled = true;
}

bool CommandPalette::FuehreAus(int32_t index) {
    constexpr size_t gemerkte = 20;
    if (index < 0 || size_t(index) >= treffer_.size())
        return false;
    // Held here because closing or the command itself may lead to a new search that replaces
    // treffer_. The palette closes first, so the command runs without it in the way.
    const Ref<CommandPaletteItem> eintrag = treffer_[index]->Eintrag;
    Schliesse();
    // Removing the equal entry before inserting keeps the list free of repeats. It grows by at
    // most one, so a single pop_back keeps it at 20.
    std::erase_if(zuletzt_, [&](const auto& z) { return IstDerselbe(*z, *eintrag); });
    zuletzt_.insert(zuletzt_.begin(), eintrag);
    if (zuletzt_.size() > gemerkte)
        zuletzt_.pop_back();
    // ItemInvoked is raised only for an entry that really ran, and after it.
    if (!eintrag->Ausfuehren())
        return false;
    ItemInvoked(*this, *eintrag);
    return true;
}

} // namespace Tervan::UI::Controls
