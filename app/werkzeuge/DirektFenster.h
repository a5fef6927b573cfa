#pragma once

#include "app/debuggen/DebugSitzung.h"
#include "app/fenster/Werkzeugfenster.h"
#include "ui/controls/textfelder/TextBox.h"

namespace Tervan::Studio::App {

/// Evaluates what is typed in the stopped program, and keeps what came of it.
class DirektFenster final : public Werkzeugfenster {
    TERVAN_KLASSE(DirektFenster, Werkzeugfenster, u"Tervan.Studio.App")

public:
    bool Fokussiere() override { return eingabe_->Focus(); }

    struct Haltestelle {
        Ref<DebugSitzung> Sitzung; ///< null while no program stands
        std::optional<int32_t> Rahmen;
    };
    std::function<Haltestelle()> Ziel;
    /// The program may have other values now.
    Ereignis<> Ausgewertet;

    static Aufgabe<> FuehreAusAsync(Ref<DirektFenster> ich, std::u16string ausdruck);

protected:
    void Aufbau() override;

private:
    void BeiTaste(UI::Eingabe::KeyEventArgs& e);
    void Schreibe(std::u16string_view text);

    const Ref<UI::Controls::TextBox> ausgabe_ = Neu<UI::Controls::TextBox>(),
                                     eingabe_ = Neu<UI::Controls::TextBox>();
    std::vector<std::u16string> verlauf_;
    int32_t ort_ = -1; // in it, while the user goes through it
};

} // namespace Tervan::Studio::App
