#pragma once

#include "ui/media/DrawingList.h"

namespace Tervan::UI::Dienste {

/// A size of paper, in millimetres.
struct Seitenformat {
    std::u16string Name;
    double Breite = 0, Hoehe = 0;
    TERVAN_VERBUND(Seitenformat, Name, Breite, Hoehe)

    /// Those that users choose from.
    static std::span<const Seitenformat> Alle();
    static const Seitenformat& A4() { return Alle()[0]; }
    static const Seitenformat& A5() { return Alle()[1]; }
    static const Seitenformat& A3() { return Alle()[2]; }
    static const Seitenformat& Letter() { return Alle()[3]; }
    static const Seitenformat& Legal() { return Alle()[4]; }

    /// In units of 1/96 inch, as pages are drawn.
    Media::Size Groesse() const { return {Breite / 25.4 * 96, Hoehe / 25.4 * 96}; }
    std::u16string ToString() const { return Name; }
};

/// What is to be printed: pages of one size, each with its drawing.
class Druckauftrag final : public Objekt {
    TERVAN_KLASSE(Druckauftrag, Objekt, u"Tervan.UI.Dienste")

public:
    /// The size is in units of 1/96 inch.
    Druckauftrag(std::u16string titel, Media::Size seitengroesse, std::vector<Ref<Media::DrawingList>> seiten)
        : titel_(std::move(titel)), seitengroesse_(seitengroesse), seiten_(std::move(seiten)) {}

    const std::u16string& Titel() const { return titel_; }
    Media::Size Seitengroesse() const { return seitengroesse_; }
    std::span<const Ref<Media::DrawingList>> Seiten() const { return seiten_; }

private:
    std::u16string titel_;
    Media::Size seitengroesse_;
    std::vector<Ref<Media::DrawingList>> seiten_;
};

} // namespace Tervan::UI::Dienste
