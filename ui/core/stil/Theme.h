#pragma once

#include "ui/core/stil/ResourceDictionary.h"

#include <mutex>

namespace Tervan::UI::Media {
class Brush;
}

namespace Tervan::UI {

class Style;

enum class Designsprache : uint8_t { Keine, Fluent };
TERVAN_AUFZAEHLUNG(Designsprache, Keine, Fluent)

/// The look of a whole window: a style for each class of elements, and resources
/// for brushes, sizes and fonts.
///
/// Whoever builds a theme freezes its resources at the end; then it never changes
/// and all threads share it. While it is built, no element may be made: each asks
/// for a theme itself.
class Theme final : public Objekt {
    TERVAN_KLASSE(Theme, Objekt, u"Tervan.UI")

public:
    explicit Theme(std::u16string name);
    std::u16string ToString() const override { return name_; }

    UI::Designsprache Designsprache = UI::Designsprache::Keine;
    bool Dunkel = false;

    const Ref<ResourceDictionary> Ressourcen = Neu<ResourceDictionary>();
    static constexpr RessourcenSchluessel<Ref<Media::Brush>> Textfarbe{u"Textfarbe"};
    static constexpr RessourcenSchluessel<Ref<Media::Brush>> TextfarbeAus{u"Fluent.TextAus"};
    static constexpr RessourcenSchluessel<std::u16string> Schriftfamilie{u"Schriftfamilie"};
    static constexpr RessourcenSchluessel<double> Schriftgroesse{u"Schriftgroesse"};
    /// The frame around what has the keyboard focus.
    static constexpr RessourcenSchluessel<Ref<Media::Brush>> FokusAussen{u"Fluent.FokusAussen"};
    static constexpr RessourcenSchluessel<double> FokusDicke{u"Theme.FokusDicke"};

    /// The style for elements of a class, and of those derived from it that have none of their own.
    void SetzeStil(const Typ& typ, Ref<Style> stil);
    Ref<Style> StilFuer(const Typ& typ);

    /// For classes that bring a look of their own: each theme without a style for the class makes one, once.
    using Stilfabrik = Ref<Style> (*)(Theme& theme);
    static void RegistriereStandard(const Typ& typ, Stilfabrik fabrik);

    /// What holds where no theme is set. The program's theme answers from the start on; without one, the
    /// theme is empty.
    static Theme& Standard() { return quelle_.load(std::memory_order_relaxed)(); }
    static void SetzeStandard(Theme& (*quelle)()) { quelle_.store(quelle, std::memory_order_relaxed); }

private:
    static Theme& Leer();
    Ref<Style> GebauterStil(const Typ& typ, Stilfabrik fabrik);

    static constinit inline std::atomic<Theme& (*)()> quelle_ = &Leer;
    const std::u16string name_;
    std::unordered_map<const Typ*, Ref<Style>> stile_;
    std::mutex sperre_;
    std::unordered_map<const Typ*, Ref<Style>> gebaute_; // by factories; null after a failure
};

} // namespace Tervan::UI
