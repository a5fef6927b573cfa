#nullable enable
using System;
using Tervan.UI;
using Tervan.UI.Bindung;
using Tervan.UI.Controls;
using Tervan.UI.Eingabe;
using Tervan.UI.Layout;
using Tervan.UI.Media;

namespace Werkstatt {
    public partial class Seite {
        void Klick(object? sender, EventArgs e) { }
        void Taste(object? sender, KeyEventArgs e) { }
        static void Fest(object? sender, EventArgs e) { }
        string? Pruefe(string? text) => null;
    }
    public class Kunde {
        public string? Name { get; set; }
        public int Alter { get; }
        public double Hoehe { get; set; }
        public Stelle Stelle { get; set; }
        public Kunde? Nachbar { get; set; }
        public string @class { get; set; } = "";
    }
    public struct Stelle { public int X { get; set; } }
    public enum Stand { Offen, Fertig }
    [Flags] public enum Tage { Montag = 1, Dienstag = 2 }
    public class Alter : IValueConverter<int, string> {
        public static readonly Alter InJahren = new Alter();
        public string Convert(int wert) => "";
        public int ConvertBack(string wert) => 0;
    }
    public static class Thema {
        public static readonly RessourcenSchluessel<Brush?> Rand = null!;
        public static readonly Style Grundstil = null!;
        public static readonly int Zahl;
    }

    /// Has a property of each type that a text can become.
    public class Werte : Control {
        public static readonly TervanProperty<byte> StufeProperty = null!;
        public byte Stufe { get; set; }
        public string? Text { get; set; }
        public bool? Ja { get; set; }
        public char Zeichen { get; set; }
        public long Lang { get; set; }
        public float Einfach { get; set; }
        public decimal Betrag { get; set; }
        public Stand Stand { get; set; }
        public Tage Tage { get; set; }
        public Uri? Adresse { get; set; }
        public Type? Typ { get; set; }
        public TimeSpan Dauer { get; set; }
        public DateTime Datum { get; set; }
        public CornerRadius Ecken { get; set; }
        public Matrix Matrix { get; set; }
        public Color Farbe { get; set; }
        public GridLength Breite { get; set; }
        public KeyGesture? Tasten { get; set; }
        public PathGeometry? Pfad { get; set; }
        public PointCollection? Punkte { get; set; }
        public DoubleCollection? Zahlen { get; set; }
        public Kunde? @class { get; set; }
        public ImageSource? Bild { get; set; }
    }
}
