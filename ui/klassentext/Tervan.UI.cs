// The framework as a project sees it. By hand stands here what C# asks for in another form than C++ does: generic
// fields, styles, bindings, templates, and the helpers of generated code. All the rest follows from the classes themselves.
#nullable enable
using System;
using System.Collections.Generic;
using Tervan.UI.Befehle;
using Tervan.UI.Bindung;
using Tervan.UI.Controls;
using Tervan.UI.Ereignisse;

namespace Tervan.UI {
    public abstract class TervanProperty { }
    public sealed class TervanProperty<T> : TervanProperty { }
    public sealed class TervanPropertyKey { private TervanPropertyKey() { } }
    public partial class TervanObject {
        public T GetValue<T>(TervanProperty<T> property) => throw null!;
        public void SetValue<T>(TervanProperty<T> property, T value) { }
        public void ClearValue(TervanProperty property) { }
        public void SetBinding<TSource, T>(TervanProperty<T> property, Binding<TSource, T> binding) where TSource : class { }
    }
    public partial class UIElement {
        public void AddHandler<TArgs>(RoutedEvent<TArgs> routedEvent, RoutedEventHandler<TArgs> handler, bool handledEventsToo = false) where TArgs : RoutedEventArgs { }
        public void RemoveHandler<TArgs>(RoutedEvent<TArgs> routedEvent, RoutedEventHandler<TArgs> handler) where TArgs : RoutedEventArgs { }
    }
    public partial class FrameworkElement {
        public ResourceDictionary Resources => throw null!;
        public void SetResourceReference<T, TResource>(TervanProperty<T> property, RessourcenSchluessel<TResource> key) where TResource : T { }
        public T FindResource<T>(RessourcenSchluessel<T> key, T fallback) => throw null!;
    }
    public partial struct Thickness { public Thickness(double uniform) { } public Thickness(double horizontal, double vertical) { } public Thickness(double left, double top, double right, double bottom) { } }
    public partial struct CornerRadius { public CornerRadius(double uniform) { } public CornerRadius(double topLeft, double topRight, double bottomRight, double bottomLeft) { } }
    public sealed class RessourcenSchluessel<T> { public RessourcenSchluessel(string name) { } public string Name => ""; }
    public partial class ResourceDictionary {
        public const int MaxEingebunden = 64;
        public IList<ResourceDictionary> MergedDictionaries => throw null!;
        public void Setze<T>(RessourcenSchluessel<T> key, T value) { }
        public bool TryGet<T>(RessourcenSchluessel<T> key, out T value) => throw null!;
    }
    public sealed class Style {
        public const int MaxBasisTiefe = 32;
        public Style(Type targetType, Style? basedOn = null) { }
        public Style Setze<T>(TervanProperty<T> property, T value) => this;
        public Style Setze<T>(TervanProperty<T> property, RessourcenSchluessel<T> key) => this;
        public Style Mit(Trigger trigger) => this;
    }
    public sealed class Trigger {
        private Trigger() { }
        public static Trigger Wenn<T>(TervanProperty<T> property, T value) => throw null!;
        public static Trigger WennDaten<TSource, T>(IBindingPath<TSource, T> path, T value) => throw null!;
        public Trigger Und<T>(TervanProperty<T> property, T value) => this;
        public Trigger UndDaten<TSource, T>(IBindingPath<TSource, T> path, T value) => this;
        public Trigger Setze<T>(TervanProperty<T> property, T value) => this;
        public Trigger Setze<T>(TervanProperty<T> property, RessourcenSchluessel<T> key) => this;
    }
    public sealed class Setter { private Setter() { } }
    public sealed class Uebergang<T> { }
    public static class Anwendung { public static int Run(Window window) => 0; }
}
namespace Tervan.UI.Ereignisse {
    public sealed class RoutedEvent<TArgs> where TArgs : RoutedEventArgs { }
    public delegate void RoutedEventHandler<TArgs>(object sender, TArgs e) where TArgs : RoutedEventArgs;
    public class RoutedEventArgs : EventArgs { public bool Handled { get; set; } public object? Source => null; }
}
namespace Tervan.UI.Befehle {
    public interface ICommand { event EventHandler? CanExecuteChanged; bool CanExecute(object? parameter); void Execute(object? parameter); }
    public sealed class RelayCommand : ICommand {
        public RelayCommand(Action execute, Func<bool>? canExecute = null) { }
        public event EventHandler? CanExecuteChanged { add { } remove { } }
        public bool CanExecute(object? parameter) => true;
        public void Execute(object? parameter) { }
    }
}
namespace Tervan.UI.Bindung {
    public enum BindingMode { OneWay, TwoWay, OneTime, OneWayToSource }
    public interface IBindingPath<TSource, T> { bool TryGet(TSource source, out T value); bool TrySet(TSource source, T value); IDisposable Abonniere(TSource source, Action changed); }
    public interface IValueConverter<TSource, T> { T Convert(TSource value); TSource ConvertBack(T value); }
    public static class BindingPath {
        public static IBindingPath<TSource, T> Stufe<TSource, T>(string name, Func<TSource, T> get, Action<TSource, T>? set = null) where TSource : class => throw null!;
        public static IBindingPath<TSource, T> Eigenschaft<TSource, T>(TervanProperty<T> property) where TSource : TervanObject => throw null!;
        public static IBindingPath<TSource, T> Eigenschaft<TSource, TValue, T>(TervanProperty<TValue> property, Func<TValue, T> convert) where TSource : TervanObject => throw null!;
        public static IBindingPath<A, C> Dann<A, B, C>(IBindingPath<A, B> first, IBindingPath<B, C> second) => throw null!;
    }
    public static class KonverterErweiterung { public static IBindingPath<TSource, T> Mit<TSource, TValue, T>(this IBindingPath<TSource, TValue> path, IValueConverter<TValue, T> converter) => throw null!; }
    public sealed class Binding<TSource, T> where TSource : class {
        public const int MaxAncestorLevel = 64;
        public Binding(IBindingPath<TSource, T> path) { }
        public BindingMode Mode { get; set; }
        public TSource? Source { get; set; }
        public int AncestorLevel { get; set; }
        public T FallbackValue { get; set; }
        public T TargetNullValue { get; set; }
        public Func<T, string?>? Validierung { get; set; }
        public bool ValidatesOnExceptions { get; set; }
    }
}
namespace Tervan.UI.Controls {
    public sealed class VorlagenKontext {
        private VorlagenKontext() { }
        public T Teil<T>(string name, T element) where T : UIElement => element;
        public void Binde<T>(UIElement target, TervanProperty<T> property, TervanProperty<T> source, Uebergang<T>? transition = null) { }
        public void Binde<T>(UIElement target, TervanProperty<T> property, Func<Control, T> compute, Uebergang<T>? transition, params TervanProperty[] sources) { }
        public void BindeWenn<T>(UIElement target, TervanProperty<T> property, Func<Control, bool> when, Func<Control, T> compute, params TervanProperty[] sources) { }
    }
    public sealed class ControlTemplate { private ControlTemplate() { } public static ControlTemplate Fuer<T>(Func<T, VorlagenKontext, UIElement> build) where T : Control => throw null!; }
    public sealed class DataTemplate { public DataTemplate(Func<object?, UIElement> build) { } }
    public sealed class ItemsPanelTemplate { public ItemsPanelTemplate(Func<Layout.Panel> build) { } }
    public abstract class Zellbindung { public static Zellbindung Aus<TSource, T>(IBindingPath<TSource, T> path, bool writes) => throw null!; }
}
namespace Tervan.UI.Media {
    public partial struct Size { public Size(double width, double height) { } public double Width => 0; public double Height => 0; }
    public partial struct Rect { public Rect(double x, double y, double width, double height) { } public double X => 0; public double Y => 0; public double Width => 0; public double Height => 0; }
    public sealed class DrawingContext { private DrawingContext() { } }
    public partial struct Point { public Point(double x, double y) { } public double X => 0; public double Y => 0; }
    public partial struct Matrix { public static Matrix Identity => default; public Matrix(double m11, double m12, double m21, double m22, double offsetX, double offsetY) { } }
    public partial struct Color { public static Color FromArgb(byte a, byte r, byte g, byte b) => default; public byte A => 0; public byte R => 0; public byte G => 0; public byte B => 0; }
    public partial class SolidColorBrush { public SolidColorBrush() { } public SolidColorBrush(Color color) { } }
    public partial class PointCollection { public PointCollection(Point[] points) { } public static PointCollection Parse(string text) => throw null!; }
    public partial class DoubleCollection { public DoubleCollection(double[] values) { } }
}
namespace Tervan.UI.Layout {
    public partial struct GridLength { public static GridLength Auto => default; public static GridLength Star(double value) => default; public static GridLength Pixel(double value) => default; }
}
namespace Tervan.UI.Eingabe {
    public partial class KeyGesture { public static KeyGesture Parse(string text) => throw null!; }
}
namespace Tervan.UI.Markup {
    [AttributeUsage(AttributeTargets.Class)] public sealed class ContentPropertyAttribute : Attribute { public ContentPropertyAttribute(string name) { } }
    [AttributeUsage(AttributeTargets.Class)] public sealed class AblageVorgabeAttribute : Attribute { public AblageVorgabeAttribute(string attribute) { } }
    public static class LarixHilfen {
        public static T Ressource<T>(ResourceDictionary dictionary, RessourcenSchluessel<T> key, string place) => throw null!;
        public static Style Stil(Type targetType, Style? basedOn, string place) => throw null!;
        public static Media.PathGeometry Geometrie(string text) => throw null!;
    }
}

// Only what derives from these can be made.
namespace Tervan.UI.Controls {
    public abstract partial class ButtonBase { } public abstract partial class MenuBase { } public abstract partial class RangeBase { }
    public abstract partial class Selector { } public abstract partial class Spinner { } public abstract partial class TextBoxBase { }
}

// Parts of controls: no use for pages, so nothing offers them.
namespace Tervan.UI {
    internal partial class Fensterwurzel { } internal partial class OverlayEbene { }
}
namespace Tervan.UI.Controls {
    internal partial class Antwortknopf { } internal partial class Aufgabenkarte { } internal partial class Baumfolge { }
    internal partial class Baumzeilen { } internal partial class Bereichsgriff { } internal partial class CodeAnsicht { }
    internal partial class CodeMinimap { } internal partial class CodeSuchleiste { } internal partial class CodeUebersichtsleiste { }
    internal partial class CodeZeilenBild { } internal partial class CodeZeilenSatz { } internal partial class CodeZeilensprung { }
    internal partial class DataGridKaestchen { } internal partial class DataGridKopfzeile { } internal partial class DataGridVerweis { }
    internal partial class DataGridZeilenbereich { } internal partial class DataGridZeilenkoepfe { } internal partial class Dateiliste { }
    internal partial class Dateispalten { } internal partial class Dateizeile { } internal partial class DetailsAnsicht { }
    internal partial class Dialogkarte { } internal partial class Dialogknopf { } internal partial class DockAusklappEbene { }
    internal partial class DockSchwebeEbene { } internal partial class DockSchwebefenster { } internal partial class DockSymbolKnopf { }
    internal partial class DockTrennerEbene { } internal partial class DockZielEbene { } internal partial class FluentGlyphe { }
    internal partial class Farbfeld { } internal partial class Farbkachelliste { } internal partial class ListViewGroupHeader { }
    internal partial class ListViewPanel { }
    internal partial class Kalenderkopf { } internal partial class Kalenderzeile { } internal partial class Klappteil { }
    internal partial class Knopfreihe { } internal partial class Kurzinfofenster { }
    internal partial class Meldungsinhalt { } internal partial class Meldungskarte { } internal partial class Reiterleiste { }
    internal partial class Signaturfenster { } internal partial class Spaltenpaar { } internal partial class Symbolmenue { }
    internal partial class Symboltext { } internal partial class TerminalCursorBild { } internal partial class TerminalZeilenBild { }
    internal partial class TextAnsicht { } internal partial class Verweisflaeche { } internal partial class Vorschlagsfenster { }
    internal partial class Vorschlagsliste { } internal partial class Zelltext { }
    internal partial class Chipreihe { } internal partial class Drehknopf { } internal partial class Gruppenleiste { }
    internal partial class Reiterreihe { } internal partial class RibbonInhalt { } internal partial class Schliessknopf { }
    internal partial class Segmentfeld { } internal partial class Segmentreihe { } internal partial class WizardSchrittliste { }
    internal struct CodeZeilenVerschiebung { } internal struct ZeilenAenderung { }
}
namespace Tervan.UI.Layout {
    internal partial class Spurangabe { } internal partial class TransformTraeger { }
}
namespace Tervan.UI.Themes {
    internal partial class FluentRand { }
}
