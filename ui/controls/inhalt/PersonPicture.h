#pragma once

#include "ui/core/FrameworkElement.h"
#include "ui/media/Brush.h"
#include "ui/media/ImageSource.h"

namespace Tervan::UI::Controls {

class TextBlock;

/// A person in a circle: the picture, or else the initials; with a badge for what is new.
class PersonPicture : public FrameworkElement {
    TERVAN_KLASSE(PersonPicture, FrameworkElement, u"Tervan.UI.Controls")

public:
    /// Gives the initials, unless others are set.
    TERVAN_EIGENSCHAFT(std::u16string, DisplayName)
    TERVAN_EIGENSCHAFT(std::u16string, Initials)
    TERVAN_EIGENSCHAFT(std::u16string, BadgeText)
    /// Shown where there is no BadgeText; 0 for none.
    TERVAN_EIGENSCHAFT(int32_t, BadgeNumber)
    TERVAN_EIGENSCHAFT(Ref<Media::ImageSource>, ProfilePicture)
    /// Several people: a sign takes the place of the initials.
    TERVAN_EIGENSCHAFT(bool, IsGroup)

    const std::u16string& ShownBadge() const;
    static std::u16string InitialenAus(std::u16string_view name);

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
    void OnRender(Media::DrawingContext& zeichnung) override;

private:
    void Aktualisiere();

    Ref<TextBlock> initialen_, abzeichen_;
};

} // namespace Tervan::UI::Controls
