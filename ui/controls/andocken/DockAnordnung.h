#pragma once

#include "ui/layout/DockPanel.h"
#include "ui/layout/GridLength.h"

namespace Tervan::UI::Controls {

/// What a saved layout says, checked and repaired, before anything is built. Contents stand here by their
/// ids.
struct DockAnordnung {
    /// The text is no layout.
    class Fehler : public FormatException {
    public:
        using FormatException::FormatException;
    };

    struct Belegung {
        std::vector<std::u16string> Inhalte;
        std::u16string Gewaehlt;
    };
    struct Knoten {
        std::optional<Layout::GridLength> Laenge;
        std::optional<double> Min;
        std::optional<Layout::Orientation> Richtung; // of a split panel; nothing for a group
        std::vector<Knoten> Kinder;
        bool Dokument = false;
        DockAnordnung::Belegung Belegung;
    };
    struct Versteck {
        Layout::Dock Seite = Layout::Dock::Left;
        int32_t Gruppe = -1; // its number among those of the tree, parents first
        double Groesse = 0;  // 0: the default
        DockAnordnung::Belegung Belegung;
    };
    struct Fenster {
        std::optional<Rect> Lage;
        bool Dokument = false;
        DockAnordnung::Belegung Belegung;
    };
    struct Platz {
        std::u16string Id;
        int32_t Gruppe = -1;
    };

    std::optional<Knoten> Wurzel;
    std::vector<Versteck> Verstecke;
    std::vector<Fenster> SchwebendeFenster;
    std::vector<Platz> Geschlossene;
    std::optional<std::u16string> Aktiver;

    /// Reads JSON. What was repaired is told in `meldungen`.
    static DockAnordnung Lies(std::string_view json, std::vector<std::u16string>& meldungen);
    /// All ids, in the order in which their places are filled.
    std::vector<std::u16string> Ids() const;

    static constexpr std::u16string_view Format = u"Tervan.Andocken";
    static constexpr int32_t Version = 1;
    static constexpr std::u16string_view Seitennamen[] = {u"left", u"top", u"right", u"bottom"};
};

} // namespace Tervan::UI::Controls
