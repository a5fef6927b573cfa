/*
 * Turns member functions of the controls into calls that can be made on an element with made-up
 * arguments. A Methode built from a member pointer remembers the class and a closure; for each
 * parameter the closure asks the Quelle for a value of the fitting type and unpacks it. A caller
 * walks through Alle, keeps those for which Hat says yes, and hands the element and its Quelle to
 * Rufe.
 */
#pragma once

#include "basis/objekte/Klassenliste.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/controls/assistent/Wizard.h"
#include "ui/controls/baeume/TreeView.h"
#include "ui/controls/baumtabelle/TreeDataGrid.h"
#include "ui/controls/diagramm/DiagramSurface.h"
#include "ui/controls/dialoge/ContentDialog.h"
#include "ui/controls/knoepfe/ButtonBase.h"
#include "ui/controls/listen/ItemsRepeater.h"
#include "ui/controls/listen/ListBox.h"
#include "ui/controls/mdi/MdiClient.h"
#include "ui/controls/navigation/Frame.h"
#include "ui/controls/navigation/NavigationPage.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/controls/rollen/Thumb.h"
#include "ui/controls/systemansichten/MediaElement.h"
#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/textfelder/SelectableTextBlock.h"
#include "ui/controls/textfelder/TextBoxBase.h"
#include "ui/editor/CodeEditor.h"

namespace Tervan::Affen {

using namespace UI;
using namespace UI::Controls;

/// What programs call of the elements, with any values.
class Methode {
public:
    /// Gives a value of a type.
    using Quelle = std::function<Ref<Objekt>(const Typ&)>;

    // Not explicit, so that the table in Alle can list bare member pointers. K, R and A are
    // deduced from the pointer; a const method doesn't match this form. Whatever the method
    // returns is dropped.
    template <typename K, typename R, typename... A>
    Methode(R (K::*methode)(A...))
        : klasse_(K::Klasse()), rufe_([methode](UIElement& element, const Quelle& quelle) {
              (void)(static_cast<K&>(element).*methode)(Gabe<A>(quelle)...);
          }) {}

    // Must be true before Rufe is called: the static_cast in the closure checks nothing, and an
    // element of another class would be undefined behaviour.
    bool Hat(const UIElement& element) const { return element.GetType().IstEin(klasse_); }
    void Rufe(UIElement& element, const Quelle& quelle) const { rufe_(element, quelle); }

    // Built on the first call and kept until the program ends, so the span stays valid.
    static std::span<const Methode> Alle() {
        // Order has no meaning here, but adding or moving an entry changes what a draw by index
        // picks. An overloaded method needs a static_cast that names its signature, as
        // BringIntoView and Navigate do. Each parameter type must be one that Gabe can ask for.
        static const Methode alle[]{
            &UIElement::Focus,
            &UIElement::InvalidateMeasure,
            &UIElement::InvalidateArrange,
            static_cast<void (FrameworkElement::*)()>(&FrameworkElement::BringIntoView),
            &ButtonBase::OnClick,
            &Thumb::CancelDrag,
            &Layout::ScrollViewer::ScrolleZu,
            &Layout::ScrollViewer::ScrolleUm,
            &ContentDialog::ZeigeAsync,
            // Texts
            &TextBoxBase::Select,
            &TextBoxBase::SelectAll,
            &TextBoxBase::Copy,
            &TextBoxBase::Cut,
            &TextBoxBase::Paste,
            &TextBoxBase::Undo,
            &TextBoxBase::Redo,
            &SelectableTextBlock::Select,
            &SelectableTextBlock::SelectAll,
            &SelectableTextBlock::Copy,
            &CodeEditor::Select,
            &CodeEditor::AddSelection,
            &CodeEditor::SelectNextOccurrence,
            &CodeEditor::SelectAllOccurrences,
            &CodeEditor::ReplaceSelection,
            &CodeEditor::Copy,
            &CodeEditor::Cut,
            &CodeEditor::Paste,
            &CodeEditor::Undo,
            &CodeEditor::Redo,
            &CodeEditor::OpenFindBar,
            &CodeEditor::CloseFindBar,
            &CodeEditor::OpenGoToLine,
            &CodeEditor::ShowQuickInfo,
            &CodeEditor::ShowCompletion,
            &CodeEditor::CommitCompletion,
            &CodeEditor::ShowParameterHelp,
            &CodeEditor::GoToLine,
            &CodeEditor::ScrollToLine,
            &CodeEditor::ToggleAllFolds,
            // Lists
            &ItemsControl::BringIndexIntoView,
            &ItemsRepeater::BringIndexIntoView,
            &ListBox::ScrollIntoView,
            &TreeView::ScrollIntoView,
            &TreeDataGrid::Expand,
            &TreeDataGrid::Collapse,
            &TreeDataGrid::ExpandSubtree,
            &TreeDataGrid::Toggle,
            &DataGrid::SelectAll,
            &DiagramSurface::SelectAll,
            &DiagramSurface::CenterOn,
            &DiagramSurface::ZoomAt,
            // Pages and windows
            static_cast<bool (Frame::*)(Ref<Objekt>, Ref<Objekt>)>(&Frame::Navigate),
            &Frame::GoBack,
            &Frame::GoForward,
            &NavigationPage::PushAsync,
            &NavigationPage::PopAsync,
            &Wizard::GoNext,
            &Wizard::GoBack,
            &Wizard::Cancel,
            &MdiClient::ActivateMdiChild,
            &MdiChildWindow::Close,
            &DockContent::Close,
            &DockManager::ShowNavigator,
            &MediaElement::Play,
            &MediaElement::Pause,
            &MediaElement::Stop,
        };
        return alle;
    }

private:
    /// The step's life scope keeps what nobody holds.
    template <typename T>
    static T* Verlange(const Ref<T>& objekt) {
        // A reference can't be null, so a null from the source ends in this exception instead of a
        // call. The Ref in Gabe is gone once Gabe returns; Rufe therefore has to run inside a life
        // scope.
        return objekt ? objekt.get() : throw ArgumentNullException(u"objekt");
    }
    // decltype(auto) matters for the branch that returns a dereferenced pointer: it yields a real
    // reference to the object, where plain auto would try to copy it.
    template <typename A>
    static decltype(auto) Gabe(const Quelle& quelle) {
        using T = std::remove_cvref_t<A>;
        // The branches are tried in this order. Objektgabe takes any object as it comes. A
        // parameter that is an object by reference, const or not, is asked for as a Ref and must
        // not be null. A pointer is asked for by the class it points to, and null goes through.
        // What remains, such as numbers, is asked for by the type that Gliedwert names.
        if constexpr (std::is_same_v<T, Objektgabe>)
            return quelle(Objekt::Klasse());
        else if constexpr (std::is_base_of_v<Objekt, T>)
            return *Verlange(PackeGliedAus<Ref<T>>(quelle(T::Klasse())));
        else if constexpr (std::is_pointer_v<T>)
            return PackeGliedAus<typename Gliedwert<T>::Typ>(quelle(std::remove_pointer_t<T>::Klasse()))
                .get();
        else
            return PackeGliedAus<typename Gliedwert<T>::Typ>(quelle(TypVon<typename Gliedwert<T>::Typ>()));
    }

    // The class that declares the method: a method inherited from a base and named through a
    // derived class gives the base here, and so fits more elements.
    const Typ& klasse_;
    std::function<void(UIElement&, const Quelle&)> rufe_;
};

} // namespace Tervan::Affen
