#pragma once

#include "basis/objekte/Aufzaehlung.h"
#include "basis/objekte/Objekt.h"

namespace Tervan::UI::Media {
class BitmapSource;
}

namespace Tervan::UI::Eingabe {

enum class CursorArt : uint8_t {
    Arrow,
    IBeam,
    Hand,
    Wait,
    AppStarting,
    Cross,
    Help,
    No,
    SizeAll,
    SizeNS,
    SizeWE,
    SizeNESW,
    SizeNWSE,
    None
};
TERVAN_AUFZAEHLUNG(CursorArt, Arrow, IBeam, Hand, Wait, AppStarting, Cross, Help, No, SizeAll, SizeNS, SizeWE,
                   SizeNESW, SizeNWSE, None)

/// What the pointer looks like over an element. Compared by reference.
class Cursor : public Objekt {
    TERVAN_KLASSE(Cursor, Objekt, u"Tervan.UI.Eingabe")

public:
    explicit Cursor(CursorArt art);
    Cursor(Ref<Media::BitmapSource> bild, int32_t hotspotX, int32_t hotspotY);
    ~Cursor() override;

    /// The shared cursor of a kind.
    static Cursor& Von(CursorArt art);
    /// From a picture of 1 to 256 pixels a side, with the pixel that points.
    static Ref<Cursor> AusBild(const Ref<Media::BitmapSource>& bild, int32_t x, int32_t y);

    /// For a picture Arrow, for hosts that cannot show it.
    CursorArt Art() const { return art_; }
    Media::BitmapSource* Bild() const { return bild_.get(); }
    int32_t HotspotX() const { return hotspotX_; }
    int32_t HotspotY() const { return hotspotY_; }
    std::u16string ToString() const override;

private:
    const CursorArt art_ = CursorArt::Arrow;
    const Ref<Media::BitmapSource> bild_;
    const int32_t hotspotX_ = 0, hotspotY_ = 0;
};

} // namespace Tervan::UI::Eingabe
