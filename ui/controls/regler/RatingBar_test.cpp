/*
 * Checks the rating bar's values on their own first, then its answers to pointer and keys inside a
 * test window. The second test is one long sequence in which each step starts from the rating that
 * the step before left, so its lines can't be moved freely. Every change is also logged in a
 * string that tells the user's changes from the program's.
 */
#include "ui/controls/regler/RatingBar.h"
#include "ui/hosts/Probefenster.h"

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;

TEST(RatingBar, RundetAufDenSchritt) {
    auto leiste = Neu<RatingBar>();
    leiste->SetStepSize(0.5);
    // Two values show the rounding: 2.3 / 0.5 = 4.6 goes to 5 steps, so 2.5, while 2.2 / 0.5 = 4.4
    // goes to 4, so 2.
    for (const auto& [gesetzt, gilt] : std::initializer_list<std::pair<double, double>>{
             {2.3, 2.5}, {2.2, 2}, {-1, 0}, {7, 5}, {Unbestimmt, 0}}) {
        leiste->SetRating(gesetzt);
        EXPECT_EQ(leiste->Rating(), gilt);
    }
    leiste->SetRating(3.5);
    EXPECT_EQ(leiste->Wertetext(), u"3,5 von 5 Sternen");
    // Fewer stars pull an existing rating down with them, here from 3.5 to 3.
    leiste->SetNumStars(3);
    EXPECT_EQ(leiste->Rating(), 3);
    leiste->SetRating(0);
    EXPECT_EQ(leiste->Wertetext(), u"Keine Bewertung");
    EXPECT_THROW(leiste->SetNumStars(101), ArgumentOutOfRangeException);
}

TEST(RatingBar, FolgtZeigerUndTasten) {
    auto leiste = Neu<RatingBar>(); // stars of 20 units, 24 apart, from 3 on
    std::string folge;
    leiste->RatingChanged += [&](RatingBar&, const RatingChangedEventArgs& e) {
        folge += std::to_string(int(e.NewValue)) + (e.VomBenutzer ? " " : "p ");
    };
    Hosts::Probefenster fenster(leiste, 126, 26);
    leiste->SetRating(1);
    // Takes a place in stars: 2.2 gives x = 3 + 52.8 = 55.8, which is in the third star.
    auto stern = [](double i) { return Point{3 + i * 24, 13}; };
    fenster->Klicke(stern(2.2));
    EXPECT_EQ(leiste->Rating(), 3);
    fenster->Druecke(stern(2.2)); // off and back
    fenster->Bewege(stern(4.2));
    fenster->Bewege(stern(2.2));
    fenster->Lasse(stern(2.2));
    EXPECT_EQ(leiste->Rating(), 3);
    // The press already sets 1, and the release outside brings back the 3, so the log holds both.
    fenster->Druecke(stern(0.2));
    fenster->Lasse({50, 100}); // outside, it is as before
    EXPECT_EQ(leiste->Rating(), 3);
    fenster->Klicke(stern(2.2));
    EXPECT_EQ(leiste->Rating(), 0);
    EXPECT_EQ(folge, "1p 3 5 3 1 3 0 ");

    leiste->SetIsClearEnabled(false);
    // With clearing off, 0 is ignored and Home stops at 1. 9 is more than there are stars and
    // changes nothing.
    const std::pair<Key, double> tasten[] = {{Key::End, 5},     {Key::Left, 4}, {Key::D2, 2},   {Key::D0, 2},
                                             {Key::NumPad9, 2}, {Key::Home, 1}, {Key::Down, 1}, {Key::Up, 2}};
    for (const auto& [taste, wert] : tasten) {
        fenster->Taste(taste);
        EXPECT_EQ(leiste->Rating(), wert) << int(taste);
    }
    leiste->SetIsDirectionReversed(true);
    fenster->Taste(Key::Left);
    EXPECT_EQ(leiste->Rating(), 3);
    // Reversed, the leftmost star stands for 5.
    fenster->Klicke(stern(0.2));
    EXPECT_EQ(leiste->Rating(), 5);
    leiste->SetIsIndicator(true);
    fenster->Klicke(stern(4.2));
    EXPECT_EQ(leiste->Rating(), 5);
    EXPECT_FALSE(leiste->Focusable());
    EXPECT_EQ(fenster->Vorgelesen(),
              "Fenster\n  Schieberegler \"Bewertung\" = \"5 von 5 Sternen\" Schreibgeschuetzt\n");
}

} // namespace
} // namespace Tervan::UI::Controls
