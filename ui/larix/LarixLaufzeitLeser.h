#pragma once

#include "ui/core/UIElement.h"
#include "ui/larix/LarixObjekt.h"

#include <map>

namespace Tervan::UI::Markup::Laufzeit {

/// What is wrong with the markup, and where.
struct LarixMeldung {
    std::u16string Id;
    int32_t Zeile = 1, Spalte = 1;
    std::u16string Text;
    TERVAN_VERBUND(LarixMeldung, Id, Zeile, Spalte, Text)
};

/// An event of an element for which the markup names a handler.
struct LarixEreignisFall {
    std::u16string Handler;
    std::u16string ElementName; // empty without x:Name
    std::u16string Ereignis;
    TERVAN_VERBUND(LarixEreignisFall, Handler, ElementName, Ereignis)
};

/// A view made of markup. It follows its data until it is disposed of.
class LarixErgebnis final : public Griff {
    TERVAN_KLASSE(LarixErgebnis, Griff, u"Tervan.UI.Markup.Laufzeit")

public:
    /// Null when there is none.
    UIElement* Wurzel() const { return wurzel_.get(); }
    const std::vector<LarixMeldung>& Meldungen() const { return meldungen_; }
    /// Messages that come later, from bindings.
    Ereignis<const LarixMeldung&> Gemeldet;
    /// The user has changed a value: the path in the data, and what stands there now.
    Ereignis<const std::u16string&, const Ref<Objekt>&> Eingegeben;
    void Dispose() override;

    /// Later messages are dropped, and the last one says so.
    static constexpr size_t MaxMeldungen = 1000;

private:
    friend class Bau;
    friend class Datenbindung;
    friend class LarixLaufzeitLeser;
    void Melde(const char16_t* id, int32_t zeile, int32_t spalte, std::u16string text);

    Ref<UIElement> wurzel_;
    std::vector<LarixMeldung> meldungen_;
    std::vector<Ref<Griff>> abos_;
    std::multimap<const Objekt*, Rueckruf<>> wartende_; // bindings whose elements haven't taken the value yet
    struct {
        const Objekt* Element = nullptr;
        Ref<LarixListe> Alte, Neue;
    } listenwechsel_; // while an element gets another list
};

/// Builds elements from markup of strangers, such as the views of extensions. What
/// it does not know or like becomes a message and is left out.
class LarixLaufzeitLeser {
public:
    /// Never throws. Without data there can be no bindings.
    static Ref<LarixErgebnis> Lies(std::u16string_view text, const Ref<LarixObjekt>& daten,
                                   const Rueckruf<const LarixEreignisFall&>& ereignis);
    /// A value of a property as data can hold it.
    static Ref<Objekt> ZuDaten(const Ref<Objekt>& wert);
};

} // namespace Tervan::UI::Markup::Laufzeit
