// As much of the base library and of the framework as the tests need.
#nullable enable
namespace System {
    public class Object { public virtual bool Equals(object? o) => false; public virtual string ToString() => ""; }
    public abstract class ValueType { }
    public abstract class Enum : ValueType { }
    public struct Boolean { } public struct Char { } public struct SByte { } public struct Byte { } public struct Int16 { }
    public struct UInt16 { } public struct Int32 { } public struct UInt32 { } public struct Int64 { } public struct UInt64 { }
    public struct Single { } public struct Double { } public struct Decimal { } public struct Void { }
    public struct Nullable<T> where T : struct { }
    public sealed class String { }
    public abstract class Delegate { } public abstract class MulticastDelegate : Delegate { } public abstract class Array { }
    public abstract class Type { } public class Uri { private Uri() { } } public struct TimeSpan { } public struct DateTime { }
    public class Attribute { } public class FlagsAttribute : Attribute { }
    public class EventArgs { } public delegate void EventHandler(object? sender, EventArgs e);
}
namespace System.Collections.Generic { public class List<T> { public void Add(T item) { } } }

namespace Tervan.UI {
    using Tervan.UI.Ereignisse;
    public sealed class TervanProperty<T> { }
    public sealed class TervanPropertyKey { }
    public class TervanObject { }
    public class Visual : TervanObject {
        public static readonly TervanProperty<double> OpacityProperty;
        public double Opacity { get; set; }
    }
    public class UIElement : Visual {
        public static readonly TervanProperty<bool> IsEnabledProperty, IsPointerOverProperty;
        internal static readonly TervanPropertyKey IsPointerOverPropertyKey;
        public static readonly TervanProperty<Visibility> VisibilityProperty;
        public bool IsEnabled { get; set; }
        public Visibility Visibility { get; set; }
        public bool IsPointerOver { get; }
        public static readonly RoutedEvent<Eingabe.KeyEventArgs> KeyDownEvent;
    }
    public class FrameworkElement : UIElement {
        public static readonly TervanProperty<Thickness> MarginProperty;
        public Thickness Margin { get; set; }
        public string Name { get; set; }
        public ResourceDictionary Resources { get; }
        public static readonly TervanProperty<Style?> StyleProperty;
        public Style? Style { get; set; }
        public static readonly TervanProperty<object?> TagProperty, DataContextProperty;
        public object? Tag { get; set; }
        public object? DataContext { get; set; }
        protected void Schliesse() { }
    }
    public enum Visibility { Visible, Hidden, Collapsed }
    public struct Thickness { } public struct CornerRadius { }
    public sealed class RessourcenSchluessel<T> { }
    public class ResourceDictionary { public const int MaxEingebunden = 3; }
    public sealed class Style { public const int MaxBasisTiefe = 4; }
}
namespace Tervan.UI.Ereignisse { public sealed class RoutedEvent<T> { } }
namespace Tervan.UI.Eingabe { public class KeyEventArgs { } public class KeyGesture { private KeyGesture() { } } }
namespace Tervan.UI.Markup { public class ContentPropertyAttribute : System.Attribute { public ContentPropertyAttribute(string name) { } } }
namespace Tervan.UI.Media {
    public struct Color { } public struct Matrix { }
    public abstract class Brush { } public class SolidColorBrush : Brush { }
    public class ImageSource { protected ImageSource() { } }
    public class PathGeometry { } public class PointCollection { } public class DoubleCollection { }
}
namespace Tervan.UI.Bindung {
    public interface IValueConverter<TSource, TTarget> { }
    public class Binding<TSource, TTarget> { public const int MaxAncestorLevel = 9; }
}
namespace Tervan.UI.Layout {
    [Markup.ContentProperty("Children")] public abstract class Panel : FrameworkElement {
        public System.Collections.Generic.List<UIElement> Children { get; }
        public static readonly TervanProperty<Media.Brush?> BackgroundProperty;
        public Media.Brush? Background { get; set; }
    }
    public class StackPanel : Panel { }
    public struct GridLength { }
    public class Grid : Panel {
        public static readonly TervanProperty<int> RowProperty;
        public static int GetRow(TervanObject element) => 0;
        public static void SetRow(TervanObject element, int wert) { }
        public System.Collections.Generic.List<RowDefinition> RowDefinitions { get; }
    }
    public class RowDefinition : TervanObject { public GridLength Height { get; set; } }
}
namespace Tervan.UI.Controls {
    public class TextElement : TervanObject {
        public static readonly TervanProperty<int> FontWeightProperty;
        public static void SetFontWeight(TervanObject element, int wert) { }
    }
    [Markup.ContentProperty("Text")] public class Run : TervanObject { public string Text { get; set; } }
    [Markup.ContentProperty("Inlines")] public class TextBlock : FrameworkElement {
        public static readonly TervanProperty<string> TextProperty;
        public string Text { get; set; }
        public System.Collections.Generic.List<Run> Inlines { get; }
    }
    public abstract class Control : FrameworkElement {
        public static readonly TervanProperty<ControlTemplate?> TemplateProperty;
        public ControlTemplate? Template { get; set; }
        public static readonly TervanProperty<Media.Brush?> BackgroundProperty;
        public Media.Brush? Background { get; set; }
    }
    [Markup.ContentProperty("Content")] public class ContentControl : Control {
        public static readonly TervanProperty<object?> ContentProperty;
        public object? Content { get; set; }
    }
    [Markup.ContentProperty("Child")] public class Border : FrameworkElement {
        public static readonly TervanProperty<Media.Brush?> BackgroundProperty;
        public Media.Brush? Background { get; set; }
        public UIElement? Child { get; set; }
    }
    public class Button : ContentControl {
        public event System.EventHandler Click;
        public static readonly TervanProperty<bool> IsPressedProperty;
        internal static readonly TervanPropertyKey IsPressedPropertyKey;
        public bool IsPressed { get; }
    }
    public class Popup : FrameworkElement { public UIElement? PlacementTarget { get; set; } }
    public class Window : ContentControl {
        public static readonly TervanProperty<string> TitleProperty;
        public string Title { get; set; }
        public event System.EventHandler Closing;
    }
    public sealed class Siegel : Control { }
    public class ControlTemplate { } public class DataTemplate { } public class ItemsPanelTemplate { }
    public abstract class Zellbindung { }
    public class DataGridTextColumn : TervanObject { public object? Header { get; set; } public Zellbindung? Binding { get; set; } }
    [Markup.ContentProperty("Columns")] public class DataGrid : Control { public int SelectedIndex { get; set; } public System.Collections.Generic.List<DataGridTextColumn> Columns { get; } }
    [Markup.ContentProperty("Fehlt")] public class Leer : Control { }
}
