#include "ui/editor/CodeMinimap.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Arithmetik.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/editor/CodeEditor.h"
#include "ui/media/DrawingContext.h"
#include "ui/text/Standardtexte.h"

#include <algorithm>

namespace Tervan::UI::Controls {

using Pinsel = Ref<Media::Brush>;

namespace {

constexpr double Breite = 80, Zeilenhoehe = 2;

} // namespace

// Minimap ---------------------------------------------------------------------------------------

/// Each run of characters is a bar, one pixel for each character.
class CodeMinimap::Zeile final : public Visual {
    TERVAN_KLASSE(Zeile, Visual, u"Tervan.UI.Controls")

public:
    void Zeige(Ref<CodeZeilenSatz> satz, std::shared_ptr<const Codefarben> farben) {
        if (satz == satz_ && farben == farben_)
            return;
        satz_ = std::move(satz);
        farben_ = std::move(farben);
        InvalidateVisual();
    }

protected:
    bool HitTestCore(Point) override { return false; }
    void OnRender(Media::DrawingContext& ziel) override {
        if (!satz_)
            return;
        const auto text = satz_->Text().substr(0, size_t(Lage().Width) - 1);
        const auto ende = int32_t(text.size());
        int32_t hier = 0;
        for (auto& a : satz_->Abschnitte()) {
            if (a.Anfang >= ende)
                break;
            Zeichne(ziel, text, hier, a.Anfang, CodeArt::Text);
            hier = std::min(a.Anfang + a.Laenge, ende);
            Zeichne(ziel, text, a.Anfang, hier, a.Art);
        }
        Zeichne(ziel, text, hier, ende, CodeArt::Text);
    }

private:
    void Zeichne(Media::DrawingContext& ziel, std::u16string_view text, int32_t von, int32_t bis,
                 CodeArt art) const {
        for (int32_t j = von, i; j < bis; j = i) {
            for (i = j; i < bis && !IstLeer(text.substr(size_t(i), 1));)
                i++;
            if (i > j)
                ziel.DrawRectangle(farben_->Text[size_t(art)], nullptr,
                                   {j + 1.0, 0, double(i - j), Zeilenhoehe});
            else
                i++;
        }
    }

    Ref<CodeZeilenSatz> satz_;
    std::shared_ptr<const Codefarben> farben_;
};

class CodeMinimap::Ausschnitt final : public Visual {
    TERVAN_KLASSE(Ausschnitt, Visual, u"Tervan.UI.Controls")

public:
    void Zeige(Pinsel pinsel) {
        if (std::exchange(pinsel_, pinsel) != pinsel)
            InvalidateVisual();
    }

protected:
    bool HitTestCore(Point) override { return false; }
    void OnRender(Media::DrawingContext& ziel) override {
        constexpr double deckkraft = 40 / 255.0;
        if (!Als<Media::SolidColorBrush>(pinsel_))
            return;
        ziel.PushOpacity(deckkraft);
        ziel.DrawRectangle(pinsel_, nullptr, {0, 0, Lage().Width, Lage().Height});
        ziel.Pop();
    }

private:
    Pinsel pinsel_;
};

void CodeMinimap::Aufbau() {
    FrameworkElement::Aufbau();
    SetWidth(Breite);
    SetClipToBounds(true);
    SetCursor(&Eingabe::Cursor::Von(Eingabe::CursorArt::Arrow));
    Automation().SetRolle(Automation::AutomationRolle::Bild);
    Automation().SetName(Standardtexte::Text(Standardtext::Minimap));
    ausschnitt_ = Neu<Ausschnitt>();
    AddVisualChild(ausschnitt_);
    AddHandler(PointerPressedEvent, [this](UIElement&, Eingabe::PointerEventArgs& e) { Gedrueckt(e); });
    AddHandler(PointerMovedEvent, [this](UIElement&, Eingabe::PointerEventArgs& e) { Bewegt(e); });
    AddHandler(PointerReleasedEvent, [this](UIElement&, Eingabe::PointerEventArgs& e) { Losgelassen(e); });
    AddHandler(PointerCaptureLostEvent, [this](UIElement&, Eingabe::PointerEventArgs& e) {
        if (zeiger_.Haelt(e))
            zeiger_.Lasse();
    });
}

/// An editor may be made higher than any screen.
int32_t CodeMinimap::Kapazitaet() const {
    constexpr int32_t hoechstens = 4096;
    return std::clamp(GanzInt(ActualHeight() / Zeilenhoehe), 1, hoechstens);
}

/// It scrolls in proportion to the editor.
int32_t CodeMinimap::Start(const CodeEditor& editor) const {
    const int32_t uebrig = editor.Document().Zeilenzahl() - Kapazitaet();
    auto* rollbar = editor.GetTemplateChild<Layout::ScrollViewer>(u"PART_Bildlauf");
    if (uebrig <= 0 || !rollbar)
        return 0;
    const double weg = rollbar->ExtentSize().Height - rollbar->ViewportSize().Height;
    return weg > 0 ? GanzInt(RundeGerade(Begrenze(rollbar->Offset().Y / weg, 0.0, 1.0) * uebrig)) : 0;
}

void CodeMinimap::Aktualisiere(CodeEditor& editor) {
    auto* ansicht = editor.Ansicht();
    if (Visibility() != UI::Visibility::Visible || !ansicht || !ansicht->Farben())
        return;
    const int32_t start = Start(editor);
    const auto anzahl = size_t(std::min(Kapazitaet(), editor.Document().Zeilenzahl()));
    while (zeilen_.size() > anzahl) {
        RemoveVisualChild(zeilen_.back().get());
        zeilen_.pop_back();
    }
    while (zeilen_.size() < anzahl) {
        zeilen_.push_back(Neu<Zeile>());
        InsertVisualChild(0, zeilen_.back());
    }
    for (int32_t i = start; i < start + int32_t(anzahl); i++) {
        auto& bild = *zeilen_[size_t(i) % anzahl];
        bild.SetzeLage({0, Zeilenhoehe * (i - start), Lage().Width, Zeilenhoehe});
        bild.Zeige(i < editor.Document().Zeilenzahl() ? ansicht->Satz(i) : nullptr, ansicht->Farben());
    }
    const int32_t erste = ansicht->ErsteSichtbare(), letzte = ansicht->LetzteSichtbare();
    ausschnitt_->SetzeLage(
        {0, Zeilenhoehe * (erste - start), Lage().Width, Zeilenhoehe * (letzte - erste + 1)});
    ausschnitt_->Zeige(ansicht->Farben()->Text[0]);
}

void CodeMinimap::Gedrueckt(Eingabe::PointerEventArgs& e) {
    auto* editor = Naechstes<CodeEditor>();
    if (e.Handled || e.GeaenderteTaste != Eingabe::ZeigerTasten::Links || !editor)
        return;
    anfang_ = Start(*editor);
    zeiger_.Nimm(e);
    e.Handled = true;
    Springe(e.PositionIn(*this).Y);
}

void CodeMinimap::Bewegt(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Haelt(e))
        return;
    e.Handled = true;
    Springe(e.PositionIn(*this).Y);
}

void CodeMinimap::Losgelassen(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Endet(e))
        return;
    e.Handled = true;
    zeiger_.Lasse();
}

/// The line there comes to the middle of the editor.
void CodeMinimap::Springe(double y) const {
    auto* editor = Naechstes<CodeEditor>();
    auto* ansicht = editor ? editor->Ansicht() : nullptr;
    if (!ansicht)
        return;
    const int32_t zeile =
        std::min(anfang_ + GanzInt(std::max(y, 0.0) / Zeilenhoehe), editor->Document().Zeilenzahl() - 1);
    const int32_t sichtbar = std::max(ansicht->LetzteSichtbare() - ansicht->ErsteSichtbare() + 1, 1);
    editor->ScrollToLine(std::max(zeile - sichtbar / 2, 0));
}

// Overview --------------------------------------------------------------------------------------

void CodeUebersichtsleiste::Aufbau() {
    FrameworkElement::Aufbau();
    SetIsHitTestVisible(false);
}

/// The whole text is searched. While somebody types, that waits for a pause.
const std::vector<int32_t>& CodeUebersichtsleiste::Trefferzeilen(CodeEditor& editor) {
    constexpr size_t hoechstens = 1'000;
    const int64_t version = editor.Document().Puffer().Version();
    if (version != version_ && editor.Textsuche().IstVeraltet()) {
        if (auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this); eingabe && version_ >= 0) {
            seit_ = std::nullopt;
            eingabe->MeldeAnimation(*this);
            return treffer_;
        }
    }
    version_ = version;
    treffer_.clear();
    for (auto& t : editor.Textsuche().Alle())
        if (const int32_t zeile = editor.Document().ZeileVon(t.Anfang);
            treffer_.empty() || treffer_.back() != zeile) {
            treffer_.push_back(zeile);
            if (treffer_.size() == hoechstens)
                break;
        }
    return treffer_;
}

bool CodeUebersichtsleiste::Takt(int64_t zeit) {
    constexpr int64_t pause = 300;
    if (!seit_)
        seit_ = zeit;
    if (zeit - *seit_ < pause)
        return true;
    version_ = -1;
    if (auto* editor = Naechstes<CodeEditor>())
        Aktualisiere(*editor);
    return false;
}

void CodeUebersichtsleiste::Aktualisiere(CodeEditor& editor) {
    std::vector<Marke> neue;
    auto* rollbar = editor.GetTemplateChild<Layout::ScrollViewer>(u"PART_Bildlauf");
    const auto farben = editor.Ansicht() ? editor.Ansicht()->Farben() : nullptr;
    const double hoehe = rollbar ? rollbar->ViewportSize().Height : 0;
    const bool rollt = rollbar && rollbar->ExtentSize().Height > hoehe + 0.5;
    Rect streifen;
    if (editor.ShowOverviewRuler() && farben && hoehe > 0 && rollt) {
        const Point ort = (rollbar->LokalZuWurzel() * LokalZuWurzel().TryInvert().value_or(Media::Matrix()))
                              .Transform({rollbar->ViewportSize().Width - 10, 0});
        streifen = {ort.X, ort.Y, 10, hoehe};
        auto setze = [&](const Pinsel& pinsel, int32_t zeile, double x, double dicke) {
            const double anteil = double(zeile) / editor.Document().Zeilenzahl();
            const double y = ort.Y + std::min(anteil * hoehe, hoehe - dicke);
            if (neue.empty() || neue.back().Ort.Y != y || neue.back().Pinsel != pinsel)
                neue.push_back({pinsel, {ort.X + x, y, 5, dicke}});
        };
        if (editor.IsFindBarOpen())
            for (int32_t zeile : Trefferzeilen(editor))
                setze(farben->Treffer, zeile, 0, 2);
        for (auto [schwere, pinsel] : {std::pair(CodeSchwere::Hinweis, farben->Hinweis),
                                       {CodeSchwere::Warnung, farben->Warnung},
                                       {CodeSchwere::Fehler, farben->Fehler}})
            for (auto& d : editor.Diagnostics())
                if (d.Schwere == schwere)
                    setze(pinsel, editor.Document().ZeileVon(d.Anfang), 5, 3);
    }
    if (neue == marken_ && (neue.empty() || streifen == streifen_))
        return;
    MeldeFlaeche(); // where they were
    marken_ = std::move(neue);
    streifen_ = streifen;
    InvalidateVisual();
}

void CodeUebersichtsleiste::OnRender(Media::DrawingContext& ziel) {
    for (auto& marke : marken_)
        ziel.DrawRectangle(marke.Pinsel, nullptr, marke.Ort);
}

} // namespace Tervan::UI::Controls
