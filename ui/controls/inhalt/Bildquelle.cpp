/*
 * Loads picture files inside Anwendung::Versuche, so that a failure the application deals with
 * becomes null.
 */
#include "ui/controls/inhalt/Bildquelle.h"

#include "ui/core/Anwendung.h"
#include "ui/media/Bilddatei.h"

namespace Tervan::UI::Controls {

Ref<Media::ImageSource> Bildquelle::AusDatei(std::u16string_view pfad) {
    return Anwendung::Versuche([&] { return Media::Bilddatei::Lade(pfad); }, nullptr);
}

} // namespace Tervan::UI::Controls
