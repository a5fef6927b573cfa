#pragma once

#include "ui/core/automation/AutomationArten.h"
#include "ui/media/Rect.h"

#include <vector>

/// What assistive programs see of a window. Everything here is plain data that never changes once it is
/// published, so any thread may read it.
namespace Tervan::UI::Hosts {

/// What can be done with an element, or asked of it.
enum class BarriereMuster : uint16_t {
    Keines = 0,
    Aufruf = 1,
    Umschalter = 2,
    Klappbar = 4,
    Auswahlbereich = 8,
    Auswahleintrag = 16,
    Werthaltig = 32,
    Bereich = 64,
    Textinhalt = 128,
    Rollbar = 256,
    Gitter = 512,
    Gittereintrag = 1024,
    Rolleintrag = 2048,
    Tabellenmuster = 4096,
    Tabelleneintrag = 8192,
    Verschiebbar = 16384,
};
TERVAN_FLAGGEN(BarriereMuster, Keines, Aufruf, Umschalter, Klappbar, Auswahlbereich, Auswahleintrag,
               Werthaltig, Bereich, Textinhalt, Rollbar, Gitter, Gittereintrag, Rolleintrag, Tabellenmuster,
               Tabelleneintrag, Verschiebbar)

/// Groups of fields in which two states of a node can differ.
enum class BarriereEigenschaft : uint16_t {
    Keine = 0,
    Rolle = 1,
    Name = 2,
    Hilfetext = 4,
    Zustand = 8,
    Wert = 16,
    Umschalten = 32,
    Klappen = 64,
    Bereich = 128,
    Bildlauf = 256,
    Text = 512,
    Rechteck = 1024,
    Satz = 2048,
    Auswahl = 4096,
};
TERVAN_FLAGGEN(BarriereEigenschaft, Keine, Rolle, Name, Hilfetext, Zustand, Wert, Umschalten, Klappen,
               Bereich, Bildlauf, Text, Rechteck, Satz, Auswahl)

/// A number between limits.
struct BarriereBereich {
    double Wert = 0, Minimum = 0, Maximum = 0, KleinerSchritt = 0, GrosserSchritt = 0;
    bool NurLesen = false;
    TERVAN_VERBUND(BarriereBereich, Wert, Minimum, Maximum, KleinerSchritt, GrosserSchritt, NurLesen)
};

/// In percent; -1 where nothing scrolls.
struct BarriereBildlauf {
    double Waagrecht = 0, Senkrecht = 0, SichtWaagrecht = 0, SichtSenkrecht = 0;
    bool RolltWaagrecht = false, RolltSenkrecht = false;
    TERVAN_VERBUND(BarriereBildlauf, Waagrecht, Senkrecht, SichtWaagrecht, SichtSenkrecht, RolltWaagrecht,
                   RolltSenkrecht)
};

/// Offsets in UTF-16 units.
struct BarriereText {
    int32_t Laenge = 0, AuswahlAnfang = 0, AuswahlLaenge = 0, Caret = 0;
    /// That of the character before the caret.
    Media::Rect CaretRechteck;
    /// The window can tell lines and looks that the text alone doesn't show.
    bool KenntAussehen = false;
    TERVAN_VERBUND(BarriereText, Laenge, AuswahlAnfang, AuswahlLaenge, Caret, CaretRechteck, KenntAussehen)
};

/// One element as assistive programs see it. Other nodes are named by their ids.
struct BarriereKnoten {
    std::vector<int32_t> Kinder;
    std::u16string Name, Hilfetext;
    /// Empty for passwords. Long texts are cut off here, and stand whole in Langtext.
    std::u16string Wert, Langtext;
    const std::u16string& Volltext() const { return Langtext.empty() ? Wert : Langtext; }
    std::vector<int32_t> Auswahl;

    int32_t Id = 0, Eltern = 0;
    int32_t Ebene = 0;
    /// From 1 on; 0 for what is in no set.
    int32_t PositionImSatz = 0;
    int32_t GroesseDesSatzes = 0;
    /// Place in a grid, from 0 on; -1 outside of grids.
    int32_t Zeile = -1, Spalte = -1;
    int32_t Gitter = 0;
    int32_t Zeilen = 0, Spalten = 0;
    int32_t Auswahlbehaelter = 0;

    Automation::AutomationZustand Zustand = Automation::AutomationZustand::Keiner;
    BarriereMuster Muster = BarriereMuster::Keines;
    Automation::AutomationRolle Rolle = Automation::AutomationRolle::Keine;
    bool Modal = false;
    bool Kennwort = false;
    /// By something around it that scrolls: nothing of it can be seen.
    bool Abgeschnitten = false;
    Automation::AutomationLiveSetting Live = Automation::AutomationLiveSetting::Off;
    /// As the splitter's peer says it; TeilerAusrichtung knows better.
    Automation::AutomationOrientation Ausrichtung = Automation::AutomationOrientation::None;
    bool NurLesen = false;
    Automation::ToggleState Umschaltzustand = Automation::ToggleState::Off;
    Automation::ExpandCollapseState Klappzustand = Automation::ExpandCollapseState::LeafNode;
    bool Mehrfachauswahl = false;
    bool AuswahlNoetig = false;

    /// In the coordinates of the window.
    Media::Rect Rechteck;
    BarriereBereich Bereich;
    BarriereBildlauf Bildlauf;
    BarriereText Text;

    TERVAN_VERBUND(BarriereKnoten, Kinder, Name, Hilfetext, Wert, Langtext, Auswahl, Id, Eltern, Ebene,
                   PositionImSatz, GroesseDesSatzes, Zeile, Spalte, Gitter, Zeilen, Spalten, Auswahlbehaelter,
                   Zustand, Muster, Rolle, Modal, Kennwort, Abgeschnitten, Live, Ausrichtung, NurLesen,
                   Umschaltzustand, Klappzustand, Mehrfachauswahl, AuswahlNoetig, Rechteck, Bereich, Bildlauf,
                   Text)

    /// Children and parent are not among the answers.
    BarriereEigenschaft Unterschiede(const BarriereKnoten& anderer) const;
    /// Which way a splitter lies; None for everything else.
    Automation::AutomationOrientation TeilerAusrichtung() const;
};

enum class BarriereEreignisArt : uint8_t {
    Neuaufbau,            // so much has changed that all must be read anew
    KinderGeaendert,      // another list of children
    Entfernt,             // with all below it; its parent is still there
    EigenschaftGeaendert, // Eigenschaften tells which
    FokusGeaendert,
    LiveGeaendert, // of a node whose changes are read out: Text is what it says now
    Meldung,       // Text is to be read out
};
TERVAN_AUFZAEHLUNG(BarriereEreignisArt, Neuaufbau, KinderGeaendert, Entfernt, EigenschaftGeaendert,
                   FokusGeaendert, LiveGeaendert, Meldung)

struct BarriereEreignis {
    BarriereEreignisArt Art = BarriereEreignisArt::Neuaufbau;
    int32_t Id = 0;
    BarriereEigenschaft Eigenschaften = BarriereEigenschaft::Keine;
    std::u16string Text;
    Automation::AutomationLiveSetting Dringlichkeit = Automation::AutomationLiveSetting::Off;
    TERVAN_VERBUND(BarriereEreignis, Art, Id, Eigenschaften, Text, Dringlichkeit)
};

} // namespace Tervan::UI::Hosts
