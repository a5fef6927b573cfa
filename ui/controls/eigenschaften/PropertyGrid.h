#pragma once

#include "ui/controls/eigenschaften/PropertySource.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

class ListBox;
class ListBoxItem;
class PropertyGridCategory;
class PropertyGridItem;
class ZiehArgs;

/// Shows the properties of an object in two columns, and lets the user change them:
///
///     raster->SetSelectedObject(knopf);
///
/// The rows stay where they are while the object changes, or is replaced by one of the same kind.
class PropertyGrid : public Control {
    TERVAN_KLASSE(PropertyGrid, Control, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(PropertyValueChanged)
    TERVAN_ABLAGE(u"Height=\"300\"")

public:
    /// A framework object, or a PropertySource that says itself what there is.
    TERVAN_EIGENSCHAFT(Ref<Objekt>, SelectedObject)
    /// Otherwise the properties stand in the order of their names.
    TERVAN_EIGENSCHAFT(bool, IsCategorized)
    /// The user has changed a value, and the object has taken it.
    Ereignis<PropertyGrid&, const PropertyItem&> PropertyValueChanged;
    /// Hands over what is being typed, as Enter does. Ends when the object has taken or refused all values.
    Aufgabe<> UebernimmAsync();

protected:
    void Aufbau() override;
    void OnApplyTemplate() override;
    Size MeasureOverride(Size verfuegbar) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class PropertyGridCategory;
    friend class PropertyGridItem;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();

    void ObjektGeaendert();
    void QuelleGeaendert();
    void OrdnungGeaendert();
    void BeimKlick(RoutedEventArgs& e);
    void BeginneZug(ZiehArgs& e);
    void Ziehe(ZiehArgs& e);

    void LiesZeilen();
    void OrdneZeilen();
    std::vector<Ref<ListBoxItem>> Sichtbare();
    PropertyGridCategory& Kategorie(const std::u16string& titel);

    Ref<PropertySource> quelle_;
    std::vector<Ref<PropertyGridItem>> zeilen_;         // all of them, in the order of the source
    std::vector<Ref<PropertyGridCategory>> kategorien_; // all that there ever were: they remember their state
    bool liesNeu_ = false, ordneNeu_ = false;           // with the next measure
    double zugbreite_ = 0;
};

} // namespace Tervan::UI::Controls
