/*
 * Collects what manifests contribute and builds menus, tool bars and titles from it on request.
 * Fuege adds one manifest at a time; what is already taken becomes a message, and the rest of that
 * manifest still goes in. Menue turns places such as "hauptmenue/datei/neu" into a tree:
 * Untermenues finds the next parts, Baue calls itself for each and adds the commands whose
 * condition holds. Menus are built anew for the context of each call; only the parsed conditions
 * are kept.
 */
#include "app/kern/BeitragsRegister.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Kollation.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"

namespace Tervan::Studio {

namespace {

struct Titeleintrag {
    std::u16string_view id, titel;
};

// In the order of the menu bar. Menueleiste waits for "hilfe" to put in the menus that have no
// entry here, so without it they would not appear.
constexpr Titeleintrag Hauptmenues[] = {
    {u"datei", u"Datei"},
    {u"bearbeiten", u"Bearbeiten"},
    {u"ansicht", u"Ansicht"},
    {u"git", u"Git"},
    {u"projekt", u"Projekt"},
    {u"erstellen", u"Erstellen"},
    {u"debuggen", u"Debuggen"},
    {u"test", u"Test"},
    {u"analysieren", u"Analysieren"},
    {u"extras", u"Extras"},
    {u"erweiterungen", u"Erweiterungen"},
    {u"fenster", u"Fenster"},
    {u"hilfe", u"Hilfe"},
};

constexpr Titeleintrag Untertitel[] = {
    {u"neu", u"Neu"},
    {u"oeffnen", u"Öffnen"},
    {u"zuletzt", u"Zuletzt verwendet"},
    {u"andere", u"Andere Fenster"},
    {u"fenster", u"Fenster"},
    {u"einstellungen", u"Einstellungen"},
    {u"gehezu", u"Gehe zu"},
    {u"umgestalten", u"Umgestalten"},
    {u"erweitert", u"Erweitert"},
};

const Titeleintrag* Finde(std::span<const Titeleintrag> titel, std::u16string_view id) {
    auto gefunden = std::ranges::find(titel, id, &Titeleintrag::id);
    return gefunden == titel.end() ? nullptr : &*gefunden;
}

/// One command at its place in a menu.
struct Posten {
    std::u16string gruppe;
    int32_t rang = 0;
    std::u16string titel, befehl;

    // "bau@5" gives the group "bau" and rank 5; a rank that is missing or can't be read counts as
    // 0. U+FFFF is the highest UTF-16 unit and sorts behind the usual group names.
    Posten(const MenueBeitrag& beitrag, std::u16string titel)
        : gruppe(u"\uFFFF"), titel(std::move(titel)), befehl(beitrag.Befehl) { // without a group: at the end
        if (!beitrag.Gruppe)
            return;
        auto teile = Teile(*beitrag.Gruppe, u'@');
        gruppe = teile[0];
        if (teile.size() == 2)
            rang = LiesGanzzahl<int32_t>(teile[1]).value_or(0);
    }

    // Ranks compare as numbers, so "bau@2" comes before "bau@10"; the title decides between equal
    // ranks.
    bool operator<(const Posten& b) const {
        if (gruppe != b.gruppe)
            return gruppe < b.gruppe;
        return rang != b.rang ? rang < b.rang : VergleicheWoerter(titel, b.titel) < 0;
    }
};

template <typename Liste, typename T>
bool Enthaelt(const Liste& liste, const T& wert) {
    return std::ranges::find(liste, wert) != liste.end();
}

} // namespace

std::vector<std::u16string> BeitragsRegister::Fuege(const Manifest& manifest) {
    std::vector<std::u16string> meldungen;
    auto belegt = [&](std::u16string_view was, std::u16string_view id) {
        meldungen.push_back(Verbinde(manifest.Id, u": ", was, u" „", id, u"“ ist schon belegt."));
    };
    const Beitraege& neu = manifest.Beitraege;
    for (const BefehlsBeitrag& b : neu.Befehle)
        if (!beschreibungen_.emplace(b.Id, b).second)
            belegt(u"Der Befehl", b.Id);
    FuegeKuerzel(manifest, meldungen);
    // Taken in without a check: Baue and Leiste drop repeated commands when they are shown,
    // because which one counts depends on the conditions.
    menues_.insert(menues_.end(), neu.Menues.begin(), neu.Menues.end());
    leisten_.insert(leisten_.end(), neu.Leisten.begin(), neu.Leisten.end());
    for (const AnsichtsBeitrag& a : neu.Ansichten)
        if (std::ranges::any_of(ansichten_, [&](auto& alte) { return alte.Beitrag.Id == a.Id; }))
            belegt(u"Die Ansicht", a.Id);
        else
            ansichten_.push_back({a, manifest.Id});
    for (const EinstellungsBeitrag& e : neu.Einstellungen) {
        const auto alte = std::ranges::find(einstellungen_, e.Schluessel, &EinstellungsBeitrag::Schluessel);
        const bool istNeu = alte == einstellungen_.end();
        // A repeated key is announced only if its type is the same. The first declaration stays in
        // the list, and the message comes in either case.
        if (istNeu || alte->Typ == e.Typ)
            NeueEinstellung(e);
        if (istNeu)
            einstellungen_.push_back(e);
        else
            belegt(u"Die Einstellung", e.Schluessel);
    }
    return meldungen;
}

void BeitragsRegister::FuegeKuerzel(const Manifest& manifest, std::vector<std::u16string>& meldungen) {
    for (const KuerzelBeitrag& k : manifest.Beitraege.Kuerzel) {
        auto tasten = Tastenkuerzel::Lies(k.Taste);
        if (tasten.empty())
            meldungen.push_back(Verbinde(manifest.Id, u": „", k.Taste, u"“ ist kein gültiges Kürzel."));
        else if (!kuerzel_.Belege(k.Befehl, k.Taste, k.Wenn))
            meldungen.push_back(Verbinde(manifest.Id, u": Das Kürzel „", Tastenkuerzel::Text(tasten),
                                         u"“ für „", k.Befehl, u"“ ist schon belegt."));
    }
}

// What is shown ------------------------------------------------------------------

std::vector<MenueEintrag> BeitragsRegister::Menue(std::u16string_view ort, const KontextWerte& kontext) {
    return ort == u"hauptmenue" ? Menueleiste(kontext) : Baue(std::u16string(ort), kontext);
}

std::vector<MenueEintrag> BeitragsRegister::Menueleiste(const KontextWerte& kontext) {
    std::vector<MenueEintrag> leiste;
    auto fuege = [&](std::u16string_view id, std::u16string_view titel) {
        leiste.push_back(
            {.Titel = std::u16string(titel), .Kinder = Baue(Verbinde(u"hauptmenue/", id), kontext)});
    };
    // These menus are shown even when they have no entries, while Baue leaves out empty sub-menus.
    for (const Titeleintrag& menue : Hauptmenues) {
        if (menue.id == u"hilfe") // in front of it stand those that extensions invent
            for (std::u16string_view id : Untermenues(u"hauptmenue"))
                if (!Finde(Hauptmenues, id))
                    fuege(id, Titel(id));
        fuege(menue.id, menue.titel);
    }
    return leiste;
}

// Sub-menus come first, in the order in which they were contributed, then the commands by group,
// rank and title.
std::vector<MenueEintrag> BeitragsRegister::Baue(const std::u16string& pfad, const KontextWerte& kontext) {
    std::vector<MenueEintrag> eintraege;
    for (std::u16string_view name : Untermenues(pfad))
        if (auto kinder = Baue(Verbinde(pfad, u"/", name), kontext); !kinder.empty())
            eintraege.push_back({.Titel = Titel(name), .Kinder = std::move(kinder)});

    std::vector<Posten> posten;
    // The first entry whose condition holds stands for its command; a later one for the same
    // command only counts if the earlier ones don't hold.
    for (const MenueBeitrag& m : menues_)
        if (m.Ort == pfad && Gilt(m.Wenn, kontext) &&
            std::ranges::find(posten, m.Befehl, &Posten::befehl) == posten.end())
            posten.emplace_back(m, BefehlsTitel(m.Befehl));
    // Stable, so entries that compare equal stay in the order of contribution.
    std::stable_sort(posten.begin(), posten.end());

    for (size_t i = 0; i < posten.size(); i++) {
        const Posten& p = posten[i];
        // Groups a, a, b give two entries, a separator and one entry. A sub-menu in front adds a
        // separator before the first group as well.
        if (!eintraege.empty() && (i == 0 || posten[i - 1].gruppe != p.gruppe))
            eintraege.push_back({.IstTrenner = true});
        eintraege.push_back({.Titel = p.titel,
                             .Befehl = p.befehl,
                             .Kuerzel = kuerzel_.KuerzelVon(p.befehl),
                             .Freigegeben = IstFreigegeben(p.befehl, kontext)});
    }
    return eintraege;
}

// For "hauptmenue" the place "hauptmenue/datei/neu" gives "datei", even if nothing lies directly
// in "hauptmenue/datei". The names are views into menues_, to be used before it changes again.
std::vector<std::u16string_view> BeitragsRegister::Untermenues(const std::u16string& pfad) const {
    std::vector<std::u16string_view> namen;
    for (const MenueBeitrag& m : menues_) {
        // The slash must follow at once, or "hauptmenue/test" would also match
        // "hauptmenue/testen".
        if (!m.Ort.starts_with(pfad) || m.Ort.size() == pfad.size() || m.Ort[pfad.size()] != u'/')
            continue;
        std::u16string_view name = std::u16string_view(m.Ort).substr(pfad.size() + 1);
        name = name.substr(0, name.find(u'/'));
        if (!Enthaelt(namen, name))
            namen.push_back(name);
    }
    return namen;
}

std::vector<std::u16string> BeitragsRegister::Leiste(std::u16string_view ort, const KontextWerte& kontext) {
    std::vector<std::u16string> befehle;
    for (const LeistenBeitrag& l : leisten_)
        if (l.Ort == ort && Gilt(l.Wenn, kontext) && !Enthaelt(befehle, l.Befehl))
            befehle.push_back(l.Befehl);
    return befehle;
}

// Untertitel is searched before Hauptmenues. A part found in neither gets a capital letter,
// "werkzeuge" becoming "Werkzeuge".
std::u16string BeitragsRegister::Titel(std::u16string_view segment) {
    for (std::span<const Titeleintrag> tafel : {std::span<const Titeleintrag>(Untertitel), {Hauptmenues}})
        if (auto* eintrag = Finde(tafel, segment))
            return std::u16string(eintrag->titel);
    std::u16string_view anfang = segment.substr(0, 1);
    return NachGross(anfang) += segment.substr(anfang.size());
}

// Falls back from the manifest's title to the registered one and last to the id, so even an
// unknown command has something to show.
std::u16string BeitragsRegister::BefehlsTitel(std::u16string_view befehl) const {
    if (auto* beitrag = Befehl(befehl); beitrag && !beitrag->Titel.empty())
        return beitrag->Titel;
    auto registriert = befehle_->Finde(befehl);
    return registriert && !registriert->Titel.empty() ? registriert->Titel : std::u16string(befehl);
}

// Conditions -----------------------------------------------------------------------

bool BeitragsRegister::Gilt(std::u16string_view wenn, const KontextWerte& kontext) {
    if (wenn.empty())
        return true;
    // Conditions are parsed once per text. One that can't be read is kept as an empty optional, so
    // it isn't tried again.
    auto ausdruck = ausdruecke_.find(wenn);
    if (ausdruck == ausdruecke_.end())
        ausdruck = ausdruecke_.emplace(wenn, WennAusdruck::TryLies(wenn)).first;
    return ausdruck->second && kontext.Gilt(*ausdruck->second);
}

bool BeitragsRegister::IstFreigegeben(std::u16string_view befehl, const KontextWerte& kontext) {
    auto* beitrag = Befehl(befehl);
    // A command that no manifest describes counts as enabled.
    return !beitrag || Gilt(beitrag->Freigabe, kontext);
}

// The pointer stays valid as long as the register, since map nodes don't move and entries are
// neither replaced nor removed.
const BefehlsBeitrag* BeitragsRegister::Befehl(std::u16string_view id) const {
    auto gefunden = beschreibungen_.find(id);
    return gefunden == beschreibungen_.end() ? nullptr : &gefunden->second;
}

} // namespace Tervan::Studio
