/*
 * Writes the ids by which documentation files name symbols, and fetches the comment above a
 * declaration from the source text. DokuId chooses the letter for the kind of symbol, goes back to
 * the symbol as it was declared, and lets IdSchreiber append to one string. DokuText works apart
 * from that: it goes up line by line from the place of the declaration and answers the comment
 * without its signs. Both answer an empty text when there is nothing to give.
 */
#include "plattform/csharp/Dokumentation.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"

#include <algorithm>

namespace Tervan::CSharp {

namespace {

/// Writes names as compilers do in documentation files: "N.Outer`1.Inner", "N.List{System.Int32}", "`0".
class IdSchreiber {
public:
    std::u16string Aus;

    // The form for a declaration, with the count of type parameters: "N.Outer`1.Inner". With
    // Vorsatz it calls itself for the outer types, so the outermost is written first.
    void Typname(const Typ& typ) {
        Vorsatz(typ);
        Aus += typ.Name;
        if (!typ.Argumente.empty())
            Aus += u'`' + ZahlText(typ.Argumente.size());
    }

    // The form for a use, with the arguments in braces: "N.List{System.Int32}".
    void Verweis(const Typ& typ) {
        // Types can hold the same argument many times over, so the written form can be far larger
        // than the type itself. Past the limit nothing more is added, and the id is cut short.
        if (Aus.size() > Grenze)
            return;
        // Type parameters are written by position, not by name. Those of a type count on from the
        // outer types: in Basis<T>.Innen<U>, T is `0 and U is `1. Those of a method have two
        // backticks and begin at 0 again.
        if (typ.Form == TypeKind::TypeParameter) {
            bool methode = typ.In->Art != SymbolKind::NamedType;
            size_t davor = 0;
            for (const Typ* t = methode ? nullptr : static_cast<const Typ*>(typ.In)->Aussen; t; t = t->Aussen)
                davor += t->Argumente.size();
            Aus += (methode ? u"``" : u"`") + ZahlText(davor + typ.Stelle);
        } else if (typ.Form == TypeKind::Array) {
            Verweis(*typ.Element);
            Aus += u'[';
            // Only arrays with more than one dimension write their bounds: rank 1 gives "[]", rank
            // 2 gives "[0:,0:]".
            for (int i = 0; typ.Rang > 1 && i < typ.Rang; i++)
                Aus += i ? u",0:" : u"0:";
            Aus += u']';
        } else if (typ.Form == TypeKind::Pointer) {
            Verweis(*typ.Element);
            Aus += u'*';
        } else {
            // An outer type is written as a use as well, so its own arguments stay with it:
            // "Basis{System.Int32}.Innen{System.String}".
            if (typ.Aussen) {
                Verweis(*typ.Aussen);
                Aus += u'.';
            } else if (typ.Raum) {
                Vorsatz(typ);
            }
            Aus += typ.Name;
            for (size_t i = 0; i < typ.Argumente.size(); i++) {
                Aus += i ? u',' : u'{';
                Verweis(*typ.Argumente[i]);
            }
            Aus += typ.Argumente.empty() ? u"" : u"}";
        }
    }

    void Glied(const CSharp::Glied& g) {
        // Takes the definition of the type, so the id says "K`1" even if the member was found in a
        // filled type.
        const auto& in = *static_cast<const Typ*>(g.In)->Definition;
        Typname(in);
        Aus += u'.';
        std::u16string name(g.Indexer ? u"Item" : g.Name);
        // A dot inside the name would look like a separator. ".ctor" becomes "#ctor", and a name
        // such as "I<A,B>.M" becomes "I{A@B}#M".
        for (char16_t& c : name)
            c = c == u'.' ? u'#' : c == u'<' ? u'{' : c == u'>' ? u'}' : c == u',' ? u'@' : c;
        Aus += name;
        if (!g.Typparameter.empty())
            Aus += u"``" + ZahlText(g.Typparameter.size());
        for (size_t i = 0; i < g.Parameter.size(); i++) {
            Aus += i ? u',' : u'(';
            Verweis(*g.Parameter[i]->Typ);
            // Every kind of passing by reference gets the same "@".
            Aus += g.Parameter[i]->Verweis == RefKind::None ? u"" : u"@";
        }
        Aus += g.Parameter.empty() ? u"" : u")";
        // Conversions may differ in their result alone, so only with it is the id unique.
        if (g.Methodenart == MethodKind::Conversion) {
            Aus += u'~';
            Verweis(*g.Typ);
        }
    }

private:
    static constexpr size_t Grenze = 100'000;

    void Vorsatz(const Typ& typ) {
        if (typ.Aussen)
            Typname(*typ.Aussen);
        else
            Aus += typ.Raum->Voll;
        // The global namespace has an empty name and gets no dot. A type without an outer one must
        // have its namespace set here.
        if (typ.Aussen || !typ.Raum->Voll.empty())
            Aus += u'.';
    }
};

} // namespace

std::u16string DokuId(const Daten& symbol) {
    IdSchreiber s;
    switch (symbol.Art) {
    case SymbolKind::NamedType: {
        const auto& typ = static_cast<const Typ&>(symbol);
        if (!typ.Definition)
            return {};
        s.Aus = u"T:";
        s.Typname(*typ.Definition);
        return s.Aus;
    }
    case SymbolKind::Field:
        s.Aus = u"F:";
        break;
    case SymbolKind::Property:
        s.Aus = u"P:";
        break;
    case SymbolKind::Event:
        s.Aus = u"E:";
        break;
    case SymbolKind::Method:
        s.Aus = u"M:";
        break;
    default:
        return {};
    }
    // Only the four kinds of members get this far, which is what makes the cast valid.
    s.Glied(*static_cast<const Glied&>(symbol).Ursprung);
    return s.Aus;
}

// Comments ---------------------------------------------------------------------------

namespace {

/// The line that ends at `ende`, without the space before it. `ende` moves to the end of the line above.
std::u16string_view LetzteZeile(std::u16string_view text, size_t& ende) {
    size_t anfang = ende;
    while (anfang > 0 && !IstZeilenende(text[anfang - 1]))
        anfang--;
    std::u16string_view zeile = text.substr(anfang, ende - anfang);
    // CR LF counts as one end; taken singly, it would give an empty line in between. npos says
    // that no line is left above.
    ende = anfang == 0 ? text.npos : anfang - (anfang > 1 && text.substr(anfang - 2, 2) == u"\r\n" ? 2 : 1);
    while (!zeile.empty() && (zeile[0] == u' ' || zeile[0] == u'\t'))
        zeile.remove_prefix(1);
    return zeile;
}

/// Of "/** … */" with or without stars before its lines.
std::u16string Blockkommentar(std::u16string_view kommentar) {
    std::u16string aus;
    for (std::u16string_view zeile : Teile(kommentar.substr(3, kommentar.size() - 5), u'\n')) {
        std::u16string_view rest = Trimme(zeile);
        if (rest.starts_with(u'*'))
            rest = Trimme(rest.substr(1));
        (aus += rest) += u'\n';
    }
    return aus;
}

} // namespace

std::u16string DokuText(std::u16string_view text, int32_t ort) {
    constexpr size_t MaxKommentar = 65'536;
    size_t ende = static_cast<size_t>(ort);
    while (ende > 0 && (text[ende - 1] == u' ' || text[ende - 1] == u'\t'))
        ende--;
    if (ende > 0 && !IstZeilenende(text[ende - 1]))
        return {}; // something else begins the line
    // Drops the line of the declaration itself, which holds only space before it. On the first
    // line of the text this sets npos, and the loop doesn't run.
    LetzteZeile(text, ende);
    std::vector<std::u16string_view> zeilen;
    while (ende != text.npos) {
        // LetzteZeile moves "ende" upwards, but a block comment has to be cut at the lower end of
        // this line.
        size_t unten = ende;
        std::u16string_view zeile = LetzteZeile(text, ende);
        // Four or more slashes are an ordinary remark.
        if (zeile.starts_with(u"///") && !zeile.starts_with(u"////")) {
            zeilen.push_back(zeile.substr(zeile.size() > 3 && zeile[3] == u' ' ? 4 : 3));
        } else if (std::u16string_view rest = Trimme(zeile); rest.ends_with(u"*/") && zeilen.empty()) {
            const size_t oben = unten - std::min(unten, MaxKommentar);
            std::u16string_view davor = Trimme(text.substr(oben, unten - oben));
            size_t anfang = davor.rfind(u"/*");
            bool doku = anfang != davor.npos && davor.size() - anfang > 5 && davor[anfang + 2] == u'*';
            return doku ? Blockkommentar(davor.substr(anfang)) : std::u16string();
        } else if (!zeilen.empty() || !(rest.empty() || rest.starts_with(u"//"))) {
            // Empty lines and ordinary remarks may stand between the comment and the declaration.
            // Once a "///" line has been found, the first other line ends it.
            break;
        }
    }
    std::u16string aus;
    // The lines were gathered from the bottom up and are turned round here.
    for (auto zeile = zeilen.rbegin(); zeile != zeilen.rend(); ++zeile)
        (aus += *zeile) += u'\n';
    return aus;
}

} // namespace Tervan::CSharp
