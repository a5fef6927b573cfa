/*
 * Declares the output window: a document for each channel, a box to choose one and an editor that
 * shows the chosen document.
 */
#pragma once

#include "app/fenster/Werkzeugfenster.h"
#include "ui/controls/klappfelder/ComboBox.h"
#include "ui/editor/CodeEditor.h"

namespace Tervan::Studio::App {

class AusgabeFenster final : public Ausgabe {
    TERVAN_KLASSE(AusgabeFenster, Ausgabe, u"Tervan.Studio.App")

public:
    /// Of each channel, the latest text is kept.
    static constexpr int32_t HoechsteLaenge = 0x100000;

    bool Fokussiere() override { return editor_->Focus(); }

    void Schreibe(std::u16string_view kanal, std::u16string_view text) override;
    /// Empty for a channel that there isn't.
    std::u16string Text(std::u16string_view kanal) const;
    void Waehle(std::u16string_view kanal) override;

protected:
    void Aufbau() override;

private:
    struct Kanal {
        std::u16string Name;
        Ref<UI::Controls::CodeDokument> Text;
    };
    // Null if there is no such channel. The pointer leads into kanaele_ and holds until Schreibe
    // adds the next one.
    const Kanal* Finde(std::u16string_view name) const;
    void Zeige();

    // In the order of the items in auswahl_; sorting or removing here alone would show the wrong
    // channel.
    std::vector<Kanal> kanaele_;
    const Ref<UI::Controls::ComboBox> auswahl_ = Neu<UI::Controls::ComboBox>();
    const Ref<UI::Controls::CodeEditor> editor_ = Neu<UI::Controls::CodeEditor>();
};

} // namespace Tervan::Studio::App
