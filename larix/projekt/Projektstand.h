#pragma once

#include "larix/projekt/ProjektInfo.h"
#include "plattform/csharp/Compilation.h"

#include <set>
#include <unordered_map>

namespace Tervan::UI::Larix {

/// A source of the project, and its file when it was read.
struct Quelle {
    Ref<CSharp::SyntaxTree> Baum;
    int64_t Schreibzeit = 0, Laenge = 0; // 0 for a missing file
};

/// A project with its compilation. Whoever keeps an older compilation or tree keeps a consistent view.
class Projektstand final : public Objekt {
    TERVAN_KLASSE(Projektstand, Objekt, u"Tervan.UI.Larix")
public:
    ProjektInfo Info;
    Ref<CSharp::Compilation> Kompilation;
    std::unordered_map<std::u16string, Quelle> Baeume; // by full path
    Ref<CSharp::SyntaxTree>
        Seiten; // also in the compilation: the classes that pages become, with their bases
    std::set<std::u16string>
        ZuAufwendige;      // sources and libraries that are left out: reading them costs too much
    int32_t Version = 1;   // rises with each change of the compilation
    bool Veraltet = false; // a project file has changed: the next one who asks gets a new state
};

/// The libraries that projects refer to. Those that have not changed are shared by all projects and builds.
class Bibliotheken {
public:
    /// Null when the file is missing or no library.
    Ref<CSharp::MetadataReference> Hole(const Referenz& referenz);

private:
    struct Eintrag {
        int64_t Schreibzeit;
        Ref<CSharp::MetadataReference> Bibliothek;
    };
    std::unordered_map<std::u16string, Eintrag> eintraege_;
};

class Projektbau {
public:
    /// All sources together may have 256 MiB, each one 4 MiB. What is larger, missing or unreadable counts as
    /// a source without text.
    static Ref<Projektstand> Baue(ProjektInfo info, Bibliotheken& bibliotheken, const CancellationToken& ct);

    static void Ersetze(Projektstand& stand, Quelle& alte, Quelle neue);
    /// The compilation made anew without what has ended some work with ZuAufwendig. False when nobody knows
    /// what that was, or when it happens again and again.
    static bool LassAus(Projektstand& stand);

    static CSharp::ParseOptions Optionen(const ProjektInfo& info);
    static Quelle LiesQuelle(const std::u16string& pfad, const CSharp::ParseOptions& optionen,
                             bool mitText = true);

    /// Reads again what has changed on the disk, though nobody has told of it yet. Whoever computes edits of
    /// sources does this first, or they land in the middle of something else.
    static void LiesNach(Projektstand& stand);

    static constexpr int64_t MaxQuelle = 4'194'304, MaxQuellen = 268'435'456;
    static constexpr size_t MaxAufwand = size_t(1) << 31; // for all sources together
};

} // namespace Tervan::UI::Larix
