// Drags between the window and other programs.

#include "basis/fehler/Ausnahme.h"
#include "basis/zahlen/Uhr.h"
#include "ui/hosts/windows/Oledaten.h"
#include "ui/hosts/windows/Spaetablage.h"
#include "ui/hosts/windows/Uebersetzer.h"
#include "ui/hosts/windows/WindowsFenster.h"

namespace Tervan::UI::Hosts::Windows {

using namespace Win32;
using Eingabe::DataObject;
using Eingabe::DragDropEffects;
using Eingabe::EingabeArt;
using Eingabe::EingabeEreignis;

// A drag coming in from outside is passed on as an input event first, and the effect that Fuehrung
// arrived at is read back afterwards, so the order of the two matters.
DragDropEffects WindowsFenster::MeldeAblage(EingabeArt art, Ref<DataObject> daten,
                                            Eingabe::ModifierKeys modifikatoren, POINT ort,
                                            DragDropEffects erlaubt) {
    const bool verlaesst = art == EingabeArt::AblageVerlassen;
    // On leaving, the position isn't converted and goes into the event as it came.
    if (!verlaesst)
        ScreenToClient(hwnd_, ort);
    Eingabe(EingabeEreignis::Ablage(art,
                                    Uebersetzer::InEinheiten({double(ort.x), double(ort.y)}, skalierung_),
                                    std::move(daten), erlaubt, modifikatoren, JetztMs()));
    if (verlaesst || !Fuehrung)
        return DragDropEffects::None;
    return art == EingabeArt::AblageAbgelegt ? Fuehrung->Ablageergebnis() : Fuehrung->Ablagewirkung();
}

// Notes the drag and posts a message; the task is completed later by BeendeZiehen. zug_ holds one
// drag, so a second call before that throws.
Aufgabe<DragDropEffects> WindowsFenster::ZieheHinausAsync(Ref<DataObject> daten, DragDropEffects erlaubt) {
    if (!daten)
        throw ArgumentNullException(u"daten");
    PruefeThread();
    if (!hwnd_)
        throw InvalidOperationException(u"Ziehen hinaus braucht OLE (einen STA-Faden).");
    if (zug_)
        throw InvalidOperationException(u"Es wird schon hinaus gezogen.");
    zug_.emplace(std::move(daten), erlaubt & DragDropEffects::All);
    PostMessageW(hwnd_, ZieheHinaus, 0, 0); // not in the middle of the pointer's event
    return zug_->Ende.HoleAufgabe();
}

// zug_ may already be empty when the posted message is handled.
void WindowsFenster::FuehreZiehenHinausAus() {
    if (!zug_)
        return;
    ReleaseCapture();
    Ziehgut gut = Oledaten::Von(zug_->Daten);
    // The folder is kept in zug_ until the drag ends, when BeendeZiehen hands it on together with
    // the promise.
    if (zug_->Daten->GetVersprechen())
        gut.Zielordner = [this](std::u16string_view ordner) {
            if (zug_)
                zug_->Zielordner = ordner;
        };
    // The Ref keeps the window alive until the drag reports its end.
    DoDragDrop(hwnd_, std::move(gut), uint32_t(zug_->Erlaubt),
               [ich = Ref(this)](uint32_t wirkung) { ich->BeendeZiehen(DragDropEffects(wirkung)); });
}

void WindowsFenster::BeendeZiehen(DragDropEffects wirkung) {
    if (!zug_) // the window has been closed
        return;
    // The slot is emptied before the task completes, so whoever waits for it can start the next
    // drag.
    const Zug zug = *std::exchange(zug_, std::nullopt);
    wirkung = wirkung & zug.Erlaubt;
    if (const auto versprechen = zug.Daten->GetVersprechen()) {
        wirkung = Spaetablage::Wirkung(wirkung, GetKeyState(VK_SHIFT) < 0);
        (void)Spaetablage::SchliesseAbAsync(versprechen, zug.Zielordner, wirkung);
        // With a promise the caller hears None or Copy, whatever other effect was worked out
        // above.
        wirkung = wirkung == DragDropEffects::None ? wirkung : DragDropEffects::Copy;
    }
    zug.Ende.Setze(wirkung);
    // The button went up where the window couldn't see it.
    POINT ort{};
    GetCursorPos(ort);
    ScreenToClient(hwnd_, ort);
    // A failing handler must not throw into the drag's callback; the exception is kept to be
    // thrown later.
    try {
        Eingabe(EingabeEreignis::Zeiger(EingabeArt::ZeigerLosgelassen, 1, Eingabe::ZeigerArt::Maus,
                                        Uebersetzer::InEinheiten({double(ort.x), double(ort.y)}, skalierung_),
                                        Eingabe::ZeigerTasten::Keine, Eingabe::ZeigerTasten::Links,
                                        Modifikatoren(), JetztMs()));
    } catch (...) {
        MerkeAusnahme(std::current_exception());
    }
}

} // namespace Tervan::UI::Hosts::Windows
