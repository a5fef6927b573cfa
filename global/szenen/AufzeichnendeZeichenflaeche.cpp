/*
 * Records text twice: as a word with its style, and as a command to replay.
 */
#include "global/szenen/AufzeichnendeZeichenflaeche.h"

namespace Tervan::Global::Szenen {

IZeichenflaeche& AufzeichnendeZeichenflaeche::DrawText(std::u16string text, double x, double y,
                                                       Fonts::StandardFont font, double size, Zahlen colour) {
    auto stil = std::make_shared<const TextStyle>(TextStyle{font, size, colour});
    // Has to copy the text, as the command below moves it away.
    szene_->Woerter.push_back({text, x, y, std::move(stil)});
    return Notiere(u"DrawText", std::make_shared<const std::u16string>(std::move(text)), x, y, font, size,
                   std::move(colour));
}

} // namespace Tervan::Global::Szenen
