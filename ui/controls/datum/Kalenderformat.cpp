/*
 * Holds what a culture says about dates and writes dates by its patterns. MusterTeil::Naechster
 * cuts a pattern into fields and literal text, SchreibeFeld turns a field into digits or names,
 * and a Schreiber puts them into a buffer of fixed size. Formats are checked in full when they are
 * made, so the later code can use their lists without looking at the sizes. The built-in ones are
 * made once and looked up by name or language; Folge lets objects hear of a change of language on
 * the thread where they signed up.
 */
#include "ui/controls/datum/Kalenderformat.h"

#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "basis/zahlen/Zahl.h"
#include "ui/core/Anwendung.h"
#include "ui/core/Dispatcher.h"
#include "ui/text/Standardtexte.h"

#include <mutex>

namespace Tervan::UI::Controls {

// Patterns ----------------------------------------------------------------------------------------

bool MusterTeil::Naechster(std::u16string_view muster, size_t& ort, bool vierstelligesJahr,
                           MusterTeil& teil) {
    // A caller starts with ort at 0 and calls until false comes back. Each successful call moves
    // ort on by at least one character, so such loops end.
    if (ort >= muster.size())
        return false;
    const char16_t c = muster[ort];
    // Clears what the last call left, so a part never has both a field and an old text.
    teil = {.Start = ort};
    if (c == u'\'') {
        // Without a closing quote the text runs to the end of the pattern: 'offen d gives "offen
        // d". Two quotes in a row give an empty text.
        const size_t ende = std::min(muster.find(c, ort + 1), muster.size());
        teil.Text = muster.substr(ort + 1, ende - ort - 1);
        ort = std::min(ende + 1, muster.size());
    } else if (std::u16string_view(u"dMyHhmst").find(c) != std::u16string_view::npos) {
        // A longer run is split and goes on as a new field: MMMMM is MMMM and then M, in German
        // Mai5 for May. With vierstelligesJahr a run of y stays one field, whatever its length.
        const size_t laengstes = c == u'd' || c == u'M' ? 4
                                 : c != u'y'            ? 2
                                 : vierstelligesJahr    ? muster.size()
                                                        : 5;
        const size_t ende = std::min({muster.find_first_not_of(c, ort), muster.size(), ort + laengstes});
        teil.Zeichen = c;
        teil.Anzahl = int32_t(ende - ort);
        ort = ende;
    } else {
        // A backslash is skipped and the next character taken as it is, so \d writes a d. At the
        // end of the pattern nothing follows, and the backslash stands for itself.
        ort += c == u'\\' && ort + 1 < muster.size();
        teil.Text = muster.substr(ort++, 1);
    }
    teil.Ende = ort;
    return true;
}

namespace {

/// Writes as long as there is room.
class Schreiber {
public:
    explicit Schreiber(std::span<char16_t> ziel) : ziel_(ziel) {}

    void Zeichen(char16_t c) { Text({&c, 1}); }
    void Text(std::u16string_view text) {
        // laenge_ never exceeds the size, so the difference can't wrap. Text that doesn't fit is
        // dropped whole, and voll_ stays set even if something shorter fits later.
        if (text.size() > ziel_.size() - laenge_) {
            voll_ = true;
            return;
        }
        text.copy(ziel_.data() + laenge_, text.size());
        laenge_ += text.size();
    }
    // The width is a minimum: 9 with width 2 gives 09, and 2026 with width 2 keeps its four
    // digits. A value of 0 needs a width of at least 1 to show up.
    void Zahl(int32_t wert, int32_t breite) {
        char16_t ziffern[130];
        char16_t* anfang = std::end(ziffern);
        // The digits are written from the back. The second condition stops the padding at the
        // front of the buffer.
        for (; wert > 0 || (breite > 0 && anfang > ziffern); wert /= 10, breite--)
            *--anfang = char16_t(u'0' + wert % 10);
        Text({anfang, std::end(ziffern)});
    }
    // All or nothing: once something was dropped there is no length, though the buffer holds what
    // was written before.
    std::optional<size_t> Laenge() const { return voll_ ? std::nullopt : std::optional(laenge_); }

private:
    const std::span<char16_t> ziel_;
    size_t laenge_ = 0;
    bool voll_ = false;
};

void SchreibeFeld(Schreiber& s, const MusterTeil& teil, DateTime zeit, const Kalenderformat::Angaben& format,
                  bool vierstelligesJahr) {
    const int32_t n = teil.Anzahl;
    // The lists of weekdays begin with Sunday, as the values of DayOfWeek do; months count from 1
    // and need the shift.
    const size_t wochentag = size_t(zeit.Wochentag()), monat = size_t(zeit.Monat() - 1);
    switch (teil.Zeichen) {
    // One or two letters write the number, three the short name and four the full one; months work
    // the same way.
    case u'd':
        n < 3 ? s.Zahl(zeit.Tag(), n)
              : s.Text(n == 3 ? format.Texte.WochentageKurz[wochentag] : format.Texte.Wochentage[wochentag]);
        break;
    case u'M':
        n < 3 ? s.Zahl(zeit.Monat(), n)
              : s.Text(n == 3 ? format.Texte.MonateKurz[monat] : format.Texte.Monate[monat]);
        break;
    case u'y':
        // With vierstelligesJahr even y or yy writes four digits. Otherwise one or two letters
        // keep the last two digits of the year, 26 for 2026, and longer runs set the least width.
        if (vierstelligesJahr)
            s.Zahl(zeit.Jahr(), n < 5 ? 4 : 5);
        else
            s.Zahl(n < 3 ? zeit.Jahr() % 100 : zeit.Jahr(), n);
        break;
    case u'H':
        s.Zahl(zeit.Stunde(), n);
        break;
    case u'h':
        // The shift by 11 makes 12 out of both 0 and 12: (0 + 11) % 12 + 1 is 12, and for 13 it is
        // 1.
        s.Zahl((zeit.Stunde() + 11) % 12 + 1, n);
        break;
    case u'm':
        s.Zahl(zeit.Minute(), n);
        break;
    case u's':
        s.Zahl(zeit.Sekunde(), n);
        break;
    case u't': {
        // Both are empty in the German formats, where t and tt write nothing.
        const std::u16string_view text = zeit.Stunde() < 12 ? format.Vormittag : format.Nachmittag;
        s.Text(n == 1 ? text.substr(0, 1) : text);
    }
    }
}

} // namespace

std::optional<size_t> Kalenderformat::Formatiere(DateTime zeit, std::u16string_view muster,
                                                 std::span<char16_t> ziel, bool vierstelligesJahr) const {
    Schreiber schreiber(ziel);
    MusterTeil teil;
    // The cut bounds the work and the length of the result for patterns that didn't come from a
    // checked format.
    muster = muster.substr(0, MaxMuster);
    for (size_t ort = 0; MusterTeil::Naechster(muster, ort, vierstelligesJahr, teil);) {
        if (teil.IstFeld())
            SchreibeFeld(schreiber, teil, zeit, angaben_, vierstelligesJahr);
        // Does nothing after a field, whose Text is empty.
        for (const char16_t c : teil.Text)
            schreiber.Zeichen(c);
    }
    return schreiber.Laenge();
}

std::u16string Kalenderformat::Formatiere(DateTime zeit, std::u16string_view muster,
                                          bool vierstelligesJahr) const {
    char16_t text[4096]; // 128 names of 32 characters
    const auto laenge = Formatiere(zeit, muster, text, vierstelligesJahr);
    return {text, laenge.value_or(0)};
}

// Weeks -------------------------------------------------------------------------------------------

int32_t Kalenderformat::Woche(DateTime tag, std::optional<DayOfWeek> ersterTag) const {
    // ISO weeks start on Monday, so ersterTag has no effect on them.
    const bool iso = angaben_.Wochenzaehlung == Wochenzaehlung::Iso;
    const int32_t erster = iso ? 1 : int32_t(ersterTag.value_or(angaben_.ErsterWochentag));
    // The number of days that a week must have in a year to count as its first.
    const int32_t mindestens = iso                                                        ? 4
                               : angaben_.Wochenzaehlung == Wochenzaehlung::ErsterTag     ? 1
                               : angaben_.Wochenzaehlung == Wochenzaehlung::ViertageWoche ? 4
                                                                                          : 7;
    // A week belongs to the year in which the day lies that makes it long enough there.
    const int32_t vorbei = (int32_t(tag.Wochentag()) - erster + 7) % 7;
    // In ISO weeks this is the Thursday. For Friday, 1 January 2021, four days are past, so 7 - 4
    // - 4 = -1 leads to 31 December 2020; 365 days after the start of that year make 52 full
    // weeks, hence week 53.
    const auto entscheidet = tag.PlusTage(7 - mindestens - vorbei);
    if (!entscheidet)
        return 1; // of the years 1 and 10000
    return int32_t((*entscheidet - DateTime(entscheidet->Jahr(), 1, 1)) / std::chrono::days(7)) + 1;
}

// What a culture must say -------------------------------------------------------------------------

namespace {

// Together with MaxMuster this bounds what Formatiere can write into its 4096 characters. Raising
// it means enlarging that buffer too, or long texts come back empty.
constexpr size_t maxName = 32;

// The count must be exact, because SchreibeFeld and the Datumsleser use the lists by index without
// a check. Messages count the names from 1.
void PruefeNamen(const std::vector<std::u16string>& namen, size_t anzahl, const char16_t* parameter) {
    if (namen.size() != anzahl)
        throw ArgumentException(u"Erwartet werden genau " + ZahlText(anzahl) + u" Namen, übergeben wurden " +
                                    ZahlText(namen.size()) + u".",
                                parameter);
    for (size_t i = 0; i < anzahl; i++) {
        const std::u16string name = u"Name " + ZahlText(i + 1);
        if (namen[i].empty())
            throw ArgumentException(name + u" ist leer.", parameter);
        if (namen[i].size() > maxName)
            throw ArgumentException(name + u" ist länger als " + ZahlText(maxName) + u" Zeichen.", parameter);
    }
}

void PruefeMuster(std::u16string_view muster, const char16_t* parameter) {
    if (muster.empty())
        throw ArgumentException(u"Das Muster darf nicht leer sein.", parameter);
    if (muster.size() > Kalenderformat::MaxMuster)
        throw ArgumentException(u"Das Muster darf höchstens " + ZahlText(Kalenderformat::MaxMuster) +
                                    u" Zeichen haben.",
                                parameter);
}

// Takes the values and hands them back, so the constructor can check them while it initialises
// angaben_; a bad value throws before a format exists.
Kalenderformat::Angaben Geprueft(Kalenderformat::Angaben a) {
    if (a.Name.size() > maxName)
        throw ArgumentException(u"Der Name darf höchstens " + ZahlText(maxName) + u" Zeichen haben.",
                                u"name");
    if (a.Texte.Sprache.size() != 2)
        throw ArgumentException(u"Die Sprache ist ein Kürzel aus zwei Buchstaben.", u"sprache");
    // A cast can give an enum a value without a name, and this one is used for arithmetic in
    // Woche.
    if (a.ErsterWochentag > DayOfWeek::Saturday)
        throw ArgumentOutOfRangeException(u"ersterWochentag", u"Kein gültiger Wochentag.");
    if (a.Wochenzaehlung > Wochenzaehlung::VolleWoche)
        throw ArgumentOutOfRangeException(u"wochenzaehlung", u"Keine gültige Wochenzählung.");
    PruefeNamen(a.Texte.Monate, 12, u"monate");
    PruefeNamen(a.Texte.MonateKurz, 12, u"monateKurz");
    PruefeNamen(a.Texte.Wochentage, 7, u"wochentage");
    PruefeNamen(a.Texte.WochentageKurz, 7, u"wochentageKurz");
    PruefeNamen(a.Texte.WochentageKnapp, 7, u"wochentageKnapp");
    PruefeNamen(a.Texte.WochentageBuchstabe, 7, u"wochentageBuchstabe");
    PruefeMuster(a.KurzesDatum, u"kurzesDatum");
    PruefeMuster(a.LangesDatum, u"langesDatum");
    PruefeMuster(a.MonatJahr, u"monatJahr");
    PruefeMuster(a.KurzeZeit, u"kurzeZeit");
    PruefeMuster(a.LangeZeit, u"langeZeit");
    // Only the length is limited: empty markers are allowed, as in German.
    if (a.Vormittag.size() > maxName || a.Nachmittag.size() > maxName)
        throw ArgumentException(u"Vormittag und Nachmittag dürfen höchstens " + ZahlText(maxName) +
                                u" Zeichen haben.");
    return a;
}

} // namespace

Kalenderformat::Kalenderformat(Angaben angaben) : angaben_(Geprueft(std::move(angaben))) {
    // Finds the first character of the short date that is neither a field, a digit nor a quoting
    // sign: a dot in dd.MM.yyyy, a slash in M/d/yyyy. If there is none, trenner_ keeps its
    // default.
    const auto trenner = std::ranges::find_if(angaben_.KurzesDatum, [](char16_t c) {
        return c != u'\'' && c != u'\\' && !IstBuchstabe(c) && !IstZiffer(c);
    });
    if (trenner != angaben_.KurzesDatum.end())
        trenner_ = *trenner;
    MusterTeil teil;
    // A small h outside quotes means a twelve-hour clock: h:mm tt sets the flag, HH:mm doesn't.
    for (size_t ort = 0; MusterTeil::Naechster(angaben_.KurzeZeit, ort, false, teil);)
        zwoelf_ |= teil.Zeichen == u'h';
}

// The built-in ones -------------------------------------------------------------------------------

const Kalendertexte& Kalendertexte::Fuer(std::u16string_view sprache) {
    // English must stay first, because it is what an unknown language gets. The names of weekdays
    // start with Sunday to fit the index in SchreibeFeld.
    static const Kalendertexte alle[] = {
        {u"en",
         {u"January", u"February", u"March", u"April", u"May", u"June", u"July", u"August", u"September",
          u"October", u"November", u"December"},
         {u"Jan", u"Feb", u"Mar", u"Apr", u"May", u"Jun", u"Jul", u"Aug", u"Sep", u"Oct", u"Nov", u"Dec"},
         {u"Sunday", u"Monday", u"Tuesday", u"Wednesday", u"Thursday", u"Friday", u"Saturday"},
         {u"Sun", u"Mon", u"Tue", u"Wed", u"Thu", u"Fri", u"Sat"},
         {u"Su", u"Mo", u"Tu", u"We", u"Th", u"Fr", u"Sa"},
         {u"S", u"M", u"T", u"W", u"T", u"F", u"S"}},
        {u"de",
         {u"Januar", u"Februar", u"März", u"April", u"Mai", u"Juni", u"Juli", u"August", u"September",
          u"Oktober", u"November", u"Dezember"},
         {u"Jan", u"Feb", u"Mär", u"Apr", u"Mai", u"Jun", u"Jul", u"Aug", u"Sep", u"Okt", u"Nov", u"Dez"},
         {u"Sonntag", u"Montag", u"Dienstag", u"Mittwoch", u"Donnerstag", u"Freitag", u"Samstag"},
         {u"So.", u"Mo.", u"Di.", u"Mi.", u"Do.", u"Fr.", u"Sa."},
         {u"So", u"Mo", u"Di", u"Mi", u"Do", u"Fr", u"Sa"},
         {u"S", u"M", u"D", u"M", u"D", u"F", u"S"}},
        {u"fr",
         {u"janvier", u"février", u"mars", u"avril", u"mai", u"juin", u"juillet", u"août", u"septembre",
          u"octobre", u"novembre", u"décembre"},
         {u"janv.", u"févr.", u"mars", u"avr.", u"mai", u"juin", u"juil.", u"août", u"sept.", u"oct.",
          u"nov.", u"déc."},
         {u"dimanche", u"lundi", u"mardi", u"mercredi", u"jeudi", u"vendredi", u"samedi"},
         {u"dim.", u"lun.", u"mar.", u"mer.", u"jeu.", u"ven.", u"sam."},
         {u"di", u"lu", u"ma", u"me", u"je", u"ve", u"sa"},
         {u"D", u"L", u"M", u"M", u"J", u"V", u"S"}},
        {u"it",
         {u"gennaio", u"febbraio", u"marzo", u"aprile", u"maggio", u"giugno", u"luglio", u"agosto",
          u"settembre", u"ottobre", u"novembre", u"dicembre"},
         {u"gen", u"feb", u"mar", u"apr", u"mag", u"giu", u"lug", u"ago", u"set", u"ott", u"nov", u"dic"},
         {u"domenica", u"lunedì", u"martedì", u"mercoledì", u"giovedì", u"venerdì", u"sabato"},
         {u"dom", u"lun", u"mar", u"mer", u"gio", u"ven", u"sab"},
         {u"do", u"lu", u"ma", u"me", u"gi", u"ve", u"sa"},
         {u"D", u"L", u"M", u"M", u"G", u"V", u"S"}},
    };
    const auto gefunden = std::ranges::find(alle, sprache, &Kalendertexte::Sprache);
    return gefunden == std::end(alle) ? alle[0] : *gefunden;
}

std::u16string_view Kalendertexte::WocheKurz(std::u16string_view sprache) {
    return sprache == u"de" ? u"KW" : sprache == u"fr" ? u"Sem" : sprache == u"it" ? u"Sett" : u"Wk";
}

namespace {

const std::vector<Ref<Kalenderformat>>& Eingebaute() {
    // The first two characters of the name choose the texts, so de-AT starts with the German ones
    // and then changes only January.
    auto format = [](const char16_t* name, const char16_t* kurz, const char16_t* lang) {
        Kalenderformat::Angaben a{.Name = name,
                                  .Texte = Kalendertexte::Fuer(std::u16string_view(name).substr(0, 2)),
                                  .KurzesDatum = kurz,
                                  .LangesDatum = lang,
                                  .MonatJahr = u"MMMM yyyy",
                                  .KurzeZeit = u"HH:mm",
                                  .LangeZeit = u"HH:mm:ss"};
        if (a.Texte.Sprache != u"de") {
            a.Vormittag = u"AM";
            a.Nachmittag = u"PM";
        }
        return a;
    };
    // Built on the first call and then shared; the language guarantees that this happens once even
    // if several threads arrive together.
    static const std::vector<Ref<Kalenderformat>> alle = [&] {
        constexpr auto deutsch = u"dddd, d. MMMM yyyy", romanisch = u"dddd d MMMM yyyy",
                       englisch = u"dddd, d MMMM yyyy";
        constexpr auto punkte = u"dd.MM.yyyy", striche = u"dd/MM/yyyy";
        auto at = format(u"de-AT", punkte, deutsch);
        at.Texte.Monate[0] = u"Jänner";
        at.Texte.MonateKurz[0] = u"Jän";
        auto us = format(u"en-US", u"M/d/yyyy", u"dddd, MMMM d, yyyy");
        us.KurzeZeit = u"h:mm tt";
        us.LangeZeit = u"h:mm:ss tt";
        // American weeks start on Sunday, and the one with 1 January is the first, even if only
        // that day of it lies in the new year.
        us.ErsterWochentag = DayOfWeek::Sunday;
        us.Wochenzaehlung = Wochenzaehlung::ErsterTag;
        std::vector<Ref<Kalenderformat>> formate;
        for (auto& angaben : {format(u"de-CH", punkte, deutsch), format(u"de-DE", punkte, deutsch), at,
                              format(u"fr-CH", punkte, romanisch), format(u"fr-FR", striche, romanisch),
                              format(u"it-CH", punkte, romanisch), format(u"it-IT", striche, romanisch),
                              format(u"en-CH", punkte, englisch), format(u"en-GB", striche, englisch), us})
            formate.push_back(Neu<Kalenderformat>(angaben));
        return formate;
    }();
    return alle;
}

} // namespace

Ref<Kalenderformat> Kalenderformat::Genau(std::u16string_view name) {
    // Null for a name that isn't built in; the case of ASCII letters doesn't matter.
    for (const auto& format : Eingebaute())
        if (Gleich((*format)->Name, name, GrossKlein::EgalAscii))
            return format;
    return nullptr;
}

Ref<Kalenderformat> Kalenderformat::Fuer(std::u16string_view name) {
    if (auto genau = Genau(name))
        return genau;
    // An overlong name counts as no name and ends at en-CH. For the others the language is put in
    // lower case, since StandardFuer compares it exactly: fr-BE leads to fr and so to fr-CH.
    return StandardFuer(name.size() > maxName ? u"" : NachKlein(name.substr(0, 2)));
}

Ref<Kalenderformat> Kalenderformat::StandardFuer(std::u16string_view sprache) {
    auto format = Genau(std::u16string(sprache) + u"-CH");
    // Never null, because en-CH is built in. The comparison is needed as Genau ignores case: DE
    // would find de-CH but is not equal to de, and gets en-CH.
    return format && sprache == (*format)->Texte.Sprache ? format : Genau(u"en-CH");
}

Ref<Kalenderformat> Kalenderformat::Aktuell() { return StandardFuer(Standardtexte::Sprache()); }

// Who follows the language ------------------------------------------------------------------------

namespace {

// Wer and Faden are held weakly, so an entry in the list keeps neither the object nor its
// dispatcher alive.
struct Folgender {
    Schwach<Objekt> Wer;
    Rueckruf<> Ruf;
    Schwach<Dispatcher> Faden; // to which it belongs
};

/// Forgets who is gone: controls come by the thousand, and languages seldom change.
class Folgende {
public:
    Folgende() {
        // The handler keeps a pointer to this object and is never taken off again; the object is
        // the static one in Folge, which stays at its place.
        Standardtexte::SpracheGeaendert += [this] { Melde(); };
    }
    void Nimm(Folgender neuer) {
        std::lock_guard sperre(sperre_);
        // Clearing out only at a limit that is at least twice the survivors spreads its cost over
        // many calls. With 100 left alive, the next sweep comes at 200 entries; until then those
        // gone stay in the list.
        if (alle_.size() >= naechste_) {
            std::erase_if(alle_, [](const Folgender& f) { return !f.Wer.Hole(); });
            naechste_ = std::max<size_t>(64, alle_.size() * 2);
        }
        alle_.push_back(std::move(neuer));
    }

private:
    void Melde() {
        std::vector<Folgender> stand;
        {
            // The list is copied under the lock and the callbacks run without it. A callback that
            // calls Folge would otherwise lock the same mutex twice on one thread and hang.
            std::lock_guard sperre(sperre_);
            stand = alle_;
        }
        for (const Folgender& folgender : stand) {
            // Held until the end of the round, so the direct call below runs while the object is
            // known to be there.
            const auto lebt = folgender.Wer.Hole();
            const auto faden = folgender.Faden.Hole();
            // Followers of another thread get the call posted to their dispatcher. Those of this
            // thread, and those without a dispatcher, are called at once, before the change of
            // language returns.
            if (lebt && faden && faden != Dispatcher::Aktuell())
                Anwendung::Versuche(
                    [&] { faden->Post(DispatcherPrioritaet::Normal, [ruf = folgender.Ruf] { ruf(); }); });
            else if (lebt)
                Anwendung::Versuche([&] { folgender.Ruf(); });
        }
    }

    std::mutex sperre_;
    std::vector<Folgender> alle_;
    size_t naechste_ = 64;
};

} // namespace

void Kalenderformat::Folge(Objekt& wer, Rueckruf<> ruf) {
    // Made on the first call, so the language is watched only from the time someone wants to know.
    static Folgende folgende;
    // The dispatcher of the calling thread is noted here and decides where ruf runs later, so an
    // object should sign up on the thread it belongs to.
    folgende.Nimm({Schwach<Objekt>(&wer), std::move(ruf), Schwach<Dispatcher>(Dispatcher::Aktuell())});
}

} // namespace Tervan::UI::Controls
