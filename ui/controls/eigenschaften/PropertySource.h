#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "ui/core/TervanObject.h"

namespace Tervan::UI::Controls {

/// A property as a grid shows it. Its value is written as in markup.
struct PropertyItem {
    std::u16string Name;
    /// Decides how the value is edited; null: as a text.
    const Typ* Werttyp = nullptr;
    std::u16string Wert{};
    /// Empty for those that belong nowhere.
    std::u16string Kategorie{};
    bool NurLesbar = false;
    /// Somebody has set the value, and it can be taken back.
    bool IstGesetzt = false;
    /// Tells it from others of the same name and category.
    std::u16string Schluessel{};
    TERVAN_VERBUND(PropertyItem, Name, Werttyp, Wert, Kategorie, NurLesbar, IstGesetzt, Schluessel)
    std::u16string ToString() const { return Name; }

    /// The type that some property of the framework has, by its simple name: u"Brush", u"Double". For sources
    /// that only know names; null when there is none.
    static const Typ* FindeWerttyp(std::u16string_view name);
};

/// What a property grid shows: the properties of an object, or whatever else can be read and set by name.
///
///     class Serverquelle final : public PropertySource {
///         TERVAN_KLASSE(Serverquelle, PropertySource, u"Tervan.Studio")
///     public:
///         std::vector<PropertyItem> LiesEigenschaften() const override { return eintraege_; }
///         Aufgabe<> SetzeEigenschaft(PropertyItem eintrag, std::optional<std::u16string> wert) override;
///     };
class PropertySource : public Objekt {
    TERVAN_KLASSE(PropertySource, Objekt, u"Tervan.UI.Controls")

public:
    /// No two have the same name, category and key. Categories come in the order of their first properties.
    virtual std::vector<PropertyItem> LiesEigenschaften() const = 0;
    /// Takes what the user has entered; without a value, what was set is taken back. When it fails, the row
    /// shows the message of the error.
    virtual Aufgabe<> SetzeEigenschaft(PropertyItem eintrag, std::optional<std::u16string> wert) = 0;
    /// To be raised when LiesEigenschaften() answers something else. Often costs nothing: the grid reads with
    /// the next frame.
    Ereignis<> Geaendert;

    /// The properties of a framework object that can be written as texts, with the class that has them as
    /// category; also the font, and what its parent reads, such as Grid.Row.
    static Ref<PropertySource> Fuer(const Ref<TervanObject>& objekt);
};

} // namespace Tervan::UI::Controls
