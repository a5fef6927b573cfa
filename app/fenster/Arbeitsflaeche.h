#pragma once

#include "app/fenster/Fensterinhalt.h"
#include "ui/controls/teiler/SplitContainer.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::Studio::App {

/// The large part of the main window: documents in the middle, tools around them. Each place shows one of its
/// contents; a place without any takes no room.
class Arbeitsflaeche final : public Objekt {
public:
    UI::UIElement& Element() const { return *aussen_; }

    /// Gives a content its place, without bringing it to the front of others.
    void Stelle(const Ref<Fensterinhalt>& inhalt, Platz platz);
    /// Brings it to the front and gives it the keyboard.
    void Zeige(Fensterinhalt& inhalt);
    /// Closes it, unless somebody keeps it open. False then.
    bool Schliesse(Ref<Fensterinhalt> inhalt);
    /// Brings a tool to the front, or takes it from sight; the keyboard stays where it is.
    void Bringe(Fensterinhalt& inhalt, bool nachVorn = true);

    /// Place by place.
    std::vector<Ref<Fensterinhalt>> Inhalte() const;
    Ref<Fensterinhalt> Finde(std::u16string_view id) const;

    /// What the user works with; null before the first.
    Ref<Fensterinhalt> Aktiver() const { return aktiver_.Hole(); }
    /// The document in front; null while none is open.
    Ref<Fensterinhalt> Dokument() const { return gruppe(Platz::Dokument).Vorn; }
    Ereignis<> AktiverGeaendert;

protected:
    void Aufbau() override;

private:
    struct Gruppe {
        std::vector<Ref<Fensterinhalt>> Inhalte;
        Ref<Fensterinhalt> Vorn;
        Ref<UI::Controls::ContentControl> Rahmen = Neu<UI::Controls::ContentControl>();
    };
    Gruppe& gruppe(Platz platz) { return gruppen_[size_t(platz)]; }
    const Gruppe& gruppe(Platz platz) const { return gruppen_[size_t(platz)]; }
    Gruppe* GruppeVon(const Fensterinhalt& inhalt);
    void Waehle(Gruppe& gruppe, Ref<Fensterinhalt> inhalt);
    void SetzeAktiven(const Ref<Fensterinhalt>& inhalt);
    void Klappe();
    void Fokussiere();
    void NachLayout();

    std::array<Gruppe, 4> gruppen_;
    const Ref<UI::Controls::SplitContainer> aussen_ = Neu<UI::Controls::SplitContainer>(),
                                            innen_ = Neu<UI::Controls::SplitContainer>(),
                                            mitte_ = Neu<UI::Controls::SplitContainer>();
    Schwach<Fensterinhalt> aktiver_;
};

} // namespace Tervan::Studio::App
