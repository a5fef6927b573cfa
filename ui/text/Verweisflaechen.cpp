#include "ui/text/Verweisflaechen.h"

#include "basis/fehler/Meldung.h"
#include "ui/core/Anwendung.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/text/TextBlock.h"

namespace Tervan::UI::Controls {

namespace {

constexpr size_t MaxVerweise = 1000;

/// A stretch of the text that belongs to one link.
struct Bereich {
    Hyperlink* Verweis;
    int Start, Ende;
};

Hyperlink* VerweisUm(Inline* eines) {
    while (eines && !IstGenau<Hyperlink>(eines))
        eines = Als<Inline>(eines->Eltern());
    return static_cast<Hyperlink*>(eines);
}

std::vector<Bereich> Bereiche(const Inlinetext& text) {
    std::vector<Bereich> bereiche;
    for (auto& stueck : text.Stuecke) {
        auto* verweis = VerweisUm(stueck.Quelle.get());
        if (!verweis)
            continue;
        if (!bereiche.empty() && bereiche.back().Verweis == verweis && bereiche.back().Ende == stueck.Start)
            bereiche.back().Ende += stueck.Laenge;
        else
            bereiche.push_back({verweis, stueck.Start, stueck.Start + stueck.Laenge});
    }
    return bereiche;
}

} // namespace

void Verweisflaechen::Ordne(const Inlinetext& text, const Ref<Media::TextLayout>& layout, Size groesse) {
    if (layout == layout_ && groesse == groesse_)
        return;
    layout_ = layout;
    groesse_ = groesse;
    auto bereiche = layout ? Bereiche(text) : std::vector<Bereich>();
    if (bereiche.size() > MaxVerweise) {
        bereiche.resize(MaxVerweise);
        MeldeZuViele();
    }

    Liste alte = std::exchange(flaechen_, {});
    for (auto& bereich : bereiche)
        flaechen_.push_back(Nimm(alte, *bereich.Verweis));
    Entferne(std::move(alte));
    Stelle();
    for (size_t i = 0; i < bereiche.size(); i++) {
        flaechen_[i]->Setze(*layout, groesse, bereiche[i].Start, bereiche[i].Ende);
        flaechen_[i]->Aktualisiere(text.Text);
    }
}

/// An area that the link has already, or a new one. Mostly it is the next one.
Ref<Verweisflaeche> Verweisflaechen::Nimm(Liste& alte, Hyperlink& verweis) const {
    auto passt = [&](auto& flaeche) { return &flaeche->Verweis() == &verweis; };
    auto fund = std::find_if(alte.begin(), alte.end(), passt);
    if (fund == alte.end())
        return Neu<Verweisflaeche>(verweis);
    auto flaeche = *fund;
    alte.erase(fund);
    return flaeche;
}

/// The one with the focus goes last: from there the focus moves on to something that stays.
void Verweisflaechen::Entferne(Liste flaechen) {
    std::partition(flaechen.begin(), flaechen.end(), [](auto& flaeche) { return !flaeche->IsFocused(); });
    for (auto& flaeche : flaechen) {
        if (auto* eingabe = Eingabe::EingabeVerwaltung::Von(block_); eingabe && flaeche->IsFocused())
            eingabe->BewegeFokus(false, false);
        flaeche->Raeume();
        block_.RemoveVisualChild(flaeche.get());
    }
}

/// Behind the elements in the text, in their own order.
void Verweisflaechen::Stelle() {
    size_t stelle = 0;
    while (stelle < block_.VisualChildrenCount() && !Als<Verweisflaeche>(&block_.GetVisualChild(stelle)))
        stelle++;
    for (auto& flaeche : flaechen_) {
        size_t bisher = stelle;
        while (flaeche->VisualParent() && &block_.GetVisualChild(bisher) != flaeche.get())
            bisher++;
        if (flaeche->VisualParent())
            block_.MoveVisualChild(bisher, stelle);
        else
            block_.InsertVisualChild(stelle, flaeche);
        stelle++;
    }
}

void Verweisflaechen::MeldeZuViele() {
    if (!std::exchange(zuVieleGemeldet_, true))
        Anwendung::Melde(std::make_exception_ptr(
            InvalidOperationException(Verbinde(u"Der TextBlock hat mehr als ", MaxVerweise,
                                               u" Links; die weiteren sind Text ohne Verweisfläche."))));
}

void Verweisflaechen::VerweisGeaendert(Hyperlink& verweis, const Inlinetext& text) {
    for (auto& flaeche : Liste(flaechen_))
        if (&flaeche->Verweis() == &verweis)
            flaeche->Aktualisiere(text.Text);
    block_.InvalidateVisual();
}

} // namespace Tervan::UI::Controls
