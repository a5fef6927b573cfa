#pragma once

#include "ui/core/daten/INotifyPropertyChanged.h"
#include "ui/core/daten/ObservableCollection.h"

#include <functional>
#include <unordered_map>

/// The data of a view that is written in markup: a tree of texts, truths, numbers,
/// objects and lists.
namespace Tervan::UI::Markup::Laufzeit {

class LarixDatenGrenzen {
public:
    /// Null, a text, a bool, a double, an int64_t, a LarixObjekt or a LarixListe.
    static bool IstErlaubt(const Objekt* wert);
    /// Fails for anything else.
    static void Pruefe(const Objekt* wert);
};

/// Data that change together. A single change is a step, too.
class LarixSchritt {
public:
    static void FuehreAus(const std::function<void()>& aenderung);
    static bool Laeuft();
    /// Whether the change of which somebody hears just now says what was so before.
    static bool Wiederholt();
    /// What the running one still does when everybody has heard of its data.
    static void Danach(Rueckruf<> folge);
    /// Tells of an event: at once, or when the running one is over, so that the data know of it first. Then
    /// each one hears only of his last: who answers with new data would never come to an end.
    static void Erzaehle(const void* wem, Rueckruf<> ereignis);
};

/// Values by name, in the order in which the names came.
class LarixObjekt final : public Objekt, public INotifyPropertyChanged {
    TERVAN_KLASSE(LarixObjekt, Objekt, u"Tervan.UI.Markup.Laufzeit")

public:
    /// Nothing for an unknown name; a known one may hold null.
    std::optional<Ref<Objekt>> TryGet(std::u16string_view schluessel) const;
    void Setze(std::u16string_view schluessel, const Objektgabe& wert);

    struct Eintrag {
        std::u16string Schluessel;
        Ref<Objekt> Wert;
    };
    const std::vector<Eintrag>& Eintraege() const { return eintraege_; }

private:
    std::vector<Eintrag> eintraege_;
    std::unordered_map<std::u16string, size_t> stellen_;
};

class LarixListe final : public ObservableCollection {
    TERVAN_KLASSE(LarixListe, ObservableCollection, u"Tervan.UI.Markup.Laufzeit")

public:
    void Insert(int32_t index, const Objektgabe& wert) override;
    void Replace(int32_t index, const Objektgabe& wert);
};

/// Leads from an object to a value in it or in the objects below: "kunde.adresse.ort".
class LarixPfad {
public:
    static constexpr size_t MaxZeichen = 1024, MaxStufen = 16, MaxStufenzeichen = 128;
    static std::optional<LarixPfad> Lies(std::u16string_view text);

    /// Nothing where the path leads nowhere.
    std::optional<Ref<Objekt>> TryGet(LarixObjekt& wurzel) const;
    /// False where an object is missing on the way.
    bool TrySet(LarixObjekt& wurzel, const Ref<Objekt>& wert) const;
    /// Calls after each change of the value, also when an object on the way is replaced.
    Ref<Griff> Abonniere(LarixObjekt& wurzel, Rueckruf<> geaendert) const;

    const std::u16string& ToString() const { return text_; }

private:
    LarixObjekt* Vorletztes(LarixObjekt& wurzel) const;

    std::u16string text_;
    std::vector<std::u16string> stufen_;
};

} // namespace Tervan::UI::Markup::Laufzeit
