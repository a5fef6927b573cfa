#pragma once

#include "ui/text/TextBlock.h"
#include "ui/vorlagen/DataTemplate.h"

namespace Tervan::UI::Themes {

/// For content that is mostly a text of any length: shows it in several lines where one has no room for it.
inline const Ref<Controls::DataTemplate>& UmbrechenderText() {
    static const auto vorlage = Neu<Controls::DataTemplate>([](Objekt*) {
        auto text = Neu<Controls::TextBlock>();
        text->SetTextWrapping(Controls::TextWrapping::Wrap);
        // It stays when other content comes.
        text->Abonniere(FrameworkElement::DataContextProperty, [](TervanObject& block, Objekt*,
                                                                  Objekt* inhalt) {
            static_cast<Controls::TextBlock&>(block).SetText(inhalt ? inhalt->ToString() : std::u16string());
        });
        return text;
    });
    return vorlage;
}

} // namespace Tervan::UI::Themes
