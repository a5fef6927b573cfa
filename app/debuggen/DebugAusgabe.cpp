/*
 * Cuts text that comes in arbitrary pieces into lines, asks the throttle once at the start of a
 * line, and hands what passes to the output window in one call after the lock is released.
 */
#include "app/debuggen/DebugAusgabe.h"

#include "basis/fehler/Meldung.h"

namespace Tervan::Studio {

void DebugAusgabe::Schreibe(const void* wer, std::u16string_view text) {
    constexpr size_t MaxZeile = 16'384; // longer ones count again
    if (text.empty())
        return;
    std::u16string gesammelt;
    {
        std::lock_guard halt(sperre_);
        // Another writer cuts off an open line: after "ab" from one, "cd" from the next begins a
        // new line, which the throttle counts anew.
        if (std::exchange(letzter_, wer) != wer && std::exchange(offene_, 0) > 0 && durch_)
            gesammelt = u"\n";
        while (!text.empty()) {
            const size_t ende = text.find(u'\n');
            const bool ganz = ende != text.npos;
            const std::u16string_view stueck = text.substr(0, ganz ? ende + 1 : ende);
            text.remove_prefix(stueck.size());
            if (offene_ == 0 || offene_ > MaxZeile) {
                offene_ = 0;
                durch_ = drossel_.Durch();
            }
            if (durch_)
                gesammelt += stueck;
            else if (drossel_.HinweisFaellig())
                gesammelt +=
                    Verbinde(u"… Ausgabe gekürzt (mehr als ", Drossel::MaxZeilen, u" Zeilen je Minute).\n");
            offene_ = ganz ? 0 : offene_ + stueck.size();
        }
    }
    if (!gesammelt.empty())
        oberflaeche_->Schreibe(Kanal, gesammelt);
}

} // namespace Tervan::Studio
