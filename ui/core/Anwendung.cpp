/*
 * Passes on failures caught around code of others and finds the direction in which a language is
 * written. MeldeAusnahme and MeldeGrenze go through SignalArgs, which keeps one failure from being
 * reported twice within a signal, while Melde raises the event directly.
 */
#include "ui/core/Anwendung.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Kultur.h"
#include "ui/core/SignalArgs.h"

namespace Tervan::UI {

// Being constinit, both exist before any dynamic initialization runs, so other static objects can
// already use them.
constinit Ereignis<UnbehandelteAusnahmeEventArgs&> Anwendung::UnhandledException;
constinit Rueckruf<const std::u16string&> Anwendung::Verweisoeffner;

bool Anwendung::Melde(const std::exception_ptr& ausnahme) {
    UnbehandelteAusnahmeEventArgs args{ausnahme};
    UnhandledException(args);
    return args.Handled;
}

bool Anwendung::MeldeAusnahme(const std::exception_ptr& ausnahme) {
    if (!ausnahme)
        throw ArgumentNullException(u"ausnahme");
    // Outside a signal this scope lasts for one call, so the next call reports the same failure
    // again.
    SignalArgs::Bereich bereich;
    return SignalArgs::MeldeEinmal(ausnahme);
}

void Anwendung::MeldeGrenze(const std::u16string& nachricht) {
    if (!MeldeAusnahme(std::make_exception_ptr(InvalidOperationException(nachricht))))
        std::fprintf(stderr, "%s\n", NachUtf8(nachricht).c_str());
}

// Asks the culture on each call, so a change of it shows at once.
FlowDirection Anwendung::WirksameFlowDirection() {
    return RichtungDerSprache(Kultur::Oberflaeche()) ? FlowDirection::RightToLeft
                                                     : FlowDirection::LeftToRight;
}

bool Anwendung::RichtungDerSprache(std::u16string_view name) {
    static constexpr std::u16string_view sprachen[] = {u"ar", u"arc", u"ckb", u"dv",  u"fa",  u"glk", u"he",
                                                       u"iw", u"khw", u"ks",  u"lrc", u"mzn", u"nqo", u"ps",
                                                       u"sd", u"syr", u"ug",  u"ur",  u"yi"};
    static constexpr std::u16string_view schriften[] = {u"arab", u"hebr", u"thaa", u"syrc", u"nkoo",
                                                        u"adlm", u"rohg", u"mand", u"samr"};
    if (name.empty() || name.size() > 85)
        return false;

    auto enthaelt = [](std::span<const std::u16string_view> liste, std::u16string_view teil) {
        return std::any_of(liste.begin(), liste.end(), [&](std::u16string_view eintrag) {
            return Gleich(eintrag, teil, GrossKlein::EgalAscii);
        });
    };
    // The language comes first; a script behind it, such as "Arab" in uz-Arab-AF, knows better.
    size_t ende = std::min(name.find_first_of(u"-_"), name.size());
    bool linkslaeufig = enthaelt(sprachen, name.substr(0, ende));
    // True means right to left. The last part of four characters decides: in ks-Deva, ks gives
    // true and Deva turns it to false; in uz-Arab-AF, AF is too short to count.
    while (ende < name.size()) {
        const size_t start = ende + 1;
        ende = std::min(name.find_first_of(u"-_", start), name.size());
        if (ende - start == 4)
            linkslaeufig = enthaelt(schriften, name.substr(start, 4));
    }
    return linkslaeufig;
}

} // namespace Tervan::UI
