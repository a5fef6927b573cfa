#pragma once

#include <optional>
#include <string_view>
#include <utility>

namespace Tervan::Studio::App {

/// From the "<" of the element whose name begins at `name` to behind its end; just the name where it has
/// none.
std::pair<size_t, size_t> Elementbereich(std::u16string_view text, size_t name);

/// The same range with its lines, where nothing else stands on them.
std::pair<size_t, size_t> MitZeile(std::u16string_view text, std::pair<size_t, size_t> bereich);

/// The name of the element to which a place in the text belongs: the one whose tag begins in front of it, or
/// whose line it begins.
std::optional<size_t> Elementname(std::u16string_view text, size_t ort);

/// The name of the element around another one. The page itself has none.
std::optional<size_t> Elternname(std::u16string_view text, size_t name);

/// The first tag of an element, without its "<" and ">"; empty where there is none.
std::u16string_view Wurzeltag(std::u16string_view text);

/// Whether a tag is whole: while somebody is writing in it, what follows can mean anything.
bool IstGanzerTag(std::u16string_view tag);

/// What a tag says of an attribute, as it stands between the quotes.
std::optional<std::u16string_view> Attributwert(std::u16string_view tag, std::u16string_view name);

/// Where a character of a text stands in a later version of it. Nothing if what was there has changed, too.
std::optional<size_t> Spaeter(std::u16string_view damals, std::u16string_view jetzt, size_t ort);

} // namespace Tervan::Studio::App
