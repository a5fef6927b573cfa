/*
 * Splits UTF-16 text into nodes with one cursor, p_, that only moves forward, and checks the form
 * on the way. Lies looks at the characters at p_ and calls the step that reads or passes over what
 * begins there. LiesElement resolves prefixes through bindungen_ and pushes onto offen_;
 * LiesEndElement compares with the top, undoes the bindings and pops. Values are views of the
 * source unless a replacement forces a copy into speicher_. The first fault throws an XmlException
 * with its offset.
 */
#include "basis/xml/Xml.h"

#include "basis/fehler/Meldung.h"
#include "basis/xml/XmlZeichen.h"

#include <map>
#include <optional>
#include <set>
#include <tuple>
#include <vector>

namespace Tervan {

namespace {

using namespace XmlZeichen;

std::u16string_view Zwischen(const char16_t* von, const char16_t* bis) {
    return {von, static_cast<size_t>(bis - von)};
}

// Namespaces ----------------------------------------------------------------

constexpr std::u16string_view XmlNamensraum = u"http://www.w3.org/XML/1998/namespace";

/// What each prefix stands for at the current place of the text. Equal namespaces
/// share their address, so comparing them costs nothing however long they are.
class Bindungen {
public:
    // vorgabe_ refers to the map entry of the empty prefix, so Finde sees what Setze and
    // ZurueckAuf change there without a lookup. praefixe_ must therefore be declared before it.
    Bindungen() : vorgabe_(praefixe_[u""]) { praefixe_[u"xml"] = Eindeutig(XmlNamensraum); }

    // The empty prefix always resolves, to an empty view if there is no default namespace. For
    // other prefixes an empty entry counts as undeclared, since ZurueckAuf leaves one behind when
    // the declaring element has ended.
    std::optional<std::u16string_view> Finde(std::u16string_view praefix) const {
        if (praefix.empty())
            return vorgabe_;
        const auto fund = praefixe_.find(praefix);
        return fund == praefixe_.end() || fund->second.empty() ? std::nullopt : std::optional(fund->second);
    }

    // Notes the old value first, an empty one for a new prefix. The pointer to the entry stays
    // good because a std::map doesn't move its entries when it grows.
    void Setze(std::u16string_view praefix, std::u16string_view ns) {
        std::u16string_view& platz = praefixe_[praefix];
        verdeckt_.push_back({&platz, platz});
        platz = ns.empty() ? ns : Eindeutig(ns);
    }

    size_t Stand() const { return verdeckt_.size(); }
    // Undoes the newest first, so a prefix set several times ends with its oldest value: after u1,
    // u2, u3 first u2 comes back, then u1.
    void ZurueckAuf(size_t stand) {
        for (; verdeckt_.size() > stand; verdeckt_.pop_back())
            *verdeckt_.back().Platz = verdeckt_.back().Zuvor;
    }

private:
    struct Verdeckt {
        std::u16string_view* Platz;
        std::u16string_view Zuvor;
    };

    // The first view of a namespace serves for all later equal ones. The set holds views and no
    // copies, so their characters must stay alive as long as it does.
    std::u16string_view Eindeutig(std::u16string_view ns) { return *namensraeume_.insert(ns).first; }

    // Trees: no text can make their lookups slow.
    std::set<std::u16string_view> namensraeume_;
    std::map<std::u16string_view, std::u16string_view> praefixe_;
    std::u16string_view& vorgabe_;
    std::vector<Verdeckt> verdeckt_;
};

// Numbers and the declaration -------------------------------------------------

/// The character behind "&#"; 0 if it is none.
char32_t ZeichenMitNummer(std::u16string_view nummer) {
    // For x41 the base is 16 and the result 4 * 16 + 1 = 65, an A. A number without digits leaves
    // 0 and so is no character.
    const uint32_t basis = nummer.starts_with(u'x') ? 16 : 10;
    char32_t c = 0;
    for (const char16_t ziffer : nummer.substr(basis == 16)) {
        // Small a to f are found at 10 to 15, capitals at 16 to 21; less 6, the F at 21 is worth
        // 15.
        const size_t wert = std::u16string_view(u"0123456789abcdefABCDEF").find(ziffer);
        if (wert == nummer.npos || (basis == 10 && wert > 9))
            return 0;
        c = c * basis + static_cast<char32_t>(wert < 16 ? wert : wert - 6);
        // Tested after each digit, so the next multiplication can't overflow 32 bits, however long
        // the number is.
        if (c > 0x10FFFF)
            return 0;
    }
    return c >= 0xD800 && c < 0xE000 ? 0 : c; // half a surrogate pair
}

bool IstVersion(std::u16string_view wert) {
    return wert.size() > 2 && wert.starts_with(u"1.") &&
           wert.find_first_not_of(u"0123456789", 2) == wert.npos;
}

bool IstKodierung(std::u16string_view wert) {
    return !wert.empty() && wert[0] != u'_' && Hat(wert[0], NameAnfang) &&
           std::all_of(wert.begin(), wert.end(), [](char16_t c) { return Hat(c, NameWeiter); });
}

bool IstJaOderNein(std::u16string_view wert) { return wert == u"yes" || wert == u"no"; }

} // namespace

// Reader --------------------------------------------------------------------

class XmlLeser::Zerteiler {
public:
    Zerteiler(std::u16string_view text, std::pmr::memory_resource* speicher, Dokumenttyp dokumenttyp)
        : anfang_(text.data()), ende_(text.data() + text.size()), p_(anfang_),
          speicher_(speicher ? speicher : &eigener_),
          dokumenttypErlaubt_(dokumenttyp == Dokumenttyp::Uebergangen) {
        // Offsets still count from anfang_: behind a byte order mark the first character of the
        // document has offset 1.
        Nimm(u'\uFEFF');
        beginn_ = p_;
    }

    const XmlKnoten* Lies();

private:
    struct Bezeichner {
        std::u16string_view Ganz, Praefix, Name;
    };
    struct OffenesElement {
        Bezeichner Name;
        std::u16string_view Ns;
        size_t Bindungen; // how many were hidden before it
    };

    void LiesElement();
    void LiesAttribut();
    void LoeseNamensraeumeAuf();
    void Binde(XmlAttribut& deklaration);
    std::u16string_view NamensraumVon(std::u16string_view praefix, size_t stelle) const;
    void PruefeDoppelte();
    void LiesEndElement();
    void PruefeImElement() const;
    void LiesText();
    void LiesCData();

    void UeberspringeKommentar();
    void UeberspringeAnweisung();
    void UeberspringeDeklaration();
    void UeberspringeDokumenttyp();

    Bezeichner LiesBezeichner();
    void UeberspringeName();

    // A value is a piece of the source until something in it must be replaced.
    void BeginneWert() { wertAnfang_ = uebernommen_ = p_; }
    void Ersetze(std::u16string_view durch, const char16_t* bis);
    void ErsetzeUmbruch(std::u16string_view durch);
    void ErsetzeVerweis();
    std::u16string_view Wert();

    template <uint8_t Klasse>
    void Laufe();
    bool Beginnt(std::u16string_view text) const { return Zwischen(p_, ende_).starts_with(text); }
    bool Nimm(char16_t c) { return p_ != ende_ && *p_ == c && ++p_; }
    bool Nimm(std::u16string_view text) { return Beginnt(text) && (p_ += text.size()); }
    bool NimmLeerraum();

    size_t Stelle(const char16_t* p) const { return static_cast<size_t>(p - anfang_); }
    [[noreturn]] void Fehler(std::u16string nachricht, const char16_t* p) const {
        throw XmlException(std::move(nachricht), Stelle(p));
    }

    const char16_t* const anfang_;
    const char16_t* const ende_;
    const char16_t* p_;
    const char16_t* beginn_; // behind the byte order mark

    std::pmr::monotonic_buffer_resource eigener_;
    std::pmr::memory_resource* const speicher_;
    const char16_t* wertAnfang_ = nullptr;
    const char16_t* uebernommen_ = nullptr; // the buffer holds the value up to here
    std::u16string puffer_;

    XmlKnoten knoten_{};
    std::vector<XmlAttribut> attribute_;
    std::vector<const XmlAttribut*> sortiert_;
    std::vector<OffenesElement> offen_;
    Bindungen bindungen_;
    bool wurzelGelesen_ = false;
    bool dokumenttypErlaubt_; // until there is one
};

const XmlKnoten* XmlLeser::Zerteiler::Lies() {
    for (;;) {
        // White space is dropped only outside the root; within an element it is content and
        // becomes a node.
        if (offen_.empty())
            NimmLeerraum();
        if (p_ == ende_)
            break;
        // The other members become zero or empty, so no attributes or values of the node before
        // show up in this one.
        knoten_ = {.Anfang = Stelle(p_)};
        // The order matters: comments, CDATA and the document type also begin with "<!" and must
        // be tried before the branch that refuses it. After Nimm the opening is already consumed;
        // after Beginnt the called step consumes it.
        if (*p_ != '<')
            LiesText();
        else if (Beginnt(u"</"))
            LiesEndElement();
        else if (Nimm(u"<!--")) {
            UeberspringeKommentar();
            continue;
        } else if (Beginnt(u"<?")) {
            UeberspringeAnweisung();
            continue;
        } else if (Nimm(u"<![CDATA["))
            LiesCData();
        else if (dokumenttypErlaubt_ && !wurzelGelesen_ && Nimm(u"<!DOCTYPE")) {
            UeberspringeDokumenttyp();
            continue;
        } else if (Beginnt(u"<!"))
            Fehler(u"Dokumenttypen und andere Deklarationen sind nicht erlaubt.", p_);
        else
            LiesElement();
        knoten_.Ende = Stelle(p_);
        return &knoten_;
    }
    if (!offen_.empty())
        Fehler(Verbinde(u"Das Element „", offen_.back().Name.Ganz, u"“ ist nicht geschlossen."), p_);
    if (!wurzelGelesen_)
        Fehler(u"Das Wurzelelement fehlt.", p_);
    return nullptr;
}

// Elements

void XmlLeser::Zerteiler::LiesElement() {
    if (offen_.empty() && wurzelGelesen_)
        Fehler(u"Es darf nur ein Wurzelelement geben.", p_);
    ++p_;
    const char16_t* const stelle = p_;
    const Bezeichner name = LiesBezeichner();
    attribute_.clear();
    // Attributes need white space before them: in a="1"b="2" the loop stops at b, and the missing
    // ">" is reported.
    while (NimmLeerraum() && p_ != ende_ && *p_ != '/' && *p_ != '>')
        LiesAttribut();
    const bool istLeer = Nimm(u'/');
    if (!Nimm(u'>'))
        Fehler(u"„>“ erwartet.", p_);

    // Noted before the element's own declarations are bound, as they end with it. Its prefix is
    // resolved only after them, because the same tag may declare it, as in p:a xmlns:p="u".
    const size_t bindungen = bindungen_.Stand();
    LoeseNamensraeumeAuf();
    PruefeDoppelte();
    knoten_.Art = XmlArt::Element;
    knoten_.IstLeer = istLeer;
    knoten_.Praefix = name.Praefix;
    knoten_.Name = name.Name;
    knoten_.Ns = NamensraumVon(name.Praefix, Stelle(stelle));
    knoten_.Attribute = attribute_;
    knoten_.Stelle = Stelle(stelle);
    wurzelGelesen_ = true;
    // No EndElement will come to undo the bindings, so it happens here. The node keeps its
    // namespace, which is a view of the characters and not of the binding.
    if (istLeer)
        bindungen_.ZurueckAuf(bindungen);
    else
        offen_.push_back({name, knoten_.Ns, bindungen});
}

void XmlLeser::Zerteiler::LiesAttribut() {
    XmlAttribut& attribut = attribute_.emplace_back();
    attribut.Stelle = Stelle(p_);
    const Bezeichner name = LiesBezeichner();
    attribut.Praefix = name.Praefix;
    attribut.Name = name.Name;
    NimmLeerraum();
    if (!Nimm(u'='))
        Fehler(u"„=“ erwartet.", p_);
    NimmLeerraum();
    if (p_ == ende_ || (*p_ != '"' && *p_ != '\''))
        Fehler(u"Ein Attributwert muss in Anführungszeichen stehen.", p_);
    const char16_t zeichen = *p_++;
    attribut.WertStelle = Stelle(p_);

    BeginneWert();
    // Laufe halts at both kinds of quotes. The one that didn't open the value is content, which
    // the last branch steps over.
    for (Laufe<InWert>(); p_ == ende_ || *p_ != zeichen; Laufe<InWert>()) {
        if (p_ == ende_ || *p_ == '<')
            Fehler(u"Der Attributwert ist nicht geschlossen.", p_);
        if (*p_ == '&')
            ErsetzeVerweis();
        else if (XmlLeerraum(*p_))
            ErsetzeUmbruch(u" ");
        else
            ++p_;
    }
    attribut.Unveraendert = uebernommen_ == wertAnfang_;
    attribut.Wert = Wert();
    ++p_;
}

void XmlLeser::Zerteiler::LoeseNamensraeumeAuf() {
    // Two passes, because a declaration may stand behind the attribute that uses it, as in p:b="1"
    // xmlns:p="u".
    for (XmlAttribut& attribut : attribute_) {
        if (attribut.Praefix == u"xmlns" || (attribut.Praefix.empty() && attribut.Name == u"xmlns"))
            Binde(attribut);
    }
    // Declarations already have their namespace from Binde. Attributes without a prefix stay
    // without one, since the default namespace applies to elements only.
    for (XmlAttribut& attribut : attribute_) {
        if (attribut.Ns.empty() && !attribut.Praefix.empty())
            attribut.Ns = NamensraumVon(attribut.Praefix, attribut.Stelle);
    }
}

void XmlLeser::Zerteiler::Binde(XmlAttribut& deklaration) {
    const std::u16string_view praefix = deklaration.Praefix.empty() ? u"" : deklaration.Name;
    const std::u16string_view ns = deklaration.Wert;
    // The prefix xml and its namespace are accepted only together, so declaring that pair again is
    // allowed. The prefix xmlns can't be bound at all.
    const bool istXml = praefix == u"xml";
    if (praefix == u"xmlns" || ns == XmlnsNamensraum || istXml != (ns == XmlNamensraum))
        Fehler(u"Die Präfixe und Namensräume von XML selbst sind fest.", anfang_ + deklaration.Stelle);
    if (ns.empty() && !praefix.empty())
        Fehler(u"Der Namensraum eines Präfixes darf nicht leer sein.", anfang_ + deklaration.WertStelle);
    deklaration.Ns = XmlnsNamensraum;
    bindungen_.Setze(praefix, ns);
}

std::u16string_view XmlLeser::Zerteiler::NamensraumVon(std::u16string_view praefix, size_t stelle) const {
    const auto ns = bindungen_.Finde(praefix);
    if (!ns)
        Fehler(Verbinde(u"Das Präfix „", praefix, u"“ ist nicht deklariert."), anfang_ + stelle);
    return *ns;
}

/// Two attributes are the same if their names and namespaces are, whatever the prefixes.
void XmlLeser::Zerteiler::PruefeDoppelte() {
    // Sorted, the same ones are neighbours: no number of attributes takes long.
    sortiert_.clear();
    for (const XmlAttribut& attribut : attribute_)
        sortiert_.push_back(&attribut);
    // The address can stand for the namespace because Eindeutig gives equal ones the same. With a
    // and b both bound to u, a:x and b:x agree in name and address and are found as duplicates.
    const auto bedeutung = [](const XmlAttribut* a) { return std::tuple(a->Name, a->Ns.data()); };
    std::sort(sortiert_.begin(), sortiert_.end(),
              [&](const XmlAttribut* a, const XmlAttribut* b) { return bedeutung(a) < bedeutung(b); });
    const auto doppelt = std::adjacent_find(
        sortiert_.begin(), sortiert_.end(),
        [&](const XmlAttribut* a, const XmlAttribut* b) { return bedeutung(a) == bedeutung(b); });
    // std::sort doesn't keep equal ones in the order written, so the larger offset finds the later
    // of the two.
    if (doppelt != sortiert_.end())
        Fehler(u"Das Attribut steht doppelt.", anfang_ + std::max(doppelt[0]->Stelle, doppelt[1]->Stelle));
}

void XmlLeser::Zerteiler::LiesEndElement() {
    p_ += 2;
    if (offen_.empty())
        Fehler(u"Hier ist kein Element offen.", p_);
    const OffenesElement& element = offen_.back();
    knoten_.Art = XmlArt::EndElement;
    knoten_.Praefix = element.Name.Praefix;
    knoten_.Name = element.Name.Name;
    knoten_.Ns = element.Ns;
    knoten_.Stelle = Stelle(p_);
    // Compared as written, so another prefix for the same namespace doesn't close the element. If
    // a is open, the end tag of ab matches the a, but then b stands where ">" must.
    const bool passt = Nimm(element.Name.Ganz);
    NimmLeerraum();
    if (!passt || !Nimm(u'>'))
        Fehler(Verbinde(u"Hier muss „</", element.Name.Ganz, u">“ stehen."), anfang_ + knoten_.Anfang);
    // element refers into offen_, so it must not be used after pop_back.
    bindungen_.ZurueckAuf(element.Bindungen);
    offen_.pop_back();
}

// Texts

void XmlLeser::Zerteiler::PruefeImElement() const {
    if (offen_.empty())
        Fehler(u"Ausserhalb des Wurzelelements darf kein Text stehen.", anfang_ + knoten_.Anfang);
}

void XmlLeser::Zerteiler::LiesText() {
    PruefeImElement();
    knoten_.Stelle = knoten_.Anfang;
    BeginneWert();
    // A "]" halts the run only because "]]>" may begin there. Alone it is content, and without the
    // last branch the loop would stay at it forever.
    for (Laufe<InText>(); p_ != ende_ && *p_ != '<'; Laufe<InText>()) {
        if (*p_ == '&')
            ErsetzeVerweis();
        else if (*p_ == '\r')
            ErsetzeUmbruch(u"\n");
        else if (Beginnt(u"]]>"))
            Fehler(u"„]]>“ darf nicht im Text stehen.", p_);
        else
            ++p_;
    }
    knoten_.Wert = Wert();
    // Judged after the replacements, so a text that consists of &#32; is Leerraum too.
    const bool leer = std::all_of(knoten_.Wert.begin(), knoten_.Wert.end(), XmlLeerraum);
    knoten_.Art = leer ? XmlArt::Leerraum : XmlArt::Text;
}

void XmlLeser::Zerteiler::LiesCData() {
    PruefeImElement();
    knoten_.Art = XmlArt::CData;
    knoten_.Stelle = Stelle(p_);
    BeginneWert();
    // References mean nothing here, so "&" stays as it is and only line ends are replaced.
    for (Laufe<InCData>(); !Beginnt(u"]]>"); Laufe<InCData>()) {
        if (p_ == ende_)
            Fehler(u"Der CDATA-Abschnitt ist nicht geschlossen.", p_);
        if (*p_ == '\r')
            ErsetzeUmbruch(u"\n");
        else
            ++p_;
    }
    knoten_.Wert = Wert();
    p_ += 3;
}

void XmlLeser::Zerteiler::Ersetze(std::u16string_view durch, const char16_t* bis) {
    // The first replacement of a value empties the buffer, which may still hold an earlier value.
    // For a&lt;b it then takes a and "<", both pointers go behind the semicolon, and Wert adds the
    // b.
    if (uebernommen_ == wertAnfang_)
        puffer_.clear();
    puffer_.append(uebernommen_, p_).append(durch);
    uebernommen_ = p_ = bis;
}

void XmlLeser::Zerteiler::ErsetzeUmbruch(std::u16string_view durch) {
    Ersetze(durch, p_ + (Beginnt(u"\r\n") ? 2 : 1));
}

void XmlLeser::Zerteiler::ErsetzeVerweis() {
    static constexpr std::pair<std::u16string_view, std::u16string_view> Entitaeten[] = {
        {u"&lt;", u"<"}, {u"&gt;", u">"}, {u"&amp;", u"&"}, {u"&quot;", u"\""}, {u"&apos;", u"'"}};
    // What is put in isn't read again, as p_ goes on behind the reference: &amp;lt; gives the four
    // characters &lt; and not "<".
    for (const auto& [verweis, zeichen] : Entitaeten) {
        if (Beginnt(verweis))
            return Ersetze(zeichen, p_ + verweis.size());
    }
    if (!Beginnt(u"&#"))
        Fehler(u"Die Entität ist unbekannt.", p_);
    const std::u16string_view rest = Zwischen(p_ + 2, ende_);
    const size_t laenge = rest.find(u';');
    std::u16string zeichen;
    if (laenge != rest.npos)
        HaengeSkalarAn(zeichen, ZeichenMitNummer(rest.substr(0, laenge)));
    // A reference must meet the same rule as a character written directly: &#9; passes, &#1; does
    // not.
    if (zeichen.empty() || !ErlaubteLaenge(zeichen))
        Fehler(u"Der Zeichenverweis ist ungültig.", p_);
    Ersetze(zeichen, rest.data() + laenge + 1);
}

std::u16string_view XmlLeser::Zerteiler::Wert() {
    if (uebernommen_ == wertAnfang_)
        return Zwischen(wertAnfang_, p_);
    puffer_.append(uebernommen_, p_);
    const size_t laenge = puffer_.size();
    // The copy is needed because the next value reuses puffer_, while views already handed out
    // must stay good. laenge isn't 0 here, since each replacement puts in at least one character.
    auto* const platz =
        static_cast<char16_t*>(speicher_->allocate(laenge * sizeof(char16_t), alignof(char16_t)));
    std::copy(puffer_.begin(), puffer_.end(), platz);
    return {platz, laenge};
}

// What is passed over

void XmlLeser::Zerteiler::UeberspringeKommentar() {
    // "-->" is tried before "--", so two hyphens are a fault only where they don't end the
    // comment.
    for (Laufe<InKommentar>(); !Nimm(u"-->"); Laufe<InKommentar>()) {
        if (p_ == ende_ || Beginnt(u"--"))
            Fehler(u"Der Kommentar ist nicht richtig geschlossen.", p_);
        ++p_;
    }
}

void XmlLeser::Zerteiler::UeberspringeAnweisung() {
    const char16_t* const anfang = p_;
    p_ += 2;
    UeberspringeName();
    const std::u16string_view ziel = Zwischen(anfang + 2, p_);
    // beginn_ lies before any white space, so even one blank in front of the declaration makes it
    // a fault.
    if (ziel == u"xml" && anfang == beginn_)
        return UeberspringeDeklaration();
    if (ziel.size() == 3 && (ziel[0] | 0x20) == 'x' && (ziel[1] | 0x20) == 'm' && (ziel[2] | 0x20) == 'l')
        Fehler(u"Die XML-Deklaration darf nur am Anfang stehen.", anfang);
    if (!NimmLeerraum() && !Beginnt(u"?>"))
        Fehler(u"„?>“ erwartet.", p_);
    for (Laufe<InAnweisung>(); !Nimm(u"?>"); Laufe<InAnweisung>()) {
        if (p_ == ende_)
            Fehler(u"Die Verarbeitungsanweisung ist nicht geschlossen.", p_);
        ++p_;
    }
}

void XmlLeser::Zerteiler::UeberspringeDeklaration() {
    attribute_.clear();
    while (NimmLeerraum() && !Beginnt(u"?"))
        LiesAttribut();
    auto angabe = attribute_.cbegin();
    // Moves on only if the next entry fits, which enforces the order version, encoding,
    // standalone. An entry that is unknown, repeated or out of place stays behind, so angabe
    // doesn't reach the end and the check below fails.
    const auto nimm = [&](std::u16string_view name, bool (*istGueltig)(std::u16string_view)) {
        if (angabe == attribute_.cend() || !angabe->Praefix.empty() || angabe->Name != name ||
            !angabe->Unveraendert || !istGueltig(angabe->Wert))
            return false;
        ++angabe;
        return true;
    };
    const bool hatVersion = nimm(u"version", IstVersion);
    nimm(u"encoding", IstKodierung);
    nimm(u"standalone", IstJaOderNein);
    if (!hatVersion || angabe != attribute_.cend() || !Nimm(u"?>"))
        Fehler(u"Die XML-Deklaration ist ungültig.", p_);
}

/// Ends at the first ">" outside of brackets, quotes and comments.
void XmlLeser::Zerteiler::UeberspringeDokumenttyp() {
    const char16_t* const anfang = p_;
    // Cleared at once, so a second document type falls to the branch of Lies that refuses
    // declarations.
    dokumenttypErlaubt_ = false;
    bool inKlammern = false;
    while (p_ != ende_) {
        if (Nimm(u"<!--")) {
            UeberspringeKommentar();
            continue;
        }
        if (Beginnt(u"<?")) {
            UeberspringeAnweisung();
            continue;
        }
        // Comments and instructions are taken out above, because a quote or bracket in them must
        // not count here.
        const char16_t c = *p_++;
        if (c == '"' || c == '\'')
            for (; p_ != ende_ && *p_++ != c;)
                ;
        else if (c == '[' || c == ']')
            inKlammern = c == '[';
        else if (c == '>' && !inKlammern)
            return;
    }
    Fehler(u"Der Dokumenttyp ist nicht geschlossen.", anfang);
}

// Small steps

XmlLeser::Zerteiler::Bezeichner XmlLeser::Zerteiler::LiesBezeichner() {
    // For svg:g this gives Ganz svg:g, Praefix svg and Name g. Only one colon is taken: in a:b:c
    // the second stays at p_, where the caller refuses it.
    const char16_t* const anfang = p_;
    UeberspringeName();
    if (!Nimm(u':'))
        return {Zwischen(anfang, p_), {}, Zwischen(anfang, p_)};
    const char16_t* const name = p_;
    UeberspringeName();
    return {Zwischen(anfang, p_), Zwischen(anfang, name - 1), Zwischen(name, p_)};
}

void XmlLeser::Zerteiler::UeberspringeName() {
    const size_t laenge = NamensLaenge(Zwischen(p_, ende_));
    if (!laenge)
        Fehler(u"Name erwartet.", p_);
    p_ += laenge;
}

/// Goes on to the next character of the class, or to the end; refuses what XML forbids.
template <uint8_t Klasse>
void XmlLeser::Zerteiler::Laufe() {
    // Stops before the character that it finds, so callers must step past it themselves or they
    // would loop forever.
    const char16_t* p = p_;
    for (;;) {
        // The quick path: ASCII is looked up in the table, and what lies from 128 up to the
        // surrogates is allowed without a check. A forbidden character halts it too, but lacks the
        // bit of Klasse, so ErlaubteLaenge refuses it. A surrogate pair counts as 2 units.
        while (p != ende_ && (*p < 128 ? !(Klassen[*p] & (Klasse | Verboten)) : *p < 0xD800))
            ++p;
        if (p == ende_ || Hat(*p, Klasse))
            break;
        const size_t laenge = ErlaubteLaenge(Zwischen(p, ende_));
        if (!laenge)
            Fehler(u"Das Zeichen ist in XML nicht erlaubt.", p);
        p += laenge;
    }
    p_ = p;
}

bool XmlLeser::Zerteiler::NimmLeerraum() {
    const char16_t* const anfang = p_;
    while (p_ != ende_ && XmlLeerraum(*p_))
        ++p_;
    return p_ != anfang;
}

XmlLeser::XmlLeser(std::u16string_view text, std::pmr::memory_resource* speicher, Dokumenttyp dokumenttyp)
    : zerteiler_(std::make_unique<Zerteiler>(text, speicher, dokumenttyp)) {}

XmlLeser::~XmlLeser() = default;

const XmlKnoten* XmlLeser::Lies() { return zerteiler_->Lies(); }

} // namespace Tervan
