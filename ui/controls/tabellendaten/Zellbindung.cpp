/*
 * Reads, formats and writes the value of a cell without letting exceptions out to the caller.
 * Reading goes through LiesSicher, which reports a failure to the application and gives an empty
 * result. Writing goes through Versuche, which returns a message for the user, empty on success.
 */
#include "ui/controls/tabellendaten/Zellbindung.h"

#include "ui/core/Anwendung.h"

namespace Tervan::UI::Controls {

namespace {

// The return type is spelled out because `return {}` alone can't be deduced. On failure it yields
// nullopt for an optional and 0 for a length.
template <typename F>
auto LiesSicher(F&& lies) -> decltype(lies()) {
    try {
        return lies();
    } catch (...) {
        Anwendung::MeldeAusnahme(std::current_exception());
        return {};
    }
}

} // namespace

std::optional<Ref<Objekt>> Zellbindung::Lies(Objekt* zeile) const {
    return LiesSicher([&] { return LiesWert(zeile); });
}

size_t Zellbindung::Formatiere(Objekt* zeile, std::span<char16_t> ziel, std::u16string_view format,
                               const Kultur& kultur) const {
    return ziel.empty() ? 0 : LiesSicher([&] { return FormatiereWert(zeile, ziel, format, kultur); });
}

KaestchenZustand Zellbindung::LiesKaestchen(Objekt* zeile) const {
    // A column that isn't boolean is never read here. A boolean one whose value holds no bool is
    // shown as undetermined, while a failed read shows no box.
    const auto wert = IstWahrheitswert() ? Lies(zeile) : std::nullopt;
    if (!wert)
        return KaestchenZustand::Keins;
    const bool* wahr = Entpacke<bool>(*wert);
    return !wahr ? KaestchenZustand::Unbestimmt : *wahr ? KaestchenZustand::An : KaestchenZustand::Aus;
}

template <typename F>
std::u16string Zellbindung::Versuche(Objekt* zeile, F&& schreibe) const {
    if (!bearbeitbar_)
        return u"Die Zelle ist schreibgeschützt.";
    if (!PasstZeile(zeile))
        return u"Die Zeile passt nicht zur Spalte.";
    std::u16string fehler;
    try {
        // A message from `schreibe` itself goes first; the general one only fills in when it
        // failed without giving a reason.
        if (!schreibe(fehler) && fehler.empty())
            fehler = u"Der Wert liess sich nicht schreiben.";
    } catch (...) {
        const auto ausnahme = std::current_exception();
        Anwendung::MeldeAusnahme(ausnahme);
        fehler = u"Der Wert liess sich nicht schreiben: " + Beschreibe(ausnahme).Nachricht;
    }
    return fehler;
}

std::u16string Zellbindung::Schreibe(Objekt* zeile, const Ref<Objekt>& wert) const {
    return Versuche(zeile, [&](std::u16string& fehler) { return SchreibeWert(zeile, wert, fehler); });
}

std::u16string Zellbindung::SchreibeText(Objekt* zeile, std::u16string_view text, const Kultur& kultur,
                                         std::u16string_view format) const {
    // Checked before anything tries to read the text. The length counts UTF-16 units, and exactly
    // MaxText of them are still accepted.
    if (text.size() > MaxText)
        return u"Der Text ist länger als " + ZahlText(MaxText) + u" Zeichen.";
    return Versuche(zeile, [&](std::u16string& fehler) {
        return SchreibeGelesenen(zeile, text, kultur, format, fehler);
    });
}

} // namespace Tervan::UI::Controls
