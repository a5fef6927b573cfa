#pragma once

#include "basis/objekte/Objekt.h"

namespace Tervan::UI {
class Fensterwurzel;
}

/// Menus that the system draws: in a window's system menu, at a tray icon, in a
/// menu bar outside the window.
namespace Tervan::UI::Dienste {

/// What stands behind an entry that does something when it is chosen.
class IMenueelement {
public:
    /// The user has chosen the entry in a native menu.
    virtual void WaehleNativ() = 0;

protected:
    ~IMenueelement() = default;
};

/// An entry of a native menu, as it was when the menu opened.
struct NativerMenueeintrag {
    /// Offers IMenueelement. Null for separators and for entries that only show a text.
    Ref<Objekt> Element;
    /// With "_" before the access key and "__" for an underscore.
    std::u16string Text;
    std::u16string Klartext;
    std::u16string Gestentext;
    std::vector<NativerMenueeintrag> Kinder;
    /// From 1 to 4096, smaller than those of its children.
    int32_t Id = 0;
    bool Trennlinie = false, Aktiv = false, Abhakbar = false, Abgehakt = false;
    /// Upper case; 0 without one.
    char16_t Zugriffstaste = 0;

    void Waehle() const;
};

/// A menu that can tell hosts what it holds.
class INativesMenue {
public:
    virtual std::vector<NativerMenueeintrag> NativeEintraege() = 0;

protected:
    ~INativesMenue() = default;
};

/// The menu of a window that the system's bar can show instead.
class ISystemmenue : public INativesMenue {
public:
    /// Finds the one in a window, or null. Set by the menus, so that hosts need not know them.
    static inline Ref<Objekt> (*Suche)(const Fensterwurzel& fenster) = nullptr;

    /// While the system shows the menu, it takes no room in the window.
    virtual void SetzeImSystem(bool imSystem) = 0;

protected:
    ~ISystemmenue() = default;
};

/// A window whose menu bar can stand outside the window.
class IMenueleiste {
public:
    virtual bool ZeigtMenue() const = 0;
    /// Null takes the bar away.
    virtual void SetzeMenue(INativesMenue* menue) = 0;

protected:
    ~IMenueleiste() = default;
};

struct NativesMenue {
    struct Beschriftung {
        std::u16string Text, Klartext;
        char16_t Zugriffstaste = 0;
    };
    /// Reads the access key out of a label, and cuts it after so many characters.
    static Beschriftung Zerlege(std::u16string_view text, size_t hoechstens = MaxText);
    static constexpr size_t MaxText = 256;
    /// The label that shows a text as it stands: "mein_text" without an access key.
    static std::u16string Woertlich(std::u16string_view text);
    static const NativerMenueeintrag* Finde(std::span<const NativerMenueeintrag> eintraege, int32_t id);
};

} // namespace Tervan::UI::Dienste
