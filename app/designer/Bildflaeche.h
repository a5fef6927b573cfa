#pragma once

#include "larix/vorschau/Vorschaunachrichten.h"
#include "ui/core/FrameworkElement.h"
#include "ui/core/eingabe/DragDrop.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/Zeigerfang.h"
#include "ui/media/ImageSource.h"

namespace Tervan::Studio::App {

using UI::Point;
using UI::Rect;

/// What the user does to a page that he operates, as its preview takes it.
struct Bedienung {
    const char16_t* Ereignis; ///< "bewegen", "druecken", "loslassen", "rad", "taste", "text"
    Point Ort{};
    double Rad = 0;
    std::u16string Text{}, Key{};
    UI::Eingabe::ModifierKeys Mod = UI::Eingabe::ModifierKeys::None;
};

/// What the keyboard does to the framed element.
enum class Elementbefehl : uint8_t { Loeschen, Ausschneiden, Kopieren, Einfuegen };

/// The picture of a page, with a frame around the selected element that can be dragged. All places are those
/// of the page.
class Bildflaeche final : public UI::FrameworkElement {
    TERVAN_KLASSE(Bildflaeche, FrameworkElement, u"Tervan.Studio.App")

public:
    /// Takes what the language server sends of a picture.
    void Nimm(const UI::Larix::VorschauBild& bild, double skalierung);
    /// Shows nothing any more.
    void Leere();
    /// How large the page is shown; without it, as large as there is room, but not larger than it is.
    void SetZoom(std::optional<double> zoom);
    /// Around the selected element; `beweglich`: it can be dragged.
    void Umrahme(std::optional<Rect> rahmen, bool beweglich = false);
    /// Of the frame, or else of the page.
    Point Auswahlmitte() const;
    /// Pointer and keyboard work on the page itself.
    void SetBedienung(bool bedienung);

    bool Copy() { return Befiehl(Elementbefehl::Kopieren); }
    bool Cut() { return Befiehl(Elementbefehl::Ausschneiden); }
    bool Paste() { return Befiehl(Elementbefehl::Einfuegen); }

    Ereignis<Point> Geklickt; ///< pressed, or released where a drag could have begun
    Ereignis<Point> Doppelgeklickt;
    Ereignis<Point> Verschoben;                      ///< by so much
    Ereignis<Point> Vergroessert;                    ///< to this width and height
    Ereignis<const std::u16string&, Point> Abgelegt; ///< a type of the toolbox
    Ereignis<const Bedienung&> Bedient;
    Ereignis<Elementbefehl> Befohlen;

    static constexpr std::u16string_view Format = u"Tervan.Werkzeug";

protected:
    void Aufbau() override;
    void OnRender(UI::Media::DrawingContext& zeichnung) override;

private:
    enum class Zug : uint8_t { Keiner, Lage, Groesse };
    void PassePlatzAn();
    double Faktor() const;
    Point Ursprung() const;
    Point Ort(Point imFenster) const;
    void Druecke(UI::Eingabe::PointerEventArgs& e);
    void Bewege(UI::Eingabe::PointerEventArgs& e);
    void Lasse(UI::Eingabe::PointerEventArgs& e);
    void FangVerloren(UI::Eingabe::PointerEventArgs& e);
    void BeiTaste(UI::Eingabe::KeyEventArgs& e);
    bool Bearbeitungstaste(const UI::Eingabe::KeyEventArgs& e);
    bool Befiehl(Elementbefehl befehl);
    Rect Gezogen() const;

    std::vector<uint32_t> pixel_;
    int32_t breite_ = 0, hoehe_ = 0;
    double skalierung_ = 1; // of the picture
    std::optional<double> zoom_;
    Ref<UI::Media::BitmapSource> bild_;
    std::optional<Rect> rahmen_;
    bool beweglich_ = false;
    UI::Eingabe::Zeigerfang fang_{*this};
    Zug zug_ = Zug::Keiner;
    bool gewaehlt_ = false; // by the press already
    Point start_, weg_;
    bool bedienung_ = false;
};

} // namespace Tervan::Studio::App
