#include "app/fenster/Rettungskopie.h"

#include "basis/text/Text.h"

namespace Tervan::Studio::App {

void Rettungskopie::Lege(std::u16string_view pfad, int64_t stand, const Dateitext& text) {
    const std::string inhalt = text.Inhalt();
    const std::lock_guard halt(schloss_);
    if (verworfen_ || stand <= stand_)
        return;
    if (ablage_)
        ablage_->Erneuere(AlsBytes(inhalt), text.Stand.Kennung());
    else
        ablage_ = Notablage::Lege(pfad, AlsBytes(inhalt), text.Stand.Kennung());
    stand_ = stand;
}

void Rettungskopie::Verwirf() {
    const std::lock_guard halt(schloss_);
    verworfen_ = true;
    if (ablage_)
        ablage_->Verwirf();
}

} // namespace Tervan::Studio::App
