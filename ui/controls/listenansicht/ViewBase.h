#pragma once

#include "ui/core/TervanObject.h"
#include "ui/core/TervanProperty.h"
#include "ui/media/Rect.h"

namespace Tervan::UI::Controls {

class ListView;

/// How a list view shows its items. One view belongs to one list at a time.
class ViewBase : public TervanObject {
    TERVAN_KLASSE(ViewBase, TervanObject, u"Tervan.UI.Controls")

public:
    ListView* Besitzer() const;
    /// Null gives the view free. Fails while another list has it.
    void SetzeBesitzer(ListView* liste);
    /// Fails while another list has it.
    void PruefeBesitzer(const ListView& liste) const;
    /// The size of a cell, for views that put the items beside each other.
    virtual std::optional<Media::Size> Zelle() const { return std::nullopt; }

protected:
    /// The list shows everything anew.
    void Geaendert();

private:
    Schwach<ListView> besitzer_;
};

/// Symbols with a word below them.
class IconView : public ViewBase {
    TERVAN_KLASSE(IconView, ViewBase, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(double, ItemWidth)
    TERVAN_EIGENSCHAFT(double, ItemHeight)
    std::optional<Media::Size> Zelle() const override { return Media::Size{ItemWidth(), ItemHeight()}; }
};

/// Tiles that say more about each item.
class TileView : public ViewBase {
    TERVAN_KLASSE(TileView, ViewBase, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(double, ItemWidth)
    TERVAN_EIGENSCHAFT(double, ItemHeight)
    std::optional<Media::Size> Zelle() const override { return Media::Size{ItemWidth(), ItemHeight()}; }
};

} // namespace Tervan::UI::Controls
