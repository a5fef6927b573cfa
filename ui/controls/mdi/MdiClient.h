#pragma once

#include "ui/controls/mdi/MdiChildWindow.h"
#include "ui/controls/menues/MenuItem.h"

namespace Tervan::UI::Controls {

class TabStrip;
struct TabCloseRequestedEventArgs;

/// The windows of a client, in the order of their tabs.
class MdiChildCollection {
public:
    explicit MdiChildCollection(MdiClient& besitzer) : besitzer_(besitzer) {}
    MdiChildCollection(const MdiChildCollection&) = delete;

    int32_t Count() const { return int32_t(fenster_.size()); }
    MdiChildWindow& operator[](int32_t index) const { return *fenster_.at(size_t(index)); }
    /// -1 for what doesn't stand here.
    int32_t IndexOf(const MdiChildWindow* fenster) const;
    /// As they stand now, whatever becomes of them meanwhile.
    std::vector<Ref<MdiChildWindow>> Stand() const { return fenster_; }

    void Add(const Ref<MdiChildWindow>& item) { Insert(Count(), item); }
    void Insert(int32_t index, const Ref<MdiChildWindow>& item);
    bool Remove(const MdiChildWindow* item);
    void Clear();

private:
    MdiClient& besitzer_; // owns this
    std::vector<Ref<MdiChildWindow>> fenster_;
};

enum class MdiDarstellung : uint8_t {
    Reiter, // one window fills the client, the others are tabs
    Fenster,
};
TERVAN_AUFZAEHLUNG(MdiDarstellung, Reiter, Fenster)

/// The place of several windows inside of one.
class MdiClient : public Control {
    TERVAN_KLASSE(MdiClient, Control, u"Tervan.UI.Controls")
    TERVAN_INHALT(MdiChildren)
    TERVAN_STANDARDEREIGNIS(MdiChildActivate)

public:
    MdiClient();
    ~MdiClient() override;

    MdiChildCollection MdiChildren{*this};
    TERVAN_EIGENSCHAFT(MdiDarstellung, Darstellung)
    /// The one with which the user works, or null.
    MdiChildWindow* ActiveMdiChild() const { return aktives_.get(); }
    void ActivateMdiChild(const Ref<MdiChildWindow>& fenster);
    Ereignis<MdiClient&> MdiChildActivate;

    /// The menu that lists the first nine windows behind its own entries.
    MenuItem* WindowListMenuItem() const { return menue_.get(); }
    void SetWindowListMenuItem(Ref<MenuItem> eintrag);

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;

private:
    friend class MdiChildCollection;
    friend class MdiChildWindow;
    class Flaeche;
    static void RichteKlasseEin();
    void Eingehaengt(MdiChildWindow& fenster);
    void Ausgehaengt(MdiChildWindow& fenster);
    void WechsleZu(Ref<MdiChildWindow> fenster);
    /// The user wants to go on there.
    void Betritt(const Ref<MdiChildWindow>& fenster);
    void BeimFokus(RoutedEventArgs& e);
    static void GibTastatur(MdiChildWindow& fenster);
    void Zeige();
    void FuelleReiter();
    void FuelleFenstermenue();
    void LeereFenstermenue();
    void ReiterGewaehlt(UIElement&, RoutedEventArgs& e);
    void ReiterSchliesst(TabStrip&, const TabCloseRequestedEventArgs& e);
    void FensterSchliesst(Window& fenster, CancelEventArgs& e);
    void BeiTaste(Eingabe::KeyEventArgs& e);

    std::vector<Ref<MdiChildWindow>> reihenfolge_; // in which they were active, the last one now
    Ref<MdiChildWindow> aktives_;
    const Ref<TabStrip> reiter_;
    const Ref<Flaeche> flaeche_;
    Ref<MenuItem> menue_;
    std::vector<Ref<Objekt>> menueeintraege_; // that come from here
    int kaskade_ = 0;                         // so many windows have got a place
    bool baut_ = false;                       // the tabs are filled, and nobody has chosen anything
};

} // namespace Tervan::UI::Controls
