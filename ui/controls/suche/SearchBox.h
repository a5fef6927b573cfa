#pragma once

#include "ui/controls/suche/AutoCompleteBox.h"

namespace Tervan::UI::Controls {

/// Enter was pressed; with the suggestion that was taken, if any.
struct SearchBoxQuerySubmittedEventArgs {
    const std::u16string Abfrage;
    const Ref<Objekt> Vorschlag;
};

/// A field to search with. It tells when the user pauses, presses Enter, or clears
/// it.
class SearchBox : public AutoCompleteBox {
    TERVAN_KLASSE(SearchBox, AutoCompleteBox, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(QuerySubmitted)
    TERVAN_ABLAGE(u"Width=\"200\"")

public:
    ~SearchBox() override;

    /// In milliseconds after the last key.
    TERVAN_EIGENSCHAFT(int32_t, SearchDelay)
    TERVAN_LESBARE_EIGENSCHAFT(bool, FeldFokussiert)

    Ereignis<SearchBox&> SearchChanged, SearchCleared;
    Ereignis<SearchBox&, const SearchBoxQuerySubmittedEventArgs&> QuerySubmitted;

    bool HatVorschlaege() const override { return ItemsSource() != nullptr; }
    bool HatEntwurf() const override { return IsDropDownOpen() || !Text().empty(); }

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    bool VorTaste(const Eingabe::KeyEventArgs& e) override;
    std::u16string Platzhalter() const override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void BeiText(AutoCompleteBox&);
    void RuheVorbei(DispatcherTimer& ruhe);
    void Leere();
    void BeimKlick(RoutedEventArgs& e);
    void FokusGewechselt(RoutedEventArgs& e);

    Ref<DispatcherTimer> ruhe_;
};

} // namespace Tervan::UI::Controls
