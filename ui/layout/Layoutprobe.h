/*
 * Helps layout tests with children of known size and with results as short texts to compare. K and
 * Tafel build children and panels, each taking a function that sets properties before the object
 * is used. Wunsch measures only, while Lagen runs a whole layout and reads the children's places
 * afterwards. Klotz records what it was offered and how often, which lets tests check the cost of
 * a layout as well.
 */
#pragma once

#include "ui/core/Anwendung.h"
#include "ui/core/LayoutManager.h"
#include "ui/layout/Panel.h"

#include <gtest/gtest.h>
#include <sstream>

/// For tests: children that want a certain size, and where a panel puts them.
namespace Tervan::UI::Layout {

class Klotz : public FrameworkElement {
    TERVAN_KLASSE(Klotz, FrameworkElement, u"Test")

public:
    Klotz(double breite, double hoehe) : Wunsch{breite, hoehe} {}
    const Size Wunsch;
    Size Vorgabe; // of the last measure
    int Messungen = 0;

protected:
    // Takes no account of the room, so it can want more than it was offered.
    Size MeasureOverride(Size verfuegbar) override {
        Vorgabe = verfuegbar;
        Messungen++;
        return Wunsch;
    }
};

/// Wraps like a text: as high as it takes to keep its area.
class Absatz : public Klotz {
    TERVAN_KLASSE(Absatz, Klotz, u"Test")

public:
    using Klotz::Klotz;

protected:
    // A text of 400 by 10 that is offered 200 becomes 200 by 20; offered no end of room, it stays
    // as it is. The lower bound of 1 keeps the division from meeting zero. The base call is there
    // for its records.
    Size MeasureOverride(Size verfuegbar) override {
        Klotz::MeasureOverride(verfuegbar);
        const double breite = std::min(Wunsch.Width, std::max(1.0, verfuegbar.Width));
        return {breite, Wunsch.Width * Wunsch.Height / breite};
    }
};

/// `K(60, 20, [](auto& k) { Grid::SetColumn(k, 1); })`
template <typename T = Klotz>
Ref<T> K(double breite, double hoehe, std::function<void(std::type_identity_t<T>&)> stelle = {}) {
    // The type_identity in the parameter keeps the function out of type deduction, so a generic
    // lambda can be passed and T comes from the call or is Klotz.
    auto kind = Neu<T>(breite, hoehe);
    if (stelle)
        stelle(*kind);
    return kind;
}
inline Ref<Klotz> Versteckt(double breite, double hoehe) {
    return K(breite, hoehe, [](auto& k) { k.SetVisibility(Visibility::Collapsed); });
}

template <typename T>
Ref<T> Tafel(const std::vector<Ref<UIElement>>& kinder,
             std::function<void(std::type_identity_t<T>&)> stelle = {}) {
    auto tafel = Neu<T>();
    // Without rounding, tests see the exact fractions that the panel computed.
    tafel->SetUseLayoutRounding(false);
    if (stelle)
        stelle(*tafel);
    for (const auto& kind : kinder)
        tafel->Children.Add(kind);
    return tafel;
}

inline std::string Zahlen(std::initializer_list<double> zahlen) {
    std::ostringstream text;
    // Two decimals hide rounding noise, and adding 0.0 turns a negative zero into a plain one,
    // which would print as "-0".
    for (const double zahl : zahlen)
        text << (text.tellp() > 0 ? " " : "") << std::round(zahl * 100) / 100 + 0.0;
    return text.str();
}

inline std::string Wunsch(UIElement& element, double breite, double hoehe) {
    element.Measure({breite, hoehe});
    return Zahlen({element.DesiredSize().Width, element.DesiredSize().Height});
}

/// Where the children stand in a panel of that size: "0 0 60 20, 60 0 40 20".
inline std::string Lagen(UIElement& panel, double breite, double hoehe) {
    // A failed update is noted as a test failure, but the positions are still collected for the
    // comparison after it.
    EXPECT_TRUE(LayoutManager::Aktualisiere(panel, {breite, hoehe}));
    std::string text;
    for (UIElement& kind : panel.Kinder<UIElement>())
        text += (text.empty() ? "" : ", ") +
                Zahlen({kind.Lage().X, kind.Lage().Y, kind.Lage().Width, kind.Lage().Height});
    return text;
}

/// What is reported to the application while the object lives.
class Meldungen {
public:
    // Registers once both members exist and leaves before they are destroyed, so the callback
    // doesn't run on a half-built object.
    Meldungen() { Anwendung::UnhandledException += ruf_; }
    ~Meldungen() { Anwendung::UnhandledException -= ruf_; }
    std::vector<std::u16string> Texte;

private:
    // Holds a pointer to this object, so the object has to stay where it was made.
    Rueckruf<UnbehandelteAusnahmeEventArgs&> ruf_ = [this](UnbehandelteAusnahmeEventArgs& e) {
        Texte.push_back(Beschreibe(e.Ausnahme).Nachricht);
        e.Handled = true;
    };
};

} // namespace Tervan::UI::Layout
