#pragma once

#include "ui/media/ImageSource.h"

#include <list>
#include <mutex>
#include <unordered_map>

namespace Tervan::UI::Media {

/// Keeps decoded pictures as long as they fit into its budget; those that nobody
/// has asked for longest go first. For any thread.
class Bildcache {
public:
    explicit Bildcache(int64_t maxBytes);
    /// The one of the whole process.
    static Bildcache& Standard();

    /// Nothing if the picture is not there.
    Ref<BitmapSource> Hole(std::u16string_view schluessel);
    /// Takes the place of what was kept under the same key, even if the new picture is too large to keep.
    void Lege(std::u16string_view schluessel, Ref<BitmapSource> bild);

    /// What a picture counts for: its pixels and a third for smaller copies.
    static int64_t Groesse(const BitmapSource& bild);

private:
    struct Eintrag {
        std::u16string Schluessel;
        Ref<BitmapSource> Bild;
    };
    using Eintraege = std::list<Eintrag>;

    /// Pictures taken out end up in `fort`, so that they die outside of the lock.
    void Entferne(Eintraege::iterator eintrag, Eintraege& fort);

    const int64_t maxBytes_;
    std::mutex sperre_;
    int64_t bytes_ = 0;
    Eintraege eintraege_; // the last used first
    std::unordered_map<std::u16string_view, Eintraege::iterator> orte_;
};

} // namespace Tervan::UI::Media
