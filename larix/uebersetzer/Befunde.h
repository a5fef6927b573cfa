#pragma once

#include "basis/fehler/Meldung.h"
#include "larix/uebersetzer/Rahmen.h"

namespace Tervan::UI::Larix {

/// What a translation tells: faults to the user, and finds to the language features.
class Befunde {
public:
    /// The language features may want nothing.
    explicit Befunde(Fundbuch* buch) : buch_(buch) {}

    template <typename... T>
    void Melde(std::u16string_view id, Ort ort, size_t laenge, const T&... text) {
        if (stumm_ == 0)
            diagnosen_.push_back({std::u16string(id), ort, static_cast<int32_t>(laenge), Verbinde(text...)});
    }
    template <typename... T>
    void MeldeAn(std::u16string_view id, const LxKnoten& knoten, const T&... text) {
        Melde(id, knoten.Ort, knoten.Name.size(), text...);
    }
    template <typename... T>
    void MeldeAn(std::u16string_view id, const LxAttribut& attribut, const T&... text) {
        Melde(id, attribut.Ort, attribut.Name.size(), text...);
    }
    template <typename... T>
    void MeldeAmWert(std::u16string_view id, const LxAttribut& attribut, const T&... text) {
        Melde(id, attribut.WertOrt, attribut.Wert.size(), text...);
    }
    std::vector<DiagnoseInfo> NimmDiagnosen() { return std::move(diagnosen_); }

    /// As long as one lives, nothing is reported: somebody only tries.
    class Stille {
    public:
        explicit Stille(Befunde& befunde) : befunde_(befunde) { befunde_.stumm_++; }
        ~Stille() { befunde_.stumm_--; }
        Stille(const Stille&) = delete;

    private:
        Befunde& befunde_;
    };

    void Merke(FundArt art, Ort ort, size_t laenge, std::u16string_view text, const CSharp::ISymbol& symbol,
               const Ref<Namensbereich>& bereich = {}, std::u16string_view datei = {});
    void MerkeEigenschaft(Ort ort, size_t laenge, std::u16string_view text, const Ziel& ziel);
    Fundbuch* Buch() const { return buch_; }

    /// The place of a character of the value, as far as that can be told.
    static Ort Verschiebe(const LxAttribut& attribut, size_t n);
    /// That of a part of the value, or of an argument in it.
    static Ort OrtVon(const LxAttribut& attribut, std::u16string_view teil) {
        return Verschiebe(attribut, static_cast<size_t>(teil.data() - attribut.Wert.data()));
    }
    static Ort OrtVon(const LxAttribut& attribut, const ErwArgument& argument, std::u16string_view teil) {
        return Verschiebe(attribut,
                          argument.Anfang + static_cast<size_t>(teil.data() - argument.Text.data()));
    }

private:
    Fundbuch* const buch_;
    std::vector<DiagnoseInfo> diagnosen_;
    int stumm_ = 0;
};

} // namespace Tervan::UI::Larix
