#pragma once

#include "ui/controls/andocken/DockManager.h"

namespace Tervan::Studio::App {

/// A content that knows where the keyboard belongs in it.
class IFokussierbar {
public:
    virtual ~IFokussierbar() = default;
    /// False when that isn't laid out yet.
    virtual bool Fokussiere() = 0;
};

/// Where the tools and documents stand in the main window.
class Anordnung final : public Objekt {
public:
    enum Platz : uint8_t { Links, Rechts, Unten };
    /// From the word in a manifest.
    static Platz PlatzVon(std::u16string_view ort) {
        return ort == u"rechts" ? Rechts : ort == u"unten" ? Unten : Links;
    }
    struct Werkzeug {
        Ref<UI::Controls::DockPane> Fenster;
        Anordnung::Platz Platz;
    };
    explicit Anordnung(std::vector<Werkzeug> werkzeuge) : werkzeuge_(std::move(werkzeuge)) {}

    const Ref<UI::Controls::DockManager> Manager = Neu<UI::Controls::DockManager>();

    /// Everything where it stands at first; open documents stay open.
    void BaueStandard();
    /// As it was when it was saved. The messages say what went wrong; without a usable text, it is the
    /// standard.
    std::vector<std::u16string> Lade(std::string_view text);

    /// Brings a content to the front and gives it the keyboard.
    void Zeige(const Ref<UI::Controls::DockContent>& inhalt);

private:
    void Fokussiere();
    void NachLayout();

    const std::vector<Werkzeug> werkzeuge_;
};

} // namespace Tervan::Studio::App
