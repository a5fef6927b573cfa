#pragma once

#include "ui/text/TextBlock.h"
#include "ui/vorlagen/DataTemplate.h"

namespace Tervan::UI::Themes {

/// For content that is mostly a text of any length: shows it in several lines where one has no room for it.
inline const Ref<Controls::DataTemplate>& UmbrechenderText() {
    static const auto vorlage = Neu<Controls::DataTemplate>([](Objekt* inhalt) {
        auto text = Neu<Controls::TextBlock>();
        text->SetText(inhalt ? inhalt->ToString() : std::u16string());
        text->SetTextWrapping(Controls::TextWrapping::Wrap);
        return text;
    });
    return vorlage;
}

} // namespace Tervan::UI::Themes
