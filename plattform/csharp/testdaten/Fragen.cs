// What a compiler makes of nullable references: mcs -t:library Fragen.cs
using System;
using System.Collections.Generic;
namespace System.Runtime.CompilerServices {
    class NullableAttribute : Attribute {
        public NullableAttribute(byte b) { }
        public NullableAttribute(byte[] b) { }
    }
    class NullableContextAttribute : Attribute {
        public NullableContextAttribute(byte b) { }
    }
}
namespace Faelle {
    using System.Runtime.CompilerServices;
    [NullableContext(1)] [Nullable(0)]
    public class Fragen<T> {
        public string Ohne;
        [Nullable(2)] public string Mit;
        [Nullable(new byte[] { 2, 1, 2 })] public Dictionary<string, string> Paar;
        [Nullable(new byte[] { 1, 2 })] public Action<int, string> Wert;
        [Nullable(new byte[] { 1, 2 })] public Action<int?, string> Nullbar;
        [Nullable(new byte[] { 1, 0, 2, 2 })] public Action<KeyValuePair<string, int>, string> Verbund;
        [Nullable(new byte[] { 1, 0, 1, 2, 2 })] public Action<Dictionary<string, string>.Enumerator, string> Innen;
        [Nullable(new byte[] { 2, 1 })] public string[] Feld;
        [Nullable(new byte[] { 1, 2 })] public T[] Parameter;
        [NullableContext(2)] public string Methode(string a, [Nullable(1)] string b) { return a; }
    }
}
