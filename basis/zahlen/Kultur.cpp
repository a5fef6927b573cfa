/*
 * Finds the way to write numbers for a language and country in a fixed table. Aktuell and
 * Oberflaeche first look for a Kulturwechsel on their thread and otherwise use what the
 * environment said at their first call. Both read it through AusUmgebung, but just the culture for
 * numbers is then matched to the table by Fuer.
 */
#include "basis/zahlen/Kultur.h"

#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"

#include <algorithm>

namespace Tervan {

namespace {

// Not in the table below, so Fuer doesn't return it for an empty name; that gives de-DE.
constexpr Kultur invariant{u"", u".", u",", u"n %", u"¤n", u"Infinity"};

// The first culture of a language stands for its other countries, de-DE for all other languages.
constexpr Kultur kulturen[] = {
    {u"de-DE", u",", u".", u"n\u00A0%", u"n\u00A0€"},
    {u"de-AT", u",", u"\u00A0", u"n\u00A0%", u"€\u00A0n"},
    {u"de-CH", u".", u"’", u"n%", u"CHF\u00A0n"},
    {u"en-US", u".", u",", u"n%", u"$n"},
    {u"en-GB", u".", u",", u"n%", u"£n"},
    {u"en-CH", u".", u"’", u"n%", u"CHF\u00A0n"},
    {u"fr-FR", u",", u"\u202F", u"n\u00A0%", u"n\u00A0€"},
    {u"fr-CH", u",", u"\u202F", u"n%", u"n\u00A0CHF"},
    {u"it-IT", u",", u".", u"n%", u"n\u00A0€"},
    {u"it-CH", u".", u"’", u"n%", u"CHF\u00A0n"},
};

/// "de_AT.UTF-8@euro" in the first of the variables that names a language becomes "de-AT".
std::u16string AusUmgebung(std::initializer_list<std::u16string_view> variablen) {
    for (std::u16string_view variable : variablen) {
        std::u16string name = Umgebungsvariable(variable).value_or(u"");
        // Without . or @ the search gives npos, which erase would refuse with an exception; min
        // makes it the end, where nothing is cut.
        name.erase(std::min(name.find_first_of(u".@"), name.size()));
        std::replace(name.begin(), name.end(), u'_', u'-');
        if (!name.empty() && name != u"C" && name != u"POSIX")
            return name;
    }
    return u"de-DE";
}

// Innermost change on this thread; the outer ones hang on it through vorher_.
thread_local const Kulturwechsel* wechsel = nullptr;

} // namespace

const Kultur& Kultur::Invariant() { return invariant; }

const Kultur& Kultur::Aktuell() {
    if (wechsel)
        return wechsel->kultur_;
    static const Kultur& ausUmgebung = Fuer(AusUmgebung({u"LC_ALL", u"LC_NUMERIC", u"LANG"}));
    return ausUmgebung;
}

const std::u16string& Kultur::Oberflaeche() {
    if (wechsel)
        return wechsel->name_;
    static const std::u16string ausUmgebung = AusUmgebung({u"LC_ALL", u"LC_MESSAGES", u"LANG"});
    return ausUmgebung;
}

const Kultur& Kultur::Fuer(std::u16string_view name) {
    // The first pass wants language and country, the second just the language: "it-SM" fails with
    // five letters and finds it-IT with two.
    for (size_t laenge : {size_t{5}, size_t{2}})
        for (auto& kultur : kulturen)
            if (Gleich(kultur.Name.substr(0, laenge), name.substr(0, laenge), GrossKlein::EgalAscii))
                return kultur;
    return kulturen[0];
}

Kulturwechsel::Kulturwechsel(std::u16string name)
    : vorher_(wechsel), name_(std::move(name)), kultur_(Kultur::Fuer(name_)) {
    wechsel = this;
}
// Right only if changes end in reverse order and on the thread that began them, as local variables
// do.
Kulturwechsel::~Kulturwechsel() { wechsel = vorher_; }

} // namespace Tervan
