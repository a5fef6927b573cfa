#pragma once

#include "app/fenster/Fensterinhalt.h"
#include "ui/controls/reiter/TabControl.h"
#include "ui/controls/teiler/SplitContainer.h"

namespace Tervan::Studio::App {

/// The large part of the main window: documents in the middle, tools around them, each with a tab. A place
/// without any takes no room.
class Arbeitsflaeche final : public Objekt {
public:
    UI::UIElement& Element() const { return *aussen_; }

    /// Gives a content its place, without bringing it to the front of others.
    void Stelle(const Ref<Fensterinhalt>& inhalt, Platz platz);
    /// Brings it to the front and gives it the keyboard.
    void Zeige(Fensterinhalt& inhalt);
    /// Closes it, unless somebody keeps it open. False then.
    bool Schliesse(Ref<Fensterinhalt> inhalt);
    /// Takes it out without a question.
    void Entferne(Fensterinhalt& inhalt);

    /// Place by place.
    std::vector<Ref<Fensterinhalt>> Inhalte() const;
    Ref<Fensterinhalt> Finde(std::u16string_view id) const;

    /// What the user works with; null before the first.
    Ref<Fensterinhalt> Aktiver() const { return aktiver_.Hole(); }
    /// The document in front; null while none is open.
    Ref<Fensterinhalt> Dokument() const { return gruppe(Platz::Dokument).Vorn(); }
    /// Another document is in front, or the user works with something else.
    Ereignis<> AktiverGeaendert;

protected:
    void Aufbau() override;

private:
    /// The contents of a place, in the order of their tabs.
    struct Gruppe {
        std::vector<Ref<Fensterinhalt>> Inhalte;
        Ref<UI::Controls::TabControl> Reiter = Neu<UI::Controls::TabControl>();

        Ref<Fensterinhalt> Vorn() const;
        int32_t IndexVon(const Fensterinhalt& inhalt) const;
    };
    Gruppe& gruppe(Platz platz) { return gruppen_[size_t(platz)]; }
    const Gruppe& gruppe(Platz platz) const { return gruppen_[size_t(platz)]; }
    Gruppe* GruppeVon(const Fensterinhalt& inhalt);

    Ref<UI::Controls::TabItem> NeuerReiter(const Ref<Fensterinhalt>& inhalt, bool schliessbar);
    void RichteEin(const Gruppe& gruppe);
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
