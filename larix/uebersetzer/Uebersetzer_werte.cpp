/*
 * Converts attribute text into C# expressions according to the kind of the target type. Wandle
 * deals with type names and elements itself, then consults a cache kept with the type, and leaves
 * the rest to WandleNachArt. That function returns either an expression or nothing plus a reason,
 * which Wandle turns into the report. Text naming an element is reported only later, when the
 * names of its scope are known.
 */
#include "larix/uebersetzer/Uebersetzer.h"

#include "basis/text/Text.h"
#include "larix/dokument/PfadPruefer.h"
#include "larix/uebersetzer/Wertetexte.h"
#include "plattform/csharp/Syntaxregeln.h"

using Tervan::CSharp::ObjectDisplay::FormatLiteral;

namespace Tervan::UI::Larix {

Uebersetzer::Ausdruck Uebersetzer::Wandle(std::u16string_view text, const Steckbrief& typ, const Ziel* ziel,
                                          const Rahmen& rahmen, Ort ort) {
    // A nullable type is converted like the type beneath it and shares its cache; messages still
    // show the type as declared.
    const Steckbrief& ganz = typ.OhneNullable();
    const std::u16string_view getrimmt = Trimme(text);
    // The result depends on the prefixes of the frame, so it must not reach the cache, which knows
    // only the text.
    if (ganz.Art == Wertart::Typname && !getrimmt.empty()) {
        const Steckbrief* genannt = LoeseTyp(getrimmt, rahmen, ort); // tells itself what is wrong
        return genannt ? std::optional(Verbinde(u"typeof(", genannt->Voll, u")")) : std::nullopt;
    }
    const bool istElement = ganz.Art == Wertart::Keine && ganz.Typ.TypeKind() == CSharp::TypeKind::Class &&
                            ganz.Passt(kunde_.UIElement);
    if (istElement && CSharp::SyntaxFacts::IsValidIdentifier(getrimmt)) {
        MeldeElementOhneKonverter(text, typ, rahmen, ort);
        return std::nullopt;
    }
    // Whole numbers also depend on the property.
    constexpr size_t kurz = 64, viele = 10'000;
    // The comparison relies on the order of the enumerators: kinds up to and including Ganzzahl
    // are not cached. Text longer than 64 code units is converted anew each time.
    const bool merken = ganz.Art > Wertart::Ganzzahl && text.size() <= kurz;
    auto& gewandelte = ganz.Gewandelte();
    if (merken)
        if (auto bekannt = gewandelte.find(text); bekannt != gewandelte.end())
            return bekannt->second;
    std::u16string grund;
    auto ausdruck = WandleNachArt(text, getrimmt, ganz, ziel, grund);
    // Failures are not cached, so each place with the same bad text gets its own report. Once
    // 10,000 entries are reached no more are added, but those present are still used.
    if (!ausdruck)
        MeldeUnpassend(text, typ, ort, ganz.Art == Wertart::Keine ? OhneKonverter(typ) : grund);
    else if (merken && gewandelte.size() < viele)
        gewandelte.emplace(text, *ausdruck);
    return ausdruck;
}

Uebersetzer::Ausdruck Uebersetzer::WandleNachArt(std::u16string_view text, std::u16string_view getrimmt,
                                                 const Steckbrief& typ, const Ziel* ziel,
                                                 std::u16string& grund) {
    using namespace Wertetexte;
    auto wort = [&](std::u16string_view gesucht) { return Gleich(getrimmt, gesucht, GrossKlein::EgalAscii); };
    // Passes a failed color on unchanged, so the reason given by Farbe remains.
    auto pinsel = [](Ausdruck farbe) {
        return farbe ? Ausdruck(Verbinde(u"new global::Tervan.UI.Media.SolidColorBrush(", *farbe, u")"))
                     : farbe;
    };
    switch (typ.Art) {
    case Wertart::Text:
        // Uses the text untrimmed, since spaces belong to the string.
        return FormatLiteral(text);
    case Wertart::Wahrheitswert:
        if (wort(u"true") || wort(u"false"))
            return wort(u"true") ? u"true" : u"false";
        grund = u"True oder False erwartet.";
        return std::nullopt;
    case Wertart::Zeichen:
        // Also untrimmed, so a single space is valid. The size counts UTF-16 code units; a
        // character beyond U+FFFF takes two and is refused.
        if (text.size() == 1)
            return FormatLiteral(text[0]);
        grund = u"Genau ein Zeichen erwartet.";
        return std::nullopt;
    case Wertart::Ganzzahl:
        // Weight names count only for an int property called FontWeight. Any other text goes on to
        // Ganzzahl, so numbers work there too.
        if (ziel && ziel->Name == u"FontWeight" && typ.Sondertyp == CSharp::SpecialType::Int32)
            for (auto [name, gewicht] : Wertetexte::Schriftgewichte)
                if (Gleich(getrimmt, name, GrossKlein::Egal))
                    return std::u16string(gewicht);
        return Ganzzahl(getrimmt, typ.Sondertyp, grund);
    case Wertart::Kommazahl:
        return Kommazahl(getrimmt, typ.Sondertyp, grund);
    case Wertart::Aufzaehlung:
        return EnumWert(getrimmt, typ, grund);
    case Wertart::Uri:
        return Adresse(getrimmt, grund);
    case Wertart::Typname:
        // Reached from Wandle only with empty or blank text, as it resolves other type names
        // itself.
        grund = u"Typname erwartet.";
        return std::nullopt;
    case Wertart::Zeitspanne:
        return Zeitspanne(getrimmt, grund);
    case Wertart::Datum:
        return Datum(getrimmt, grund);
    case Wertart::Rand:
        // The braces list how many numbers are allowed: one, two or four, but not three.
        return Zahlenreihe(getrimmt, typ.Voll, {1, 2, 4}, grund);
    case Wertart::Ecken:
        return Zahlenreihe(getrimmt, typ.Voll, {1, 4}, grund);
    case Wertart::Matrix: {
        if (wort(u"Identity"))
            return typ.Voll + u".Identity";
        auto matrix = Zahlenreihe(getrimmt, typ.Voll, {6}, grund);
        // Appended even when the conversion succeeds, which does no harm because Wandle reads the
        // reason only after a failure.
        grund += u" Oder Identity.";
        return matrix;
    }
    case Wertart::Farbe:
        return Farbe(getrimmt, grund);
    case Wertart::Pinsel:
        return pinsel(Farbe(getrimmt, grund));
    case Wertart::Gitterlaenge:
        return Gitterlaenge(getrimmt, grund);
    case Wertart::Tasten:
        return Tasten(getrimmt, typ, grund);
    case Wertart::Pfadgeometrie:
        if (auto fehler = PfadPruefer::Pruefe(text)) {
            // The position is shown counting from one, so an error at the very start reads Stelle
            // 1.
            grund = Formatiere(u"{0} (Stelle {1})", fehler->Text, fehler->Stelle + 1);
            return std::nullopt;
        }
        return Verbinde(u"global::Tervan.UI.Markup.LarixHilfen.Geometrie(", FormatLiteral(text), u")");
    case Wertart::Punktliste:
        return Punktliste(getrimmt, grund);
    case Wertart::Zahlenliste:
        return Zahlenliste(getrimmt, grund);
    case Wertart::Keine:
        // Leaves the reason empty; Wandle puts the text from OhneKonverter in its place.
        break;
    }
    return std::nullopt;
}

void Uebersetzer::MeldeUnpassend(std::u16string_view text, const Steckbrief& typ, Ort ort,
                                 std::u16string_view grund) {
    // Empty text still gets a marked width of one.
    Melde(u"LX0300", ort, std::max<size_t>(text.size(), 1), u"„", text, u"“ passt nicht zu ", typ.Anzeige(),
          u": ", grund);
}

std::u16string Uebersetzer::OhneKonverter(const Steckbrief& typ) const {
    return Verbinde(u"Für ", typ.Anzeige(), u" gibt es keinen Typkonverter; den Wert ",
                    kunde_.HatElemente(typ.OhneFragezeichen())
                        ? u"als Kindelement oder mit einer Markup-Erweiterung angeben."
                        : u"mit {Binding …} oder {x:Static …} angeben.");
}

/// Whoever writes the name of an element where the element itself belongs gets to know how to refer to it.
/// Names may follow later in the file.
void Uebersetzer::MeldeElementOhneKonverter(std::u16string_view text, const Steckbrief& typ,
                                            const Rahmen& rahmen, Ort ort) {
    Namensbereich& bereich = **rahmen.Namen;
    // The text is copied because the message is produced later. The type and the scope are held by
    // reference and must live until then.
    bereich.Aufgeschoben.push_back([this, text = std::u16string(text), &typ, &bereich, ort] {
        const std::u16string_view name = Trimme(text);
        MeldeUnpassend(text, typ, ort,
                       bereich.Namen.contains(name)
                           ? Verbinde(u"„", name,
                                      u"“ ist ein x:Name, aber ein Name allein ist kein Wert; {x:Reference ",
                                      name, u"} verwenden.")
                           : OhneKonverter(typ));
    });
}

} // namespace Tervan::UI::Larix
