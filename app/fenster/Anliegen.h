#pragma once

#include "app/fenster/IStudio.h"

namespace Tervan::Studio::App {

/// Who types keeps the keyboard. What goes on later, such as an answer, the end of a build or a file from a
/// slow disk, takes along where the user was when he asked for it:
///
///     const Anliegen anliegen(studio_);
///     const auto orte = co_await …;
///     if (anliegen.Gilt())
///         studio_.Springe(…);
///     else
///         studio_.SetzeZustand(…);
///
/// Otherwise nothing is taken from him: panes come forward where he isn't, and the status bar says what there
/// is. To be made before anything is awaited.
class Anliegen {
public:
    explicit Anliegen(IStudio& studio);

    /// He has done nothing since: no key, no click, no other place. So the answer may move the caret and the
    /// keyboard, open something, and change the text.
    bool Gilt() const;
    /// He has pressed Escape since.
    bool IstAbgebrochen() const;

    /// For what would hide too much if any key held it up, such as a program that stops: what he writes next
    /// is meant for where he is. He has edited something since then, or hasn't finished an entry.
    static bool Tippt(IStudio& studio, int64_t seit);
    /// For questions that open by themselves: ends once no key has come for a second.
    static Aufgabe<> RuheAsync();
    /// When he last pressed a button of the pointer in another window of the studio than the one where he did
    /// so just now, by JetztMs. The next press may still be meant for that, as a dialog goes with a click.
    static int64_t DruckInAnderem();

    /// From now on, keys and clicks in all windows count. Once for the program.
    static void Beobachte();

private:
    /// A file that was open last time has its place before it is read.
    std::u16string Ort() const;

    IStudio& studio_;
    int64_t handlung_;
    std::u16string ort_;
};

} // namespace Tervan::Studio::App
