/*
 * Checks the tasks and start profiles that extensions offer and hands back the usable ones in
 * their old order. Both Pruefe functions share IstBrauchbar and then look at what is special to
 * their kind: error patterns for tasks, the debugger's part for profiles. A fault in such a part
 * costs that part, a fault elsewhere the whole entry. The reasons go to `fehler` as text for the
 * user.
 */
#include "app/protokoll/Aufgaben.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"

#include <set>

namespace Tervan::Studio::AufgabenGrenzen {

namespace {

// The first two limits count entries that were accepted, MaxMuster those that were offered.
// Lengths are in UTF-16 units.
constexpr size_t MaxAufgaben = 1000, MaxProfile = 200, MaxMuster = 16, MaxMusterzeichen = 2000;

// The system's calls end a text at the first NUL, so a program or argument with one inside would
// be cut short there.
bool HatNul(const std::u16string& text) { return text.find(u'\0') != text.npos; }

/// More generous than the ids in manifests.
bool IstAufgabenkennung(const std::u16string& text) {
    // Cc are the control characters, such as a line break. Spaces may stand in an id.
    return !text.empty() && text.size() <= 128 &&
           std::ranges::none_of(text, [](char16_t c) { return KategorieVon(c) == Kategorie::Cc; });
}

/// What tasks and profiles have in common.
template <typename T>
bool IstBrauchbar(const T& e) {
    // The limits themselves still pass: a program of 4096 units is usable, one of 4097 isn't.
    // Arguments may be empty, the program may not.
    return IstAufgabenkennung(e.Id) && !IstLeer(e.Titel) && !e.Programm.empty() &&
           e.Programm.size() <= 4096 && !HatNul(e.Programm) && e.Argumente.size() <= 64 &&
           std::ranges::none_of(e.Argumente, [](auto& a) { return a.size() > 32'768 || HatNul(a); }) &&
           (!e.Umgebung || e.Umgebung->size() <= 256);
}

bool IstMusterBrauchbar(const Fehlermuster& muster, const std::u16string& id,
                        std::vector<std::u16string>& fehler) {
    std::u16string grund;
    // An empty pattern goes without a message.
    if (muster.Regex.empty())
        return false;
    // A leading "$" is kept for the built-in names, so "$x" is refused as an unknown name and not
    // tried as an expression.
    if (muster.Regex[0] == u'$') {
        if (std::ranges::find(Fehlermuster::Eingebaut, muster.Regex) != std::end(Fehlermuster::Eingebaut))
            return true;
        fehler.push_back(
            Verbinde(u"Aufgabe „", id, u"“: Das eingebaute Muster „", muster.Regex, u"“ gibt es nicht."));
        return false;
    }
    // The expression is built just to learn whether it can be; the result is thrown away.
    if (Uebersetze(muster.Regex, grund))
        return true;
    fehler.push_back(Verbinde(u"Aufgabe „", id, u"“: Fehlermuster unbrauchbar (", grund, u")."));
    return false;
}

} // namespace

std::vector<StudioAufgabe> Pruefe(std::vector<StudioAufgabe> aufgaben, std::vector<std::u16string>& fehler) {
    std::vector<StudioAufgabe> gute;
    std::set<std::u16string> ids;
    for (StudioAufgabe& a : aufgaben) {
        // Asked before the next entry is looked at, so exactly 1000 good tasks give no message and
        // the 1001st gives one for all the rest.
        if (gute.size() == MaxAufgaben) {
            fehler.push_back(Verbinde(u"Mehr als ", MaxAufgaben, u" Aufgaben; der Rest fällt weg."));
            break;
        }
        bool gruppeBekannt =
            std::ranges::find(AufgabenGruppen::Alle, a.Gruppe) != std::end(AufgabenGruppen::Alle);
        // The id is entered last, after the other checks have passed. A bad entry so doesn't take
        // its id away from a good one that follows.
        if (!IstBrauchbar(a) || !gruppeBekannt || !ids.insert(a.Id).second) {
            fehler.push_back(Verbinde(u"Aufgabe „", a.Id,
                                      u"“ ist unbrauchbar (Kennung, Titel, Gruppe, Programm, "
                                      u"Argumente oder doppelt)."));
            continue;
        }
        // Cut before the check: of 30 patterns 16 are tried, and at most 16 messages come of them.
        // The minimum keeps resize from adding empty ones to a shorter list.
        a.Fehlermuster.resize(std::min(a.Fehlermuster.size(), MaxMuster));
        std::erase_if(a.Fehlermuster, [&](auto& m) { return !IstMusterBrauchbar(m, a.Id, fehler); });
        gute.push_back(std::move(a));
    }
    return gute;
}

std::vector<Startprofil> Pruefe(std::vector<Startprofil> profile, std::vector<std::u16string>& fehler) {
    std::vector<Startprofil> gute;
    std::set<std::u16string> ids;
    for (Startprofil& p : profile) {
        if (gute.size() == MaxProfile) {
            fehler.push_back(Verbinde(u"Mehr als ", MaxProfile, u" Startprofile; der Rest fällt weg."));
            break;
        }
        // A missing VorherAufgabe is fine, an empty one isn't. Whether there is such a task isn't
        // asked here.
        if (!IstBrauchbar(p) || (p.VorherAufgabe && !IstAufgabenkennung(*p.VorherAufgabe)) ||
            !ids.insert(p.Id).second) {
            fehler.push_back(Verbinde(u"Startprofil „", p.Id, u"“ ist unbrauchbar."));
            continue;
        }
        // An empty reason means that the debugger's part is good or that there is none.
        if (auto grund = p.Debuggen ? DebugGrenzen::Pruefe(*p.Debuggen) : u""; !grund.empty()) {
            fehler.push_back(Verbinde(u"Startprofil „", p.Id, u"“: Debuggen fällt weg (", grund, u")."));
            p.Debuggen.reset();
        }
        gute.push_back(std::move(p));
    }
    return gute;
}

// Sets `fehler` instead of adding to it, unlike Pruefe. The length is checked before anything is
// built.
std::optional<Ausdruck> Uebersetze(std::u16string_view muster, std::u16string& fehler) {
    if (muster.empty() || muster.size() > MaxMusterzeichen) {
        fehler = Verbinde(u"leer oder länger als ", MaxMusterzeichen, u" Zeichen");
        return std::nullopt;
    }
    return Ausdruck::Baue(muster, {.Linear = true, .Frist = 100}, &fehler);
}

bool IstArbeitsbereichMuster(std::u16string_view ereignis) {
    if (!ereignis.starts_with(Arbeitsbereich))
        return false;
    std::u16string_view muster = ereignis.substr(Arbeitsbereich.size());
    // Letters of other alphabets pass, but no space, colon or backslash. ".." is refused anywhere,
    // so "a..b" is, too.
    return !muster.empty() && muster.size() <= 128 && muster[0] != u'/' &&
           muster.find(u"..") == muster.npos && std::ranges::all_of(muster, [](char16_t c) {
               return IstBuchstabe(c) || IstZiffer(c) ||
                      std::u16string_view(u"*-./?_").find(c) != std::u16string_view::npos;
           });
}

} // namespace Tervan::Studio::AufgabenGrenzen
