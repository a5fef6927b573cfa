#include "ui/controls/inhalt/Bildquelle.h"

#include "ui/core/Anwendung.h"
#include "ui/media/Bilddatei.h"

namespace Tervan::UI::Controls {

Ref<Media::ImageSource> Bildquelle::AusDatei(std::u16string_view pfad) {
    try {
        return Media::Bilddatei::Lade(pfad);
    } catch (...) {
        if (!Anwendung::MeldeAusnahme(std::current_exception()))
            throw;
        return nullptr;
    }
}

} // namespace Tervan::UI::Controls
