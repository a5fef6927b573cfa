#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace Tervan {

/// Text that leaves no copies behind: unlike a string, none in the object itself and none in freed memory.
class Zeichenfeld {
public:
    Zeichenfeld() = default;
    explicit Zeichenfeld(std::u16string_view text) { HaengeAn(text); }
    Zeichenfeld(const Zeichenfeld& andere) : Zeichenfeld(std::u16string_view(andere)) {}
    Zeichenfeld(Zeichenfeld&& andere) noexcept { Vertausche(andere); }
    Zeichenfeld& operator=(Zeichenfeld andere) noexcept {
        Vertausche(andere);
        return *this;
    }
    ~Zeichenfeld();

    operator std::u16string_view() const { return {zeichen_.get(), laenge_}; }
    size_t size() const { return laenge_; }
    char16_t* begin() { return zeichen_.get(); }
    char16_t* end() { return zeichen_.get() + laenge_; }

    void Reserviere(size_t platz);
    /// Replaces [von, bis) by a text from elsewhere.
    void Tausche(size_t von, size_t bis, std::u16string_view neu);
    void HaengeAn(std::u16string_view text) { Tausche(laenge_, laenge_, text); }
    void Kuerze(size_t laenge) { Tausche(laenge, laenge_, {}); }

private:
    void Vertausche(Zeichenfeld& andere) noexcept;

    std::unique_ptr<char16_t[]> zeichen_;
    size_t laenge_ = 0;
    size_t platz_ = 0;
};

/// Makes a string empty that has held a secret.
void Wische(std::u16string& text);

} // namespace Tervan
