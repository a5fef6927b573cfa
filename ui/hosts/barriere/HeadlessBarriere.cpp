#include "ui/hosts/barriere/HeadlessBarriere.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "ui/hosts/barriere/Barrierebaum.h"

namespace Tervan::UI::Hosts {

using namespace Automation;

namespace {

/// Also those that only patterns tell; what holds for nearly every element is left out.
std::u16string Zustaende(const BarriereKnoten& k) {
    using enum AutomationZustand;
    AutomationZustand zustand = k.Zustand & ~(Aktiv | Fokussierbar);
    if (k.Umschaltzustand != ToggleState::Off)
        zustand |= k.Umschaltzustand == ToggleState::On ? Angekreuzt : Unbestimmt;
    if (k.Klappzustand == ExpandCollapseState::Expanded)
        zustand |= Aufgeklappt;
    if (k.NurLesen || k.Bereich.NurLesen)
        zustand |= Schreibgeschuetzt;
    std::u16string text;
    auto nenne = [&](bool gilt, const std::u16string& wort) {
        if (gilt)
            text += (text.empty() ? u" " : u", ") + wort;
    };
    nenne(!Hat(k.Zustand, Aktiv), u"Inaktiv");
    nenne(k.Modal, u"Modal");
    nenne(zustand != Keiner, AufzaehlungsText(zustand));
    return text;
}

std::u16string Aktionen(const BarriereKnoten& k) {
    std::u16string text;
    auto nenne = [&](bool moeglich, BarriereAktion aktion) {
        if (moeglich)
            text += (text.empty() ? u" [" : u", ") + AufzaehlungsText(aktion);
    };
    using enum BarriereMuster;
    const bool klappt = Hat(k.Muster, Klappbar) && k.Klappzustand != ExpandCollapseState::LeafNode;
    const bool offen = k.Klappzustand == ExpandCollapseState::Expanded;
    nenne(Hat(k.Muster, Aufruf), BarriereAktion::Aufrufen);
    nenne(Hat(k.Muster, Umschalter), BarriereAktion::Umschalten);
    nenne(klappt, offen ? BarriereAktion::Zuklappen : BarriereAktion::Aufklappen);
    nenne(Hat(k.Muster, Auswahleintrag), BarriereAktion::Auswaehlen);
    nenne(Hat(k.Muster, Werthaltig) && !k.NurLesen, BarriereAktion::WertSetzen);
    nenne(Hat(k.Muster, Bereich) && !k.Bereich.NurLesen, BarriereAktion::BereichSetzen);
    nenne(k.Bildlauf.RolltWaagrecht || k.Bildlauf.RolltSenkrecht, BarriereAktion::Rollen);
    nenne(Hat(k.Muster, Verschiebbar), BarriereAktion::Verschieben);
    return text.empty() ? text : text + u"]";
}

std::u16string Wert(const BarriereKnoten& k) {
    if (!k.Wert.empty())
        return u" = \"" + k.Wert + u"\"";
    return Hat(k.Muster, BarriereMuster::Bereich) ? u" = " + ZahlText(k.Bereich.Wert, Kultur::Invariant())
                                                  : u"";
}

void Schreibe(const BarriereStand& stand, const BarriereKnoten& k, size_t tiefe, std::u16string& ziel) {
    std::u16string zeile(2 * tiefe, u' ');
    zeile += AufzaehlungsText(k.Rolle);
    if (!k.Name.empty())
        zeile += u" \"" + k.Name + u"\"";
    zeile += Wert(k) + Zustaende(k);
    if (Hat(k.Zustand, AutomationZustand::Aktiv))
        zeile += Aktionen(k);
    std::ranges::replace(zeile, u'\n', u'|');
    ziel += zeile + u'\n';
    for (int32_t id : k.Kinder)
        Schreibe(stand, *stand.Knoten(id), tiefe + 1, ziel);
}

} // namespace

std::string AlsText(const BarriereStand& stand) {
    std::u16string text;
    Schreibe(stand, stand.Wurzelknoten(), 0, text);
    return NachUtf8(text);
}

HeadlessBarriere::~HeadlessBarriere() { HeadlessBarriere::SetzeBarriere(nullptr); }

void HeadlessBarriere::SetzeBarriere(Barrierebaum* baum) {
    if (baum_)
        baum_->Ereignisse -= hoere_;
    baum_ = baum;
    if (baum_)
        baum_->Ereignisse += hoere_;
}

std::string HeadlessBarriere::LiesVor() const {
    if (!baum_)
        return "";
    const bool aktiv = baum_->IstAktiv();
    baum_->Aktiviere();
    baum_->Aktualisiere();
    const std::string text = AlsText(*baum_->Stand());
    if (!aktiv)
        baum_->Deaktiviere();
    return text;
}

} // namespace Tervan::UI::Hosts
