#nullable enable
using System;
using Tervan.UI;
using Tervan.UI.Bindung;
using Tervan.UI.Controls;
using Tervan.UI.Ereignisse;

namespace Werkstatt {
    public partial class Seite {
        void Klick(object? sender, EventArgs e) { }
        static void Fest(object? sender, EventArgs e) { }
        string? Pruefe(string? text) => null;
    }
    public class Eigenes : Tervan.UI.Controls.ContentControl {
        public static readonly Eigenes Muster = new Eigenes();
    }
    public class Kunde {
        public string? Name { get; set; }
        public int Alter { get; }
        public byte Stufe { get; set; }
        public Stelle Stelle { get; set; }
        public Kunde? Nachbar { get; set; }
        public string @class { get; set; } = "";
    }
    public struct Stelle { public int X { get; set; } }
    public enum Stand { Offen, Fertig }
    [Flags] public enum Tage { Montag = 1, Dienstag = 2 }
    public class Werte {
        public Stand Stand { get; set; }
        public Tage Tage { get; set; }
        public Uri? Adresse { get; set; }
        public byte Byte { get; set; }
        public int? Zahl { get; set; }
    }
    public class Wandler : IValueConverter<int, string?> { public static readonly Wandler Einer = new Wandler(); }
    public static class Thema {
        public static readonly RessourcenSchluessel<Tervan.UI.Media.Brush?> Rand;
        public static readonly int Zahl;
    }
}
