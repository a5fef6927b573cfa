/*
 * Mirrors the windows of the program and their elements as numbered nodes, and signals on the bus
 * what differs from the last look. NimmFenster reads a whole window through LiesTeilbaum and
 * LiesKinder, which call each other down the tree; Nimm reads again the parts that a change names.
 * Readers of single parts store the new value first and then compare it with the old one for
 * Melde. aktives_ and fokus_ decide which focus, caret and selection changes go out. Elements may
 * vanish meanwhile; Versuche then ends the read in progress.
 */
#include "plattform/barriere/Busbaum.h"

#include "basis/text/Text.h"

#include <algorithm>
#include <charconv>

namespace Tervan::Barriere {

using namespace Uia;
using Win32::HWND;

namespace {

constexpr std::string_view Stamm = "/org/a11y/atspi/accessible/";
constexpr uint64_t NurHier = Zustand::Aktiv | Zustand::Fokussiert; // which elements can't tell
constexpr size_t MaxAnsagen = 16;
// Announcements count down from here, the first being 2147483646, so the numbers of elements must
// stay below them.
constexpr int32_t Meldeleiste = std::numeric_limits<int32_t>::max();

// Needs an element that isn't null and is a fragment: a failed cast throws std::bad_cast, which
// Versuche lets through.
IRawElementProviderFragment& Fragment(const Element& element) {
    return dynamic_cast<IRawElementProviderFragment&>(*element);
}

/// Elements go while they are asked. Then the window tells of that, too.
template <typename F>
bool Versuche(F&& f) {
    // What f changed before the throw stays changed, so readers should fetch a value before they
    // store it.
    try {
        f();
        return true;
    } catch (const UiaException&) {
        return false;
    }
}

/// Those in the first list that are missing in the second.
std::vector<int32_t> Ohne(const std::vector<int32_t>& ids, std::vector<int32_t> andere) {
    // Sorts its own copy, so the result keeps the order of `ids`: {2, 3, 4} without {4, 2} is {3}.
    std::ranges::sort(andere);
    std::vector<int32_t> rest;
    std::ranges::copy_if(ids, std::back_inserter(rest),
                         [&](int32_t id) { return !std::ranges::binary_search(andere, id); });
    return rest;
}

/// The text that a button shows is its name already.
bool Wiederholt(const Busknoten& kind, const Busknoten& eltern) {
    // A text "OK" in a button "OK" is left out; with children of its own, or in a button of
    // another name and description, it stays.
    return kind.Rolle == RolleText && kind.Kinder.empty() &&
           (kind.Name == eltern.Name || kind.Name == eltern.Beschreibung);
}

int32_t Stelle(const std::vector<int32_t>& ids, int32_t id) {
    const auto ort = std::ranges::find(ids, id);
    return ort == ids.end() ? -1 : int32_t(ort - ids.begin());
}

} // namespace

// Numbers -----------------------------------------------------------------------------------

/// Elements have positive ones, windows negative ones.
int32_t Busbaum::KennungVon(HWND hwnd) { return -int32_t(reinterpret_cast<intptr_t>(hwnd)); }

std::string Busbaum::Pfad(int32_t id) {
    return std::string(Stamm) + (id == Programm ? "root"
                                 : id < 0       ? "w" + std::to_string(-id)
                                                : std::to_string(id));
}

std::optional<int32_t> Busbaum::Kennung(std::string_view pfad) {
    if (!pfad.starts_with(Stamm))
        return std::nullopt;
    pfad.remove_prefix(Stamm.size());
    if (pfad == "root")
        return Programm;
    // Reverses Pfad: "w7" gives -7, "12" gives 12.
    const bool fenster = pfad.starts_with('w');
    pfad.remove_prefix(fenster);
    int32_t id = 0;
    const auto [ende, fehler] = std::from_chars(pfad.begin(), pfad.end(), id);
    // from_chars accepts a minus sign, so `id <= 0` is what refuses "-7" and "w-7" along with "0".
    // Leftovers as in "12/3" and numbers too large for int32_t are refused, too.
    if (fehler != std::errc() || ende != pfad.end() || id <= 0)
        return std::nullopt;
    return fenster ? -id : id;
}

int32_t Busbaum::Kennung(const Element& element) const {
    if (!element)
        return 0;
    // The number comes back even when no node has it yet, which LiesKinder needs for new children;
    // others must look it up themselves. A field gives the number of the node that it belongs to.
    // Nimm asks this outside Versuche, so GetRuntimeId has to answer for vanished elements as
    // well.
    if (const auto nummer = Fragment(element).GetRuntimeId(); nummer.size() == 2) {
        const auto feld = felder_.find(nummer[1]);
        return feld == felder_.end() ? nummer[1] : feld->second;
    }
    // Without a two-part runtime id, as with windows, the node is found by its source.
    const auto fenster =
        std::ranges::find_if(knoten_, [&](const auto& k) { return k.second.Quelle == element; });
    return fenster == knoten_.end() ? 0 : fenster->first;
}

// Looking around ----------------------------------------------------------------------------

Busbaum::Busbaum(sd_bus* bus) : bus_(bus) {
    // Both nodes must stay for good, since later code fetches them with at(), which throws when
    // they are missing. The status bar stands in no list of children; it is reached as the parent
    // of announcements.
    Busknoten programm;
    programm.Rolle = RolleProgramm;
    programm.Schnittstellen = Schnittstelle::Application;
    programm.Name = program_invocation_short_name;
    knoten_.emplace(Programm, std::move(programm));
    Busknoten leiste;
    leiste.Id = Meldeleiste;
    leiste.Rolle = RolleStatusleiste;
    leiste.Zustand = Zustand::Gezeigt | Zustand::Sichtbar;
    knoten_.emplace(Meldeleiste, std::move(leiste));
}

const Busknoten* Busbaum::Finde(int32_t id) const {
    const auto ort = knoten_.find(id);
    return ort == knoten_.end() ? nullptr : &ort->second;
}

std::vector<int32_t> Busbaum::Alle() const {
    std::vector<int32_t> ids;
    for (const auto& [id, _] : knoten_)
        ids.push_back(id);
    return ids;
}

HWND Busbaum::Fenster(const Busknoten& knoten) const {
    const Busknoten* k = &knoten;
    // Climbs from parent to parent until a number is no longer positive. An announcement leads
    // over Meldeleiste to the window that spoke last. A missing parent gives null.
    while (k && k->Id > 0)
        k = Finde(k->Eltern);
    return k ? reinterpret_cast<HWND>(intptr_t(-k->Id)) : nullptr;
}

// Windows -----------------------------------------------------------------------------------

void Busbaum::NimmFenster(HWND hwnd, Element wurzel) {
    const int32_t id = KennungVon(hwnd);
    if (!Versuche([&] { LiesTeilbaum(wurzel, id, Programm); }))
        return;
    std::vector<int32_t>& fenster = knoten_.at(Programm).Kinder;
    // A window that is known already has just been compared with its old state and isn't added
    // twice.
    if (Stelle(fenster, id) >= 0)
        return;
    fenster.push_back(id);
    Melde(Programm, "Object", "ChildrenChanged", "add", int32_t(fenster.size()) - 1, 0,
          Verweis{{}, Pfad(id)});
    // The window may have become active before it was known, when there was no node to signal for.
    // This makes up for it and reads the focus.
    if (aktives_ == id)
        SetzeAktives(hwnd);
}

void Busbaum::VergissFenster(HWND hwnd) {
    const int32_t id = KennungVon(hwnd);
    std::vector<int32_t>& fenster = knoten_.at(Programm).Kinder;
    const int32_t stelle = Stelle(fenster, id);
    if (stelle < 0)
        return;
    // While the node still exists, so that the Deactivate signal can carry its name.
    if (aktives_ == id)
        SetzeAktives(nullptr);
    fenster.erase(fenster.begin() + stelle);
    Melde(Programm, "Object", "ChildrenChanged", "remove", stelle, 0, Verweis{{}, Pfad(id)});
    Vergiss(id);
}

void Busbaum::SetzeAktives(HWND hwnd) {
    const int32_t id = KennungVon(hwnd);
    // Reads aktives_ when called: the first call below reaches the old window, the second the new
    // one.
    auto schalte = [&](bool an) {
        if (const Busknoten* fenster = Finde(aktives_); fenster && aktives_ != Programm) {
            Melde(aktives_, "Window", an ? "Activate" : "Deactivate", "", 0, 0, fenster->Name);
            SetzeZustand(aktives_, Zustand::Aktiv, an);
        }
    };
    // The focus goes before its window does. For the same window again, Activate is repeated, but
    // the state is signalled only if its bit changes.
    if (id != aktives_) {
        SetzeFokus(0);
        schalte(false);
    }
    aktives_ = id;
    schalte(true);
    LiesFokus();
}

void Busbaum::LiesFokus() {
    if (const Busknoten* fenster = Finde(aktives_); fenster && fenster->Quelle)
        if (auto* wurzel = dynamic_cast<IRawElementProviderFragmentRoot*>(fenster->Quelle.get()))
            Versuche([&] { SetzeFokus(Kennung(wurzel->GetFocus())); });
}

// Elements ----------------------------------------------------------------------------------

void Busbaum::Nimm(const Aenderung& aenderung) {
    const int32_t id = Kennung(aenderung.Element);
    const auto ort = knoten_.find(id);
    auto ist = [&](Aenderung::Teil teil) { return (aenderung.Teile & teil) != 0; };
    // Besides vanished elements, this catches 0, which Kennung gives when it finds nothing and
    // which would otherwise hit the program's node.
    if (ort == knoten_.end() || id == Programm) {
        if (ist(Aenderung::Meldung)) // who said it may have gone since
            SageAn(aktives_, NachUtf8(aenderung.Text));
        return PruefeAusgelassenes(aenderung.Element);
    }
    Busknoten& knoten = ort->second;
    Versuche([&] {
        // Covers the other parts as well, because LiesTeilbaum reads a known node completely.
        if (ist(Aenderung::Kinder))
            return LiesTeilbaum(knoten.Quelle, id, knoten.Eltern);
        if (ist(Aenderung::Angaben))
            LiesAngaben(knoten);
        if (ist(Aenderung::Inhalt))
            LiesText(knoten);
        // After the text, so that readers hear of the new characters before the caret that stands
        // behind them.
        if (ist(Aenderung::Inhalt) || ist(Aenderung::Caret))
            LiesMarke(knoten);
    });
    if (ist(Aenderung::Kinder) && id == aktives_)
        LiesFokus(); // when much has changed at once, the window tells nothing else
    const int32_t fenster = KennungVon(Fenster(knoten));
    // Focus in other windows is ignored here; LiesFokus asks for it once they become active. The
    // window itself counts as no element.
    if (ist(Aenderung::Fokus) && fenster == aktives_)
        SetzeFokus(id == fenster ? 0 : id);
    if (ist(Aenderung::Gesprochen) && !(id == fokus_ && knoten.Text)) // readers tell what is typed
        Versuche([&] {
            auto* wert = knoten.Muster<IUiaValue>(UIA_ValuePatternId);
            const std::string text = wert ? NachUtf8(wert->GetValueText()) : "";
            SageAn(fenster, text.empty() ? knoten.Name : text);
        });
    if (ist(Aenderung::Meldung))
        SageAn(fenster, NachUtf8(aenderung.Text));
}

/// What only repeated the name of its parent may say something of its own now.
void Busbaum::PruefeAusgelassenes(const Element& element) {
    Versuche([&] {
        // Without a parent this is 0, and nothing is read. Otherwise LiesKinder weighs the element
        // anew and signals it as added if it no longer repeats its parent.
        const int32_t eltern = Kennung(Fragment(element).Navigate(NavigateDirection_Parent));
        if (eltern != Programm && Finde(eltern))
            LiesKinder(eltern, false);
    });
}

void Busbaum::LiesTeilbaum(const Element& element, int32_t id, int32_t eltern) {
    const bool neu = !knoten_.contains(id);
    // Lies runs before emplace, so a throw in it leaves no half-read node behind.
    if (neu)
        MerkeFeld(knoten_.emplace(id, Busknoten::Lies(element, id)).first->second); // whole, or not at all
    Busknoten& knoten = knoten_.at(id); // stays where it is, whatever else comes and goes
    knoten.Eltern = eltern;
    if (!neu) {
        knoten.Quelle = element;
        // Before the details, which are read from the source and the field together.
        LiesFeld(knoten);
        LiesAngaben(knoten);
        LiesText(knoten);
        LiesMarke(knoten);
    }
    LiesKinder(id, neu);
}

void Busbaum::LiesFeld(Busknoten& knoten) {
    const Element feld = Busknoten::SucheFeld(knoten.Quelle);
    if (feld == knoten.Feld)
        return;
    // Searched by node, so the old field, which may have vanished, needn't be asked for its
    // number.
    std::erase_if(felder_, [&](const auto& f) { return f.second == knoten.Id; });
    knoten.Feld = feld;
    MerkeFeld(knoten);
}

void Busbaum::MerkeFeld(const Busknoten& knoten) {
    // Focus and changes reported by the field thereby count for the node.
    if (knoten.Feld)
        felder_[Fragment(knoten.Feld).GetRuntimeId().back()] = knoten.Id;
}

void Busbaum::LiesKinder(int32_t id, bool neu) {
    std::vector<int32_t> kinder;
    const Element element = knoten_.at(id).Quelle, feld = knoten_.at(id).Feld;
    const bool alle = Versuche([&] {
        for (Element kind = Fragment(element).Navigate(NavigateDirection_FirstChild); kind;
             kind = Fragment(kind).Navigate(NavigateDirection_NextSibling)) {
            // Its number leads to this very node, so reading it as a child would make the node its
            // own parent.
            if (kind == feld)
                continue;
            const int32_t nummer = Kennung(kind);
            // Read first and judged afterwards, since Wiederholt needs the child's role, name and
            // children. If a known child is dropped here, it is missing from `kinder` and is
            // signalled as removed below.
            LiesTeilbaum(kind, nummer, id);
            if (Wiederholt(knoten_.at(nummer), knoten_.at(id)))
                Vergiss(nummer);
            else
                kinder.push_back(nummer);
        }
    });
    // A new node keeps the children found before the break, as it has no older list to fall back
    // on.
    if (!alle && !neu)
        return; // one has just gone: the window is about to tell which are left
    // The list is replaced before the signals, so whoever asks on hearing them gets the new one.
    // Removals carry the place in the old list, additions that in the new: from {2, 3, 4} to {2,
    // 5}, 3 goes at 1, 4 at 2, and 5 comes at 1.
    const std::vector<int32_t> alte = std::exchange(knoten_.at(id).Kinder, kinder);
    for (int32_t kind : Ohne(alte, kinder)) {
        Melde(id, "Object", "ChildrenChanged", "remove", Stelle(alte, kind), 0, Verweis{{}, Pfad(kind)});
        if (const Busknoten* weg = Finde(kind); weg && weg->Eltern == id) // it may stand elsewhere now
            Vergiss(kind);
    }
    // Children of a new node go without signals; adding the node itself announces them.
    if (!neu)
        for (int32_t kind : Ohne(kinder, alte))
            Melde(id, "Object", "ChildrenChanged", "add", Stelle(kinder, kind), 0, Verweis{{}, Pfad(kind)});
}

void Busbaum::Vergiss(int32_t id) {
    // The id must be known, or there is no node to look into. Extracting keeps the list of
    // children alive during the recursion. Children that have since got another parent stay.
    const auto weg = knoten_.extract(id);
    if (fokus_ == id)
        fokus_ = 0;
    if (weg.mapped().Feld)
        std::erase_if(felder_, [&](const auto& f) { return f.second == id; });
    for (int32_t kind : weg.mapped().Kinder)
        if (const Busknoten* k = Finde(kind); k && k->Eltern == id)
            Vergiss(kind);
}

void Busbaum::LiesAngaben(Busknoten& knoten) {
    Busangaben neu = Busangaben::Lies(*knoten.Quelle, knoten.Feld.get());
    // Without this, each new look would signal that focus and activity were lost.
    neu.Zustand |= knoten.Zustand & NurHier;
    // Replaces the details alone; children, text and caret of the node stay. A throw in the read
    // above leaves the node as it was.
    const Busangaben alt = std::exchange(static_cast<Busangaben&>(knoten), std::move(neu));
    const int32_t id = knoten.Id;
    if (alt.Rolle != knoten.Rolle)
        Melde(id, "Object", "PropertyChange", "accessible-role", 0, 0, knoten.Rolle);
    if (alt.Name != knoten.Name) {
        Melde(id, "Object", "PropertyChange", "accessible-name", 0, 0, knoten.Name);
        // SageAn adds a node to knoten_, but references into an unordered_map survive that, so
        // `knoten` stays valid.
        if (id == fokus_ && knoten.IstUeberhoert())
            SageAn(KennungVon(Fenster(knoten)), knoten.Name);
    }
    if (alt.Beschreibung != knoten.Beschreibung)
        Melde(id, "Object", "PropertyChange", "accessible-description", 0, 0, knoten.Beschreibung);
    if (alt.Zahl != knoten.Zahl)
        Melde(id, "Object", "PropertyChange", "accessible-value", 0, 0, knoten.Zahl);
    MeldeZustaende(id, alt.Zustand, knoten.Zustand);
}

void Busbaum::LiesText(Busknoten& knoten) {
    const std::optional<Bustext> alter = std::exchange(knoten.Text, knoten.LiesText());
    // A text that appears or goes altogether isn't signalled, just a change from one to another.
    if (!alter || !knoten.Text || alter->Inhalt() == knoten.Text->Inhalt())
        return;
    // Places in `alt` count in the old text, those in `neu` in the new one, so the delete has to
    // go out first. With alt 2 to 2 and neu 2 to 3, just an insert at 2 of length 1 is sent.
    const auto [alt, neu] = alter->Nach(*knoten.Text);
    if (alt.Von < alt.Bis)
        Melde(knoten.Id, "Object", "TextChanged", "delete", alt.Von, alt.Bis - alt.Von,
              alter->Teil(alt.Von, alt.Bis));
    if (neu.Von < neu.Bis)
        Melde(knoten.Id, "Object", "TextChanged", "insert", neu.Von, neu.Bis - neu.Von,
              knoten.Text->Teil(neu.Von, neu.Bis));
    // Chosen in a closed list, whose entries nobody sees.
    if (knoten.Rolle == RolleKombinationsfeld && !(knoten.Zustand & Zustand::Editierbar) &&
        knoten.Id == fokus_)
        SageAn(KennungVon(Fenster(knoten)), knoten.Text->Teil(0, knoten.Text->Anzahl()));
}

void Busbaum::LiesMarke(Busknoten& knoten) {
    const Busmarke alte = std::exchange(knoten.Marke, knoten.LiesMarke());
    const Busmarke& neue = knoten.Marke;
    auto gewaehlt = [](const Busmarke& m) { return m.Auswahl.Von < m.Auswahl.Bis; };
    if (knoten.Id != fokus_)
        return; // readers would say what is selected while somebody writes elsewhere
    if (alte.Caret != neue.Caret)
        Melde(knoten.Id, "Object", "TextCaretMoved", "", neue.Caret, 0, std::string());
    // A bare caret is an empty selection: from 3..3 to 5..5 nothing is sent here, from 2..5 to
    // 5..5 the loss of the selection is.
    if (alte.Auswahl != neue.Auswahl && (gewaehlt(alte) || gewaehlt(neue)))
        Melde(knoten.Id, "Object", "TextSelectionChanged", "", 0, 0, std::string());
}

void Busbaum::SetzeFokus(int32_t id) {
    if (id == fokus_)
        return;
    // The old element loses the state before the new one gets it. 0, for no focus, is skipped by
    // SetzeZustand.
    SetzeZustand(std::exchange(fokus_, id), Zustand::Fokussiert, false);
    SetzeZustand(id, Zustand::Fokussiert, true);
}

void Busbaum::SetzeZustand(int32_t id, uint64_t bit, bool an) {
    const auto ort = knoten_.find(id);
    if (ort == knoten_.end() || id == Programm)
        return;
    uint64_t& zustand = ort->second.Zustand;
    const uint64_t alter = std::exchange(zustand, an ? zustand | bit : zustand & ~bit);
    MeldeZustaende(id, alter, zustand);
}

/// Readers know no announcements, but read what appears as a message; in a status bar without saying that it
/// is one.
void Busbaum::SageAn(int32_t fenster, std::string text) {
    // There is one bar for all windows; it moves to the one that speaks, so that Fenster finds it.
    knoten_.at(Meldeleiste).Eltern = fenster;
    ansagen_.push_back(Meldeleiste - ++ansagenummer_);
    const int32_t id = ansagen_.back();
    Busknoten& meldung = knoten_[id];
    meldung.Id = id;
    meldung.Eltern = Meldeleiste;
    meldung.Rolle = RolleMeldung;
    meldung.Name = std::move(text);
    meldung.Schnittstellen = Schnittstelle::Component;
    // Last, so that parent, role and name are in place when readers hear of it and ask.
    SetzeZustand(id, Zustand::Gezeigt, true);
    // Readers ask after the signal, so a message must outlive it; the 17th pushes out the first.
    if (ansagen_.size() > MaxAnsagen) {
        knoten_.erase(ansagen_.front());
        ansagen_.pop_front();
    }
}

// Signals -----------------------------------------------------------------------------------

template <typename T>
void Busbaum::Melde(int32_t id, const char* schnittstelle, const char* was, const char* detail, int32_t a,
                    int32_t b, const T& wert) {
    sd_bus_message* m = nullptr;
    // Fails for a null bus; the nodes are kept up to date all the same.
    if (sd_bus_message_new_signal(bus_, &m, Pfad(id).c_str(),
                                  (std::string("org.a11y.atspi.Event.") + schnittstelle).c_str(), was) < 0)
        return;
    const Win32::Busnachricht besitz(m);
    sd_bus_message_append(m, "sii", detail, a, b);
    SchreibeFrei(m, wert);
    // The closing dictionary is empty: 0 is the number of its entries.
    sd_bus_message_append(m, "a{sv}", 0);
    sd_bus_send(bus_, m, nullptr);
}

void Busbaum::MeldeZustaende(int32_t id, uint64_t alte, uint64_t neue) {
    // The exclusive or leaves the changed bits, and each round clears the lowest: from 0110 to
    // 0011, bit 0 is signalled as 1 and bit 2 as 0.
    for (uint64_t rest = alte ^ neue; rest; rest &= rest - 1) {
        const int bit = std::countr_zero(rest);
        // Bits without a name aren't told. data() is passed as a C string, so names must end in a
        // zero.
        if (const std::string_view name = Zustand::Name(bit); !name.empty())
            Melde(id, "Object", "StateChanged", name.data(), (neue >> bit) & 1, 0, 0);
    }
}

} // namespace Tervan::Barriere
