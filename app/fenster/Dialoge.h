#pragma once

#include "app/fenster/Anliegen.h"
#include "app/protokoll/MeldungsArt.h"
#include "ui/controls/fenster/Window.h"
#include "ui/core/dienste/Datei.h"

/// Small dialogs in front of a window, each ending with what the user has said; nothing when they were closed
/// otherwise.
namespace Tervan::Studio::App::Dialoge {

using Wahltext = std::optional<std::u16string>;
using Besitzer = Ref<UI::Controls::Window>;

/// What opens by itself waits until nobody types, and leaves the keyboard where it is: keys count there only
/// after a click, or once the user has had a second without a key to see it. What he has just asked for opens
/// at once.
enum class Anlass : uint8_t { VonSelbst, Gefragt };

/// Names for a question, each on a line of its own, and how many more there are.
std::u16string Zeilen(std::span<const std::u16string> namen);

/// Up to eight buttons; the first is the default. Without any there is an "OK", which answers nothing. Who
/// has done nothing since the command that this answers waits for it, and has the keyboard there at once.
Aufgabe<Wahltext> MeldungAsync(Besitzer besitzer, MeldungsArt art, std::u16string text,
                               std::vector<std::u16string> knoepfe = {}, Anlass anlass = Anlass::VonSelbst,
                               std::optional<Anliegen> befehl = {});
Aufgabe<Wahltext> EingabeAsync(Besitzer besitzer, std::u16string frage, std::u16string vorgabe = {});
/// The index of the chosen entry.
Aufgabe<std::optional<int32_t>> AuswahlAsync(Besitzer besitzer, std::u16string titel,
                                             std::vector<std::u16string> eintraege, std::u16string knopf);

/// A path. Where windows have no dialog for that, the user types it.
Aufgabe<Wahltext> OrdnerAsync(Besitzer besitzer, std::u16string titel, std::u16string vorgabe = {});
/// With types, the dialog shows only the files of one at a time.
Aufgabe<Wahltext> DateiAsync(Besitzer besitzer, std::u16string titel, std::u16string vorgabe = {},
                             std::vector<UI::Dienste::Dateityp> typen = {});

} // namespace Tervan::Studio::App::Dialoge
