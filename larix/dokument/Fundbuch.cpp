#include "larix/dokument/Fundbuch.h"

namespace Tervan::UI::Larix {

void Fundbuch::Neu(Fund fund) {
    if (voll_ || !bekannt_.insert(Stelle(fund)).second)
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
