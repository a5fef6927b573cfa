#pragma once

#include "app/kern/BefehlsRegister.h"
#include "app/kern/KuerzelTabelle.h"
#include "app/protokoll/Manifest.h"

namespace Tervan::Studio {

struct MenueEintrag {
    std::u16string Titel;
    std::u16string Befehl;  ///< empty for sub-menus and separators
    std::u16string Kuerzel; ///< as it is shown; may be empty
    std::vector<MenueEintrag> Kinder;
    bool IstTrenner = false;
    bool Freigegeben = true;
    TERVAN_VERBUND(MenueEintrag, Titel, Befehl, Kuerzel, Kinder, IstTrenner, Freigegeben)
};

/// What the studio and its extensions put into menus, bars and keys, all together. Of two that want the same
/// the first one keeps it. Belongs to the UI thread.
class BeitragsRegister final : public Objekt {
public:
    explicit BeitragsRegister(Ref<BefehlsRegister> befehle) : befehle_(std::move(befehle)) {}

    /// What could not be taken in, as messages.
    std::vector<std::u16string> Fuege(const Manifest& manifest);
    /// Also for one that is there already: it stays, with what is said last as its default.
    Ereignis<const EinstellungsBeitrag&> NeueEinstellung;

    // What is shown ----------------------------------------------------------

    /// "hauptmenue" gives the menu bar, "kontext/editor" and the like a context menu.
    std::vector<MenueEintrag> Menue(std::u16string_view ort, const KontextWerte& kontext);
    /// The commands of a tool bar.
    std::vector<std::u16string> Leiste(std::u16string_view ort, const KontextWerte& kontext);
    /// The title of a part of a menu's place.
    static std::u16string Titel(std::u16string_view segment);
    std::u16string BefehlsTitel(std::u16string_view befehl) const;

    // Conditions -------------------------------------------------------------

    /// An empty condition holds, one that can't be read never does.
    bool Gilt(std::u16string_view wenn, const KontextWerte& kontext);
    bool IstFreigegeben(std::u16string_view befehl, const KontextWerte& kontext);

    // What was declared ------------------------------------------------------

    struct Ansicht {
        AnsichtsBeitrag Beitrag;
        std::u16string Erweiterung;
    };
    /// Null if nobody declared it.
    const BefehlsBeitrag* Befehl(std::u16string_view id) const;
    const std::vector<Ansicht>& Ansichten() const { return ansichten_; }
    const std::vector<EinstellungsBeitrag>& Einstellungen() const { return einstellungen_; }
    KuerzelTabelle& Kuerzel() { return kuerzel_; }

private:
    void FuegeKuerzel(const Manifest& manifest, std::vector<std::u16string>& meldungen);
    std::vector<MenueEintrag> Menueleiste(const KontextWerte& kontext);
    std::vector<MenueEintrag> Baue(const std::u16string& pfad, const KontextWerte& kontext);
    std::vector<std::u16string_view> Untermenues(const std::u16string& pfad) const;

    Ref<BefehlsRegister> befehle_;
    std::map<std::u16string, BefehlsBeitrag, std::less<>> beschreibungen_;
    std::vector<MenueBeitrag> menues_;
    std::vector<LeistenBeitrag> leisten_;
    std::vector<Ansicht> ansichten_;
    std::vector<EinstellungsBeitrag> einstellungen_;
    std::map<std::u16string, std::optional<WennAusdruck>, std::less<>> ausdruecke_;
    KuerzelTabelle kuerzel_;
};

} // namespace Tervan::Studio
