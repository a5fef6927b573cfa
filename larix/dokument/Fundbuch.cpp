/*
 * Gathers what a translation finds, each kind of find once per place, and lists the resource keys
 * visible at an element. Neu first asks IstNeu, a hash set of packed places, and only then keeps
 * the find; Element and Bereich have limits of their own. What goes beyond a limit is dropped
 * without an error, and after the first find dropped that way Neu takes no more.
 */
#include "larix/dokument/Fundbuch.h"

#include <unordered_set>

namespace Tervan::UI::Larix {

Schluesselsicht::Schluesselsicht(std::shared_ptr<const Schluesselliste> liste)
    : liste_(std::move(liste)), eigene_(liste_->Eigene.size()), eingebundene_(liste_->Eingebundene.size()) {}

std::vector<SchluesselInfo> Schluesselsicht::Alle() const {
    std::vector<SchluesselInfo> alle;
    std::unordered_set<std::u16string_view> schon;
    const auto nimm = [&](std::span<const SchluesselInfo> schluessel) {
        for (const SchluesselInfo& s : schluessel)
            if (schon.insert(s.Name).second)
                alle.push_back(s);
    };
    // Ends at a default-made view, which has no list. The nearest key of a name wins, as schon
    // refuses the later ones.
    for (const Schluesselsicht* s = this; s->liste_; s = &s->liste_->Aussen) {
        nimm(std::span(s->liste_->Eigene).first(s->eigene_));
        for (size_t i = s->eingebundene_; i-- > 0;)
            nimm(s->liste_->Eingebundene[i]);
    }
    return alle;
}

bool Fundbuch::IstNeu(uint64_t stelle) {
    const auto platz = [&](uint64_t s) -> uint64_t& {
        size_t i = s * 0x9E37'79B9'7F4A'7C15 >> 20;
        while (bekannt_[i & (bekannt_.size() - 1)] != 0 && bekannt_[i & (bekannt_.size() - 1)] != s)
            i++;
        return bekannt_[i & (bekannt_.size() - 1)];
    };
    // Grows at half full, to 64 places at first and to 256 once 32 finds are kept. So platz always
    // meets a free place, and the size stays a power of two, which the mask needs.
    if (bekannt_.size() <= 2 * funde_.size()) {
        const auto alte =
            std::exchange(bekannt_, std::vector<uint64_t>(std::max<size_t>(4 * bekannt_.size(), 64)));
        for (const uint64_t s : alte)
            if (s != 0)
                platz(s) = s;
    }
    // The slot held 0 or stelle before; only 0 means new.
    return std::exchange(platz(stelle), stelle) != stelle;
}

void Fundbuch::Neu(Fund fund) {
    if (voll_ || !IstNeu(Stelle(fund)))
        return;
    if (funde_.size() < grenzeFunde_)
        funde_.push_back(std::move(fund));
    else
        voll_ = abgeschnitten_ = true;
}

void Fundbuch::Element(ElementKontext kontext) {
    if (NimmtElement())
        elemente_.push_back(std::move(kontext));
}

bool Fundbuch::NimmtElement() {
    bool nimmt = elemente_.size() < grenzeElemente_;
    abgeschnitten_ |= !nimmt;
    return nimmt;
}

int32_t Fundbuch::Bereich(const Ref<Objekt>& objekt) {
    if (auto bekannt = bereiche_.find(objekt); bekannt != bereiche_.end())
        return bekannt->second;
    if (bereiche_.size() >= grenzeFunde_)
        return 0;
    auto nummer = static_cast<int32_t>(bereiche_.size()) + 1;
    bereiche_.emplace(objekt, nummer);
    return nummer;
}

} // namespace Tervan::UI::Larix
