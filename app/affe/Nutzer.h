/*
 * Sends random input to a headless window, one kind of act for each call of Handle. Acts may stay
 * open between calls: a pressed pointer, a held key or a drag out of the window goes on while
 * other input arrives, until GehWeg ends what is left. Los and window are only referred to and
 * must outlive the Nutzer; its draws continue the caller's sequence. A changed limit or an extra
 * draw therefore changes everything that a seed plays afterwards.
 */
#pragma once

#include "app/affe/Los.h"
#include "ui/hosts/HeadlessHost.h"
#include "ui/hosts/barriere/Barrierebaum.h"

namespace Tervan::Affen {

using namespace UI;

/// Somebody who uses a window without a plan: by pointer, finger and pen, by keys, with an assistive program,
/// and with what he drags there from elsewhere.
class Nutzer {
public:
    Nutzer(Los& los, Hosts::HeadlessFenster& fenster) : los_(los), fenster_(fenster) {}

    // The lots are weighted by their cases: moving, clicking and the assistive program have two of
    // 24 each, and the default leaves six, a quarter, for keys.
    void Handle() {
        switch (los_.Zahl(24)) {
        case 0:
            return fenster_.Rolle(Ort(), los_.Zahl(7) - 3);
        case 1:
            // From 0 up to one less than the screen, so windows without any area occur too.
            return fenster_.SetzeGroesse({double(los_.Zahl(int(fenster_.Bildschirm.Width))),
                                          double(los_.Zahl(int(fenster_.Bildschirm.Height)))});
        case 2:
            // Stays set, so later pointer acts come from this kind of device until it is drawn
            // again.
            fenster_.Zeigerart = Eingabe::ZeigerArt(los_.Zahl(3));
            return;
        case 3:
            return fenster_.Tippe(u"aß ");
        case 4:
        case 5:
            return fenster_.Bewege(Ort());
        case 6:
            return fenster_.Druecke(Ort());
        case 7:
            return fenster_.Lasse(Ort());
        case 8:
        case 9:
            return Klicke();
        case 10:
            return fenster_.SetzeSkalierung(1 + los_.Zahl(5) * 0.25);
        case 11:
            return void(fenster_.Bilder(3));
        case 12:
            return Aendere();
        case 13:
            return Komponiere();
        case 14:
            return LegeAb();
        case 15:
        case 16:
            return HoereZu();
        case 17:
            return Ziehe();
        default:
            return Tippe();
        }
    }

    /// Lets go of everything.
    void GehWeg() {
        // Each of the three kinds may still be down, whichever is set now. The point lies outside
        // the window.
        for (int art = 0; art < 3; art++) {
            fenster_.Zeigerart = Eingabe::ZeigerArt(art);
            fenster_.Lasse(Point{-5, -5});
        }
        // exchange empties the member first, and the loop walks its own copy. Handlers that run
        // meanwhile can thus add to the member without disturbing the loop.
        for (const Eingabe::Key taste : std::exchange(gehalten_, {}))
            fenster_.Lasse(taste);
        for (const auto& zug : std::exchange(fenster_.Zuege, {}))
            zug.Ende.Setze(Eingabe::DragDropEffects::None);
    }

private:
    using Point = Media::Point;

    Point Ort() {
        // Reaches ten beyond each edge: a width of 400 gives -10 to 409. The 20 also keeps the
        // limit above zero when the window has no size, since Zahl divides by it.
        const Media::Size groesse = fenster_.Groesse();
        return {double(los_.Zahl(int(groesse.Width) + 20) - 10),
                double(los_.Zahl(int(groesse.Height) + 20) - 10)};
    }

    /// Once, or several times at the same place.
    void Klicke() {
        const Point ort = Ort();
        do
            fenster_.Klicke(ort, los_.Zahl(4) ? Eingabe::ZeigerTasten::Links : Eingabe::ZeigerTasten::Rechts);
        while (los_.Einmal(3));
    }
    void Ziehe() {
        fenster_.Druecke(Ort());
        // Counts down to 0 inclusive, so there are one to five moves. One time in four the pointer
        // then stays down, and the next acts happen in the middle of a drag.
        for (int i = los_.Zahl(5); i >= 0; i--)
            fenster_.Bewege(Ort());
        if (los_.Zahl(4))
            fenster_.Lasse(Ort());
    }

    void Tippe() {
        const auto taste = Eingabe::Key(los_.Zahl(119));
        // Two times in three without modifiers, otherwise any value from 0 to 7.
        const auto dazu = Eingabe::ModifierKeys(los_.Zahl(3) ? 0 : los_.Zahl(8));
        if (los_.Zahl(8))
            return fenster_.Taste(taste, dazu);
        // One key in eight is only pressed. It is noted so that GehWeg can let go of it.
        gehalten_.push_back(taste);
        fenster_.Druecke(taste, dazu);
    }

    /// What the system does with the window.
    void Aendere() {
        static constexpr Hosts::FensterAenderungsArt arten[] = {
            Hosts::FensterAenderungsArt::Groesse,           Hosts::FensterAenderungsArt::Skalierung,
            Hosts::FensterAenderungsArt::Aktiviert,         Hosts::FensterAenderungsArt::Deaktiviert,
            Hosts::FensterAenderungsArt::Speicherknapp,     Hosts::FensterAenderungsArt::Verborgen,
            Hosts::FensterAenderungsArt::Sichtbar,          Hosts::FensterAenderungsArt::Maximiert,
            Hosts::FensterAenderungsArt::Wiederhergestellt,
        };
        // Drawn without regard to the window's real state, so Wiederhergestellt can come with no
        // Maximiert before it.
        fenster_.Melde(los_.Eines(arten));
    }

    void Komponiere() {
        using Eingabe::EingabeArt;
        // Relies on three kinds that follow each other in the enum, starting with
        // KompositionBeginn. They come in any order, and the number from -1 to 3 may lie beyond
        // the text, which can be empty.
        const auto art = EingabeArt(int(EingabeArt::KompositionBeginn) + los_.Zahl(3));
        fenster_.Eingabe(
            Eingabe::EingabeEreignis::Komposition(art, los_.Text(), los_.Zahl(5) - 1, fenster_.Zeit()));
    }

    /// Things from other programs, and what becomes of those that were dragged there.
    void LegeAb() {
        using Eingabe::DragDropEffects;
        using Eingabe::EingabeArt;
        if (!fenster_.Zuege.empty()) {
            // Taken off the list before it is answered, as the answer may run code that starts
            // another drag.
            const auto zug = std::move(fenster_.Zuege.back());
            fenster_.Zuege.pop_back();
            return void(zug.Ende.Setze(DragDropEffects(los_.Zahl(5))));
        }
        auto daten = Neu<Eingabe::DataObject>();
        switch (los_.Zahl(4)) {
        case 0:
            daten->SetFiles({u"/tmp/gibt es nicht", u"/dev/null"});
            break;
        case 1:
            daten->SetAdressen({u"https://example.org/"});
            break;
        case 2:
            // Falls through, so the data carries HTML and a separately drawn text that needn't
            // agree with it.
            daten->SetHtml(u"<b>" + los_.Text());
            [[fallthrough]];
        default:
            daten->SetText(los_.Text());
        }
        // Two times hovering, each at a new place, then dropped in two of three cases, otherwise
        // left.
        for (const EingabeArt art : {EingabeArt::AblageDarueber, EingabeArt::AblageDarueber,
                                     los_.Zahl(3) ? EingabeArt::AblageAbgelegt : EingabeArt::AblageVerlassen})
            fenster_.Eingabe(
                Eingabe::EingabeEreignis::Ablage(art, Ort(), daten, DragDropEffects(los_.Zahl(8)),
                                                 Eingabe::ModifierKeys(los_.Zahl(8)), fenster_.Zeit()));
    }

    void HoereZu() {
        Hosts::Barrierebaum* baum = fenster_.Barriere();
        if (!baum)
            return;
        if (los_.Einmal(40))
            return baum->Deaktiviere();
        // Also brings the tree back after an earlier Deaktiviere. Without a Stand no nodes are
        // collected, and the call ends below.
        baum->Aktiviere();
        const auto stand = baum->Stand();
        std::vector<int32_t> knoten;
        if (stand)
            stand->Tafel.FuerAlle([&](const Hosts::BarriereKnoten& k) { knoten.push_back(k.Id); });
        if (knoten.empty())
            return;
        // Any node is asked, whether it has text or not, and the place from -1 to 28 may lie
        // outside of it.
        const int32_t id = los_.Eines(knoten), stelle = los_.Zahl(30) - 1;
        fenster_.Barriereereignisse.clear();
        if (los_.Zahl(4))
            return void(baum->FuehreAus(id, {.Aktion = Hosts::BarriereAktion(los_.Zahl(17)),
                                             .Zahl1 = double(los_.Zahl(120) - 10),
                                             .Zahl2 = double(los_.Zahl(120) - 10),
                                             .Text = los_.Text()}));
        baum->ZeichenRechteck(id, stelle);
        baum->TextAttribute(id, stelle);
        baum->TextZeile(id, stelle);
        baum->TextAbsatz(id, stelle);
    }

    Los& los_;
    Hosts::HeadlessFenster& fenster_;
    std::vector<Eingabe::Key> gehalten_;
};

} // namespace Tervan::Affen
