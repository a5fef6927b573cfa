#pragma once

#include "basis/objekte/Objekt.h"
#include "basis/speicher/Bytes.h"
#include "global/grafik/Verlauf.h"
#include "global/szenen/ImagePlacement.h"
#include "global/szenen/PageSize.h"
#include "global/szenen/TextStyle.h"

#include <span>
#include <variant>

namespace Tervan::Global::Szenen {

enum class LineCap : uint8_t { Butt, Round, Square };
enum class LineJoin : uint8_t { Miter, Round, Bevel };

template <typename T>
using Geteilt = std::shared_ptr<const T>;

/// An argument of a command. Its type counts: the number 1.0 is no whole number.
using Szenenwert = std::variant<std::monostate, double, bool, int64_t, LineCap, LineJoin, Fonts::StandardFont,
                                ImageFit, ImageAnchor, Zahlen, Geteilt<std::u16string>, Geteilt<Bytes>,
                                Geteilt<ImagePlacement>, Geteilt<Grafik::GeraeteFarbraum>,
                                Geteilt<Grafik::Verlauf>, Geteilt<Fonts::PhysicalFont>, Geteilt<TextStyle>>;

/// Something to do on a page. What commands there are is up to those who play the scene.
struct SzenenBefehl {
    std::u16string_view Befehl;
    std::span<const Szenenwert> Argumente;
    bool operator==(const SzenenBefehl& anderer) const {
        return Befehl == anderer.Befehl && std::ranges::equal(Argumente, anderer.Argumente);
    }
};

/// Text and where it stands, for those who search a page.
struct SzenenWort {
    std::u16string Text;
    double X = 0, Grundlinie = 0;
    Geteilt<TextStyle> Stil;
};

/// A page as the steps in which it is drawn, in points, with the y axis pointing up.
class Seitenszene final : public Objekt {
    TERVAN_KLASSE(Seitenszene, Objekt, u"Tervan.Global.Szenen")

public:
    explicit Seitenszene(PageSize groesse = PageSize::A4, Geteilt<FontLibrary> schriften = {})
        : Seitengroesse(groesse), Schriften(std::move(schriften)) {}

    const PageSize Seitengroesse;
    const Geteilt<FontLibrary> Schriften; ///< may be null
    std::vector<SzenenWort> Woerter;

    /// The name must live as long as the scene: write it as a literal.
    template <typename... T>
    void Fuege(std::u16string_view befehl, T&&... argumente) {
        befehle_.push_back({befehl, argumente_.size(), sizeof...(T)});
        (argumente_.emplace_back(std::forward<T>(argumente)), ...);
    }

    size_t Anzahl() const { return befehle_.size(); }
    SzenenBefehl operator[](size_t nummer) const {
        const Eintrag& e = befehle_[nummer];
        return {e.Befehl, std::span(argumente_).subspan(e.Ab, e.Anzahl)};
    }

private:
    struct Eintrag {
        std::u16string_view Befehl;
        size_t Ab, Anzahl; // of the arguments
    };
    std::vector<Eintrag> befehle_;
    std::vector<Szenenwert> argumente_; // of all commands: most have few and small ones
};

} // namespace Tervan::Global::Szenen
