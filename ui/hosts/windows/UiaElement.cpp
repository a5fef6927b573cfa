#include "ui/hosts/windows/UiaElement.h"

#include "basis/fehler/Meldung.h"
#include "ui/hosts/windows/UiaTextBereich.h"
#include "ui/hosts/windows/UiaUebersetzung.h"

namespace Tervan::UI::Hosts::Windows {

using namespace Uia;
using Automation::AutomationZustand;
using Elemente = std::vector<Element>;

auto UiaElement::Lies() -> Lesung {
    UiaBruecke::Standzeiger stand = bruecke_->Stand();
    auto* knoten = stand ? stand->Knoten(id_) : nullptr;
    if (!knoten)
        throw UiaException(UIA_E_ELEMENTNOTAVAILABLE, u"Das Element besteht nicht mehr.");
    letzteEltern_ = knoten->Eltern;
    return {std::move(stand), *knoten};
}

auto UiaElement::Mit(BarriereMuster muster) -> Lesung {
    Lesung knoten = Lies();
    if (!Hat(knoten->Muster, muster))
        throw UiaException(UIA_E_INVALIDOPERATION, u"Das Element bietet dieses Muster nicht an.");
    return knoten;
}

void UiaElement::Fuehre(BarriereAuftrag auftrag) {
    if (bruecke_->Baum().FuehreAus(id_, std::move(auftrag)))
        return;
    const auto stand = bruecke_->Stand();
    auto* knoten = stand ? stand->Knoten(id_) : nullptr;
    if (knoten && !Hat(knoten->Zustand, AutomationZustand::Aktiv))
        throw UiaException(UIA_E_ELEMENTNOTENABLED, u"Das Element ist nicht aktiv.");
}

// The element ---------------------------------------------------------------------------------

Objekt* UiaElement::GetPatternProvider(int32_t muster) {
    const BarriereMuster gesucht = UiaUebersetzung::Muster(muster);
    return gesucht != BarriereMuster::Keines && Hat(Lies()->Muster, gesucht) ? this : nullptr;
}

Variante UiaElement::GetPropertyValue(int32_t eigenschaft) {
    const Lesung knoten = Lies();
    return UiaUebersetzung::Wert(knoten.Knoten, eigenschaft, knoten.Stand->Fokus == id_,
                                 knoten.Stand->Wurzelknoten().Rechteck);
}

Element UiaElement::Navigate(int32_t richtung) {
    const Lesung knoten = Lies();
    const auto& kinder = knoten->Kinder;
    switch (richtung) {
    case NavigateDirection_FirstChild:
        return kinder.empty() ? nullptr : bruecke_->Element(kinder.front());
    case NavigateDirection_LastChild:
        return kinder.empty() ? nullptr : bruecke_->Element(kinder.back());
    case NavigateDirection_Parent:
        return istWurzel_ ? nullptr : bruecke_->Element(knoten->Eltern);
    case NavigateDirection_NextSibling:
    case NavigateDirection_PreviousSibling:
        break;
    default:
        return nullptr;
    }
    auto* eltern = istWurzel_ ? nullptr : knoten.Stand->Knoten(knoten->Eltern);
    const int32_t hier = eltern ? Stelle(eltern->Kinder) : -1;
    const int32_t dort = richtung == NavigateDirection_NextSibling ? hier + 1 : hier - 1;
    if (hier < 0 || dort < 0 || size_t(dort) >= eltern->Kinder.size())
        return nullptr;
    const auto element = bruecke_->Element(eltern->Kinder[size_t(dort)]);
    if (element)
        element->stelle_ = dort;
    return element;
}

int32_t UiaElement::Stelle(const std::vector<int32_t>& kinder) {
    const int32_t vermutet = stelle_;
    if (vermutet >= 0 && size_t(vermutet) < kinder.size() && kinder[size_t(vermutet)] == id_)
        return vermutet;
    const auto ort = std::ranges::find(kinder, id_);
    return stelle_ = ort == kinder.end() ? -1 : int32_t(ort - kinder.begin());
}

std::vector<int32_t> UiaElement::GetRuntimeId() {
    return istWurzel_ ? std::vector<int32_t>() : std::vector{UiaAppendRuntimeId, id_};
}

UiaRect UiaElement::GetBoundingRectangle() {
    return istWurzel_ ? UiaRect() : bruecke_->Bildschirm(Lies()->Rechteck);
}

Element UiaElement::ElementProviderFromPoint(double x, double y) {
    const auto stand = bruecke_->Stand();
    return stand ? bruecke_->Element(stand->KnotenBei(bruecke_->Einheiten(x, y)).Id) : nullptr;
}

Element UiaElement::GetFocus() {
    const auto stand = bruecke_->Stand();
    return stand && stand->Fokus != stand->Wurzel ? bruecke_->Element(stand->Fokus) : nullptr;
}

// What it can do ------------------------------------------------------------------------------

namespace {

Elemente Nenne(UiaBruecke& bruecke, std::span<const int32_t> ids) {
    Elemente elemente;
    for (int32_t id : ids)
        if (Element element = bruecke.Element(id))
            elemente.push_back(std::move(element));
    return elemente;
}

void PruefeEndlich(double x, double y) {
    if (!std::isfinite(x) || !std::isfinite(y))
        throw UiaException(E_INVALIDARG, u"Die Lage muss endlich sein.");
}

} // namespace

auto UiaElement::GetSelection() -> Elemente {
    return Nenne(*bruecke_, Mit(BarriereMuster::Auswahlbereich)->Auswahl);
}

bool UiaElement::GetIsSelected() {
    return Hat(Mit(BarriereMuster::Auswahleintrag)->Zustand, AutomationZustand::Ausgewaehlt);
}

void UiaElement::SetValue(double wert) {
    const BarriereBereich bereich = Bereich();
    if (!(wert >= bereich.Minimum && wert <= bereich.Maximum)) // nor is NaN
        throw UiaException(E_INVALIDARG,
                           Verbinde(u"Erlaubt ist ", bereich.Minimum, u" bis ", bereich.Maximum, u"."));
    Fuehre({BarriereAktion::BereichSetzen, wert});
}

void UiaElement::Move(double x, double y) {
    Mit(BarriereMuster::Verschiebbar);
    PruefeEndlich(x, y);
    const Media::Point ort = bruecke_->Einheiten(x, y);
    Fuehre({BarriereAktion::Verschieben, ort.X, ort.Y});
}

void UiaElement::Resize(double, double) {
    throw UiaException(UIA_E_INVALIDOPERATION, u"Das Element lässt sich nicht in der Grösse ändern.");
}

void UiaElement::Rotate(double) {
    throw UiaException(UIA_E_INVALIDOPERATION, u"Das Element lässt sich nicht drehen.");
}

bool UiaElement::GetCanMove() {
    return Hat(Mit(BarriereMuster::Verschiebbar)->Zustand, AutomationZustand::Aktiv);
}

// Tables --------------------------------------------------------------------------------------

Element UiaElement::GetItem(int32_t zeile, int32_t spalte) {
    const Lesung gitter = Mit(BarriereMuster::Gitter);
    if (zeile < 0 || zeile >= gitter->Zeilen || spalte < 0 || spalte >= std::max(1, gitter->Spalten))
        throw UiaException(E_INVALIDARG, u"Zeile oder Spalte ausserhalb des Gitters.");
    const auto zelle = bruecke_->Zelle(id_, zeile, spalte);
    return zelle ? bruecke_->Element(*zelle) : nullptr;
}

auto UiaElement::GetColumnHeaders() -> Elemente {
    const Lesung tabelle = Mit(BarriereMuster::Tabellenmuster);
    std::vector<const BarriereKnoten*> koepfe;
    BarriereTabelle::Koepfe(*tabelle.Stand, tabelle.Knoten, koepfe);
    std::vector<int32_t> ids;
    for (auto* kopf : koepfe)
        ids.push_back(kopf->Id);
    return Nenne(*bruecke_, ids);
}

int32_t UiaElement::GetRowOrColumnMajor() {
    return Mit(BarriereMuster::Tabellenmuster), RowOrColumnMajor_RowMajor;
}

auto UiaElement::GetRowHeaderItems() -> Elemente { return Mit(BarriereMuster::Tabelleneintrag), Elemente(); }

auto UiaElement::GetColumnHeaderItems() -> Elemente {
    const Lesung zelle = Mit(BarriereMuster::Tabelleneintrag);
    auto* kopf = BarriereTabelle::Kopf(*zelle.Stand, zelle.Knoten);
    return kopf ? Nenne(*bruecke_, {&kopf->Id, 1}) : Elemente();
}

// Texts ---------------------------------------------------------------------------------------

Textbereich UiaElement::GetDocumentRange() {
    return Neu<UiaTextBereich>(*this, *bruecke_, 0, Mit(BarriereMuster::Textinhalt)->Text.Laenge);
}

std::vector<Textbereich> UiaElement::GetTextSelection() {
    const BarriereText text = Mit(BarriereMuster::Textinhalt)->Text;
    return {
        Neu<UiaTextBereich>(*this, *bruecke_, text.AuswahlAnfang, text.AuswahlAnfang + text.AuswahlLaenge)};
}

Textbereich UiaElement::RangeFromPoint(UiaPoint) {
    const int32_t caret = Lies()->Text.Caret;
    return Neu<UiaTextBereich>(*this, *bruecke_, caret, caret);
}

Textbereich UiaElement::RangeFromChild(const Element&) {
    throw UiaException(UIA_E_INVALIDOPERATION, u"Eingabefelder haben keine Kinder im Text.");
}

} // namespace Tervan::UI::Hosts::Windows
