#include "app/fenster/Anordnung.h"

#include "basis/text/Text.h"
#include "ui/controls/andocken/DockSplitPanel.h"
#include "ui/core/Fensterwurzel.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;
using UI::Layout::Dock;
using UI::Layout::GridLength;
using UI::Layout::Orientation;

namespace {

Ref<DockTabGroup> Gruppe(double laenge) {
    auto gruppe = Neu<DockTabGroup>();
    DockSplitPanel::SetLength(*gruppe, GridLength::Pixel(laenge));
    return gruppe;
}

Ref<DockSplitPanel> Teilung(Orientation richtung, std::initializer_list<Ref<UI::UIElement>> teile) {
    auto teilung = Neu<DockSplitPanel>();
    teilung->SetOrientation(richtung);
    for (const auto& teil : teile)
        teilung->FuegeHinzu(teil);
    return teilung;
}

} // namespace

void Anordnung::BaueStandard() {
    std::vector<Ref<DockContent>> dokumente;
    for (DockContent* inhalt : Manager->Contents()) {
        if (Als<DockDocument>(inhalt))
            dokumente.emplace_back(inhalt);
        if (auto* gruppe = inhalt->Gruppe())
            gruppe->Contents.Remove(inhalt);
    }
    const Ref<DockTabGroup> raender[] = {Gruppe(280), Gruppe(300), Gruppe(220)};
    auto mitte = Neu<DockTabGroup>();
    mitte->SetIsDocumentGroup(true);
    for (const auto& dokument : dokumente)
        mitte->Contents.Add(dokument);
    for (const Werkzeug& w : werkzeuge_)
        raender[w.Platz]->Contents.Add(w.Fenster);
    Manager->SetRoot(
        Teilung(Orientation::Horizontal,
                {raender[Links], Teilung(Orientation::Vertical, {mitte, raender[Unten]}), raender[Rechts]}));
}

std::vector<std::u16string> Anordnung::Lade(std::string_view text) {
    auto ergebnis = Manager->LoadLayout(text, [&](const std::u16string& id) -> Ref<DockContent> {
        const auto w = std::ranges::find_if(werkzeuge_, [&](auto& w) { return w.Fenster->Id() == id; });
        return w == werkzeuge_.end() ? nullptr : Ref<DockContent>(w->Fenster);
    });
    if (!ergebnis.Success) {
        BaueStandard();
        return std::move(ergebnis.Messages);
    }
    // Documents stay closed; what they left empty would only take room.
    for (DockTabGroup* gruppe : DockManager::GruppenIn(Manager->Root()))
        if (gruppe->IsDocumentGroup() && gruppe->Contents.Count() == 0 && gruppe != Manager->DocumentGroup())
            Manager->Entferne(*gruppe);
    // What is new since the text was written has no place in it.
    constexpr Dock Seiten[] = {Dock::Left, Dock::Right, Dock::Bottom};
    for (const Werkzeug& w : werkzeuge_)
        if (text.find('"' + NachUtf8(w.Fenster->Id()) + '"') == text.npos)
            Manager->Show(w.Fenster, Seiten[w.Platz]);
    return {};
}

void Anordnung::Zeige(const Ref<DockContent>& inhalt) {
    Manager->Show(inhalt);
    Fokussiere();
}

/// What has just come into the window can take the keyboard only when it is laid out.
void Anordnung::Fokussiere() {
    auto* aktiver = dynamic_cast<IFokussierbar*>(Manager->ActiveContent());
    auto* fenster = UI::Fensterwurzel::Von(*Manager);
    if (aktiver && fenster && !aktiver->Fokussiere())
        fenster->NachLayout += {this, &Anordnung::NachLayout};
}

void Anordnung::NachLayout() {
    UI::Fensterwurzel::Von(*Manager)->NachLayout -= {this, &Anordnung::NachLayout};
    if (auto* aktiver = dynamic_cast<IFokussierbar*>(Manager->ActiveContent()))
        aktiver->Fokussiere();
}

} // namespace Tervan::Studio::App
