/*
 * Keeps one emergency copy of an open text, which writers on several threads renew under a lock
 * until it is discarded for good.
 */
#include "app/fenster/Rettungskopie.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"

namespace Tervan::Studio::App {

std::u16string Rettungskopie::Ortszeichen(const std::u16string& ort) {
    return u"@" + HexText(std::hash<std::u16string>()(ort), 16);
}

void Rettungskopie::Lege(std::u16string_view pfad, int64_t stand, const Dateitext& text) {
    const std::string inhalt = text.Inhalt();
    const std::u16string grundlage = text.Stand.Kennung() + Ortszeichen(text.Ort);
    const std::lock_guard halt(schloss_);
    // `stand_` begins at -1, so change 0 still gets its copy.
    if (verworfen_ || stand <= stand_)
        return;
    if (ablage_)
        ablage_->Erneuere(AlsBytes(inhalt), grundlage);
    else
        ablage_ = Notablage::Lege(pfad, AlsBytes(inhalt), grundlage);
    // Set only after the write: if that throws, the same change can be tried again.
    stand_ = stand;
}

void Rettungskopie::Verwirf() {
    const std::lock_guard halt(schloss_);
    // Set even when there is no copy yet, so that a writer still on its way can't make one.
    verworfen_ = true;
    if (ablage_)
        ablage_->Verwirf();
}

} // namespace Tervan::Studio::App
