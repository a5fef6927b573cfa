#pragma once

#include "basis/fehler/Meldung.h"
#include "ui/core/UIElement.h"
#include "ui/larix/LarixLaufzeit.h"

/// For tests that go through all classes that markup can make.
namespace Tervan::UI {

/// A text that a value of the type may have in markup; nothing for types that have none.
inline std::optional<std::u16string> Beispielwert(const Typ& typ) {
    static const std::pair<std::u16string_view, const char16_t*> texte[] = {{u"Boolean", u"True"},
                                                                            {u"Double", u"12"},
                                                                            {u"Int32", u"1"},
                                                                            {u"String", u"Text"},
                                                                            {u"Object", u"Text"},
                                                                            {u"Brush", u"#40FF8000"},
                                                                            {u"Thickness", u"2,1"},
                                                                            {u"CornerRadius", u"3"},
                                                                            {u"GridLength", u"20"},
                                                                            {u"TimeSpan", u"0:00:01"},
                                                                            {u"DateTime", u"2026-12-24"},
                                                                            {u"Color", u"Red"},
                                                                            {u"PathGeometry", u"M0,0 L9,9"},
                                                                            {u"PointCollection", u"0,0 9,9"},
                                                                            {u"DoubleCollection", u"1 2"},
                                                                            {u"KeyGesture", u"Ctrl+K"}};
    if (typ.Mitglieder())
        return typ.Mitglieder()->Text(typ.Mitglieder()->Werte[1]);
    for (const auto& [name, text] : texte)
        if (typ.Name() == name)
            return text;
    return std::nullopt;
}

/// Markup of an object of the class: with the attributes that the designer gives it, and its name as content
/// where that is possible.
inline std::u16string Elementtext(const Typ& typ) {
    auto inhalt = Markup::Laufzeit::LarixLaufzeit::TryEigenschaft(typ, typ.Inhalt());
    const std::u16string_view art = inhalt ? inhalt->Werttyp().Name() : u"";
    const char16_t* muster = u"<{0} {1}/>";
    if (art == u"UIElement")
        muster = u"<{0} {1}><TextBlock>{0}</TextBlock></{0}>";
    else if (art == u"Object" || art == u"Inline" || art == u"String")
        muster = u"<{0} {1}>{0}</{0}>";
    return Formatiere(muster, typ.Name(), typ.Ablage());
}

/// The same inside an element that takes the object, for classes that are no elements. Empty when none does.
inline std::u16string TextImElement(const Typ& typ) {
    using Markup::Laufzeit::LarixLaufzeit;
    if (typ.IstEin(UIElement::Klasse()))
        return Elementtext(typ);
    for (const Typ* besitzer : Typ::Alle()) {
        if (LarixLaufzeit::TryTyp(besitzer->Name()) != besitzer || !besitzer->IstEin(UIElement::Klasse()))
            continue;
        std::vector<std::u16string_view> namen;
        for (const EinfachesGlied& glied : besitzer->EinfacheGlieder())
            namen.push_back(glied.Name);
        for (auto* eigenschaft : TervanProperty<>::Fuer(*besitzer))
            namen.push_back(eigenschaft->Name());
        for (std::u16string_view name : namen) {
            auto ziel = LarixLaufzeit::TryEigenschaft(*besitzer, name);
            if (ziel && (ziel->IstListe() || ziel->IstSetzbar()) && ziel->Werttyp() != Objekt::Klasse() &&
                typ.IstEin(ziel->Werttyp()))
                return Formatiere(u"<{0}><{0}.{1}>{2}</{0}.{1}></{0}>", besitzer->Name(), name,
                                  Elementtext(typ));
        }
    }
    return {};
}

} // namespace Tervan::UI
