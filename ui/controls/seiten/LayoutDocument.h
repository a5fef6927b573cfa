#pragma once

#include "global/szenen/Seitenszene.h"

namespace Tervan::UI::Controls {

/// Drawings to look at and to print: SVG files, one on each page.
class LayoutDocument final : public Objekt {
    TERVAN_KLASSE(LayoutDocument, Objekt, u"Tervan.UI.Controls")

public:
    LayoutDocument(std::u16string titel, std::vector<Bytes> zeichnungen)
        : titel_(std::move(titel)), zeichnungen_(std::move(zeichnungen)) {}

    const std::u16string& Titel() const { return titel_; }
    /// Each drawing has the size that it wants, or the one that the paper leaves, and lies in the middle.
    std::vector<Ref<Global::Szenen::Seitenszene>>
    Seiten(Global::Szenen::PageSize papier = Global::Szenen::PageSize::A4) const;

private:
    std::u16string titel_;
    std::vector<Bytes> zeichnungen_;
};

} // namespace Tervan::UI::Controls
