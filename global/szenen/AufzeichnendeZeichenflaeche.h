/*
 * Records drawing commands in a Seitenszene. The overrides pass a command name and their arguments
 * to Notiere, which appends them to the scene and returns the surface, so that calls can be
 * chained. Since no state is kept besides the scene, the order of the calls is all that links a
 * path to its painting or a Save to its Restore. A caller draws first and then hands Szene() to a
 * player.
 */
#pragma once

#include "global/szenen/IZeichenflaeche.h"

namespace Tervan::Global::Szenen {

/// Draws nothing, but writes down what is to be drawn. It refuses nothing: whoever plays the scene decides.
class AufzeichnendeZeichenflaeche final : public IZeichenflaeche {
public:
    // Without arguments this is an A4 page with no font library, which is enough where only the
    // commands matter.
    explicit AufzeichnendeZeichenflaeche(std::optional<PageSize> seite = {},
                                         Geteilt<FontLibrary> schriften = {})
        : szene_(Neu<Seitenszene>(seite.value_or(PageSize::A4), std::move(schriften))) {}

    /// Grows with all that is still drawn.
    const Ref<Seitenszene>& Szene() const { return szene_; }

    // Saves aren't counted, so a Restore too many is recorded like any other command.
    IZeichenflaeche& Save() override { return Notiere(u"Save"); }
    IZeichenflaeche& Restore() override { return Notiere(u"Restore"); }
    IZeichenflaeche& ConcatMatrix(double a, double b, double c, double d, double e, double f) override {
        return Notiere(u"ConcatMatrix", a, b, c, d, e, f);
    }
    IZeichenflaeche& SetLineWidth(double width) override { return Notiere(u"SetLineWidth", width); }
    IZeichenflaeche& SetLineCap(LineCap cap) override { return Notiere(u"SetLineCap", cap); }
    IZeichenflaeche& SetLineJoin(LineJoin join) override { return Notiere(u"SetLineJoin", join); }
    // Lists of numbers come by value and are moved on into the command, here and for the colours.
    IZeichenflaeche& SetDashPattern(Zahlen dashes, double phase) override {
        return Notiere(u"SetDashPattern", std::move(dashes), phase);
    }
    IZeichenflaeche& SetOpacity(double opacity) override { return Notiere(u"SetOpacity", opacity); }
    IZeichenflaeche& SetFillColor(Zahlen components) override {
        return Notiere(u"SetFillColor", std::move(components));
    }
    IZeichenflaeche& SetStrokeColor(Zahlen components) override {
        return Notiere(u"SetStrokeColor", std::move(components));
    }
    IZeichenflaeche& MoveTo(double x, double y) override { return Notiere(u"MoveTo", x, y); }
    IZeichenflaeche& LineTo(double x, double y) override { return Notiere(u"LineTo", x, y); }
    IZeichenflaeche& CurveTo(double x1, double y1, double x2, double y2, double x3, double y3) override {
        return Notiere(u"CurveTo", x1, y1, x2, y2, x3, y3);
    }
    IZeichenflaeche& ClosePath() override { return Notiere(u"ClosePath"); }
    IZeichenflaeche& FillPath() override { return Notiere(u"FillPath"); }
    IZeichenflaeche& FillPathEvenOdd() override { return Notiere(u"FillPathEvenOdd"); }
    IZeichenflaeche& StrokePath() override { return Notiere(u"StrokePath"); }
    IZeichenflaeche& ClipPath() override { return Notiere(u"ClipPath"); }
    IZeichenflaeche& ClipPathEvenOdd() override { return Notiere(u"ClipPathEvenOdd"); }
    IZeichenflaeche& ClipRectangle(double x, double y, double width, double height) override {
        return Notiere(u"ClipRectangle", x, y, width, height);
    }
    IZeichenflaeche& FillWithShading(Geteilt<Grafik::Verlauf> shading) override {
        return Notiere(u"FillWithShading", std::move(shading));
    }
    // Not a plain forward like the others, as it also adds to the words of the scene.
    IZeichenflaeche& DrawText(std::u16string text, double x, double y, Fonts::StandardFont font, double size,
                              Zahlen colour) override;
    // The command holds shared pointers to constant values. The placement is copied for that, so
    // the caller's own may change or go away afterwards.
    IZeichenflaeche& DrawImage(Bytes bytes, const ImagePlacement& placement) override {
        return Notiere(u"DrawImage", std::make_shared<const Bytes>(std::move(bytes)),
                       std::make_shared<const ImagePlacement>(placement));
    }

private:
    template <typename... T>
    IZeichenflaeche& Notiere(std::u16string_view befehl, T&&... argumente) {
        // The name is plain text that no compiler checks, so a change to it has to be made in the
        // player as well.
        szene_->Fuege(befehl, std::forward<T>(argumente)...);
        return *this;
    }

    // Set in the constructor and not replaced by any method, so what Szene() returned early on
    // also shows later commands.
    Ref<Seitenszene> szene_;
};

} // namespace Tervan::Global::Szenen
