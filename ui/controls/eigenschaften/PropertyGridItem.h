#pragma once

#include "ui/controls/eigenschaften/PropertyGrid.h"
#include "ui/controls/listen/ListBox.h"
#include "ui/core/eingabe/IEntwurf.h"

namespace Tervan::UI::Controls {

class ColorView;
struct ColorChangedEventArgs;

/// The header above the properties of a category, which it shows and hides.
class PropertyGridCategory final : public ListBoxItem {
    TERVAN_KLASSE(PropertyGridCategory, ListBoxItem, u"Tervan.UI.Controls")

public:
    PropertyGridCategory(PropertyGrid& raster, std::u16string titel)
        : Titel(std::move(titel)), raster_(&raster) {}

    const std::u16string Titel;
    TERVAN_EIGENSCHAFT(bool, IsExpanded)

protected:
    void Aufbau() override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void IsExpandedGeaendert();
    void BeimDruck(Eingabe::PointerEventArgs& e);
    void BeiTaste(Eingabe::KeyEventArgs& e);

    const Schwach<PropertyGrid> raster_;
};

/// A property with its value. While the row is selected, there is a field for the value.
class PropertyGridItem final : public ListBoxItem, public Eingabe::IEntwurf {
    TERVAN_KLASSE(PropertyGridItem, ListBoxItem, u"Tervan.UI.Controls")

public:
    PropertyGridItem(PropertyGrid& raster, const PropertyItem& eintrag);

    TERVAN_LESBARE_EIGENSCHAFT(PropertyItem, Eintrag)
    void Zeige(const PropertyItem& eintrag) { SetEintrag(eintrag); }
    /// Hands a value to the source of the properties; nothing takes back what was set. While the source is
    /// still busy with the one before, only the latest waits.
    void Uebernimm(std::optional<std::u16string> wert);
    /// Does so with what was typed, if that differs.
    void UebernimmText();
    /// Ends when the source has taken or refused the last value; nothing before there was one.
    const std::optional<Aufgabe<>>& Uebergabe() const { return uebergabe_; }

    enum class Art : uint8_t { Text, Schalter, Auswahl, Farbe };
    /// How the value is edited.
    Art WertArt() const;
    /// Its name without the class that stands above it as category.
    std::u16string Kurzname() const;
    /// The value as a colour to start from; white for everything else.
    Media::Color Farbe() const;
    /// For the template, when there is one.
    void VerbindeFarbwaehler();

protected:
    void Aufbau() override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;
    bool HatEntwurf() const override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    static Aufgabe<> Schreibe(Ref<PropertyGridItem> zeile);
    void ZeigeFehler(const std::optional<std::u16string>& fehler);
    void Verwirf();

    Control* Editor() const { return GetTemplateChild<Control>(u"PART_Editor"); }
    bool Bearbeite();
    void Schalte();

    void BeimLoslassen(Eingabe::PointerEventArgs& e);
    void BeiTaste(Eingabe::KeyEventArgs& e);
    void BeiText(Eingabe::TextInputEventArgs& e);
    void BeimKlick(RoutedEventArgs& e);
    void BeiAuswahl(SelectionChangedEventArgs& e);
    void BeiEingabe(RoutedEventArgs& e);
    void OhneFokus(RoutedEventArgs& e);
    void FarbeGewaehlt(ColorView& waehler, const ColorChangedEventArgs&);

    const Schwach<PropertyGrid> raster_;
    std::optional<std::optional<std::u16string>> naechster_; // value to be written
    bool schreibt_ = false;
    std::optional<Aufgabe<>> uebergabe_;
};

} // namespace Tervan::UI::Controls
