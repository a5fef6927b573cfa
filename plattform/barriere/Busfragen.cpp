// Every call of the accessibility bus that assistive programs make, each a line or two.

#include "plattform/barriere/Busfragen.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Arithmetik.h"
#include "plattform/win32/Bus.h"

#include <algorithm>
#include <cmath>
#include <ranges>

namespace Tervan::Barriere {

using namespace Uia;

namespace {

/// Something that the object can't do, or a place that it doesn't have.
class Unmoeglich {};

constexpr uint32_t AmSchirm = 0; // how places are counted: else in the window

/// A question about an object, with what its answer needs.
struct Frage {
    // All three are references, so a Frage must not outlive the call that it is made for.
    // Beantworte builds one per message, and Cache.GetItems one per node.
    Busbaum& Baum;
    const Verweis& Schreibtisch; // the desktop, which is the program's parent
    const Busknoten& Knoten;

    // Only forms the path from the number and looks nothing up, so it also gives a path for a
    // number that has no node. Callers that hold an element use the overload below, which does
    // check.
    static Verweis Zu(int32_t id) { return {{}, Busbaum::Pfad(id)}; }
    static Verweis Keiner() { return {{}, "/org/a11y/atspi/null"}; }
    // An element may have a number but no node in the tree. It then gets the null reference, and
    // so does one that maps to the program itself, so readers are not sent to a path that nobody
    // answers for.
    Verweis Zu(const Element& element) const {
        const int32_t id = Baum.Kennung(element);
        return Baum.Finde(id) && id != Busbaum::Programm ? Zu(id) : Keiner();
    }
    std::vector<Verweis> Zu(const std::vector<Element>& elemente) const {
        std::vector<Verweis> alle;
        for (const Element& element : elemente)
            alle.push_back(Zu(element));
        return alle;
    }
    // Turns a missing pattern into Unmoeglich, so the callers can use the result without a check.
    // Antwort or Beantworte catches it and decides whether the reader gets an empty value or an
    // error.
    template <typename T>
    T& Muster(int32_t muster) const {
        if (auto* eines = Knoten.Muster<T>(muster))
            return *eines;
        throw Unmoeglich();
    }

    // The program has no parent in the tree. What it hangs below is the desktop, which was handed
    // in from outside.
    Verweis Eltern() const { return Knoten.Id == Busbaum::Programm ? Schreibtisch : Zu(Knoten.Eltern); }
    // The place among the parent's children, counted from 0. It is -1 for the program, for a node
    // whose parent is gone, and for one that the parent doesn't list.
    int32_t Stelle() const {
        const Busknoten* eltern = Knoten.Id == Busbaum::Programm ? nullptr : Baum.Finde(Knoten.Eltern);
        if (!eltern)
            return -1;
        // With the children 4, 9 and 12, the node 9 stands at 1. The search goes through the list
        // from its start, so the cost grows with the number of children.
        const auto ort = std::ranges::find(eltern->Kinder, Knoten.Id);
        return ort == eltern->Kinder.end() ? -1 : int32_t(ort - eltern->Kinder.begin());
    }
};

// Gives what follows the last dot: "org.a11y.atspi.Text" becomes "Text". Without a dot rfind gives
// npos, adding 1 wraps that to 0, and the whole name comes back.
std::string Kurzname(std::string_view schnittstelle) {
    return std::string(schnittstelle.substr(schnittstelle.rfind('.') + 1));
}

// What an object is -----------------------------------------------------------------------

std::vector<std::string> Schnittstellen(const Busknoten& knoten) {
    // The place in this list is the number of the bit in Schnittstelle: "Application" belongs to
    // 1, "Component" to 2, "TableCell" to 1 << 8 = 256. A name moved or put in between would shift
    // all that follow, so both lists must change together.
    constexpr const char* namen[] = {"Application",  "Component", "Action", "Selection", "Text",
                                     "EditableText", "Value",     "Table",  "TableCell"};
    std::vector<std::string> alle{"org.a11y.atspi.Accessible"};
    for (size_t i = 0; i < std::size(namen); i++)
        if (Hat(knoten.Schnittstellen, Schnittstelle(1 << i)))
            alle.push_back(std::string("org.a11y.atspi.") + namen[i]);
    return alle;
}

// The bus carries the 64 states as two words of 32 bits, the lower one first. A state with bit 33
// alone gives {0, 2}.
std::vector<uint32_t> Zustaende(const Busknoten& k) {
    return {uint32_t(k.Zustand), uint32_t(k.Zustand >> 32)};
}

// Looks the role up by its number, since the numbers have gaps and can't serve as an index. A role
// that isn't listed is called "unknown". The localized name comes from here too, and is the same
// English text.
std::string Rollenname(const Busknoten& knoten) {
    constexpr std::pair<uint32_t, const char*> namen[] = {{5, "calendar"},
                                                          {7, "check box"},
                                                          {8, "check menu item"},
                                                          {11, "combo box"},
                                                          {16, "dialog"},
                                                          {23, "frame"},
                                                          {27, "image"},
                                                          {29, "label"},
                                                          {31, "list"},
                                                          {32, "list item"},
                                                          {33, "menu"},
                                                          {34, "menu bar"},
                                                          {35, "menu item"},
                                                          {37, "page tab"},
                                                          {38, "page tab list"},
                                                          {39, "panel"},
                                                          {40, "password text"},
                                                          {42, "progress bar"},
                                                          {43, "push button"},
                                                          {44, "radio button"},
                                                          {48, "scroll bar"},
                                                          {49, "scroll pane"},
                                                          {50, "separator"},
                                                          {51, "slider"},
                                                          {52, "spin button"},
                                                          {54, "status bar"},
                                                          {55, "table"},
                                                          {56, "table cell"},
                                                          {57, "table column header"},
                                                          {60, "terminal"},
                                                          {61, "text"},
                                                          {62, "toggle button"},
                                                          {63, "tool bar"},
                                                          {64, "tool tip"},
                                                          {65, "tree"},
                                                          {75, "application"},
                                                          {88, "link"},
                                                          {90, "table row"},
                                                          {91, "tree item"},
                                                          {101, "notification"},
                                                          {129, "push button menu"}};
    const auto* name = std::ranges::find(namen, knoten.Rolle, &std::pair<uint32_t, const char*>::first);
    return name == std::end(namen) ? "unknown" : name->second;
}

// The toolkit is always named. Level, position and set size appear only if the provider answers
// with an int32_t; another kind of value, or a node without a provider, leaves the entry out
// rather than writing a zero.
Paare Merkmale(const Frage& f) {
    Paare merkmale{{"toolkit", "Tervan.UI"}};
    for (const auto& [name, eigenschaft] : {std::pair("level", UIA_LevelPropertyId),
                                            {"posinset", UIA_PositionInSetPropertyId},
                                            {"setsize", UIA_SizeOfSetPropertyId}})
        if (f.Knoten.Quelle) {
            const Variante wert = f.Knoten.Quelle->GetPropertyValue(eigenschaft);
            if (auto* zahl = std::get_if<int32_t>(&wert))
                merkmale.emplace(name, std::to_string(*zahl));
        }
    return merkmale;
}

using Beziehungen = std::vector<Verbund<uint32_t, std::vector<Verweis>>>;

/// What an item of a tree hangs below. Readers go up from there, and count to know its level. So rows out of
/// sight, which are no objects, have paths of their own, with the tree's number and their level.
constexpr std::string_view Ferne = "/org/a11y/atspi/accessible/fern_";
Beziehungen Unter(Verweis oberer) {
    constexpr uint32_t KindVon = 7;
    return {{KindVon, {std::move(oberer)}}};
}
// Names the row at a level above 0 by a path that holds both numbers: tree 12 and level 2 give
// "fern_12_2" at the end. Level 0 is the tree itself, an ordinary object, so the chain of parents
// ends there. BeantworteFerne reads these paths back.
Beziehungen UnterFerner(int32_t baum, int32_t ebene) {
    return Unter(ebene > 0
                     ? Verweis{{}, std::string(Ferne) + std::to_string(baum) + "_" + std::to_string(ebene)}
                     : Frage::Zu(baum));
}
// Rows are children of the tree in one flat list, and only their level tells which hangs below
// which. A node without a level, or whose parent is gone, has no relation.
Beziehungen BeziehungenVon(const Frage& f) {
    const int32_t ebene = f.Knoten.Ebene;
    const Busknoten* baum = f.Baum.Finde(f.Knoten.Eltern);
    if (ebene <= 0 || !baum)
        return {};
    // Goes back from the row to the nearest one that is a level higher up. With the levels 1, 2,
    // 3, 3 the last row passes over the 3 before it and finds the 2. Going backwards matters: an
    // earlier row of level 2 could belong to another branch.
    for (int32_t i = f.Stelle() - 1; i >= 0; i--)
        if (const Busknoten* zeile = f.Baum.Finde(baum->Kinder[size_t(i)]);
            zeile && zeile->Ebene == ebene - 1)
            return Unter(f.Zu(zeile->Id));
    // The row above isn't among the children, so a path stands in for it. For a row of level 1
    // that is level 0, hence the tree.
    return UnterFerner(baum->Id, ebene - 1);
}

/// All that there is to know of an object at once: itself, its program, its parent, its place there, how many
/// children it has, interfaces, name, role, description and states.
using Buseintrag = Verbund<Verweis, Verweis, Verweis, int32_t, int32_t, std::vector<std::string>, std::string,
                           uint32_t, std::string, std::vector<uint32_t>>;

Buseintrag Eintrag(const Frage& f) {
    const Busknoten& k = f.Knoten;
    // The order is the one in which the values go onto the bus. The first three have the same
    // type, and so do the two numbers after them, so a mix-up there would still compile.
    return {f.Zu(k.Id),
            f.Zu(Busbaum::Programm),
            f.Eltern(),
            f.Stelle(),
            int32_t(k.Kinder.size()),
            Schnittstellen(k),
            k.Name,
            k.Rolle,
            k.Beschreibung,
            Zustaende(k)};
}

// Where it is -----------------------------------------------------------------------------

using Flaeche = std::tuple<int32_t, int32_t, int32_t, int32_t>; // left, top, width, height

// What must be taken off a place on the screen to count as the caller wishes: nothing for the
// screen, otherwise the upper left corner of the window's client area. Each number other than
// AmSchirm counts as the window.
Win32::POINT Ursprung(const Frage& f, uint32_t zaehlung) {
    Win32::POINT ecke{};
    if (zaehlung != AmSchirm)
        ClientToScreen(f.Baum.Fenster(f.Knoten), ecke);
    return ecke;
}

// Takes a rectangle on the screen. Each value is rounded on its own and the whole-numbered corner
// is taken off afterwards: a left edge of 100.5 in a window whose client area starts at 40 gives
// 101 - 40 = 61. The size doesn't depend on the counting.
Flaeche Flaechevon(const Frage& f, UiaRect r, uint32_t zaehlung) {
    const Win32::POINT ecke = Ursprung(f, zaehlung);
    auto runde = [](double wert) { return int32_t(std::lround(wert)); };
    return {runde(r.left) - ecke.x, runde(r.top) - ecke.y, runde(r.width), runde(r.height)};
}

Flaeche Ort(const Frage& f, uint32_t zaehlung) {
    // Only elements inside a window, which have positive numbers, are asked for their rectangle.
    // For others the window itself is measured, frame included. Counted in the window, such a
    // place can be negative: a window at 100, 100 whose client area starts at 108, 131 lies at -8,
    // -31.
    if (f.Knoten.Id > 0 && f.Knoten.Quelle)
        return Flaechevon(f, f.Knoten.Fragment().GetBoundingRectangle(), zaehlung);
    Win32::RECT r{};
    GetWindowRect(f.Baum.Fenster(f.Knoten), r);
    return Flaechevon(f, {double(r.left), double(r.top), double(r.right - r.left), double(r.bottom - r.top)},
                      zaehlung);
}

// The right and lower edges don't belong to the area, so a point on the border of two neighbours
// lies in one of them only. From 10 with a width of 5, the columns 10 to 14 count. An area without
// width or height contains nothing.
bool Enthaelt(const Flaeche& flaeche, int32_t x, int32_t y) {
    const auto [links, oben, breite, hoehe] = flaeche;
    return x >= links && x < links + breite && y >= oben && y < oben + hoehe;
}

/// The child that shows what is there.
Verweis KindBei(const Frage& f, int32_t x, int32_t y, uint32_t zaehlung) {
    // The point comes in the caller's counting, but the provider wants screen coordinates, so the
    // corner is added again below.
    const Win32::POINT ecke = Ursprung(f, zaehlung);
    const Busknoten* fenster = &f.Knoten;
    // Only the root of a window can be asked what lies at a point. So this climbs from the element
    // to the first node whose number isn't positive. If that has no provider, or one that is no
    // root, the answer is the null reference.
    while (fenster && fenster->Id > 0)
        fenster = f.Baum.Finde(fenster->Eltern);
    auto* wurzel = fenster ? dynamic_cast<IRawElementProviderFragmentRoot*>(fenster->Quelle.get()) : nullptr;
    const Busknoten* da =
        wurzel ? f.Baum.Finde(
                     f.Baum.Kennung(wurzel->ElementProviderFromPoint(double(x) + ecke.x, double(y) + ecke.y)))
               : nullptr;
    // The root may name an element deep below, while the caller wants a direct child of this
    // object. So this climbs until the parent is the object asked. If the hit is the object itself
    // or lies elsewhere, the climb ends at the program or at a missing node, and there is no child
    // to give.
    while (da && da->Id != Busbaum::Programm && da->Eltern != f.Knoten.Id)
        da = f.Baum.Finde(da->Eltern);
    return da && da->Id != Busbaum::Programm ? f.Zu(da->Id) : f.Keiner();
}

// What it does ------------------------------------------------------------------------------

struct Aktion {
    const char* Name;
    // The pattern that the provider must offer for the action to be listed. Tu relies on the same
    // one.
    int32_t Muster;
    void (*Tu)(const Frage& f);
};
// The order here is the order in which readers see the actions, and the first possible one gets
// number 0. A new entry put before others changes their numbers.
constexpr Aktion aktionen[] = {
    {"click", UIA_InvokePatternId,
     [](const Frage& f) { f.Muster<IUiaInvoke>(UIA_InvokePatternId).Invoke(); }},
    {"toggle", UIA_TogglePatternId,
     [](const Frage& f) { f.Muster<IUiaToggle>(UIA_TogglePatternId).Toggle(); }},
    {"expand or contract", UIA_ExpandCollapsePatternId,
     [](const Frage& f) {
         auto& klappe = f.Muster<IUiaExpandCollapse>(UIA_ExpandCollapsePatternId);
         // Everything but fully expanded is expanded, so a partly open item opens wholly first and
         // closes at the next call.
         klappe.GetExpandCollapseState() == ExpandCollapseState_Expanded ? klappe.Collapse()
                                                                         : klappe.Expand();
     }},
    {"select", UIA_SelectionItemPatternId,
     [](const Frage& f) { f.Muster<IUiaSelectionItem>(UIA_SelectionItemPatternId).Select(); }},
};

// A leaf can have the pattern too, though there is nothing to open. Throws if the pattern is
// missing, so Aktionen asks for the provider first and relies on the short circuit.
bool KlapptAuf(const Frage& f) {
    return f.Muster<IUiaExpandCollapse>(UIA_ExpandCollapsePatternId).GetExpandCollapseState() !=
           ExpandCollapseState_LeafNode;
}

// Builds the list anew at each call, and the numbers of actions count only what is possible now.
// An element with toggle and select has toggle as 0 and select as 1, although click comes first in
// the table. Names, count and execution all go through this function, and so agree on the numbers.
std::vector<const Aktion*> Aktionen(const Frage& f) {
    std::vector<const Aktion*> moegliche;
    for (const Aktion& aktion : aktionen)
        if (f.Knoten.Quelle && f.Knoten.Quelle->GetPatternProvider(aktion.Muster) &&
            (aktion.Muster != UIA_ExpandCollapsePatternId || KlapptAuf(f)))
            moegliche.push_back(&aktion);
    return moegliche;
}

// The pointers lead into the constant table, not into the local list, so the reference stays valid
// after the return.
const Aktion& AktionNr(const Frage& f, int32_t nummer) {
    const auto moegliche = Aktionen(f);
    if (nummer < 0 || size_t(nummer) >= moegliche.size())
        throw Unmoeglich();
    return *moegliche[size_t(nummer)];
}

// Selections --------------------------------------------------------------------------------

std::vector<Element> Gewaehlte(const Frage& f) {
    return f.Muster<IUiaSelection>(UIA_SelectionPatternId).GetSelection();
}

// Takes a pointer so that the result of Finde can be passed on unchecked: a node that is gone and
// one that can't be selected both end in Unmoeglich.
IUiaSelectionItem& Eintragsmuster(const Busknoten* knoten) {
    auto* eintrag = knoten ? knoten->Muster<IUiaSelectionItem>(UIA_SelectionItemPatternId) : nullptr;
    return eintrag ? *eintrag : throw Unmoeglich();
}

// Counts among all the children, selected or not, as the calls with "Child" in their name do.
// GewaehlterNr counts among the selected ones alone: if only the child 5 is selected, it is 5 here
// and 0 there.
IUiaSelectionItem& KindNr(const Frage& f, int32_t nummer) {
    if (nummer < 0 || size_t(nummer) >= f.Knoten.Kinder.size())
        throw Unmoeglich();
    return Eintragsmuster(f.Baum.Finde(f.Knoten.Kinder[size_t(nummer)]));
}

IUiaSelectionItem& GewaehlterNr(const Frage& f, int32_t nummer) {
    const auto gewaehlte = Gewaehlte(f);
    if (nummer < 0 || size_t(nummer) >= gewaehlte.size())
        throw Unmoeglich();
    return Eintragsmuster(f.Baum.Finde(f.Baum.Kennung(gewaehlte[size_t(nummer)])));
}

// Texts ---------------------------------------------------------------------------------------

const Bustext& Inhalt(const Frage& f) { return f.Knoten.Text ? *f.Knoten.Text : throw Unmoeglich(); }

/// A part of the element's text, from one character to another.
Textbereich Teil(const Frage& f, int32_t von, int32_t bis) {
    // The bus counts characters, while the range counts UTF-16 units, and Einheit translates.
    // After a letter and a character that takes a surrogate pair, the next one is character 2 but
    // unit 3. Passing the numbers on unchanged would shift each place behind such a character.
    const Textbereich teil = f.Muster<IUiaText>(UIA_TextPatternId).GetDocumentRange();
    teil->Lege(Inhalt(f).Einheit(von), Inhalt(f).Einheit(bis));
    return teil;
}

// Where both ends are equal, the selection is empty and only the caret moves. SetCaretOffset and
// RemoveSelection use it that way.
bool Waehle(const Frage& f, int32_t von, int32_t bis) { return Teil(f, von, bis)->Select(), true; }

/// The line in which a character stands, with its end.
Bustext::Spanne ZeileBei(const Frage& f, int32_t zeichen) {
    const Bustext& text = Inhalt(f);
    // This is already the answer for fields of one line, and for text without a text pattern: the
    // whole text is the line. Both numbers are in UTF-16 units until the return.
    int32_t anfang = 0, ende = int32_t(text.Inhalt().size());
    if (f.Knoten.Zustand & Zustand::Mehrzeilig && f.Knoten.Muster<IUiaText>(UIA_TextPatternId)) {
        const Textbereich zeile = Teil(f, zeichen, zeichen);
        zeile->ExpandToEnclosingUnit(TextUnit_Line);
        anfang = zeile->Anfang();
        ende = zeile->Ende();
    }
    // The comparison counts as 0 or 1, so the end moves past a line break that directly follows.
    // In "ab\ncd" a line from 0 to 2 becomes 0 to 3. Thus the lines join without gaps, and
    // StueckBei finds the next line at the end of this one.
    ende += size_t(ende) < text.Inhalt().size() && text.Inhalt()[size_t(ende)] == u'\n';
    return {text.Zeichen(anfang), text.Zeichen(ende)};
}

// GetStringAtOffset turns the numbers 0 and 1 from the bus directly into these values, so Zeichen
// and Wort must stay first and in this order.
enum class Einheit { Zeichen, Wort, Zeile };

Bustext::Spanne Spanne(const Frage& f, int32_t zeichen, Einheit einheit) {
    // A place outside the text is moved to its nearest end. At the very end a character has the
    // empty span from there to there, not one that reaches beyond the text.
    const int32_t anzahl = Inhalt(f).Anzahl(), hier = std::clamp(zeichen, 0, anzahl);
    return einheit == Einheit::Zeichen ? Bustext::Spanne{hier, std::min(hier + 1, anzahl)}
           : einheit == Einheit::Wort  ? Inhalt(f).WortBei(hier)
                                       : ZeileBei(f, hier);
}

using Stueck = std::tuple<std::string, int32_t, int32_t>; // a part of the text and its ends

/// The part at a character, or the one before or behind it.
Stueck StueckBei(const Frage& f, int32_t zeichen, Einheit einheit, int richtung) {
    // Neighbours are found by asking again just outside this part: at the character before its
    // start, or at its end. In a text of 5 characters, character 2 has the span 2 to 3; before it
    // lies 1 to 2, behind it 3 to 4. Where nothing precedes or follows, the span is empty and
    // stands at 0 or at the end of the part.
    Bustext::Spanne s = Spanne(f, zeichen, einheit);
    if (richtung < 0)
        s = s.Von > 0 ? Spanne(f, s.Von - 1, einheit) : Bustext::Spanne{0, 0};
    else if (richtung > 0)
        s = s.Bis < Inhalt(f).Anzahl() ? Spanne(f, s.Bis, einheit) : Bustext::Spanne{s.Bis, s.Bis};
    return {Inhalt(f).Teil(s.Von, s.Bis), s.Von, s.Bis};
}

/// By the older numbers: characters, words from start or end, sentences, lines.
template <int Richtung>
Stueck NachGrenze(const Frage& f, int32_t zeichen, uint32_t grenze) {
    // 0 is a character, 1 and 2 are both a word, and everything from 3 on is answered with the
    // line, sentences included.
    return StueckBei(f, zeichen,
                     grenze == 0   ? Einheit::Zeichen
                     : grenze <= 2 ? Einheit::Wort
                                   : Einheit::Zeile,
                     Richtung);
}

Flaeche Textflaeche(const Frage& f, int32_t von, int32_t bis, uint32_t zaehlung) {
    if (!f.Knoten.Muster<IUiaText>(UIA_TextPatternId))
        return Ort(f, zaehlung); // a closed combo box shows its text, but nobody can write there
    // An empty range has no rectangle, so the part is widened to at least one character: 4 to 4
    // becomes 4 to 5. GetCharacterExtents depends on this, as it passes the same place twice. The
    // start is limited first, because the smallest end is counted from it.
    von = std::clamp(von, 0, Inhalt(f).Anzahl());
    const auto flaechen = Teil(f, von, std::max(bis, von + 1))->GetBoundingRectangles();
    // A part that spans several lines has several rectangles, and only the first is given. Without
    // one, as can happen for text out of sight, all four numbers are 0.
    return flaechen.empty() ? Flaeche() : Flaechevon(f, flaechen.front(), zaehlung);
}

/// The character at a point, or the next one behind it; -1 beside the element.
int32_t ZeichenBei(const Frage& f, int32_t x, int32_t y, uint32_t zaehlung) {
    if (!Enthaelt(Ort(f, zaehlung), x, y))
        return -1;
    // The characters follow each other in reading order, so a binary search is enough. For 1000
    // characters that means about 10 questions for a rectangle instead of 1000.
    const auto zeichen = std::views::iota(0, Inhalt(f).Anzahl());
    const auto ort = std::ranges::partition_point(zeichen, [&](int32_t z) {
        const auto [links, oben, breite, hoehe] = Textflaeche(f, z, z + 1, zaehlung);
        // True for characters that lie wholly before the point: on a higher line, or on the same
        // line and further left. The search needs all of these to come first. With y = 25, a line
        // from 0 to 20 is passed over; in the line from 20 to 40 with x = 35, a character ending
        // at 30 is too, and the one from 30 to 40 is the answer. Behind the last character the
        // result is the length of the text.
        return oben + hoehe <= y || (oben <= y && links + breite <= x);
    });
    return int32_t(ort - zeichen.begin());
}

/// Nobody tells how texts look; all of a text looks alike.
std::tuple<Paare, int32_t, int32_t> Textmerkmale(const Frage& f) { return {Paare(), 0, Inhalt(f).Anzahl()}; }

bool Ersetze(const Frage& f, int32_t von, int32_t bis, std::string_view neu) {
    const Bustext& text = Inhalt(f);
    std::u16string ganz = text.Inhalt();
    // An end before the start would make the length negative, which as size_t would be huge. It
    // becomes an empty part instead, so the new text is only inserted. Replacing 1 to 3 in "Hallo"
    // by "i" gives "Hilo".
    const int32_t anfang = text.Einheit(von), ende = std::max(anfang, text.Einheit(bis));
    ganz.replace(size_t(anfang), size_t(ende - anfang), VonUtf8(neu));
    // The whole text is set anew, since the value pattern knows no partial change. An element
    // without that pattern throws here, before anything has changed.
    f.Muster<IUiaValue>(UIA_ValuePatternId).SetValueText(ganz);
    return true;
}

// Tables --------------------------------------------------------------------------------------

IUiaGrid& Gitter(const Frage& f) { return f.Muster<IUiaGrid>(UIA_GridPatternId); }
// At least 1, because GetRowAtIndex and GetColumnAtIndex divide by it, and a table without columns
// would otherwise mean a division by zero.
int32_t Spaltenzahl(const Frage& f) { return std::max(1, Gitter(f).GetColumnCount()); }

Verweis Spaltenkopf(const Frage& f, int32_t spalte) {
    const auto koepfe = f.Muster<IUiaTable>(UIA_TablePatternId).GetColumnHeaders();
    return spalte >= 0 && size_t(spalte) < koepfe.size() ? f.Zu(koepfe[size_t(spalte)]) : f.Keiner();
}

IUiaGridItem& Zelle(const Frage& f) { return f.Muster<IUiaGridItem>(UIA_GridItemPatternId); }

/// The row as a number, where the selection consists of rows.
std::vector<int32_t> GewaehlteZeilen(const Frage& f) {
    std::vector<int32_t> zeilen;
    for (const Element& zeile : Gewaehlte(f)) {
        // The position in the set counts from 1, rows on the bus from 0. Selected elements that
        // don't give a number are left out, so the list can be shorter than NSelectedRows, which
        // counts the selection itself.
        const Variante stelle = zeile->GetPropertyValue(UIA_PositionInSetPropertyId);
        if (auto* zahl = std::get_if<int32_t>(&stelle))
            zeilen.push_back(*zahl - 1);
    }
    return zeilen;
}

bool IstGewaehlt(const Frage& f, int32_t zeile) { return std::ranges::count(GewaehlteZeilen(f), zeile) > 0; }

// The calls -----------------------------------------------------------------------------------

/// The answer where there is none.
template <typename R>
R Leer() {
    // A reference must name an object even when there is none, so it gets the null path. For other
    // types the default value is the empty answer: 0, false, an empty text or list.
    if constexpr (std::is_same_v<R, Verweis>)
        return Frage::Keiner();
    else
        return R();
}

/// Readers end their work at an error. So they get one only from interfaces that the object doesn't claim.
template <typename R, typename F>
R Antwort(const Frage& f, sd_bus_message* frage, F&& funktion) {
    // A function and not a value, so that the list of interfaces is built only after a failure and
    // not for each call that succeeds.
    auto bietet = [&] {
        return std::ranges::count(Schnittstellen(f.Knoten), sd_bus_message_get_interface(frage)) > 0;
    };
    try {
        return funktion();
    } catch (const Unmoeglich&) {
        return bietet() ? Leer<R>() : throw;
    } catch (const UiaException& fehler) {
        // Only an invalid argument, such as a row that doesn't exist, counts as "no answer". Other
        // failures of a provider go on to Beantworte and become an error, even if the object has
        // the interface.
        return fehler.Hresult() == E_INVALIDARG && bietet() ? Leer<R>() : throw;
    }
}

/// Reads the arguments that a function takes, and writes what it gives. False when others have come.
template <auto Funktion, typename R, typename... A>
bool Rufe(R (*)(const Frage&, A...), const Frage& f, sd_bus_message* ein, sd_bus_message* aus) {
    // decay_t drops references and const, so the tuple holds the arguments itself. They must last
    // until the function has run.
    std::tuple<std::decay_t<A>...> werte;
    // The fold reads from left to right, in the order of the parameters, and stops at the first
    // value that doesn't fit. That order must be the order in the message. On false nothing has
    // been written to the reply yet.
    if (!std::apply([&](auto&... w) { return (Lies(ein, w) && ...); }, werte))
        return false;
    auto funktion = [&] { return std::apply([&](const auto&... w) { return Funktion(f, w...); }, werte); };
    // The answer is complete before Schreibe starts, so an exception from the function leaves no
    // half-written value behind.
    Schreibe(aus, Antwort<R>(f, ein, funktion));
    return true;
}
using Ruf = bool (*)(const Frage&, sd_bus_message*, sd_bus_message*);
template <auto Funktion>
constexpr Ruf Mit = [](const Frage& f, sd_bus_message* ein, sd_bus_message* aus) {
    // The plus turns a lambda without captures into a plain function pointer, from which Rufe
    // deduces the result and argument types. Named functions such as ZeichenBei pass through it
    // unchanged.
    return Rufe<Funktion>(+Funktion, f, ein, aus);
};

/// The same for properties, whose answers bring their type along.
template <auto Funktion>
constexpr Ruf Frei =
    [](const Frage& f, sd_bus_message*, sd_bus_message* aus) { return SchreibeFrei(aus, Funktion(f)), true; };

struct Eintragszeile {
    // The last part of the interface, a dot and the member, spelled as Kurzname and Fuehre put it
    // together. A name that differs is never found.
    std::string_view Name;
    Ruf Antworte;
};

using F = const Frage&;

// The parameters behind the Frage decide what is read from the message, and the return type
// decides what is written. So the types belong to the protocol: an int64_t in place of an int32_t
// would change the signature. Parameters without a name are read all the same, because those
// behind them come later in the message.
const Eintragszeile rufe[] = {
    {"Accessible.GetChildAtIndex", Mit<[](F f, int32_t i) {
         return i >= 0 && size_t(i) < f.Knoten.Kinder.size() ? f.Zu(f.Knoten.Kinder[size_t(i)]) : f.Keiner();
     }>},
    {"Accessible.GetChildren", Mit<[](F f) {
         std::vector<Verweis> kinder;
         for (int32_t kind : f.Knoten.Kinder)
             kinder.push_back(f.Zu(kind));
         return kinder;
     }>},
    {"Accessible.GetIndexInParent", Mit<[](F f) { return f.Stelle(); }>},
    {"Accessible.GetRelationSet", Mit<[](F f) { return BeziehungenVon(f); }>},
    {"Accessible.GetRole", Mit<[](F f) { return f.Knoten.Rolle; }>},
    {"Accessible.GetRoleName", Mit<[](F f) { return Rollenname(f.Knoten); }>},
    {"Accessible.GetLocalizedRoleName", Mit<[](F f) { return Rollenname(f.Knoten); }>},
    {"Accessible.GetState", Mit<[](F f) { return Zustaende(f.Knoten); }>},
    {"Accessible.GetAttributes", Mit<[](F f) { return Merkmale(f); }>},
    {"Accessible.GetApplication", Mit<[](F f) { return f.Zu(Busbaum::Programm); }>},
    {"Accessible.GetInterfaces", Mit<[](F f) { return Schnittstellen(f.Knoten); }>},
    {"Application.GetLocale", Mit<[](F, uint32_t) { return std::string("de_DE"); }>},
    // Empty: readers stay on the bus.
    {"Application.GetApplicationBusAddress", Mit<[](F) { return std::string(); }>},
    {"Cache.GetItems", Mit<[](F f) {
         std::vector<Buseintrag> alle;
         // Each node needs a Frage of its own, since place and parent are computed from its node.
         // The result of Finde is used unchecked, so Alle may only give numbers that have a node.
         for (int32_t id : f.Baum.Alle())
             alle.push_back(Eintrag({f.Baum, f.Schreibtisch, *f.Baum.Finde(id)}));
         return alle;
     }>},

    {"Component.Contains",
     Mit<[](F f, int32_t x, int32_t y, uint32_t zaehlung) { return Enthaelt(Ort(f, zaehlung), x, y); }>},
    {"Component.GetAccessibleAtPoint",
     Mit<[](F f, int32_t x, int32_t y, uint32_t zaehlung) { return KindBei(f, x, y, zaehlung); }>},
    {"Component.GetExtents", Mit<[](F f, uint32_t zaehlung) {
         // The protocol wants the four numbers here as one structure, hence the Verbund, while
         // position and size are separate values and come as a plain tuple.
         const auto [links, oben, breite, hoehe] = Ort(f, zaehlung);
         return Verbund(links, oben, breite, hoehe);
     }>},
    {"Component.GetPosition", Mit<[](F f, uint32_t zaehlung) {
         const auto [links, oben, breite, hoehe] = Ort(f, zaehlung);
         return std::tuple(links, oben);
     }>},
    {"Component.GetSize", Mit<[](F f) {
         // The size is the same in either counting. The screen spares the question for the
         // window's corner.
         const auto [links, oben, breite, hoehe] = Ort(f, AmSchirm);
         return std::tuple(breite, hoehe);
     }>},
    {"Component.GetLayer", Mit<[](F f) {
         constexpr uint32_t Bedienelement = 3, Fenster = 7;
         // Windows have negative numbers in the tree, which is all that this needs to tell them
         // from what they contain.
         return f.Knoten.Id < 0 ? Fenster : Bedienelement;
     }>},
    {"Component.GetMDIZOrder", Mit<[](F) { return int16_t(-1); }>},
    {"Component.GetAlpha", Mit<[](F) { return 1.0; }>},
    {"Component.GrabFocus",
     Mit<[](F f) { return f.Knoten.Quelle && (f.Knoten.Eingabe().SetFocus(), true); }>},
    {"Component.ScrollTo", Mit<[](F f, uint32_t) {
         return f.Muster<IUiaScrollItem>(UIA_ScrollItemPatternId).ScrollIntoView(), true;
     }>},

    {"Action.GetName", Mit<[](F f, int32_t i) { return std::string(AktionNr(f, i).Name); }>},
    {"Action.GetLocalizedName", Mit<[](F f, int32_t i) { return std::string(AktionNr(f, i).Name); }>},
    {"Action.GetDescription", Mit<[](F, int32_t) { return std::string(); }>},
    {"Action.GetKeyBinding", Mit<[](F, int32_t) { return std::string(); }>},
    {"Action.GetActions", Mit<[](F f) {
         std::vector<Verbund<std::string, std::string, std::string>> alle;
         for (const Aktion* aktion : Aktionen(f))
             alle.push_back({aktion->Name, "", ""});
         return alle;
     }>},
    {"Action.DoAction", Mit<[](F f, int32_t i) { return AktionNr(f, i).Tu(f), true; }>},

    {"Selection.GetSelectedChild", Mit<[](F f, int32_t i) {
         const auto gewaehlte = Gewaehlte(f);
         return i >= 0 && size_t(i) < gewaehlte.size() ? f.Zu(gewaehlte[size_t(i)]) : f.Keiner();
     }>},
    {"Selection.IsChildSelected", Mit<[](F f, int32_t i) { return KindNr(f, i).GetIsSelected(); }>},
    {"Selection.SelectChild", Mit<[](F f, int32_t i) {
         const bool mehrere = f.Muster<IUiaSelection>(UIA_SelectionPatternId).GetCanSelectMultiple();
         // Select replaces what was selected, which is right where only one item may be. Where
         // several may be, the others must stay, so the child is added.
         mehrere ? KindNr(f, i).AddToSelection() : KindNr(f, i).Select();
         return true;
     }>},
    {"Selection.DeselectChild", Mit<[](F f, int32_t i) { return KindNr(f, i).RemoveFromSelection(), true; }>},
    {"Selection.DeselectSelectedChild",
     Mit<[](F f, int32_t i) { return GewaehlterNr(f, i).RemoveFromSelection(), true; }>},
    {"Selection.SelectAll", Mit<[](F f) {
         for (int32_t kind : f.Knoten.Kinder)
             Eintragsmuster(f.Baum.Finde(kind)).AddToSelection();
         return true;
     }>},
    {"Selection.ClearSelection", Mit<[](F f) {
         // Gewaehlte returns a list of its own, so taking items out of the selection doesn't
         // disturb the loop.
         for (const Element& element : Gewaehlte(f))
             Eintragsmuster(f.Baum.Finde(f.Baum.Kennung(element))).RemoveFromSelection();
         return true;
     }>},

    {"Text.GetText", Mit<[](F f, int32_t von, int32_t bis) {
         // A negative end means the end of the text, so 0 and -1 give all of it.
         return Inhalt(f).Teil(von, bis < 0 ? Inhalt(f).Anzahl() : bis);
     }>},
    {"Text.GetCharacterAtOffset", Mit<[](F f, int32_t zeichen) {
         const std::u16string& text = Inhalt(f).Inhalt();
         // The character's number becomes the index of a UTF-16 unit. At the end of the text there
         // is nothing to read, and the answer is 0.
         size_t ort = size_t(Inhalt(f).Einheit(zeichen));
         return ort < text.size() ? int32_t(NimmSkalar(text, ort)) : 0;
     }>},
    {"Text.GetStringAtOffset", Mit<[](F f, int32_t zeichen, uint32_t einheit) {
         // 0 and 1 match the first two values of Einheit. Larger numbers are answered with the
         // line, as in NachGrenze.
         return StueckBei(f, zeichen, einheit <= 1 ? Einheit(einheit) : Einheit::Zeile, 0);
     }>},
    {"Text.GetTextBeforeOffset", Mit<NachGrenze<-1>>},
    {"Text.GetTextAtOffset", Mit<NachGrenze<0>>},
    {"Text.GetTextAfterOffset", Mit<NachGrenze<1>>},
    {"Text.GetNSelections",
     Mit<[](F f) { return int32_t(f.Knoten.Marke.Auswahl.Von < f.Knoten.Marke.Auswahl.Bis); }>},
    {"Text.GetSelection",
     Mit<[](F f, int32_t) { return std::tuple(f.Knoten.Marke.Auswahl.Von, f.Knoten.Marke.Auswahl.Bis); }>},
    {"Text.SetCaretOffset", Mit<[](F f, int32_t ort) { return Waehle(f, ort, ort); }>},
    {"Text.AddSelection", Mit<[](F f, int32_t von, int32_t bis) { return Waehle(f, von, bis); }>},
    {"Text.SetSelection", Mit<[](F f, int32_t, int32_t von, int32_t bis) { return Waehle(f, von, bis); }>},
    {"Text.RemoveSelection",
     Mit<[](F f, int32_t) { return Waehle(f, f.Knoten.Marke.Caret, f.Knoten.Marke.Caret); }>},
    {"Text.GetAttributes", Mit<[](F f, int32_t) { return Textmerkmale(f); }>},
    {"Text.GetAttributeRun", Mit<[](F f, int32_t, bool) { return Textmerkmale(f); }>},
    {"Text.GetAttributeValue", Mit<[](F, int32_t, std::string) { return std::string(); }>},
    {"Text.GetDefaultAttributes", Mit<[](F) { return Paare(); }>},
    {"Text.GetDefaultAttributeSet", Mit<[](F) { return Paare(); }>},
    {"Text.GetCharacterExtents",
     Mit<[](F f, int32_t ort, uint32_t zaehlung) { return Textflaeche(f, ort, ort, zaehlung); }>},
    {"Text.GetRangeExtents", Mit<[](F f, int32_t von, int32_t bis, uint32_t zaehlung) {
         return Textflaeche(f, von, bis, zaehlung);
     }>},
    {"Text.GetOffsetAtPoint", Mit<ZeichenBei>},
    {"EditableText.SetTextContents",
     Mit<[](F f, std::string neu) { // also of a password, which nobody can read
         return f.Muster<IUiaValue>(UIA_ValuePatternId).SetValueText(VonUtf8(neu)), true;
     }>},
    {"EditableText.InsertText",
     Mit<[](F f, int32_t ort, std::string neu, int32_t) { return Ersetze(f, ort, ort, neu); }>},
    {"EditableText.DeleteText", Mit<[](F f, int32_t von, int32_t bis) { return Ersetze(f, von, bis, ""); }>},

    {"Table.GetAccessibleAt",
     Mit<[](F f, int32_t zeile, int32_t spalte) { return f.Zu(Gitter(f).GetItem(zeile, spalte)); }>},
    {"Table.GetIndexAt", Mit<[](F f, int32_t zeile, int32_t spalte) {
         // Computed as double, because the product can exceed an int32_t: row 1000000 with 3000
         // columns is 3000000000. With 4 columns, row 2 and column 1 give 9, and the two calls
         // below lead back: 9 / 4 = 2, 9 % 4 = 1.
         return GanzInt(double(zeile) * Spaltenzahl(f) + spalte);
     }>},
    {"Table.GetRowAtIndex", Mit<[](F f, int32_t i) { return i / Spaltenzahl(f); }>},
    {"Table.GetColumnAtIndex", Mit<[](F f, int32_t i) { return i % Spaltenzahl(f); }>},
    {"Table.GetRowExtentAt", Mit<[](F, int32_t, int32_t) { return 1; }>},
    {"Table.GetColumnExtentAt", Mit<[](F, int32_t, int32_t) { return 1; }>},
    {"Table.GetColumnHeader", Mit<[](F f, int32_t spalte) { return Spaltenkopf(f, spalte); }>},
    {"Table.GetRowHeader", Mit<[](F f, int32_t) { return f.Keiner(); }>},
    {"Table.GetSelectedRows", Mit<[](F f) { return GewaehlteZeilen(f); }>},
    {"Table.GetSelectedColumns", Mit<[](F) { return std::vector<int32_t>(); }>},
    {"Table.IsRowSelected", Mit<[](F f, int32_t zeile) { return IstGewaehlt(f, zeile); }>},
    {"Table.IsColumnSelected", Mit<[](F, int32_t) { return false; }>},
    {"Table.IsSelected", Mit<[](F f, int32_t zeile, int32_t) { return IstGewaehlt(f, zeile); }>},
    {"TableCell.GetRowColumnSpan",
     Mit<[](F f) { return std::tuple(Zelle(f).GetRow(), Zelle(f).GetColumn(), 1, 1); }>},
    {"TableCell.GetRowHeaderCells", Mit<[](F) { return std::vector<Verweis>(); }>},
    {"TableCell.GetColumnHeaderCells",
     Mit<[](F f) { return f.Zu(f.Muster<IUiaTableItem>(UIA_TableItemPatternId).GetColumnHeaderItems()); }>},
};

// These don't pass through Antwort, so an Unmoeglich from one of them reaches Beantworte and
// becomes an error. The part before the dot also decides which entries belong to an interface when
// all its properties are asked for.
const Eintragszeile eigenschaften[] = {
    {"Accessible.Name", Frei<[](F f) { return f.Knoten.Name; }>},
    {"Accessible.Description", Frei<[](F f) { return f.Knoten.Beschreibung; }>},
    {"Accessible.Parent", Frei<[](F f) { return f.Eltern(); }>},
    {"Accessible.ChildCount", Frei<[](F f) { return int32_t(f.Knoten.Kinder.size()); }>},
    {"Accessible.Locale", Frei<[](F) { return std::string("de_DE"); }>},
    {"Application.ToolkitName", Frei<[](F) { return std::string("Tervan.UI"); }>},
    {"Application.Version", Frei<[](F) { return std::string("1"); }>},
    {"Application.AtspiVersion", Frei<[](F) { return std::string("2.1"); }>},
    {"Action.NActions", Frei<[](F f) { return int32_t(Aktionen(f).size()); }>},
    {"Selection.NSelectedChildren", Frei<[](F f) { return int32_t(Gewaehlte(f).size()); }>},
    {"Text.CharacterCount", Frei<[](F f) { return Inhalt(f).Anzahl(); }>},
    {"Text.CaretOffset", Frei<[](F f) { return f.Knoten.Marke.Caret; }>},
    {"Value.CurrentValue", Frei<[](F f) { return f.Knoten.Zahl; }>},
    {"Value.MinimumValue",
     Frei<[](F f) { return f.Muster<IUiaRangeValue>(UIA_RangeValuePatternId).GetMinimum(); }>},
    {"Value.MaximumValue",
     Frei<[](F f) { return f.Muster<IUiaRangeValue>(UIA_RangeValuePatternId).GetMaximum(); }>},
    {"Value.MinimumIncrement",
     Frei<[](F f) { return f.Muster<IUiaRangeValue>(UIA_RangeValuePatternId).GetSmallChange(); }>},
    {"Table.NRows", Frei<[](F f) { return Gitter(f).GetRowCount(); }>},
    {"Table.NColumns", Frei<[](F f) { return Gitter(f).GetColumnCount(); }>},
    {"Table.NSelectedRows", Frei<[](F f) { return int32_t(Gewaehlte(f).size()); }>},
    {"Table.NSelectedColumns", Frei<[](F) { return 0; }>},
    {"Table.Caption", Frei<[](F f) { return f.Keiner(); }>},
    {"Table.Summary", Frei<[](F f) { return f.Keiner(); }>},
    {"TableCell.Position", Frei<[](F f) { return Verbund(Zelle(f).GetRow(), Zelle(f).GetColumn()); }>},
    {"TableCell.RowSpan", Frei<[](F) { return 1; }>},
    {"TableCell.ColumnSpan", Frei<[](F) { return 1; }>},
    {"TableCell.Table", Frei<[](F f) { return f.Zu(Zelle(f).GetContainingGrid()); }>},
};

/// Answers for one property, or all of an interface.
bool LiesEigenschaften(const Frage& f, std::string_view methode, sd_bus_message* ein, sd_bus_message* aus) {
    std::string schnittstelle, name;
    if (!Lies(ein, schnittstelle) || (methode == "Get" && !Lies(ein, name)))
        return false;
    // If all properties are wanted, the name is empty and this ends in a dot, which makes it a
    // prefix for the loop below. The dot matters: "Table." fits "Table.NRows" but not
    // "TableCell.Table", which "Table" alone would also match.
    const std::string gesucht = Kurzname(schnittstelle) + "." + name;
    if (methode == "Get") {
        const auto* zeile = std::ranges::find(eigenschaften, gesucht, &Eintragszeile::Name);
        return zeile != std::end(eigenschaften) && zeile->Antworte(f, ein, aus);
    }
    sd_bus_message_open_container(aus, 'a', "{sv}");
    for (const Eintragszeile& zeile : eigenschaften)
        if (zeile.Name.starts_with(gesucht)) {
            // Each property is an entry of its own, the bare name first and then the value with
            // its type. The containers must be closed in reverse order, the entry before the
            // array.
            sd_bus_message_open_container(aus, 'e', "sv");
            Schreibe(aus, std::string(zeile.Name.substr(gesucht.size())));
            // If this throws, the containers stay open. Beantworte then doesn't send the reply
            // that was begun, but an error in its place.
            zeile.Antworte(f, ein, aus);
            sd_bus_message_close_container(aus);
        }
    sd_bus_message_close_container(aus);
    return true;
}

/// The value of a range is the only property that others set; the registry also numbers the programs.
bool SetzeEigenschaft(const Frage& f, sd_bus_message* ein) {
    std::string schnittstelle, name;
    if (!Lies(ein, schnittstelle) || !Lies(ein, name))
        return false;
    double wert = 0;
    // "Id" is accepted and its value ignored, so the registry gets a reply. Other names count as
    // unknown.
    if (name != "CurrentValue")
        return name == "Id";
    // The value is wrapped in a variant that must be entered before it can be read. One that holds
    // anything but a double is refused.
    if (sd_bus_message_enter_container(ein, 'v', "d") <= 0 || !Lies(ein, wert))
        return false;
    auto& bereich = f.Muster<IUiaRangeValue>(UIA_RangeValuePatternId);
    // Limited to the element's own range first, so a request for 250 on a slider from 0 to 100
    // sets 100.
    bereich.SetValue(Begrenze(wert, bereich.GetMinimum(), bereich.GetMaximum()));
    return true;
}

bool Fuehre(const Frage& f, std::string_view schnittstelle, std::string_view methode, sd_bus_message* ein,
            sd_bus_message* aus) {
    // Properties have an interface of their own, and the one they belong to is an argument in the
    // message. So they must branch off before the name is looked up among the calls.
    if (schnittstelle == "org.freedesktop.DBus.Properties")
        return methode == "Set" ? SetzeEigenschaft(f, ein) : LiesEigenschaften(f, methode, ein, aus);
    const std::string gesucht = Kurzname(schnittstelle) + "." + std::string(methode);
    const auto* zeile = std::ranges::find(rufe, gesucht, &Eintragszeile::Name);
    return zeile != std::end(rufe) && zeile->Antworte(f, ein, aus);
}

/// For the row of a tree that is out of sight.
bool BeantworteFerne(std::string_view pfad, sd_bus_message* aus) {
    int baum = 0, ebene = 0;
    // The caller must have checked that the path starts with Ferne, for the pointer skips that
    // many characters. The temporary string lives until the end of the whole expression, long
    // enough for sscanf. Unless both numbers are there, the path counts as unknown.
    if (sscanf(std::string(pfad).c_str() + Ferne.size(), "%d_%d", &baum, &ebene) != 2)
        return false;
    // The number in the path is the level of the row itself, and what it hangs below is one less:
    // "fern_12_2" leads to "fern_12_1", and that to tree 12. Levels below 1 are treated as 1, so
    // they lead to the tree too.
    Schreibe(aus, UnterFerner(baum, std::max(ebene, 1) - 1));
    return true;
}

} // namespace

// Returns 0 if nothing here knows the call, which lets sd-bus go on and answer with its own error.
// A positive number means that a reply has gone out, a negative one that sending the error failed.
int Beantworte(Busbaum& baum, const Verweis& schreibtisch, sd_bus_message* frage) {
    const std::string_view pfad = sd_bus_message_get_path(frage), methode = sd_bus_message_get_member(frage);
    const char* schnittstelle = sd_bus_message_get_interface(frage);
    const bool alle = pfad == "/org/a11y/atspi/cache";
    // The cache has a path of its own but no node, so its calls are answered from the program's.
    const Busknoten* knoten = baum.Finde(alle ? Busbaum::Programm : Busbaum::Kennung(pfad).value_or(-1));
    sd_bus_message* antwort = nullptr;
    // D-Bus allows calls without an interface. The pointer is then null and must not become a
    // string_view, so it is tested before anything uses it, and before a reply is created that
    // would have to be released.
    if (!schnittstelle || sd_bus_message_new_method_return(frage, &antwort) < 0)
        return 0;
    // Owns the reply from here on and releases it on each way out, also if an exception leaves it
    // unsent.
    const Win32::Busnachricht besitz(antwort);
    try {
        const bool bekannt =
            knoten ? Fuehre({baum, schreibtisch, *knoten}, schnittstelle, methode, frage, antwort)
                   : pfad.starts_with(Ferne) && methode == "GetRelationSet" && BeantworteFerne(pfad, antwort);
        // Sent only once it is complete. Without a bus as the first argument, sd-bus takes the one
        // that the message belongs to.
        if (bekannt)
            sd_bus_send(nullptr, antwort, nullptr);
        return bekannt; // else the bus says that there is no such thing
    } catch (const Unmoeglich&) {
        return sd_bus_reply_method_errorf(frage, SD_BUS_ERROR_FAILED, "not possible");
    } catch (const UiaException& fehler) {
        // The text is passed as an argument and not as the format, so a percent sign in it does no
        // harm.
        return sd_bus_reply_method_errorf(frage, SD_BUS_ERROR_FAILED, "%s", fehler.what());
    }
}

} // namespace Tervan::Barriere
