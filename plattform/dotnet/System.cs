// What C# itself and the framework's declarations need of the base library, for machines on which no SDK is installed.
// Declarations only; of each type those members that pages, bindings and generated code may name.
#nullable enable
namespace System {
    public class Object {
        public Object() { }
        public virtual bool Equals(object? obj) => throw null!;
        public static bool Equals(object? a, object? b) => throw null!;
        public static bool ReferenceEquals(object? a, object? b) => throw null!;
        public virtual int GetHashCode() => 0;
        public Type GetType() => throw null!;
        public virtual string? ToString() => null;
        protected object MemberwiseClone() => throw null!;
        ~Object() { }
    }
    public abstract class ValueType { }
    public abstract class Enum : ValueType, IComparable { public int CompareTo(object? wert) => 0; public bool HasFlag(Enum flag) => false; }
    public abstract class Attribute { }
    public abstract class Delegate { public object? Target => null; }
    public abstract class MulticastDelegate : Delegate { }
    public abstract class Array : ICloneable, Collections.IList { public int Length => 0; public int Rank => 0; public object Clone() => this; public static T[] Empty<T>() => throw null!; }
    public abstract class Type { public string Name => ""; public string? FullName => null; public string? Namespace => null; public Type? BaseType => null; public static readonly Type[] EmptyTypes; }
    public struct Void { }
    public readonly struct Boolean : IComparable, IComparable<bool>, IEquatable<bool> { }
    public readonly struct Char : IComparable, IComparable<char>, IEquatable<char> { public const char MaxValue = '\uFFFF'; public const char MinValue = '\0'; }
    public readonly struct SByte : IComparable, IFormattable, IComparable<sbyte>, IEquatable<sbyte> { public const sbyte MaxValue = 127; public const sbyte MinValue = -128; }
    public readonly struct Byte : IComparable, IFormattable, IComparable<byte>, IEquatable<byte> { public const byte MaxValue = 255; public const byte MinValue = 0; }
    public readonly struct Int16 : IComparable, IFormattable, IComparable<short>, IEquatable<short> { public const short MaxValue = 32767; public const short MinValue = -32768; }
    public readonly struct UInt16 : IComparable, IFormattable, IComparable<ushort>, IEquatable<ushort> { public const ushort MaxValue = 65535; public const ushort MinValue = 0; }
    public readonly struct Int32 : IComparable, IFormattable, IComparable<int>, IEquatable<int> { public const int MaxValue = 2147483647; public const int MinValue = -2147483648; }
    public readonly struct UInt32 : IComparable, IFormattable, IComparable<uint>, IEquatable<uint> { public const uint MaxValue = 4294967295; public const uint MinValue = 0; }
    public readonly struct Int64 : IComparable, IFormattable, IComparable<long>, IEquatable<long> { public const long MaxValue = 9223372036854775807; public const long MinValue = -9223372036854775808; }
    public readonly struct UInt64 : IComparable, IFormattable, IComparable<ulong>, IEquatable<ulong> { public const ulong MaxValue = 18446744073709551615; public const ulong MinValue = 0; }
    public readonly struct IntPtr { public static readonly IntPtr Zero; }
    public readonly struct UIntPtr { public static readonly UIntPtr Zero; }
    public readonly struct Single : IComparable, IFormattable, IComparable<float>, IEquatable<float> { public const float MaxValue = 3.40282347E+38f; public const float MinValue = -3.40282347E+38f; public const float Epsilon = 1E-45f; public const float NaN = 0f / 0f; public const float PositiveInfinity = 1f / 0f; public const float NegativeInfinity = -1f / 0f; }
    public readonly struct Double : IComparable, IFormattable, IComparable<double>, IEquatable<double> { public const double MaxValue = 1.7976931348623157E+308; public const double MinValue = -1.7976931348623157E+308; public const double Epsilon = 5E-324; public const double NaN = 0.0 / 0.0; public const double PositiveInfinity = 1.0 / 0.0; public const double NegativeInfinity = -1.0 / 0.0; }
    public readonly struct Decimal : IComparable, IFormattable, IComparable<decimal>, IEquatable<decimal> { public static readonly decimal Zero; public static readonly decimal One; public static readonly decimal MinusOne; public static readonly decimal MaxValue; public static readonly decimal MinValue; }
    public struct Nullable<T> where T : struct { public Nullable(T wert) { } public bool HasValue => false; public T Value => throw null!; public T GetValueOrDefault() => throw null!; }
    public sealed class String : IComparable, IComparable<string?>, IEquatable<string?>, ICloneable, Collections.Generic.IEnumerable<char> {
        public String(char[]? value) { }
        public static readonly string Empty;
        public int Length => 0;
        public char this[int index] => throw null!;
        public object Clone() => this;
        public static bool IsNullOrEmpty(string? wert) => false;
        public static bool IsNullOrWhiteSpace(string? wert) => false;
        public static string Format(string format, params object?[] args) => format;
        public static string Join(string? trenner, params string?[] werte) => "";
    }

    public readonly struct TimeSpan : IComparable, IFormattable, IComparable<TimeSpan>, IEquatable<TimeSpan> {
        public const long TicksPerDay = 864000000000; public const long TicksPerHour = 36000000000; public const long TicksPerMinute = 600000000; public const long TicksPerSecond = 10000000; public const long TicksPerMillisecond = 10000;
        public static readonly TimeSpan Zero; public static readonly TimeSpan MaxValue; public static readonly TimeSpan MinValue;
        public TimeSpan(long ticks) { } public TimeSpan(int hours, int minutes, int seconds) { } public TimeSpan(int days, int hours, int minutes, int seconds) { }
        public static TimeSpan FromTicks(long wert) => default; public static TimeSpan FromMilliseconds(double wert) => default; public static TimeSpan FromSeconds(double wert) => default; public static TimeSpan FromMinutes(double wert) => default; public static TimeSpan FromHours(double wert) => default; public static TimeSpan FromDays(double wert) => default;
        public long Ticks => 0; public int Days => 0; public int Hours => 0; public int Minutes => 0; public int Seconds => 0; public int Milliseconds => 0;
        public double TotalDays => 0; public double TotalHours => 0; public double TotalMinutes => 0; public double TotalSeconds => 0; public double TotalMilliseconds => 0;
    }
    public enum DateTimeKind { Unspecified, Utc, Local }
    public enum DayOfWeek { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday }
    public readonly struct DateTime : IComparable, IFormattable, IComparable<DateTime>, IEquatable<DateTime> {
        public static readonly DateTime MaxValue; public static readonly DateTime MinValue; public static readonly DateTime UnixEpoch;
        public DateTime(long ticks) { } public DateTime(int year, int month, int day) { } public DateTime(int year, int month, int day, int hour, int minute, int second) { } public DateTime(int year, int month, int day, int hour, int minute, int second, DateTimeKind kind) { }
        public static DateTime Now => default; public static DateTime UtcNow => default; public static DateTime Today => default;
        public DateTime Date => default; public TimeSpan TimeOfDay => default; public DayOfWeek DayOfWeek => default; public DateTimeKind Kind => default; public long Ticks => 0; public int DayOfYear => 0;
        public int Year => 0; public int Month => 0; public int Day => 0; public int Hour => 0; public int Minute => 0; public int Second => 0; public int Millisecond => 0;
    }
    public readonly struct DateTimeOffset : IComparable, IFormattable, IComparable<DateTimeOffset>, IEquatable<DateTimeOffset> { public static DateTimeOffset Now => default; public static DateTimeOffset UtcNow => default; public DateTime DateTime => default; public DateTime LocalDateTime => default; public DateTime UtcDateTime => default; public TimeSpan Offset => default; public static implicit operator DateTimeOffset(DateTime wert) => default; }
    public readonly struct DateOnly : IComparable, IFormattable, IComparable<DateOnly>, IEquatable<DateOnly> { public DateOnly(int year, int month, int day) { } public int Year => 0; public int Month => 0; public int Day => 0; public DayOfWeek DayOfWeek => default; }
    public readonly struct TimeOnly : IComparable, IFormattable, IComparable<TimeOnly>, IEquatable<TimeOnly> { public TimeOnly(int hour, int minute) { } public int Hour => 0; public int Minute => 0; public int Second => 0; }
    public readonly struct Guid : IComparable, IFormattable, IComparable<Guid>, IEquatable<Guid> { public static readonly Guid Empty; public static Guid NewGuid() => default; }
    public enum UriKind { RelativeOrAbsolute, Absolute, Relative }
    public class Uri { public Uri(string uri) { } public Uri(string uri, UriKind kind) { } public string OriginalString => ""; public string AbsoluteUri => ""; public string AbsolutePath => ""; public string LocalPath => ""; public string Host => ""; public string Scheme => ""; public string Query => ""; public int Port => 0; public bool IsAbsoluteUri => false; public bool IsFile => false; }
    public sealed class Version : IComparable, IComparable<Version?>, IEquatable<Version?> { public int Major => 0; public int Minor => 0; public int Build => 0; public int Revision => 0; }
    public class Exception { public Exception() { } public Exception(string? message) { } public Exception(string? message, Exception? inner) { } public virtual string Message => ""; public Exception? InnerException => null; public virtual string? StackTrace => null; }
    public class SystemException : Exception { public SystemException() { } public SystemException(string? message) { } public SystemException(string? message, Exception? inner) { } }
    public class ArgumentException : SystemException { public ArgumentException() { } public ArgumentException(string? message) { } public ArgumentException(string? message, Exception? inner) { } }
    public class InvalidOperationException : SystemException { public InvalidOperationException() { } public InvalidOperationException(string? message) { } public InvalidOperationException(string? message, Exception? inner) { } }
    public class NotSupportedException : SystemException { public NotSupportedException() { } public NotSupportedException(string? message) { } public NotSupportedException(string? message, Exception? inner) { } }
    public class OperationCanceledException : SystemException { public OperationCanceledException() { } public OperationCanceledException(string? message) { } public OperationCanceledException(string? message, Exception? inner) { } }

    public interface IDisposable { void Dispose(); }
    public interface IAsyncDisposable { Threading.Tasks.ValueTask DisposeAsync(); }
    public interface ICloneable { object Clone(); }
    public interface IComparable { int CompareTo(object? obj); }
    public interface IComparable<in T> { int CompareTo(T? other); }
    public interface IEquatable<T> { bool Equals(T? other); }
    public interface IFormattable { string ToString(string? format, IFormatProvider? provider); }
    public interface IFormatProvider { object? GetFormat(Type? art); }
    public interface IProgress<in T> { void Report(T wert); }
    public interface IServiceProvider { object? GetService(Type art); }

    public class EventArgs { public static readonly EventArgs Empty; public EventArgs() { } }
    public delegate void EventHandler(object? sender, EventArgs e);
    public delegate void EventHandler<TEventArgs>(object? sender, TEventArgs e);
    public delegate void Action();
    public delegate void Action<in T>(T obj);
    public delegate void Action<in T1, in T2>(T1 arg1, T2 arg2);
    public delegate void Action<in T1, in T2, in T3>(T1 arg1, T2 arg2, T3 arg3);
    public delegate void Action<in T1, in T2, in T3, in T4>(T1 arg1, T2 arg2, T3 arg3, T4 arg4);
    public delegate TResult Func<out TResult>();
    public delegate TResult Func<in T, out TResult>(T arg);
    public delegate TResult Func<in T1, in T2, out TResult>(T1 arg1, T2 arg2);
    public delegate TResult Func<in T1, in T2, in T3, out TResult>(T1 arg1, T2 arg2, T3 arg3);
    public delegate TResult Func<in T1, in T2, in T3, in T4, out TResult>(T1 arg1, T2 arg2, T3 arg3, T4 arg4);
    public delegate bool Predicate<in T>(T obj);
    public delegate int Comparison<in T>(T x, T y);

    public class Lazy<T> { public Lazy(Func<T> wert) { } public T Value => throw null!; public bool IsValueCreated => false; }
    public struct ValueTuple { }
    public struct ValueTuple<T1> { public T1 Item1; }
    public struct ValueTuple<T1, T2> { public T1 Item1; public T2 Item2; }
    public struct ValueTuple<T1, T2, T3> { public T1 Item1; public T2 Item2; public T3 Item3; }
    public struct ValueTuple<T1, T2, T3, T4> { public T1 Item1; public T2 Item2; public T3 Item3; public T4 Item4; }
    public struct ValueTuple<T1, T2, T3, T4, T5> { public T1 Item1; public T2 Item2; public T3 Item3; public T4 Item4; public T5 Item5; }
    public class Tuple<T1, T2> { public T1 Item1 => throw null!; public T2 Item2 => throw null!; }
    public static class AppContext { public static void SetData(string name, object? data) { } }
    public static class Math { public const double PI = 3.141592653589793; public const double E = 2.718281828459045; public const double Tau = 6.283185307179586; }
    public static class Console { public static void WriteLine() { } public static void WriteLine(string? text) { } public static void WriteLine(object? wert) { } }
    public static class Environment { public static string NewLine => ""; public static string MachineName => ""; public static string UserName => ""; }

    [AttributeUsage(AttributeTargets.Class)] public sealed class AttributeUsageAttribute : Attribute { public AttributeUsageAttribute(AttributeTargets ziele) { } public bool AllowMultiple { get; set; } public bool Inherited { get; set; } }
    [Flags] public enum AttributeTargets { Assembly = 1, Module = 2, Class = 4, Struct = 8, Enum = 16, Constructor = 32, Method = 64, Property = 128, Field = 256, Event = 512, Interface = 1024, Parameter = 2048, Delegate = 4096, ReturnValue = 8192, GenericParameter = 16384, All = 32767 }
    public class FlagsAttribute : Attribute { }
    public sealed class ObsoleteAttribute : Attribute { public ObsoleteAttribute() { } public ObsoleteAttribute(string? message) { } public ObsoleteAttribute(string? message, bool error) { } }
    public sealed class SerializableAttribute : Attribute { }
    public sealed class STAThreadAttribute : Attribute { }
    public sealed class ParamArrayAttribute : Attribute { }
}
namespace System.ComponentModel {
    public sealed class DefaultEventAttribute : Attribute { public DefaultEventAttribute(string? name) { } }
    public sealed class DefaultValueAttribute : Attribute { public DefaultValueAttribute(object? wert) { } }
    public sealed class DescriptionAttribute : Attribute { public DescriptionAttribute(string text) { } }
    public sealed class CategoryAttribute : Attribute { public CategoryAttribute(string name) { } }
    public sealed class BrowsableAttribute : Attribute { public BrowsableAttribute(bool sichtbar) { } }
    public class CancelEventArgs : EventArgs { public CancelEventArgs() { } public bool Cancel { get; set; } }
    public class PropertyChangedEventArgs : EventArgs { public PropertyChangedEventArgs(string? name) { } public virtual string? PropertyName => null; }
    public delegate void PropertyChangedEventHandler(object? sender, PropertyChangedEventArgs e);
    public interface INotifyPropertyChanged { event PropertyChangedEventHandler? PropertyChanged; }
}
namespace System.Collections {
    public interface IEnumerator { object? Current { get; } bool MoveNext(); void Reset(); }
    public interface IEnumerable { IEnumerator GetEnumerator(); }
    public interface ICollection : IEnumerable { int Count { get; } }
    public interface IList : ICollection { object? this[int index] { get; set; } int Add(object? wert); void Clear(); bool Contains(object? wert); int IndexOf(object? wert); void Insert(int index, object? wert); void Remove(object? wert); void RemoveAt(int index); }
    public interface IDictionary : ICollection { object? this[object key] { get; set; } }
    public interface IComparer { int Compare(object? x, object? y); }
}
namespace System.Collections.Generic {
    public interface IEnumerator<out T> : IEnumerator, IDisposable { new T Current { get; } }
    public interface IEnumerable<out T> : IEnumerable { new IEnumerator<T> GetEnumerator(); }
    public interface IReadOnlyCollection<out T> : IEnumerable<T> { int Count { get; } }
    public interface IReadOnlyList<out T> : IReadOnlyCollection<T> { T this[int index] { get; } }
    public interface IReadOnlyDictionary<TKey, TValue> : IReadOnlyCollection<KeyValuePair<TKey, TValue>> { TValue this[TKey key] { get; } }
    public interface ICollection<T> : IEnumerable<T> { int Count { get; } void Add(T wert); void Clear(); bool Contains(T wert); bool Remove(T wert); }
    public interface IList<T> : ICollection<T> { T this[int index] { get; set; } int IndexOf(T wert); void Insert(int index, T wert); void RemoveAt(int index); }
    public interface ISet<T> : ICollection<T> { }
    public interface IDictionary<TKey, TValue> : ICollection<KeyValuePair<TKey, TValue>> { TValue this[TKey key] { get; set; } void Add(TKey key, TValue wert); }
    public interface IComparer<in T> { int Compare(T? x, T? y); }
    public interface IEqualityComparer<in T> { bool Equals(T? x, T? y); int GetHashCode(T obj); }
    public abstract class EqualityComparer<T> : IEqualityComparer<T> { public static EqualityComparer<T> Default => throw null!; public abstract bool Equals(T? x, T? y); public abstract int GetHashCode(T obj); }
    public readonly struct KeyValuePair<TKey, TValue> { public TKey Key => throw null!; public TValue Value => throw null!; }
    public class List<T> : IList<T>, IList, IReadOnlyList<T> { public List() { } public List(int capacity) { } public List(IEnumerable<T> werte) { } public int Count => 0; public T this[int index] { get => throw null!; set { } } public void Add(T wert) { } public void AddRange(IEnumerable<T> werte) { } public void Clear() { } public void Insert(int index, T wert) { } public bool Remove(T wert) => false; }
    public class Dictionary<TKey, TValue> : IDictionary<TKey, TValue>, IDictionary, IReadOnlyDictionary<TKey, TValue> { public Dictionary() { } public int Count => 0; public ICollection<TKey> Keys => throw null!; public ICollection<TValue> Values => throw null!; public TValue this[TKey key] { get => throw null!; set { } } public void Add(TKey key, TValue wert) { } public bool TryGetValue(TKey key, out TValue wert) => throw null!; }
    public class HashSet<T> : ISet<T>, IReadOnlyCollection<T> { public HashSet() { } public int Count => 0; public bool Add(T wert) => false; }
    public class Queue<T> : IEnumerable<T>, ICollection, IReadOnlyCollection<T> { public Queue() { } public int Count => 0; public void Enqueue(T wert) { } }
    public class Stack<T> : IEnumerable<T>, ICollection, IReadOnlyCollection<T> { public Stack() { } public int Count => 0; public void Push(T wert) { } }
}
namespace System.Collections.ObjectModel {
    public class Collection<T> : Generic.IList<T>, IList, Generic.IReadOnlyList<T> { public Collection() { } public int Count => 0; public T this[int index] { get => throw null!; set { } } public void Add(T wert) { } public void Clear() { } public void Insert(int index, T wert) { } public bool Remove(T wert) => false; }
    public class ReadOnlyCollection<T> : Generic.IList<T>, IList, Generic.IReadOnlyList<T> { public ReadOnlyCollection(Generic.IList<T> werte) { } public int Count => 0; public T this[int index] => throw null!; }
    public class ObservableCollection<T> : Collection<T>, Specialized.INotifyCollectionChanged, ComponentModel.INotifyPropertyChanged { public ObservableCollection() { } public ObservableCollection(Generic.IEnumerable<T> werte) { } public virtual event Specialized.NotifyCollectionChangedEventHandler? CollectionChanged; protected virtual event ComponentModel.PropertyChangedEventHandler? PropertyChanged; }
}
namespace System.Collections.Specialized {
    public enum NotifyCollectionChangedAction { Add, Remove, Replace, Move, Reset }
    public class NotifyCollectionChangedEventArgs : EventArgs { public NotifyCollectionChangedAction Action => default; public IList? NewItems => null; public IList? OldItems => null; public int NewStartingIndex => 0; public int OldStartingIndex => 0; }
    public delegate void NotifyCollectionChangedEventHandler(object? sender, NotifyCollectionChangedEventArgs e);
    public interface INotifyCollectionChanged { event NotifyCollectionChangedEventHandler? CollectionChanged; }
}
namespace System.Globalization {
    public class CultureInfo : IFormatProvider { public CultureInfo(string name) { } public static CultureInfo InvariantCulture => throw null!; public static CultureInfo CurrentCulture { get; set; } public static CultureInfo CurrentUICulture { get; set; } public virtual string Name => ""; public virtual string DisplayName => ""; public object? GetFormat(Type? art) => null; }
}
namespace System.Runtime.CompilerServices {
    public sealed class InternalsVisibleToAttribute : Attribute { public InternalsVisibleToAttribute(string assembly) { } }
    public sealed class CallerMemberNameAttribute : Attribute { }
    public sealed class CompilerGeneratedAttribute : Attribute { }
    public sealed class ModuleInitializerAttribute : Attribute { }
    public sealed class ConditionalWeakTable<TKey, TValue> where TKey : class where TValue : class? {
        public ConditionalWeakTable() { }
        public void AddOrUpdate(TKey key, TValue value) { }
        public bool TryGetValue(TKey key, out TValue value) => throw null!;
    }
}
namespace System.Threading {
    public readonly struct CancellationToken { public static CancellationToken None => default; public bool IsCancellationRequested => false; }
    public class CancellationTokenSource : IDisposable { public CancellationTokenSource() { } public CancellationToken Token => default; public void Cancel() { } public void Dispose() { } }
}
namespace System.Threading.Tasks {
    public class Task : IDisposable { public static Task CompletedTask => throw null!; public bool IsCompleted => false; public bool IsFaulted => false; public bool IsCanceled => false; public int Id => 0; public TaskStatus Status => default; public AggregateException? Exception => null; public void Dispose() { } }
    public class Task<TResult> : Task { public TResult Result => throw null!; }
    public readonly struct ValueTask { }
    public readonly struct ValueTask<TResult> { }
}
