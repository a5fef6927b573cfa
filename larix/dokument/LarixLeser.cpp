/*
 * Reads LARIX text into a tree of elements and texts, each with its line and column. Baumleser
 * pulls nodes from XmlLeser, keeps the open elements on a stack and collects finished nodes in
 * fertig_ until their parent closes. A broken limit or malformed XML throws Abbruch, which
 * LarixLeser::Lies turns into the one diagnosis of a document without a root. The tree holds views
 * into Quelle, so the document must keep that alive.
 */
#include "larix/dokument/LarixLeser.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/xml/Xml.h"

namespace Tervan::UI::Larix {

namespace {

constexpr size_t MaxZeichen = 2'097'152;
constexpr size_t MaxTiefe = 64;
constexpr size_t MaxKnoten = 20'000;
constexpr size_t MaxAttribute = 128;
constexpr size_t MaxWert = 65'536;
constexpr size_t MaxSuche = 4'096; // from the name of an attribute to its value

/// Turns offsets into places. Asked in rising order, it reads the text once.
class Ortszaehler {
public:
    explicit Ortszaehler(std::u16string_view text) : text_(text) {}

    Ort Bei(size_t stelle) {
        for (; gelesen_ < stelle; gelesen_++) {
            if (!IstZeilenende(gelesen_))
                continue;
            zeile_++;
            zeilenanfang_ = gelesen_ + 1;
        }
        return {zeile_, static_cast<int32_t>(stelle - zeilenanfang_) + 1};
    }

private:
    bool IstZeilenende(size_t i) const {
        char16_t c = text_[i];
        // A "\r\n" counts once, at its "\n".
        return c == u'\n' || (c == u'\r' && !text_.substr(i + 1).starts_with(u'\n')) || c == u'\u0085' ||
               c == u'\u2028' || c == u'\u2029';
    }

    std::u16string_view text_;
    size_t gelesen_ = 0, zeilenanfang_ = 0;
    int32_t zeile_ = 1;
};

/// Nothing but white space, comments and processing instructions, all of them closed.
bool IstOhneWurzel(std::u16string_view text) {
    size_t i = 0;
    while ((i = text.find_first_not_of(u" \t\n\r\uFEFF", i)) != text.npos) {
        bool istKommentar = text.substr(i).starts_with(u"<!--");
        if (!istKommentar && !text.substr(i).starts_with(u"<?"))
            return false;
        std::u16string_view schluss = istKommentar ? u"-->" : u"?>";
        // Searches behind the opening, so that the dashes of "<!-->" do not close it. An unclosed
        // comment answers false and is left to XmlLeser, which can tell the place of the fault.
        i = text.find(schluss, i + (istKommentar ? 4 : 2));
        if (i == text.npos)
            return false;
        i += schluss.size();
    }
    return true;
}

/// Whether a document type stands outside all comments.
bool HatDokumenttyp(std::u16string_view text) {
    for (;;) {
        // Only the text before the next comment is searched, then all up to its end is cut off; an
        // unclosed comment hides the rest.
        size_t kommentar = text.find(u"<!--");
        if (Finde(text.substr(0, kommentar), u"<!DOCTYPE", GrossKlein::EgalAscii) != text.npos)
            return true;
        size_t schluss = kommentar == text.npos ? text.npos : text.find(u"-->", kommentar + 4);
        if (schluss == text.npos)
            return false;
        text.remove_prefix(schluss + 3);
    }
}

/// Ends the reading.
struct Abbruch {
    DiagnoseInfo Diagnose;
};

[[noreturn]] void BrichAb(std::u16string id, Ort ort, std::u16string text) {
    throw Abbruch{{std::move(id), ort, 1, std::move(text)}};
}

/// What the views of a document look at.
struct Quelle {
    // Made in place and never moved, since a short string keeps its characters inside the object
    // and views into it would break.
    explicit Quelle(std::u16string text) : Text(std::move(text)) {}
    std::u16string Text;
    std::pmr::monotonic_buffer_resource Ersetztes;
};

class Baumleser {
public:
    explicit Baumleser(Quelle& quelle)
        : text_(quelle.Text), orte_(quelle.Text), xml_(quelle.Text, &quelle.Ersetztes) {}

    LxKnoten Lies();

private:
    struct OffenesElement {
        LxKnoten Knoten;
        // An index, as iterators would not survive the growth of fertig_.
        size_t ErstesKind; // in fertig_
    };

    void Nimm(const XmlKnoten& xml);
    void Beginne(const XmlKnoten& xml);
    void Beende();
    void NimmText(const XmlKnoten& xml);
    LxAttribut NimmAttribut(const XmlAttribut& xml);
    void Zaehle(Ort ort);

    std::u16string_view text_;
    Ortszaehler orte_;
    XmlLeser xml_;
    size_t anzahl_ = 0;
    std::vector<OffenesElement> offen_;
    std::vector<LxKnoten> fertig_; // the children so far of all open elements; at the end the root
};

LxKnoten Baumleser::Lies() {
    if (text_.size() > MaxZeichen)
        BrichAb(u"LX0003", Ort::Anfang,
                Formatiere(u"Die Datei hat {0} Zeichen, erlaubt sind {1}.", text_.size(), MaxZeichen));
    // Asked before parsing, so that an empty file gets its own message and not the one for
    // malformed XML.
    if (IstOhneWurzel(text_))
        BrichAb(u"LX0007", Ort::Anfang, u"Die Datei enthält kein Wurzelelement.");
    try {
        while (const XmlKnoten* xml = xml_.Lies())
            Nimm(*xml);
    } catch (const XmlException& fehler) {
        // The search for a document type only picks the message; XmlLeser has refused the text by
        // then. As it ignores case, "<!doctype a>" gets the one about DTDs.
        BrichAb(u"LX0002", orte_.Bei(fehler.Stelle()),
                HatDokumenttyp(text_)
                    ? u"DTDs und Entitätsdeklarationen sind in LARIX nicht erlaubt."
                    : u"Die Datei ist kein wohlgeformtes XML (etwa ein nicht oder falsch geschlossenes "
                      u"Element, ein doppeltes Attribut, eine unbekannte Entität oder ein ungültiges "
                      u"Zeichen).");
    }
    return std::move(fertig_.front());
}

void Baumleser::Nimm(const XmlKnoten& xml) {
    switch (xml.Art) {
    case XmlArt::Element:
        Beginne(xml);
        // An empty element is closed here, as no end follows it.
        if (xml.IstLeer)
            Beende();
        break;
    case XmlArt::EndElement:
        Beende();
        break;
    case XmlArt::Text:
    case XmlArt::CData:
        NimmText(xml);
        break;
    // Dropped without Zaehle, so indentation does not use up MaxKnoten.
    case XmlArt::Leerraum:
        break;
    }
}

void Baumleser::Beginne(const XmlKnoten& xml) {
    LxKnoten knoten{.Ns = xml.Ns, .Name = xml.Name, .Ort = orte_.Bei(xml.Stelle)};
    Zaehle(knoten.Ort);
    // Checked before the push: with 64 elements open, the next one is refused.
    if (offen_.size() == MaxTiefe)
        BrichAb(u"LX0004", knoten.Ort,
                Formatiere(u"Elemente dürfen höchstens {0} Stufen tief geschachtelt sein.", MaxTiefe));
    if (xml.Attribute.size() > MaxAttribute)
        BrichAb(u"LX0005", knoten.Ort, Formatiere(u"Ein Element hat höchstens {0} Attribute.", MaxAttribute));

    std::vector<LxAttribut> attribute;
    std::vector<LxNamensraum> namensraeume;
    attribute.reserve(xml.Attribute.size());
    for (const XmlAttribut& attribut : xml.Attribute) {
        LxAttribut a = NimmAttribut(attribut);
        // Declarations count towards MaxAttribute but leave the attributes: xmlns:x="u" has the
        // prefix xmlns and gives x, while a plain xmlns="u" has none and gives the empty prefix.
        if (attribut.Ns == XmlnsNamensraum)
            namensraeume.push_back({attribut.Praefix.empty() ? u"" : a.Name, a.Wert});
        else
            attribute.push_back(a);
    }
    knoten.Attribute = std::move(attribute);
    knoten.Namensraeume = std::move(namensraeume);
    offen_.push_back({std::move(knoten), fertig_.size()});
}

LxAttribut Baumleser::NimmAttribut(const XmlAttribut& xml) {
    LxAttribut attribut{.Ns = xml.Ns, .Name = xml.Name, .Wert = xml.Wert, .Ort = orte_.Bei(xml.Stelle)};
    if (xml.Wert.size() > MaxWert)
        BrichAb(u"LX0006", attribut.Ort,
                Formatiere(u"Der Wert hat {0} Zeichen, erlaubt sind {1}.", xml.Wert.size(), MaxWert));

    size_t namensende = xml.Stelle + xml.Name.size() + (xml.Praefix.empty() ? 0 : xml.Praefix.size() + 1);
    // Too far from its name, a value gets the place of the attribute and does not count as
    // unchanged.
    if (xml.WertStelle - namensende > MaxSuche) {
        attribut.WertOrt = attribut.Ort;
        return attribut;
    }
    attribut.WertOrt = orte_.Bei(xml.WertStelle);
    // The length of the value measures the text only if nothing was replaced, hence the order of
    // the test. A value that runs over a line break does not count as unchanged even if its
    // characters are the same.
    attribut.Unveraendert =
        xml.Unveraendert && orte_.Bei(xml.WertStelle + xml.Wert.size()).Zeile == attribut.WertOrt.Zeile;
    if (!attribut.Unveraendert) {
        const std::u16string_view rest = text_.substr(xml.WertStelle);
        attribut.Roh = rest.substr(0, rest.find(text_[xml.WertStelle - 1])); // the quote
    }
    return attribut;
}

void Baumleser::Beende() {
    // Takes all finished nodes from ErstesKind on as children and puts the element in their place.
    // For <a><b/>x</a> both a and b start at 0: b closes to [b], the text makes [b, x], and a
    // takes both, which leaves [a].
    OffenesElement element = std::move(offen_.back());
    offen_.pop_back();
    auto kinder = fertig_.begin() + static_cast<std::ptrdiff_t>(element.ErstesKind);
    element.Knoten.Kinder = std::vector(std::move_iterator(kinder), std::move_iterator(fertig_.end()));
    fertig_.erase(kinder, fertig_.end());
    fertig_.push_back(std::move(element.Knoten));
}

void Baumleser::NimmText(const XmlKnoten& xml) {
    Ort ort = orte_.Bei(xml.Stelle);
    Zaehle(ort);
    if (xml.Wert.size() > MaxWert)
        BrichAb(u"LX0006", ort,
                Formatiere(u"Der Text hat {0} Zeichen, erlaubt sind {1}.", xml.Wert.size(), MaxWert));
    fertig_.push_back({.Ort = ort, .Text = xml.Wert});
}

void Baumleser::Zaehle(Ort ort) {
    if (++anzahl_ > MaxKnoten)
        BrichAb(u"LX0005", ort, Formatiere(u"Mehr als {0} Elemente und Texte.", MaxKnoten));
}

} // namespace

Dokument LarixLeser::Lies(std::u16string pfad, std::u16string text) {
    Dokument dokument{.Pfad = std::move(pfad)};
    try {
        auto quelle = std::make_shared<Quelle>(std::move(text));
        // Wurzel is set only if the reading went through, so a document has either a root or a
        // diagnosis. Texte then takes over the buffers that the tree looks at.
        dokument.Wurzel = Baumleser(*quelle).Lies();
        dokument.Texte = std::move(quelle);
    } catch (const Abbruch& abbruch) {
        dokument.Diagnosen = std::vector{abbruch.Diagnose};
    } catch (const std::bad_alloc&) {
        dokument.Diagnosen = std::vector{DiagnoseInfo{
            u"LX0001", Ort::Anfang, 0,
            u"Interner Fehler des LARIX-Generators beim Lesen der Datei (OutOfMemoryException)."}};
    }
    return dokument;
}

} // namespace Tervan::UI::Larix
