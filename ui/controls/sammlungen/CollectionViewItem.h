#pragma once

#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

class CollectionView;

/// The head or the foot of a group, as an entry among its items.
class Gruppenteil final : public Objekt {
    TERVAN_KLASSE(Gruppenteil, Objekt, u"Tervan.UI.Controls")

public:
    Gruppenteil(Ref<Objekt> gruppe, bool kopf) : Gruppe(std::move(gruppe)), Kopf(kopf) {}
    const Ref<Objekt> Gruppe;
    const bool Kopf;

    bool Equals(const Objekt& anderes) const override;
    size_t GetHashCode() const override;
    std::u16string ToString() const override;
};

/// A row of a collection view.
class CollectionViewItem : public ContentControl {
    TERVAN_KLASSE(CollectionViewItem, ContentControl, u"Tervan.UI.Controls")

public:
    explicit CollectionViewItem(CollectionView& besitzer) : besitzer_(&besitzer) {}
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsSelected)
    /// The keys have led there.
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsCurrent)
    CollectionView* Besitzer() const { return besitzer_.Hole().get(); }

protected:
    void Aufbau() override;
    /// The gaps between rows belong to them.
    bool HitTestCore(Point lokal) override { return FrameworkElement::HitTestCore(lokal); }
    ControlTemplate* StandardVorlage() const override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class CollectionView;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void Zeige();
    void GewaehltGeaendert();
    void BeimDruck(Eingabe::PointerEventArgs& e);

    const Schwach<CollectionView> besitzer_;
};

} // namespace Tervan::UI::Controls
