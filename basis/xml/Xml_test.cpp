/*
 * Checks XmlLeser mainly against expat: both read the same randomly damaged texts, each writes
 * what it saw into a Protokoll, and the two strings must be equal, positions included. LiesSelbst
 * builds the one from the reader's nodes, the class Expat the other from callbacks; a refused text
 * gives an empty string on either side. Further tests pin down the error positions, the running
 * time on hostile shapes of text, the skipping of document types and the recognition of encodings.
 */
#include "basis/xml/Xml.h"

#include "basis/speicher/Bytes.h"
#include "basis/text/Text.h"

#include <expat.h>
#include <gtest/gtest.h>
#include <random>

using namespace Tervan;

namespace {

/// What a reader saw, one line for each event; empty if it refused the text.
using Protokoll = std::string;

std::string Zeile(size_t stelle, const char* art, std::u16string_view inhalt) {
    return std::to_string(stelle) + " " + art + " " + NachUtf8(inhalt) + "\n";
}

// Joins namespace and name with U+0001, the separator that XML_ParserCreateNS is given below, and
// leaves a name without a namespace bare, as expat does.
std::u16string Voll(std::u16string_view ns, std::u16string_view name) {
    return ns.empty() ? std::u16string(name) : std::u16string(ns) + u"\x01" + std::u16string(name);
}

// Brings the nodes into the order in which expat calls its handlers: namespace declarations, the
// start of the element, its other attributes, and an end for an empty element too.
Protokoll LiesSelbst(std::u16string_view text) {
    Protokoll p;
    try {
        XmlLeser leser(text);
        while (const XmlKnoten* knoten = leser.Lies()) {
            switch (knoten->Art) {
            case XmlArt::Element:
                for (const XmlAttribut& a : knoten->Attribute) {
                    // A default declaration has no prefix and is written as "=urn:a", one for x as
                    // "x=urn:x". The second loop leaves these attributes out, because expat does
                    // not report them as attributes.
                    if (a.Ns == XmlnsNamensraum)
                        p += Zeile(knoten->Anfang, "ns",
                                   (a.Praefix.empty() ? u"" : std::u16string(a.Name)) + u"=" +
                                       std::u16string(a.Wert));
                }
                // Stelle has to be one past the "<", since Expat writes the start and its
                // attributes with an offset of 1.
                p += Zeile(knoten->Stelle, "<", Voll(knoten->Ns, knoten->Name));
                for (const XmlAttribut& a : knoten->Attribute) {
                    if (a.Ns != XmlnsNamensraum)
                        p += Zeile(knoten->Stelle, "@", Voll(a.Ns, a.Name) + u"=" + std::u16string(a.Wert));
                }
                if (!knoten->IstLeer)
                    break;
                [[fallthrough]];
            case XmlArt::EndElement:
                // Expat places the end of an empty element just behind its tag: if <b/> begins at
                // 3, its end is reported at 7.
                p += Zeile(knoten->IstLeer ? knoten->Ende : knoten->Anfang, ">",
                           Voll(knoten->Ns, knoten->Name));
                break;
            case XmlArt::CData:
                p += Zeile(knoten->Anfang, "cdata", knoten->Wert);
                break;
            default:
                p += Zeile(knoten->Stelle, "text", knoten->Wert);
            }
        }
    } catch (const XmlException& e) {
        // Equality is allowed, for a text that stops too early fails at its very end.
        EXPECT_LE(e.Stelle(), text.size());
        // Drops the events before the error, so the two readers need only agree that a text is
        // refused, not how far they got.
        return {};
    }
    return p;
}

/// The same through expat, which reads UTF-16 too and so counts the same offsets.
class Expat {
public:
    // One object serves one text, as p_ is never cleared. The handlers find the object through the
    // user data and its position through parser_, so both are set before parsing starts.
    Protokoll Lies(std::u16string_view text) {
        // The encoding named here overrides the one in the XML declaration; otherwise the "utf-8"
        // of the first sample would contradict the UTF-16 bytes.
        parser_ = XML_ParserCreateNS("UTF-16LE", '\x01');
        XML_SetUserData(parser_, this);
        XML_SetElementHandler(
            parser_,
            [](void* e, const char* name, const char** attribute) {
                Expat& ich = Ich(e);
                // Expat may deliver one run of text in several pieces. They are gathered in text_
                // and written as one line when the next event comes, so every handler but the one
                // for text has to close the run first or refuse the document.
                ich.SchliesseText();
                ich.Schreibe(1, "<", name);
                for (; *attribute; attribute += 2)
                    ich.Schreibe(1, "@", std::string(attribute[0]) + "=" + attribute[1]);
            },
            [](void* e, const char* name) {
                Expat& ich = Ich(e);
                ich.SchliesseText();
                ich.Schreibe(0, ">", name);
            });
        XML_SetNamespaceDeclHandler(
            parser_,
            [](void* e, const char* praefix, const char* uri) {
                Ich(e).SchliesseText();
                // The prefix is null for a default declaration, the URI for one that is taken
                // back, as in xmlns=''.
                Ich(e).Schreibe(0, "ns", std::string(praefix ? praefix : "") + "=" + (uri ? uri : ""));
            },
            nullptr);
        XML_SetCharacterDataHandler(parser_, [](void* e, const char* text, int laenge) {
            Expat& ich = Ich(e);
            // Only the first piece of a run fixes its position. Inside a CDATA section art_ is
            // already set, so its text joins the section instead of opening a run.
            if (!ich.art_) {
                ich.art_ = "text";
                ich.stelle_ = ich.Stelle();
            }
            ich.text_.append(text, laenge);
        });
        XML_SetCdataSectionHandler(
            parser_,
            [](void* e) {
                Ich(e).SchliesseText();
                Ich(e).art_ = "cdata";
                Ich(e).stelle_ = Ich(e).Stelle();
            },
            [](void* e) { Ich(e).SchliesseText(); });
        // Comments and instructions leave no line but split the text around them: "ä<!--x-->z"
        // gives two runs.
        XML_SetCommentHandler(parser_, [](void* e, const char*) { Ich(e).SchliesseText(); });
        XML_SetProcessingInstructionHandler(
            parser_, [](void* e, const char*, const char*) { Ich(e).SchliesseText(); });
        // XmlLeser refuses document types unless told otherwise, so expat is stopped here;
        // XML_Parse then reports failure and the Protokoll is empty.
        XML_SetStartDoctypeDeclHandler(parser_, [](void* e, const char*, const char*, const char*, int) {
            XML_StopParser(Ich(e).parser_, false);
        });
        // expat itself takes any version.
        XML_SetXmlDeclHandler(parser_, [](void* e, const char* version, const char*, int) {
            // Accepts "1." followed by one or more digits: "1.0" and "1.17" pass, while "1.",
            // "1.x" and "2.0" stop the parser.
            if (!version || std::string_view(version).substr(0, 2) != "1." || version[2] == 0 ||
                version[2 + strspn(version + 2, "0123456789")])
                XML_StopParser(Ich(e).parser_, false);
        });
        const auto* bytes = reinterpret_cast<const char*>(text.data());
        const bool gut = XML_Parse(parser_, bytes, static_cast<int>(text.size() * 2), true) == XML_STATUS_OK;
        XML_ParserFree(parser_);
        return gut ? p_ : Protokoll();
    }

private:
    static Expat& Ich(void* e) { return *static_cast<Expat*>(e); }
    // Expat counts bytes, XmlLeser UTF-16 units of two bytes each.
    size_t Stelle() const { return static_cast<size_t>(XML_GetCurrentByteIndex(parser_)) / 2; }
    void Schreibe(size_t versatz, const char* art, const std::string& inhalt) {
        p_ += std::to_string(Stelle() + versatz) + " " + art + " " + inhalt + "\n";
    }
    void SchliesseText() {
        if (art_)
            p_ += std::to_string(stelle_) + " " + art_ + " " + text_ + "\n";
        art_ = nullptr;
        text_.clear();
    }

    XML_Parser parser_ = nullptr;
    Protokoll p_;
    // Null while no run is open; SchliesseText then writes nothing.
    const char* art_ = nullptr;
    size_t stelle_ = 0;
    std::string text_;
};

// Each sample is well formed as it stands. Among them are CR LF and a lone CR, a reference beyond
// 16 bits, prefixes bound anew further inside and a default namespace that is taken back.
const std::u16string_view Vorlagen[] = {
    u"<?xml version=\"1.0\" encoding='utf-8' standalone=\"yes\"?>\r\n<!-- Kopf -->\n"
    u"<Fenster xmlns=\"urn:a\" xmlns:x='urn:x' x:Name=\"f1\" Titel='Grüße &amp; &#x1F600;'>\r\n"
    u"  <Liste.Zeilen a=\"1\" x:a='2\t3'><b/></Liste.Zeilen>\r  Text &lt; mehr<![CDATA[ <roh> "
    u"]]>\n</Fenster>\n",
    u"<a><b c='1' d=\"{Binding 'x'}\"/>ä\u0085\u2028<!--x--><?pi y?> z<p:q xmlns:p='u' xmlns:r='u' p:s='' "
    u"r:t=''>&#65;</p:q></a>",
    u"\uFEFF<x:a xmlns:x='1'><x:a xmlns:x='2' xmlns='3'><a xmlns=''/>]]&gt;</x:a></x:a><?ende?>",
};

// The bar separates the pieces, so none can contain one. Many are harmless in one place and
// forbidden in another; some, like U+0001 or the surrogate &#55296;, are forbidden everywhere.
const std::vector<std::u16string_view> Stuecke = Teile(
    u"<|>|/|\"|'|&|;|=| |\r|\n|\t|]]>|!|<!--|-->|--|?>|<?|<?xml "
    u"|<![CDATA[|x:|:|a|</a>|<a>|xmlns|1|-|.|ä|·|\u0001|\u0085"
    u"|\u0300|\u2028|\uFFFE|&x;|&#0;|&#xD;|&#32;|&#55296;|&#x1f60a;|&#x110000;| b='1'| xmlns=''| xmlns:x=''"
    u"| xmlns:y='urn:x'| xmlns:xml='u'| xml:lang='de'|<!DOCTYPE a>",
    u'|');

std::u16string Veraendere(std::u16string text, std::mt19937& zufall) {
    const auto bis = [&zufall](size_t n) { return static_cast<size_t>(zufall() % n); };
    // One change, or two in a quarter of the cases.
    for (size_t n = 1 + (bis(4) == 0); n; --n) {
        const size_t stelle = bis(text.size() + 1);
        // Capped at what is left of the text; stelle may be its end, where the length becomes 0.
        const size_t laenge = std::min(bis(2) ? 1 : bis(12), text.size() - stelle);
        switch (bis(3)) {
        case 0:
            text.erase(stelle, laenge);
            break;
        case 1:
            text.insert(bis(text.size() + 1), text.substr(stelle, laenge));
            break;
        default:
            // With a factor of 0 nothing is removed and the piece is merely inserted.
            text.replace(stelle, bis(2) * laenge, Stuecke[bis(Stuecke.size())]);
        }
    }
    return text;
}

} // namespace

TEST(XmlLeser, LiestWieExpat) {
    // The seed is fixed, so a failing text turns up again in the next run. Each of the three
    // samples is varied 2000 times.
    std::mt19937 zufall(5);
    for (int i = 0; i < 6000; ++i) {
        const std::u16string text = Veraendere(std::u16string(Vorlagen[i % std::size(Vorlagen)]), zufall);
        ASSERT_EQ(LiesSelbst(text), Expat().Lies(text)) << NachUtf8(text);
    }
}

TEST(XmlLeser, NenntDieStelleDesFehlers) {
    // The bar marks the first character that cannot stand where it stands.
    for (std::u16string text : {
             u"<!-- -->|",
             u"|a",
             u"<a>|</b></a>",
             u"<a></a>|<b/>",
             u"<a>b|",
             u"<a b='1' |b='2'/>",
             u"<a b='1'|c='2'/>",
             u"<a b=|1/>",
             u"<a b='|<'/>",
             u"<a>&amp;|&b;</a>",
             u"<a>x|\u0001</a>",
             u"<a |p:b=''/>",
             u"<|p:a/>",
             u" |<?xml version='1.0'?><a/>",
             u"<!-- a |-- b --><a/>",
             u"|<!DOCTYPE a><a/>",
             u"<a>\r\nä|]]></a>",
         }) {
        // The bar's own index is the expected position once it is erased, as only what follows
        // moves: "<a>|</b></a>" expects 3.
        const size_t stelle = text.find(u'|');
        text.erase(stelle, 1);
        try {
            XmlLeser leser(text);
            while (leser.Lies()) {
            }
            // Reached only if the reader accepts the faulty text.
            ADD_FAILURE() << NachUtf8(text);
        } catch (const XmlException& e) {
            EXPECT_EQ(e.Stelle(), stelle) << NachUtf8(text) << ": " << e.what();
        }
    }
}

// Were any of these read in more than linear time, the test would run into its time limit.
TEST(XmlLeser, BrauchtFuerKeinenTextLange) {
    // Puts the running number into up to three places of the pattern; snprintf ignores surplus
    // arguments. A filled pattern must stay below 64 characters, because snprintf returns the full
    // length even when it cuts.
    const auto wiederhole = [](const char* stueck, int anzahl) {
        std::string text;
        char platz[64];
        for (int i = 0; i < anzahl; ++i)
            text.append(platz, static_cast<size_t>(snprintf(platz, sizeof platz, stueck, i, i, i)));
        return text;
    };
    // The two namespace names differ only in their last character. Comparing them anew for p:b and
    // q:b in each of 50,000 elements would take some 25 billion steps.
    const std::string lang(500'000, 'u');
    for (const std::string& text : {
             "<a" + wiederhole(" b%d=''", 100'000) + "/>",
             "<a" + wiederhole(" xmlns:p%d='u' p%d:a%d=''", 50'000) + "/>",
             "<a" + wiederhole(" xmlns:p%d='u'", 50'000) + ">" + wiederhole("<p%d:a/>", 50'000) + "</a>",
             "<a xmlns:p='" + lang + "1' xmlns:q='" + lang + "2'>" +
                 wiederhole("<a p:b='' q:b=''/>", 50'000) + "</a>",
             wiederhole("<a>", 300'000) + wiederhole("</a>", 300'000),
             "<a b='" + wiederhole("&amp;\r", 150'000) + "'>" + wiederhole("]", 500'000) + "</a>",
         }) {
        const std::u16string text16 = VonUtf8(text);
        XmlLeser leser(text16);
        while (leser.Lies()) {
        }
    }
}

TEST(XmlLeser, UebergehtDokumenttypen) {
    // Quotes and comments hide ">" and "]" from the search for the end. Declared entities are not
    // kept, so &e; is refused though &lt; is read. The last three have a second document type, one
    // behind the root and an unclosed quote.
    const std::pair<std::u16string_view, bool> faelle[] = {
        {u"<?xml version='1.0'?><!DOCTYPE a PUBLIC '-//>' \"x'y\"><a/>", true},
        {u"<!DOCTYPE a [<!ENTITY e \"]>\"><!-- it's > ] --><!ELEMENT a ANY>]><a>&lt;</a>", true},
        {u"<!DOCTYPE a [<!ENTITY e 'x'>]><a>&e;</a>", false},
        {u"<!DOCTYPE a><!DOCTYPE a><a/>", false},
        {u"<a/><!DOCTYPE a>", false},
        {u"<!DOCTYPE a '><a/>", false},
    };
    for (auto& [text, gut] : faelle) {
        auto lies = [&](std::u16string_view t) {
            for (XmlLeser leser(t, nullptr, Dokumenttyp::Uebergangen); leser.Lies();)
                ;
        };
        if (gut)
            EXPECT_NO_THROW(lies(text)) << NachUtf8(text);
        else
            EXPECT_THROW(lies(text), XmlException) << NachUtf8(text);
    }
}

TEST(XmlText, ErkenntDieKodierung) {
    using namespace std::string_literals;
    // The suffix s keeps the zero bytes, at which a plain literal would end. The byte order mark
    // and the declaration stay in the decoded text, and unfinished markup passes, since only the
    // encoding matters here.
    const std::pair<std::string, std::u16string_view> faelle[] = {
        {"<ä/>", u"<ä/>"},
        {"\xEF\xBB\xBF<ä/>", u"\uFEFF<ä/>"},
        {"<\0\xE4\0/\0"s, u"<ä/"},
        {"\xFE\xFF\0<\0\xE4"s, u"\uFEFF<ä"},
        {"<?xml version='1.0' encoding=\"ISO-8859-1\"?>\xE4",
         u"<?xml version='1.0' encoding=\"ISO-8859-1\"?>ä"},
        {"<?xml encoding='Windows-1252'?>\x80", u"<?xml encoding='Windows-1252'?>€"},
        {"<?xml encoding='utf-8'?>ä", u"<?xml encoding='utf-8'?>ä"},
    };
    auto lies = [](std::string_view datei) { return XmlText(AlsBytes(datei)); };
    for (auto& [datei, text] : faelle)
        EXPECT_EQ(NachUtf8(lies(datei)), NachUtf8(text));
    // Refused are a byte that is not valid UTF-8 where nothing is declared, an unknown encoding
    // and a byte above 127 in ASCII.
    for (const char* datei : {"<\xE4/>", "<?xml encoding='KOI-99'?>", "<?xml encoding='US-ASCII'?>\xE4"})
        EXPECT_THROW(lies(datei), XmlException) << datei;
}
