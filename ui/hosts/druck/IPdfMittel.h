#pragma once

#include "ui/media/BlendMode.h"
#include "ui/media/Brush.h"
#include "ui/media/ImageSource.h"
#include "ui/media/schrift/Schrift.h"

namespace Tervan::UI::Hosts::Drucken {

/// Puts what pages share into the file, once each, and tells the name by which the content
/// of a page uses it.
class IPdfMittel {
public:
    virtual std::string Bild(Media::BitmapSource& bild) = 0;
    virtual std::string Deckkraft(double fuellung, double strich) = 0;
    virtual std::string Mischmodus(Media::BlendMode modus) = 0;

    virtual std::string Schrift(Media::Schrift& schrift) = 0;
    /// The text that shows a glyph of a font whose name is set.
    virtual std::string Glyphe(Media::Schrift& schrift, int32_t glyphe) = 0;
    /// Notes what readers copy where they see a glyph. False if that is something else already.
    virtual bool Bedeutet(Media::Schrift& schrift, int32_t glyphe, std::u16string_view text) = 0;

    // Gradients fill all that they may. `davor` is what the content must say before it uses them.

    virtual std::string Verlauf(Media::GradientBrush& pinsel, std::string& davor) = 0;
    virtual std::string Gitter(Media::MeshGradientBrush& pinsel, std::string& davor) = 0;

    /// Content that is drawn by itself first and then laid over the page as a whole.
    virtual std::string Gruppe(std::string inhalt) = 0;
    /// A state in which the luminance or the alpha of a group says how much is seen.
    virtual std::string Maske(std::string_view gruppe, bool helligkeit) = 0;

protected:
    ~IPdfMittel() = default;
};

} // namespace Tervan::UI::Hosts::Drucken
