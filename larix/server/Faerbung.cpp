/*
 * Computes the semantic tokens of a document, as the numbers the language server protocol asks
 * for. Kodiere collects pieces in three passes: the finds, then the end tags, which copy the
 * pieces of their start tags, then prefixes, directives and markup extensions straight from the
 * lexed text. The pieces may overlap and come in any order, so they are sorted before they are
 * encoded relative to each other. Conflicts are settled during encoding, where the first piece to
 * cover a place wins.
 */
#include "larix/server/Faerbung.h"

#include "basis/text/Unicode.h"
#include "larix/server/Fundstellen.h"

namespace Tervan::UI::Larix::Sprachserver {

namespace {

constexpr size_t MaxTeile = 200'000;

// As the legend counts them.
enum Art : int32_t {
    // The values go to the client as indexes into the token types of Legende, so both lists must
    // keep the same order.
    Namensraum,
    Klasse,
    Struktur,
    Eigenschaft,
    Ereignis,
    Methode,
    Variable,
    Schluesselwort,
    Parameter,
    Aufzaehlungswert
};
// Bits, not indexes: 1, 2 and 4 stand for the first, second and third modifier of Legende. A key's
// declaration has 4 | 1 = 5.
enum Merkmal : int32_t { Erklaerung = 1, Statisch = 2, NurLesbar = 4 };

struct Teil {
    size_t Von, Laenge;
    int32_t Art, Merkmale = 0;
};
using Teile = std::vector<Teil>;

void NimmFund(const Schnappschuss& stand, const Fund& fund, Teile& teile) {
    const Spanne spanne = Fundstellen::Spanne(stand, fund);
    // Finds that are empty or fail the check against this text are left out, so that no unrelated
    // text gets coloured.
    if (spanne.Laenge() == 0 || !Fundstellen::Stimmt(stand, fund, spanne))
        return;
    const std::u16string_view worte = std::u16string_view(stand.Text).substr(spanne.Von, spanne.Laenge());
    const auto neu = [&](Art art, int32_t merkmale = 0, size_t ab = 0) {
        teile.push_back({spanne.Von + ab, spanne.Laenge() - ab, art, merkmale});
    };
    switch (fund.Art) {
    case FundArt::Klasse:
    case FundArt::Typ: {
        size_t ab = 0;
        // A prefix becomes a piece of its own: "ui:Button" at 10 gives a namespace at 10 of length
        // 2 and a type at 13 of length 6. The colon stays uncoloured.
        if (const size_t punkte = worte.find(u':');
            fund.Art == FundArt::Typ && punkte != worte.npos && punkte > 0) {
            teile.push_back({spanne.Von, punkte, Namensraum});
            ab = punkte + 1;
        }
        const auto typ = fund.Symbol.As<CSharp::ITypeSymbol>();
        return neu(typ && typ.IsValueType() ? Struktur : Klasse, 0, ab);
    }
    case FundArt::Eigenschaft:
    case FundArt::Pfadstufe:
        return neu(Eigenschaft);
    case FundArt::Ereignis:
        return neu(Ereignis);
    case FundArt::Handler:
        return neu(Methode);
    case FundArt::Name:
        return neu(Variable, Erklaerung);
    case FundArt::NameVerweis:
        return neu(Variable);
    case FundArt::Schluessel:
        return neu(Variable, NurLesbar | Erklaerung);
    case FundArt::SchluesselVerweis:
        return neu(Variable, NurLesbar);
    case FundArt::Mitglied: {
        const auto feld = fund.Symbol.As<CSharp::IFieldSymbol>();
        const bool istWert = feld && feld.ContainingType().TypeKind() == CSharp::TypeKind::Enum;
        // Only the part after the last dot is coloured, "Rot" in "Farbe.Rot". Without a dot, npos
        // + 1 wraps to 0 and the whole text is taken.
        return neu(istWert ? Aufzaehlungswert : Eigenschaft, Statisch, worte.rfind(u'.') + 1);
    }
    }
}

/// The name of an end tag looks like that of its start tag, which alone is found.
void NimmEndtags(std::u16string_view text, const std::vector<Stueck>& stuecke, Teile& teile) {
    // The binary search for the partner's pieces below needs them ordered by start.
    std::ranges::stable_sort(teile, {}, &Teil::Von);
    Tagstapel offene;
    // Gathered apart, because adding to the list during the loop would break its order.
    Teile neue;
    for (size_t i = 1; i < stuecke.size(); i++) {
        const Stueck& name = stuecke[i];
        // A tag that closes itself has no end tag, so it must leave the stack here.
        if (name.Art == StueckArt::LeerTagZu && !offene.IstLeer())
            offene.Schliesse();
        if (name.Art != StueckArt::ElementName)
            continue;
        const std::u16string_view worte = text.substr(name.Anfang, name.Laenge);
        if (stuecke[i - 1].Art == StueckArt::TagAuf) {
            offene.Oeffne({.Name = worte, .NameAnfang = name.Anfang});
            continue;
        }
        // A stray end tag is ignored; without this check the loop below would empty the stack in
        // search of a partner.
        if (!offene.Hat(worte))
            continue;
        Tag partner = offene.Schliesse();
        // Tags left open in between are given up: in <a><b></a>, b is dropped and a is the
        // partner.
        while (partner.Name != worte)
            partner = offene.Schliesse();
        // Pieces move by the distance between the two names. With the start name at 1 and the end
        // name at 30, a piece at 4 is copied to 33. Modifiers are not taken along.
        for (auto teil = std::ranges::lower_bound(teile, partner.NameAnfang, {}, &Teil::Von);
             teil != teile.end() && teil->Von < partner.NameAnfang + worte.size(); ++teil)
            neue.push_back({teil->Von - partner.NameAnfang + name.Anfang, teil->Laenge, teil->Art});
    }
    teile.insert(teile.end(), neue.begin(), neue.end());
}

bool IstWortzeichen(char16_t c, char16_t trenner) {
    return c == trenner || c == u'_' || IstBuchstabe(c) || IstZiffer(c);
}

/// A markup extension: its name, those of nested ones, and the names of its arguments.
void NimmErweiterung(std::u16string_view text, size_t von, size_t bis, Teile& teile) {
    // The range excludes the quotes. A value that starts with {} is plain text by the rules of
    // XAML, even if more braces follow.
    if (bis < von + 2 || text[von] != u'{' || text[von + 1] == u'}')
        return;
    const auto ueberspringe = [&](size_t i, auto passt) {
        while (i < bis && passt(text[i]))
            i++;
        return i;
    };
    const auto leerraum = [](char16_t c) { return IstWhiteSpace(c); };
    char16_t zitat = 0;
    for (size_t i = von; i < bis;) {
        const char16_t c = text[i];
        // Skips the escaped character as well, so an escaped quote or brace has no effect. This
        // may step past the end, which merely ends the loop.
        if (c == u'\\') {
            i += 2;
        } else if (zitat) {
            zitat = c == zitat ? u'\0' : zitat;
            i++;
        } else if (c == u'"' || c == u'\'') {
            zitat = c;
            i++;
        } else if (c == u'{') {
            const size_t name = ueberspringe(i + 1, leerraum);
            i = ueberspringe(name, [](char16_t z) { return IstWortzeichen(z, u':'); });
            if (i > name)
                teile.push_back({name, i - name, Schluesselwort});
        } else if (IstBuchstabe(c) && std::u16string_view(u"\t ,{").find(text[i - 1]) != text.npos) {
            // A word names an argument only if = follows. In {Binding Name, Mode=OneWay}, Mode is
            // coloured as a parameter, while Name is passed over. OneWay is never tried, as it
            // comes right after the =.
            const size_t ende = ueberspringe(i, [](char16_t z) { return IstWortzeichen(z, u'.'); });
            if (const size_t danach = ueberspringe(ende, leerraum); danach < bis && text[danach] == u'=')
                teile.push_back({i, ende - i, Parameter});
            i = ende;
        } else {
            i++;
        }
    }
}

void NimmStueck(std::u16string_view text, const Stueck& stueck, Teile& teile) {
    // The piece includes its quotes, so the first character is skipped, and the last one too
    // unless the closing quote is missing.
    if (stueck.Art == StueckArt::Wert)
        return NimmErweiterung(text, stueck.Anfang + 1, stueck.Ende() - !stueck.Offen, teile);
    if (stueck.Art != StueckArt::ElementName && stueck.Art != StueckArt::AttributName)
        return;
    const std::u16string_view name = text.substr(stueck.Anfang, stueck.Laenge);
    const size_t punkte = name.find(u':');
    if (punkte == name.npos || punkte == 0)
        return;
    const std::u16string_view rest = name.substr(punkte + 1);
    // The prefix of Name, Key, Class and DataType is not compared, so it may be any. These
    // directives are coloured whole; for other names only the prefix is, and the rest is left to
    // the finds.
    const bool istWort =
        stueck.Art == StueckArt::AttributName && (name.starts_with(u"xmlns:") || rest == u"Name" ||
                                                  rest == u"Key" || rest == u"Class" || rest == u"DataType");
    teile.push_back({stueck.Anfang, istWort ? name.size() : punkte, istWort ? Schluesselwort : Namensraum});
}

} // namespace

const Lsp::SemanticTokensLegend& Faerbung::Legende() {
    static const Lsp::SemanticTokensLegend legende{{u"namespace", u"class", u"struct", u"property", u"event",
                                                    u"method", u"variable", u"keyword", u"parameter",
                                                    u"enumMember"},
                                                   {u"declaration", u"static", u"readonly"}};
    return legende;
}

std::vector<int32_t> Faerbung::Kodiere(const Schnappschuss& stand, const Fundbuch& funde) {
    const std::vector<Stueck>& stuecke = stand.Stuecke();
    Teile teile;
    for (const Fund& fund : funde.Funde())
        NimmFund(stand, fund, teile);
    // Has to come after the finds, whose pieces it copies.
    NimmEndtags(stand.Text, stuecke, teile);
    for (const Stueck& stueck : stuecke)
        NimmStueck(stand.Text, stueck, teile);
    // At the same start the shorter piece comes first and wins, so a prefix beats a piece for the
    // whole name. For equal pieces the stable order prefers the find.
    std::ranges::stable_sort(teile, {}, [](const Teil& teil) { return std::pair(teil.Von, teil.Laenge); });

    std::vector<int32_t> zahlen;
    Lsp::Position davor;
    size_t frei = 0;
    for (const Teil& teil : teile) {
        // Tokens must not overlap, so a piece that starts before the end of the last one is
        // dropped. The limit counts five numbers for each token.
        if (teil.Von < frei || teil.Laenge == 0 || zahlen.size() >= 5 * MaxTeile)
            continue;
        const Lsp::Position von = stand.Position(teil.Von);
        // A piece that spans lines is left out and changes neither davor nor frei, so the next one
        // is still relative to the last token written.
        if (stand.Position(teil.Von + teil.Laenge).Line != von.Line)
            continue;
        const bool neueZeile = von.Line != davor.Line;
        zahlen.insert(zahlen.end(), {von.Line - davor.Line, von.Character - (neueZeile ? 0 : davor.Character),
                                     static_cast<int32_t>(teil.Laenge), teil.Art, teil.Merkmale});
        davor = von;
        frei = teil.Von + teil.Laenge;
    }
    return zahlen;
}

} // namespace Tervan::UI::Larix::Sprachserver
