// What programs use of the base library besides that which stands in System.cs, so that a project's sources are understood
// on machines without an SDK. Declarations only; where nothing binds to a type, its name is enough.
#nullable enable
namespace System {
    public class Random { public Random() { } public Random(int seed) { } public static Random Shared => throw null!; public virtual int Next() => 0; public virtual int Next(int maxValue) => 0; public virtual int Next(int minValue, int maxValue) => 0; public virtual double NextDouble() => 0; }
    public enum StringComparison { CurrentCulture, CurrentCultureIgnoreCase, InvariantCulture, InvariantCultureIgnoreCase, Ordinal, OrdinalIgnoreCase }
    [Flags] public enum StringSplitOptions { None = 0, RemoveEmptyEntries = 1, TrimEntries = 2 }
    public enum MidpointRounding { ToEven, AwayFromZero, ToZero, ToNegativeInfinity, ToPositiveInfinity }
    public enum TypeCode { Empty = 0, Object = 1, DBNull = 2, Boolean = 3, Char = 4, SByte = 5, Byte = 6, Int16 = 7, UInt16 = 8, Int32 = 9, UInt32 = 10, Int64 = 11, UInt64 = 12, Single = 13, Double = 14, Decimal = 15, DateTime = 16, String = 18 }
    public enum PlatformID { Win32NT = 2, Unix = 4, Other = 7 }
    public enum ConsoleColor { Black, DarkBlue, DarkGreen, DarkCyan, DarkRed, DarkMagenta, DarkYellow, Gray, DarkGray, Blue, Green, Cyan, Red, Magenta, Yellow, White }
    public enum ConsoleKey { Backspace = 8, Tab = 9, Enter = 13, Escape = 27, Spacebar = 32 }
    public readonly struct ConsoleKeyInfo { public ConsoleKey Key => default; public char KeyChar => default; }
    public class ConsoleCancelEventArgs : EventArgs { public bool Cancel { get; set; } }
    public delegate void ConsoleCancelEventHandler(object? sender, ConsoleCancelEventArgs e);
    public abstract class StringComparer : Collections.Generic.IComparer<string?>, Collections.Generic.IEqualityComparer<string?> { public static StringComparer Ordinal => throw null!; public static StringComparer OrdinalIgnoreCase => throw null!; public static StringComparer CurrentCulture => throw null!; public static StringComparer CurrentCultureIgnoreCase => throw null!; public static StringComparer InvariantCulture => throw null!; public static StringComparer InvariantCultureIgnoreCase => throw null!; }
    public abstract class FormattableString : IFormattable { public abstract string Format { get; } public abstract int ArgumentCount { get; } }
    public sealed class TimeZoneInfo { public static TimeZoneInfo Local => throw null!; public static TimeZoneInfo Utc => throw null!; public string Id => ""; public string DisplayName => ""; public string StandardName => ""; public string DaylightName => ""; public TimeSpan BaseUtcOffset => default; public bool SupportsDaylightSavingTime => false; }
    public abstract class TimeProvider { public static TimeProvider System => throw null!; }
    public class UriBuilder { public string Scheme { get; set; } public string Host { get; set; } public int Port { get; set; } public string Path { get; set; } public string Query { get; set; } public Uri Uri => throw null!; }
    public class Progress<T> : IProgress<T> { public Progress() { } public Progress(Action<T> handler) { } public event EventHandler<T>? ProgressChanged; protected virtual void OnReport(T value) { } }
    public sealed class OperatingSystem { public PlatformID Platform => default; public Version Version => throw null!; public string VersionString => ""; }
    public readonly struct Half : IComparable, IFormattable { }
    public readonly struct Int128 : IComparable, IFormattable { }
    public readonly struct UInt128 : IComparable, IFormattable { }
    public readonly struct Index { public int Value => 0; public bool IsFromEnd => false; }
    public readonly struct Range { public Index Start => default; public Index End => default; }
    public readonly ref struct Span<T> { public int Length => 0; public bool IsEmpty => false; }
    public readonly ref struct ReadOnlySpan<T> { public int Length => 0; public bool IsEmpty => false; }
    public readonly struct Memory<T> { public int Length => 0; public bool IsEmpty => false; }
    public readonly struct ReadOnlyMemory<T> { public int Length => 0; public bool IsEmpty => false; }
    public readonly struct ArraySegment<T> : Collections.Generic.IList<T>, Collections.Generic.IReadOnlyList<T> { public int Count => 0; public int Offset => 0; }
    public struct HashCode { }
    public struct RuntimeTypeHandle { }
    public class WeakReference { public WeakReference(object? target) { } public virtual bool IsAlive => false; public virtual object? Target { get; set; } }
    public sealed class WeakReference<T> where T : class? { public WeakReference(T target) { } }
    public abstract class MarshalByRefObject { }
    public sealed class DBNull { public static readonly DBNull Value; }
    public sealed class AppDomain : MarshalByRefObject { public static AppDomain CurrentDomain => throw null!; public string BaseDirectory => ""; public string FriendlyName => ""; public event UnhandledExceptionEventHandler? UnhandledException; public event EventHandler? ProcessExit; }
    public class UnhandledExceptionEventArgs : EventArgs { public object ExceptionObject => throw null!; public bool IsTerminating => false; }
    public delegate void UnhandledExceptionEventHandler(object sender, UnhandledExceptionEventArgs e);
    public static class Nullable { }
    public static class Tuple { }
    public static class Convert { }
    public static class BitConverter { public static readonly bool IsLittleEndian; }
    public static class Buffer { }
    public static class GC { }
    public static class Activator { }
    public static class MathF { public const float PI = 3.14159274f; public const float E = 2.71828175f; public const float Tau = 6.28318548f; }
    public interface IConvertible { }
    public interface ICustomFormatter { string Format(string? format, object? arg, IFormatProvider? provider); }
    public interface ISpanFormattable : IFormattable { }
    public interface IParsable<TSelf> { }
    public interface ISpanParsable<TSelf> : IParsable<TSelf> { }
    public interface IObserver<in T> { void OnCompleted(); void OnError(Exception error); void OnNext(T value); }
    public interface IObservable<out T> { IDisposable Subscribe(IObserver<T> observer); }
    public interface IAsyncResult { object? AsyncState { get; } Threading.WaitHandle AsyncWaitHandle { get; } bool CompletedSynchronously { get; } bool IsCompleted { get; } }
    public delegate void AsyncCallback(IAsyncResult result);
    public delegate TOutput Converter<in TInput, out TOutput>(TInput input);
    public class Tuple<T1> { public T1 Item1 => throw null!; }
    public class Tuple<T1, T2, T3> { public T1 Item1 => throw null!; public T2 Item2 => throw null!; public T3 Item3 => throw null!; }
    public class Tuple<T1, T2, T3, T4> { public T1 Item1 => throw null!; public T2 Item2 => throw null!; public T3 Item3 => throw null!; public T4 Item4 => throw null!; }
    public struct ValueTuple<T1, T2, T3, T4, T5, T6> { public T1 Item1; public T2 Item2; public T3 Item3; public T4 Item4; public T5 Item5; public T6 Item6; }
    public struct ValueTuple<T1, T2, T3, T4, T5, T6, T7> { public T1 Item1; public T2 Item2; public T3 Item3; public T4 Item4; public T5 Item5; public T6 Item6; public T7 Item7; }
    public struct ValueTuple<T1, T2, T3, T4, T5, T6, T7, TRest> where TRest : struct { public T1 Item1; public T2 Item2; public T3 Item3; public T4 Item4; public T5 Item5; public T6 Item6; public T7 Item7; public TRest Rest; }
    public delegate void Action<in T1, in T2, in T3, in T4, in T5>(T1 arg1, T2 arg2, T3 arg3, T4 arg4, T5 arg5);
    public delegate TResult Func<in T1, in T2, in T3, in T4, in T5, out TResult>(T1 arg1, T2 arg2, T3 arg3, T4 arg4, T5 arg5);
    public delegate void Action<in T1, in T2, in T3, in T4, in T5, in T6>(T1 arg1, T2 arg2, T3 arg3, T4 arg4, T5 arg5, T6 arg6);
    public delegate TResult Func<in T1, in T2, in T3, in T4, in T5, in T6, out TResult>(T1 arg1, T2 arg2, T3 arg3, T4 arg4, T5 arg5, T6 arg6);
    public delegate void Action<in T1, in T2, in T3, in T4, in T5, in T6, in T7>(T1 arg1, T2 arg2, T3 arg3, T4 arg4, T5 arg5, T6 arg6, T7 arg7);
    public delegate TResult Func<in T1, in T2, in T3, in T4, in T5, in T6, in T7, out TResult>(T1 arg1, T2 arg2, T3 arg3, T4 arg4, T5 arg5, T6 arg6, T7 arg7);
    public delegate void Action<in T1, in T2, in T3, in T4, in T5, in T6, in T7, in T8>(T1 arg1, T2 arg2, T3 arg3, T4 arg4, T5 arg5, T6 arg6, T7 arg7, T8 arg8);
    public delegate TResult Func<in T1, in T2, in T3, in T4, in T5, in T6, in T7, in T8, out TResult>(T1 arg1, T2 arg2, T3 arg3, T4 arg4, T5 arg5, T6 arg6, T7 arg7, T8 arg8);
    public class ArithmeticException : SystemException { public ArithmeticException() { } public ArithmeticException(string? message) { } public ArithmeticException(string? message, Exception? inner) { } }
    public class ArrayTypeMismatchException : SystemException { public ArrayTypeMismatchException() { } public ArrayTypeMismatchException(string? message) { } public ArrayTypeMismatchException(string? message, Exception? inner) { } }
    public class BadImageFormatException : SystemException { public BadImageFormatException() { } public BadImageFormatException(string? message) { } public BadImageFormatException(string? message, Exception? inner) { } }
    public class FormatException : SystemException { public FormatException() { } public FormatException(string? message) { } public FormatException(string? message, Exception? inner) { } }
    public class IndexOutOfRangeException : SystemException { public IndexOutOfRangeException() { } public IndexOutOfRangeException(string? message) { } public IndexOutOfRangeException(string? message, Exception? inner) { } }
    public class InvalidCastException : SystemException { public InvalidCastException() { } public InvalidCastException(string? message) { } public InvalidCastException(string? message, Exception? inner) { } }
    public class InvalidProgramException : SystemException { public InvalidProgramException() { } public InvalidProgramException(string? message) { } public InvalidProgramException(string? message, Exception? inner) { } }
    public class MemberAccessException : SystemException { public MemberAccessException() { } public MemberAccessException(string? message) { } public MemberAccessException(string? message, Exception? inner) { } }
    public class NotImplementedException : SystemException { public NotImplementedException() { } public NotImplementedException(string? message) { } public NotImplementedException(string? message, Exception? inner) { } }
    public class NullReferenceException : SystemException { public NullReferenceException() { } public NullReferenceException(string? message) { } public NullReferenceException(string? message, Exception? inner) { } }
    public class OutOfMemoryException : SystemException { public OutOfMemoryException() { } public OutOfMemoryException(string? message) { } public OutOfMemoryException(string? message, Exception? inner) { } }
    public class RankException : SystemException { public RankException() { } public RankException(string? message) { } public RankException(string? message, Exception? inner) { } }
    public class StackOverflowException : SystemException { public StackOverflowException() { } public StackOverflowException(string? message) { } public StackOverflowException(string? message, Exception? inner) { } }
    public class TimeoutException : SystemException { public TimeoutException() { } public TimeoutException(string? message) { } public TimeoutException(string? message, Exception? inner) { } }
    public class TypeInitializationException : SystemException { public TypeInitializationException() { } public TypeInitializationException(string? message) { } public TypeInitializationException(string? message, Exception? inner) { } }
    public class TypeLoadException : SystemException { public TypeLoadException() { } public TypeLoadException(string? message) { } public TypeLoadException(string? message, Exception? inner) { } }
    public class UnauthorizedAccessException : SystemException { public UnauthorizedAccessException() { } public UnauthorizedAccessException(string? message) { } public UnauthorizedAccessException(string? message, Exception? inner) { } }
    public class AccessViolationException : SystemException { public AccessViolationException() { } public AccessViolationException(string? message) { } public AccessViolationException(string? message, Exception? inner) { } }
    public class AggregateException : Exception { public AggregateException() { } public AggregateException(string? message) { } public AggregateException(string? message, Exception? inner) { } }
    public class ApplicationException : Exception { public ApplicationException() { } public ApplicationException(string? message) { } public ApplicationException(string? message, Exception? inner) { } }
    public class ArgumentNullException : ArgumentException { public ArgumentNullException() { } public ArgumentNullException(string? message) { } public ArgumentNullException(string? message, Exception? inner) { } }
    public class ArgumentOutOfRangeException : ArgumentException { public ArgumentOutOfRangeException() { } public ArgumentOutOfRangeException(string? message) { } public ArgumentOutOfRangeException(string? message, Exception? inner) { } }
    public class DuplicateWaitObjectException : ArgumentException { public DuplicateWaitObjectException() { } public DuplicateWaitObjectException(string? message) { } public DuplicateWaitObjectException(string? message, Exception? inner) { } }
    public class DivideByZeroException : ArithmeticException { public DivideByZeroException() { } public DivideByZeroException(string? message) { } public DivideByZeroException(string? message, Exception? inner) { } }
    public class OverflowException : ArithmeticException { public OverflowException() { } public OverflowException(string? message) { } public OverflowException(string? message, Exception? inner) { } }
    public class NotFiniteNumberException : ArithmeticException { public NotFiniteNumberException() { } public NotFiniteNumberException(string? message) { } public NotFiniteNumberException(string? message, Exception? inner) { } }
    public class ObjectDisposedException : InvalidOperationException { public ObjectDisposedException() { } public ObjectDisposedException(string? message) { } public ObjectDisposedException(string? message, Exception? inner) { } }
    public class PlatformNotSupportedException : NotSupportedException { public PlatformNotSupportedException() { } public PlatformNotSupportedException(string? message) { } public PlatformNotSupportedException(string? message, Exception? inner) { } }
    public class UriFormatException : FormatException { public UriFormatException() { } public UriFormatException(string? message) { } public UriFormatException(string? message, Exception? inner) { } }
    public class MissingMemberException : MemberAccessException { public MissingMemberException() { } public MissingMemberException(string? message) { } public MissingMemberException(string? message, Exception? inner) { } }
    public class MethodAccessException : MemberAccessException { public MethodAccessException() { } public MethodAccessException(string? message) { } public MethodAccessException(string? message, Exception? inner) { } }
    public class FieldAccessException : MemberAccessException { public FieldAccessException() { } public FieldAccessException(string? message) { } public FieldAccessException(string? message, Exception? inner) { } }
    public class MissingMethodException : MissingMemberException { public MissingMethodException() { } public MissingMethodException(string? message) { } public MissingMethodException(string? message, Exception? inner) { } }
    public class MissingFieldException : MissingMemberException { public MissingFieldException() { } public MissingFieldException(string? message) { } public MissingFieldException(string? message, Exception? inner) { } }
    public class DllNotFoundException : TypeLoadException { public DllNotFoundException() { } public DllNotFoundException(string? message) { } public DllNotFoundException(string? message, Exception? inner) { } }
    public class EntryPointNotFoundException : TypeLoadException { public EntryPointNotFoundException() { } public EntryPointNotFoundException(string? message) { } public EntryPointNotFoundException(string? message, Exception? inner) { } }
    public sealed class NonSerializedAttribute : Attribute { }
    public sealed class ThreadStaticAttribute : Attribute { }
    public sealed class MTAThreadAttribute : Attribute { }
    public sealed class CLSCompliantAttribute : Attribute { }
}
namespace System.Text {
    public sealed class StringBuilder { public StringBuilder() { } public StringBuilder(int capacity) { } public StringBuilder(string? value) { } public int Length { get; set; } public int Capacity { get; set; } public int MaxCapacity => 0; public char this[int index] { get => throw null!; set { } } public StringBuilder Append(string? value) => this; public StringBuilder AppendLine(string? value) => this; public StringBuilder Clear() => this; public StringBuilder Insert(int index, string? value) => this; public StringBuilder Remove(int startIndex, int length) => this; public StringBuilder Replace(string oldValue, string? newValue) => this; }
    public abstract class Encoding : ICloneable { public static Encoding UTF8 => throw null!; public static Encoding ASCII => throw null!; public static Encoding Unicode => throw null!; public static Encoding Latin1 => throw null!; public static Encoding Default => throw null!; public virtual string EncodingName => ""; public virtual string WebName => ""; public virtual int CodePage => 0; }
    public class UTF8Encoding : Encoding { public UTF8Encoding() { } public UTF8Encoding(bool encoderShouldEmitUTF8Identifier) { } }
    public class UnicodeEncoding : Encoding { }
    public class ASCIIEncoding : Encoding { }
    public enum NormalizationForm { FormC = 1, FormD = 2, FormKC = 5, FormKD = 6 }
    public readonly struct Rune { public int Value => 0; }
    public abstract class Decoder { }
    public abstract class Encoder { }
}
namespace System.Text.RegularExpressions {
    [Flags] public enum RegexOptions { None = 0, IgnoreCase = 1, Multiline = 2, ExplicitCapture = 4, Compiled = 8, Singleline = 16, IgnorePatternWhitespace = 32, RightToLeft = 64, ECMAScript = 256, CultureInvariant = 512, NonBacktracking = 1024 }
    public class Regex { public Regex(string pattern) { } public Regex(string pattern, RegexOptions options) { } public RegexOptions Options => default; public Match Match(string input) => throw null!; public MatchCollection Matches(string input) => throw null!; public bool IsMatch(string input) => false; public string Replace(string input, string replacement) => ""; }
    public class Capture { public int Index => 0; public int Length => 0; public string Value => ""; }
    public class Group : Capture { public bool Success => false; public string Name => ""; public CaptureCollection Captures => throw null!; }
    public class Match : Group { public virtual GroupCollection Groups => throw null!; public Match NextMatch() => this; }
    public class CaptureCollection : Collections.Generic.IReadOnlyList<Capture> { public int Count => 0; public Capture this[int i] => throw null!; }
    public class GroupCollection : Collections.Generic.IReadOnlyList<Group> { public int Count => 0; public Group this[int i] => throw null!; public Group this[string name] => throw null!; }
    public class MatchCollection : Collections.Generic.IReadOnlyList<Match> { public int Count => 0; public virtual Match this[int i] => throw null!; }
    public delegate string MatchEvaluator(Match match);
    public sealed class GeneratedRegexAttribute : Attribute { }
}
namespace System.Text.Json {
    public enum JsonValueKind : byte { Undefined, Object, Array, String, Number, True, False, Null }
    public readonly struct JsonElement { public JsonValueKind ValueKind => default; }
    public sealed class JsonDocument : IDisposable { public JsonElement RootElement => default; public void Dispose() { } }
    public sealed class JsonSerializerOptions { public bool WriteIndented { get; set; } public bool PropertyNameCaseInsensitive { get; set; } public JsonNamingPolicy? PropertyNamingPolicy { get; set; } }
    public static class JsonSerializer { }
    public readonly struct JsonProperty { public string Name => ""; public JsonElement Value => default; }
    public ref struct Utf8JsonReader { }
    public abstract class JsonNamingPolicy { }
    public sealed class Utf8JsonWriter { }
    public class JsonException : Exception { public JsonException() { } public JsonException(string? message) { } public JsonException(string? message, Exception? inner) { } }
}
namespace System.Text.Json.Nodes {
    public abstract class JsonNode { public JsonNode? Parent => null; public JsonNode Root => this; }
    public class JsonArray : JsonNode { }
    public class JsonObject : JsonNode { }
    public class JsonValue : JsonNode { }
}
namespace System.Text.Json.Serialization {
    public enum JsonIgnoreCondition { Never, Always, WhenWritingDefault, WhenWritingNull }
    public abstract class JsonConverter { }
    public abstract class JsonConverter<T> : JsonConverter { }
    public class JsonConverterFactory : JsonConverter { }
    public class JsonStringEnumConverter : JsonConverter { }
    public abstract class JsonSerializerContext { }
    public sealed class JsonPropertyNameAttribute : Attribute { }
    public sealed class JsonIgnoreAttribute : Attribute { }
    public sealed class JsonIncludeAttribute : Attribute { }
    public sealed class JsonConverterAttribute : Attribute { }
    public sealed class JsonConstructorAttribute : Attribute { }
    public sealed class JsonPropertyOrderAttribute : Attribute { }
    public sealed class JsonSerializableAttribute : Attribute { }
    public sealed class JsonSourceGenerationOptionsAttribute : Attribute { }
    public sealed class JsonDerivedTypeAttribute : Attribute { }
    public sealed class JsonPolymorphicAttribute : Attribute { }
    public sealed class JsonExtensionDataAttribute : Attribute { }
    public sealed class JsonRequiredAttribute : Attribute { }
    public sealed class JsonNumberHandlingAttribute : Attribute { }
}
namespace System.Diagnostics {
    public class Stopwatch { public Stopwatch() { } public static Stopwatch StartNew() => throw null!; public TimeSpan Elapsed => default; public long ElapsedMilliseconds => 0; public long ElapsedTicks => 0; public bool IsRunning => false; public void Start() { } public void Stop() { } public void Reset() { } public void Restart() { } }
    public class Process : ComponentModel.Component { public ProcessStartInfo StartInfo { get; set; } public int Id => 0; public string ProcessName => ""; public int ExitCode => 0; public bool HasExited => false; public DateTime StartTime => default; public TimeSpan TotalProcessorTime => default; public long WorkingSet64 => 0; public string MainWindowTitle => ""; public event EventHandler? Exited; }
    public sealed class ProcessStartInfo { public ProcessStartInfo() { } public ProcessStartInfo(string fileName) { } public string FileName { get; set; } public string Arguments { get; set; } public string WorkingDirectory { get; set; } public bool UseShellExecute { get; set; } }
    public class DataReceivedEventArgs : EventArgs { public string? Data => null; }
    public delegate void DataReceivedEventHandler(object sender, DataReceivedEventArgs e);
    public class StackFrame { }
    public class StackTrace { public virtual int FrameCount => 0; }
    public sealed class FileVersionInfo { public string FileName => ""; public string? FileVersion => null; public string? ProductVersion => null; public string? ProductName => null; }
    public enum DebuggerBrowsableState { Never = 0, Collapsed = 2, RootHidden = 3 }
    public static class Debug { }
    public static class Trace { }
    public static class Debugger { public static bool IsAttached => false; }
    public class Activity : IDisposable { public void Dispose() { } }
    public abstract class TraceListener { }
    public sealed class ActivitySource { }
    public sealed class ConditionalAttribute : Attribute { }
    public sealed class DebuggerDisplayAttribute : Attribute { }
    public sealed class DebuggerStepThroughAttribute : Attribute { }
    public sealed class DebuggerHiddenAttribute : Attribute { }
    public sealed class DebuggerNonUserCodeAttribute : Attribute { }
    public sealed class DebuggerBrowsableAttribute : Attribute { }
    public sealed class DebuggerTypeProxyAttribute : Attribute { }
    public sealed class StackTraceHiddenAttribute : Attribute { }
}
namespace System.Diagnostics.CodeAnalysis {
    public sealed class AllowNullAttribute : Attribute { }
    public sealed class DisallowNullAttribute : Attribute { }
    public sealed class MaybeNullAttribute : Attribute { }
    public sealed class NotNullAttribute : Attribute { }
    public sealed class MaybeNullWhenAttribute : Attribute { }
    public sealed class NotNullWhenAttribute : Attribute { }
    public sealed class NotNullIfNotNullAttribute : Attribute { }
    public sealed class DoesNotReturnAttribute : Attribute { }
    public sealed class DoesNotReturnIfAttribute : Attribute { }
    public sealed class MemberNotNullAttribute : Attribute { }
    public sealed class MemberNotNullWhenAttribute : Attribute { }
    public sealed class SuppressMessageAttribute : Attribute { }
    public sealed class UnconditionalSuppressMessageAttribute : Attribute { }
    public sealed class ExcludeFromCodeCoverageAttribute : Attribute { }
    public sealed class StringSyntaxAttribute : Attribute { }
    public sealed class SetsRequiredMembersAttribute : Attribute { }
    public sealed class DynamicallyAccessedMembersAttribute : Attribute { }
    public sealed class RequiresUnreferencedCodeAttribute : Attribute { }
    public sealed class RequiresDynamicCodeAttribute : Attribute { }
    public sealed class ExperimentalAttribute : Attribute { }
}
namespace System.IO {
    public enum FileMode { CreateNew = 1, Create, Open, OpenOrCreate, Truncate, Append }
    [Flags] public enum FileAccess { Read = 1, Write = 2, ReadWrite = 3 }
    [Flags] public enum FileShare { None = 0, Read = 1, Write = 2, ReadWrite = 3, Delete = 4 }
    [Flags] public enum FileAttributes { ReadOnly = 1, Hidden = 2, System = 4, Directory = 16, Archive = 32, Normal = 128, Temporary = 256 }
    public enum FileOptions { None = 0, Asynchronous = 1073741824 }
    public enum SeekOrigin { Begin, Current, End }
    public enum SearchOption { TopDirectoryOnly, AllDirectories }
    public enum DriveType { Unknown, NoRootDirectory, Removable, Fixed, Network, CDRom, Ram }
    [Flags] public enum NotifyFilters { FileName = 1, DirectoryName = 2, Attributes = 4, Size = 8, LastWrite = 16, LastAccess = 32, CreationTime = 64 }
    [Flags] public enum WatcherChangeTypes { Created = 1, Deleted = 2, Changed = 4, Renamed = 8, All = 15 }
    public abstract class Stream : MarshalByRefObject, IDisposable, IAsyncDisposable { public static readonly Stream Null; public abstract bool CanRead { get; } public abstract bool CanSeek { get; } public abstract bool CanWrite { get; } public abstract long Length { get; } public abstract long Position { get; set; } public void Dispose() { } public virtual void Close() { } }
    public class FileStream : Stream { public FileStream(string path, FileMode mode) { } public FileStream(string path, FileMode mode, FileAccess access) { } public virtual string Name => ""; }
    public class MemoryStream : Stream { public MemoryStream() { } public MemoryStream(byte[] buffer) { } public virtual int Capacity { get; set; } }
    public sealed class BufferedStream : Stream { }
    public abstract class TextReader : MarshalByRefObject, IDisposable { public void Dispose() { } }
    public abstract class TextWriter : MarshalByRefObject, IDisposable { public virtual string NewLine { get; set; } public void Dispose() { } }
    public class StreamReader : TextReader { public StreamReader(string path) { } public StreamReader(Stream stream) { } public bool EndOfStream => false; public virtual Stream BaseStream => throw null!; }
    public class StreamWriter : TextWriter { public StreamWriter(string path) { } public StreamWriter(Stream stream) { } public virtual bool AutoFlush { get; set; } }
    public class StringReader : TextReader { public StringReader(string s) { } }
    public class StringWriter : TextWriter { public StringWriter() { } }
    public class BinaryReader : IDisposable { public BinaryReader(Stream input) { } public void Dispose() { } }
    public class BinaryWriter : IDisposable { public BinaryWriter(Stream output) { } public void Dispose() { } }
    public abstract class FileSystemInfo : MarshalByRefObject { public abstract string Name { get; } public virtual string FullName => ""; public string Extension => ""; public abstract bool Exists { get; } public FileAttributes Attributes { get; set; } public DateTime CreationTime { get; set; } public DateTime LastWriteTime { get; set; } public DateTime LastAccessTime { get; set; } public DateTime LastWriteTimeUtc { get; set; } }
    public sealed class FileInfo : FileSystemInfo { public FileInfo(string fileName) { } public override string Name => ""; public override bool Exists => false; public long Length => 0; public string? DirectoryName => null; public DirectoryInfo? Directory => null; public bool IsReadOnly { get; set; } }
    public sealed class DirectoryInfo : FileSystemInfo { public DirectoryInfo(string path) { } public override string Name => ""; public override bool Exists => false; public DirectoryInfo? Parent => null; public DirectoryInfo Root => this; }
    public sealed class DriveInfo { public DriveInfo(string driveName) { } public string Name => ""; public string VolumeLabel { get; set; } public DriveType DriveType => default; public string DriveFormat => ""; public bool IsReady => false; public long TotalSize => 0; public long TotalFreeSpace => 0; public long AvailableFreeSpace => 0; }
    public class FileSystemWatcher : ComponentModel.Component { public FileSystemWatcher() { } public FileSystemWatcher(string path) { } public string Path { get; set; } public string Filter { get; set; } public bool EnableRaisingEvents { get; set; } public bool IncludeSubdirectories { get; set; } public NotifyFilters NotifyFilter { get; set; } public event FileSystemEventHandler? Changed; public event FileSystemEventHandler? Created; public event FileSystemEventHandler? Deleted; public event RenamedEventHandler? Renamed; public event ErrorEventHandler? Error; }
    public class FileSystemEventArgs : EventArgs { public WatcherChangeTypes ChangeType => default; public string FullPath => ""; public string? Name => null; }
    public class RenamedEventArgs : FileSystemEventArgs { public string OldFullPath => ""; public string? OldName => null; }
    public class ErrorEventArgs : EventArgs { }
    public delegate void FileSystemEventHandler(object sender, FileSystemEventArgs e);
    public delegate void RenamedEventHandler(object sender, RenamedEventArgs e);
    public delegate void ErrorEventHandler(object sender, ErrorEventArgs e);
    public class EnumerationOptions { }
    public static class File { }
    public static class Directory { }
    public static class Path { public static readonly char DirectorySeparatorChar; public static readonly char PathSeparator; }
    public class IOException : SystemException { public IOException() { } public IOException(string? message) { } public IOException(string? message, Exception? inner) { } }
    public class InvalidDataException : SystemException { public InvalidDataException() { } public InvalidDataException(string? message) { } public InvalidDataException(string? message, Exception? inner) { } }
    public class FileNotFoundException : IOException { public FileNotFoundException() { } public FileNotFoundException(string? message) { } public FileNotFoundException(string? message, Exception? inner) { } }
    public class DirectoryNotFoundException : IOException { public DirectoryNotFoundException() { } public DirectoryNotFoundException(string? message) { } public DirectoryNotFoundException(string? message, Exception? inner) { } }
    public class EndOfStreamException : IOException { public EndOfStreamException() { } public EndOfStreamException(string? message) { } public EndOfStreamException(string? message, Exception? inner) { } }
    public class PathTooLongException : IOException { public PathTooLongException() { } public PathTooLongException(string? message) { } public PathTooLongException(string? message, Exception? inner) { } }
    public class FileLoadException : IOException { public FileLoadException() { } public FileLoadException(string? message) { } public FileLoadException(string? message, Exception? inner) { } }
}
namespace System.IO.Compression {
    public enum CompressionMode { Decompress, Compress }
    public enum CompressionLevel { Optimal, Fastest, NoCompression, SmallestSize }
    public enum ZipArchiveMode { Read, Create, Update }
    public class ZipArchive : IDisposable { public Collections.ObjectModel.ReadOnlyCollection<ZipArchiveEntry> Entries => throw null!; public void Dispose() { } }
    public class ZipArchiveEntry { public string Name => ""; public string FullName => ""; public long Length => 0; public long CompressedLength => 0; public DateTimeOffset LastWriteTime { get; set; } }
    public static class ZipFile { }
    public class GZipStream : Stream { }
    public class DeflateStream : Stream { }
    public class ZLibStream : Stream { }
    public class BrotliStream : Stream { }
}
namespace System.IO.Pipes {
    public abstract class PipeStream : Stream { public bool IsConnected => false; }
    public class NamedPipeServerStream : PipeStream { }
    public class NamedPipeClientStream : PipeStream { }
    public class AnonymousPipeServerStream : PipeStream { }
    public class AnonymousPipeClientStream : PipeStream { }
}
namespace System.Linq {
    public interface IGrouping<out TKey, out TElement> : Collections.Generic.IEnumerable<TElement> { TKey Key { get; } }
    public interface IOrderedEnumerable<out TElement> : Collections.Generic.IEnumerable<TElement> { }
    public interface ILookup<TKey, TElement> : Collections.Generic.IEnumerable<IGrouping<TKey, TElement>> { int Count { get; } }
    public interface IQueryable : Collections.IEnumerable { Type ElementType { get; } Expressions.Expression Expression { get; } }
    public interface IQueryable<out T> : Collections.Generic.IEnumerable<T>, IQueryable { }
    public interface IOrderedQueryable<out T> : IQueryable<T> { }
    public static class Enumerable { }
    public static class Queryable { }
}
namespace System.Linq.Expressions {
    public abstract class Expression { public virtual Type Type => throw null!; }
    public abstract class LambdaExpression : Expression { public Expression Body => this; }
    public sealed class Expression<TDelegate> : LambdaExpression { }
    public class BinaryExpression : Expression { }
    public class ConstantExpression : Expression { }
    public class MemberExpression : Expression { }
    public class MethodCallExpression : Expression { }
    public class ParameterExpression : Expression { }
    public class UnaryExpression : Expression { }
    public abstract class ExpressionVisitor { }
}
namespace System.Net {
    public enum HttpStatusCode { OK = 200, Created = 201, Accepted = 202, NoContent = 204, MovedPermanently = 301, Found = 302, NotModified = 304, BadRequest = 400, Unauthorized = 401, Forbidden = 403, NotFound = 404, Conflict = 409, TooManyRequests = 429, InternalServerError = 500, NotImplemented = 501, BadGateway = 502, ServiceUnavailable = 503, GatewayTimeout = 504 }
    public abstract class EndPoint { }
    public class IPEndPoint : EndPoint { public IPEndPoint(IPAddress address, int port) { } public IPAddress Address { get; set; } public int Port { get; set; } }
    public class IPAddress { public static readonly IPAddress Any; public static readonly IPAddress Loopback; }
    public class IPHostEntry { public string HostName { get; set; } public IPAddress[] AddressList { get; set; } }
    public interface ICredentials { }
    public interface IWebProxy { }
    public class NetworkCredential : ICredentials { public NetworkCredential(string? userName, string? password) { } public string UserName { get; set; } public string Password { get; set; } }
    public sealed class Cookie { public string Name { get; set; } public string Value { get; set; } }
    public class CookieContainer { public int Count => 0; }
    public class WebProxy : IWebProxy { }
    public class WebClient : ComponentModel.Component { }
    public sealed class HttpListener : IDisposable { public void Dispose() { } }
    public static class Dns { }
    public static class WebUtility { }
    public sealed class HttpListenerContext { }
    public sealed class HttpListenerRequest { }
    public sealed class HttpListenerResponse { }
    public class WebException : InvalidOperationException { public WebException() { } public WebException(string? message) { } public WebException(string? message, Exception? inner) { } }
}
namespace System.Net.Http {
    public class HttpMessageInvoker : IDisposable { public void Dispose() { } }
    public class HttpClient : HttpMessageInvoker { public HttpClient() { } public HttpClient(HttpMessageHandler handler) { } public Uri? BaseAddress { get; set; } public TimeSpan Timeout { get; set; } public Headers.HttpRequestHeaders DefaultRequestHeaders => throw null!; }
    public abstract class HttpMessageHandler : IDisposable { public void Dispose() { } }
    public abstract class HttpContent : IDisposable { public Headers.HttpContentHeaders Headers => throw null!; public void Dispose() { } }
    public class HttpMethod { public HttpMethod(string method) { } public static HttpMethod Get => throw null!; public static HttpMethod Post => throw null!; public static HttpMethod Put => throw null!; public static HttpMethod Delete => throw null!; public static HttpMethod Patch => throw null!; public string Method => ""; }
    public class HttpRequestMessage : IDisposable { public HttpRequestMessage() { } public HttpRequestMessage(HttpMethod method, string? requestUri) { } public HttpMethod Method { get; set; } public Uri? RequestUri { get; set; } public HttpContent? Content { get; set; } public void Dispose() { } }
    public class HttpResponseMessage : IDisposable { public HttpStatusCode StatusCode { get; set; } public string? ReasonPhrase { get; set; } public bool IsSuccessStatusCode => false; public HttpContent Content { get; set; } public void Dispose() { } }
    public enum HttpCompletionOption { ResponseContentRead, ResponseHeadersRead }
    public class HttpClientHandler : HttpMessageHandler { }
    public class DelegatingHandler : HttpMessageHandler { }
    public class SocketsHttpHandler : HttpMessageHandler { }
    public class ByteArrayContent : HttpContent { }
    public class StringContent : HttpContent { }
    public class StreamContent : HttpContent { }
    public class FormUrlEncodedContent : HttpContent { }
    public class MultipartContent : HttpContent { }
    public class MultipartFormDataContent : HttpContent { }
    public class HttpRequestException : Exception { public HttpRequestException() { } public HttpRequestException(string? message) { } public HttpRequestException(string? message, Exception? inner) { } }
}
namespace System.Net.Http.Headers {
    public abstract class HttpHeaders { }
    public class HttpRequestHeaders : HttpHeaders { }
    public class HttpResponseHeaders : HttpHeaders { }
    public class HttpContentHeaders : HttpHeaders { }
    public class AuthenticationHeaderValue { }
    public class MediaTypeHeaderValue { }
    public class MediaTypeWithQualityHeaderValue { }
    public class ProductInfoHeaderValue { }
}
namespace System.Net.Sockets {
    public enum AddressFamily { Unspecified = 0, Unix = 1, InterNetwork = 2, InterNetworkV6 = 23 }
    public enum SocketType { Stream = 1, Dgram = 2, Raw = 3 }
    public enum ProtocolType { IP = 0, Tcp = 6, Udp = 17 }
    public class Socket : IDisposable { public bool Connected => false; public int Available => 0; public void Dispose() { } }
    public class TcpClient : IDisposable { public bool Connected => false; public int Available => 0; public void Dispose() { } }
    public class NetworkStream : IO.Stream { }
    public class TcpListener { }
    public class UdpClient { }
    public class SocketException : Exception { public SocketException() { } public SocketException(string? message) { } public SocketException(string? message, Exception? inner) { } }
}
namespace System.Net.NetworkInformation {
    public enum IPStatus { Success = 0, TimedOut = 11010, Unknown = -1 }
    public class PingReply { public IPStatus Status => default; public long RoundtripTime => 0; public IPAddress Address => throw null!; }
    public class Ping : ComponentModel.Component { }
    public abstract class NetworkInterface { public virtual string Name => ""; public virtual string Description => ""; public virtual long Speed => 0; }
}
namespace System.Net.Mail {
    public class MailAddress { public MailAddress(string address) { } public string Address => ""; public string DisplayName => ""; public string Host => ""; public string User => ""; }
    public class MailMessage : IDisposable { public MailAddress? From { get; set; } public string Subject { get; set; } public string Body { get; set; } public void Dispose() { } }
    public class SmtpClient : IDisposable { public void Dispose() { } }
}
namespace System.Net.WebSockets {
    public enum WebSocketState { None, Connecting, Open, CloseSent, CloseReceived, Closed, Aborted }
    public abstract class WebSocket : IDisposable { public abstract WebSocketState State { get; } public void Dispose() { } }
    public sealed class ClientWebSocket : WebSocket { public override WebSocketState State => default; }
}
namespace System.Threading {
    public enum ThreadPriority { Lowest, BelowNormal, Normal, AboveNormal, Highest }
    [Flags] public enum ThreadState { Running = 0, Background = 4, Unstarted = 8, Stopped = 16, WaitSleepJoin = 32 }
    public enum ApartmentState { STA, MTA, Unknown }
    public enum EventResetMode { AutoReset, ManualReset }
    public delegate void ThreadStart();
    public delegate void ParameterizedThreadStart(object? obj);
    public delegate void TimerCallback(object? state);
    public delegate void WaitCallback(object? state);
    public delegate void SendOrPostCallback(object? state);
    public sealed class Thread { public Thread(ThreadStart start) { } public Thread(ParameterizedThreadStart start) { } public static Thread CurrentThread => throw null!; public string? Name { get; set; } public int ManagedThreadId => 0; public bool IsAlive => false; public bool IsBackground { get; set; } public ThreadPriority Priority { get; set; } public ThreadState ThreadState => default; }
    public sealed class Timer : MarshalByRefObject, IDisposable { public Timer(TimerCallback callback) { } public void Dispose() { } }
    public abstract class WaitHandle : MarshalByRefObject, IDisposable { public void Dispose() { } }
    public class EventWaitHandle : WaitHandle { public EventWaitHandle(bool initialState, EventResetMode mode) { } }
    public class SemaphoreSlim : IDisposable { public SemaphoreSlim(int initialCount) { } public int CurrentCount => 0; public void Dispose() { } }
    public class ManualResetEventSlim : IDisposable { public bool IsSet => false; public void Dispose() { } }
    public class CountdownEvent : IDisposable { public int CurrentCount => 0; public void Dispose() { } }
    public class ReaderWriterLockSlim : IDisposable { public void Dispose() { } }
    public class SynchronizationContext { public static SynchronizationContext? Current => null; }
    public readonly struct CancellationTokenRegistration : IDisposable { public void Dispose() { } }
    public struct SpinLock { }
    public struct SpinWait { }
    public sealed class AsyncLocal<T> { public T Value { get; set; } }
    public class ThreadLocal<T> : IDisposable { public T Value { get; set; } public void Dispose() { } }
    public sealed class PeriodicTimer : IDisposable { public PeriodicTimer(TimeSpan period) { } public TimeSpan Period { get; set; } public void Dispose() { } }
    public sealed class Lock { }
    public static class Timeout { public const int Infinite = -1; }
    public static class Monitor { }
    public static class Interlocked { }
    public static class Volatile { }
    public static class ThreadPool { }
    public static class LazyInitializer { }
    public class Mutex : WaitHandle { }
    public class Semaphore : WaitHandle { }
    public class AutoResetEvent : EventWaitHandle { }
    public class ManualResetEvent : EventWaitHandle { }
    public class SynchronizationLockException : SystemException { public SynchronizationLockException() { } public SynchronizationLockException(string? message) { } public SynchronizationLockException(string? message, Exception? inner) { } }
    public class ThreadInterruptedException : SystemException { public ThreadInterruptedException() { } public ThreadInterruptedException(string? message) { } public ThreadInterruptedException(string? message, Exception? inner) { } }
    public class ThreadStateException : SystemException { public ThreadStateException() { } public ThreadStateException(string? message) { } public ThreadStateException(string? message, Exception? inner) { } }
}
namespace System.Threading.Tasks {
    public enum TaskStatus { Created, WaitingForActivation, WaitingToRun, Running, WaitingForChildrenToComplete, RanToCompletion, Canceled, Faulted }
    [Flags] public enum TaskCreationOptions { None = 0, PreferFairness = 1, LongRunning = 2, AttachedToParent = 4, DenyChildAttach = 8, RunContinuationsAsynchronously = 64 }
    [Flags] public enum TaskContinuationOptions { None = 0, OnlyOnFaulted = 327680, OnlyOnRanToCompletion = 393216, ExecuteSynchronously = 524288 }
    public class TaskCompletionSource { public TaskCompletionSource() { } public Task Task => throw null!; }
    public class TaskCompletionSource<TResult> { public TaskCompletionSource() { } public Task<TResult> Task => throw null!; }
    public class TaskFactory { }
    public class TaskFactory<TResult> { }
    public class UnobservedTaskExceptionEventArgs : EventArgs { public AggregateException Exception => throw null!; public bool Observed => false; }
    public class ParallelOptions { public int MaxDegreeOfParallelism { get; set; } public CancellationToken CancellationToken { get; set; } }
    public struct ParallelLoopResult { public bool IsCompleted => false; }
    public static class Parallel { }
    public abstract class TaskScheduler { }
    public class TaskCanceledException : OperationCanceledException { public TaskCanceledException() { } public TaskCanceledException(string? message) { } public TaskCanceledException(string? message, Exception? inner) { } }
}
namespace System.Threading.Channels {
    public static class Channel { }
    public abstract class ChannelReader<T> { public virtual int Count => 0; }
    public abstract class ChannelWriter<T> { }
    public abstract class Channel<TWrite, TRead> { public ChannelReader<TRead> Reader => throw null!; public ChannelWriter<TWrite> Writer => throw null!; }
    public abstract class Channel<T> : Channel<T, T> { }
    public sealed class BoundedChannelOptions { }
    public sealed class UnboundedChannelOptions { }
}
namespace System.Collections {
    public interface IEqualityComparer { bool Equals(object? x, object? y); int GetHashCode(object obj); }
    public interface IDictionaryEnumerator : IEnumerator { object Key { get; } object? Value { get; } }
    public interface IStructuralEquatable { }
    public interface IStructuralComparable { }
    public struct DictionaryEntry { public object Key { get; set; } public object? Value { get; set; } }
    public class ArrayList : IList, ICloneable { public ArrayList() { } public virtual int Count => 0; public virtual object? this[int index] { get => null; set { } } public virtual int Add(object? value) => 0; public virtual object Clone() => this; }
    public class Hashtable : IDictionary, ICloneable { public Hashtable() { } public virtual int Count => 0; public virtual ICollection Keys => this; public virtual ICollection Values => this; public virtual object Clone() => this; }
    public class Queue : ICollection { public virtual int Count => 0; }
    public class Stack : ICollection { public virtual int Count => 0; }
    public class SortedList : IDictionary { public virtual int Count => 0; }
    public sealed class BitArray : ICollection { public BitArray(int length) { } public int Count => 0; public int Length { get; set; } }
    public sealed class Comparer : IComparer { public static readonly Comparer Default; }
    public abstract class CollectionBase : IList { public int Count => 0; }
}
namespace System.Collections.Generic {
    public interface IReadOnlySet<T> : IReadOnlyCollection<T> { }
    public interface IAsyncEnumerator<out T> : IAsyncDisposable { T Current { get; } }
    public interface IAsyncEnumerable<out T> { IAsyncEnumerator<T> GetAsyncEnumerator(Threading.CancellationToken cancellationToken); }
    public abstract class Comparer<T> : IComparer<T>, IComparer { public static Comparer<T> Default => throw null!; }
    public class LinkedList<T> : ICollection<T>, ICollection, IReadOnlyCollection<T> { public LinkedList() { } public int Count => 0; public LinkedListNode<T>? First => null; public LinkedListNode<T>? Last => null; }
    public sealed class LinkedListNode<T> { public LinkedListNode(T value) { } public T Value { get; set; } public LinkedListNode<T>? Next => null; public LinkedListNode<T>? Previous => null; }
    public class SortedDictionary<TKey, TValue> : IDictionary<TKey, TValue>, IDictionary, IReadOnlyDictionary<TKey, TValue> { public SortedDictionary() { } public int Count => 0; public ICollection<TKey> Keys => throw null!; public ICollection<TValue> Values => throw null!; }
    public class SortedList<TKey, TValue> : IDictionary<TKey, TValue>, IDictionary, IReadOnlyDictionary<TKey, TValue> { public SortedList() { } public int Count => 0; public IList<TKey> Keys => throw null!; public IList<TValue> Values => throw null!; }
    public class SortedSet<T> : ISet<T>, ICollection, IReadOnlySet<T> { public SortedSet() { } public int Count => 0; public T? Min => default; public T? Max => default; }
    public class PriorityQueue<TElement, TPriority> { public PriorityQueue() { } public int Count => 0; }
    public class KeyNotFoundException : SystemException { public KeyNotFoundException() { } public KeyNotFoundException(string? message) { } public KeyNotFoundException(string? message, Exception? inner) { } }
}
namespace System.Collections.Concurrent {
    public interface IProducerConsumerCollection<T> : Generic.IEnumerable<T>, ICollection { }
    public class ConcurrentDictionary<TKey, TValue> : Generic.IDictionary<TKey, TValue>, IDictionary, Generic.IReadOnlyDictionary<TKey, TValue> { public ConcurrentDictionary() { } public int Count => 0; public bool IsEmpty => false; public Generic.ICollection<TKey> Keys => throw null!; public Generic.ICollection<TValue> Values => throw null!; }
    public class ConcurrentQueue<T> : IProducerConsumerCollection<T>, Generic.IReadOnlyCollection<T> { public ConcurrentQueue() { } public int Count => 0; public bool IsEmpty => false; }
    public class ConcurrentStack<T> : IProducerConsumerCollection<T>, Generic.IReadOnlyCollection<T> { public ConcurrentStack() { } public int Count => 0; public bool IsEmpty => false; }
    public class ConcurrentBag<T> : IProducerConsumerCollection<T>, Generic.IReadOnlyCollection<T> { public ConcurrentBag() { } public int Count => 0; public bool IsEmpty => false; }
    public class BlockingCollection<T> : Generic.IEnumerable<T>, ICollection, IDisposable { public BlockingCollection() { } public int Count => 0; public void Dispose() { } }
}
namespace System.Collections.ObjectModel {
    public abstract class KeyedCollection<TKey, TItem> : Collection<TItem> { protected abstract TKey GetKeyForItem(TItem item); }
    public class ReadOnlyObservableCollection<T> : ReadOnlyCollection<T>, Specialized.INotifyCollectionChanged, ComponentModel.INotifyPropertyChanged { public ReadOnlyObservableCollection(ObservableCollection<T> list) { } protected virtual event Specialized.NotifyCollectionChangedEventHandler? CollectionChanged; protected virtual event ComponentModel.PropertyChangedEventHandler? PropertyChanged; }
    public class ReadOnlyDictionary<TKey, TValue> : Generic.IReadOnlyDictionary<TKey, TValue> { public ReadOnlyDictionary(Generic.IDictionary<TKey, TValue> dictionary) { } public int Count => 0; }
}
namespace System.Collections.Specialized {
    public abstract class NameObjectCollectionBase : ICollection { public virtual int Count => 0; }
    public class NameValueCollection : NameObjectCollectionBase { public virtual string?[] AllKeys => throw null!; }
    public class StringCollection : IList { public int Count => 0; }
    public class StringDictionary : IEnumerable { public virtual int Count => 0; }
    public class OrderedDictionary : IDictionary { public int Count => 0; }
}
namespace System.Collections.Immutable {
    public interface IImmutableList<T> : Generic.IReadOnlyList<T> { }
    public readonly struct ImmutableArray<T> : Generic.IReadOnlyList<T>, Generic.IList<T> { public int Length => 0; public bool IsEmpty => false; public bool IsDefault => false; }
    public sealed class ImmutableList<T> : IImmutableList<T>, Generic.IList<T>, IList { public int Count => 0; public bool IsEmpty => false; }
    public sealed class ImmutableDictionary<TKey, TValue> : Generic.IReadOnlyDictionary<TKey, TValue> { public int Count => 0; public bool IsEmpty => false; }
    public sealed class ImmutableSortedDictionary<TKey, TValue> : Generic.IReadOnlyDictionary<TKey, TValue> { public int Count => 0; public bool IsEmpty => false; }
    public sealed class ImmutableHashSet<T> : Generic.IReadOnlySet<T> { public int Count => 0; public bool IsEmpty => false; }
    public sealed class ImmutableSortedSet<T> : Generic.IReadOnlySet<T> { public int Count => 0; public bool IsEmpty => false; }
    public sealed class ImmutableQueue<T> : Generic.IEnumerable<T> { public bool IsEmpty => false; }
    public sealed class ImmutableStack<T> : Generic.IEnumerable<T> { public bool IsEmpty => false; }
    public static class ImmutableArray { }
    public static class ImmutableList { }
    public static class ImmutableDictionary { }
    public static class ImmutableSortedDictionary { }
    public static class ImmutableHashSet { }
    public static class ImmutableSortedSet { }
    public static class ImmutableQueue { }
    public static class ImmutableStack { }
}
namespace System.ComponentModel {
    public interface IComponent : IDisposable { ISite? Site { get; set; } event EventHandler? Disposed; }
    public interface IContainer : IDisposable { }
    public interface ISite : IServiceProvider { IComponent Component { get; } IContainer? Container { get; } bool DesignMode { get; } string? Name { get; set; } }
    public class Component : MarshalByRefObject, IComponent { public virtual ISite? Site { get; set; } public IContainer? Container => null; public event EventHandler? Disposed; public void Dispose() { } protected virtual void Dispose(bool disposing) { } }
    public class Container : IContainer { public void Dispose() { } }
    public class PropertyChangingEventArgs : EventArgs { public PropertyChangingEventArgs(string? propertyName) { } public virtual string? PropertyName => null; }
    public delegate void PropertyChangingEventHandler(object? sender, PropertyChangingEventArgs e);
    public interface INotifyPropertyChanging { event PropertyChangingEventHandler? PropertyChanging; }
    public class DataErrorsChangedEventArgs : EventArgs { public DataErrorsChangedEventArgs(string? propertyName) { } public virtual string? PropertyName => null; }
    public interface INotifyDataErrorInfo { bool HasErrors { get; } event EventHandler<DataErrorsChangedEventArgs>? ErrorsChanged; Collections.IEnumerable GetErrors(string? propertyName); }
    public interface IDataErrorInfo { string Error { get; } string this[string columnName] { get; } }
    public interface IEditableObject { void BeginEdit(); void CancelEdit(); void EndEdit(); }
    public interface IChangeTracking { bool IsChanged { get; } void AcceptChanges(); }
    public interface ISupportInitialize { void BeginInit(); void EndInit(); }
    public interface IBindingList : Collections.IList { }
    public class BindingList<T> : Collections.ObjectModel.Collection<T>, IBindingList { public BindingList() { } public bool AllowNew { get; set; } public bool AllowEdit { get; set; } public bool AllowRemove { get; set; } }
    public delegate void CancelEventHandler(object? sender, CancelEventArgs e);
    public class AsyncCompletedEventArgs : EventArgs { public bool Cancelled => false; public Exception? Error => null; public object? UserState => null; }
    public class ProgressChangedEventArgs : EventArgs { public int ProgressPercentage => 0; public object? UserState => null; }
    public class DoWorkEventArgs : CancelEventArgs { public object? Argument => null; public object? Result { get; set; } }
    public class RunWorkerCompletedEventArgs : AsyncCompletedEventArgs { public object? Result => null; }
    public delegate void DoWorkEventHandler(object? sender, DoWorkEventArgs e);
    public delegate void ProgressChangedEventHandler(object? sender, ProgressChangedEventArgs e);
    public delegate void RunWorkerCompletedEventHandler(object? sender, RunWorkerCompletedEventArgs e);
    public class BackgroundWorker : Component { public bool IsBusy => false; public bool CancellationPending => false; public bool WorkerReportsProgress { get; set; } public bool WorkerSupportsCancellation { get; set; } public event DoWorkEventHandler? DoWork; public event ProgressChangedEventHandler? ProgressChanged; public event RunWorkerCompletedEventHandler? RunWorkerCompleted; }
    public enum ListSortDirection { Ascending, Descending }
    public enum EditorBrowsableState { Always, Never, Advanced }
    public enum DesignerSerializationVisibility { Hidden, Visible, Content }
    public class TypeConverter { }
    public sealed class TypeDescriptor { }
    public abstract class MemberDescriptor { public virtual string Name => ""; public virtual string DisplayName => ""; public virtual string Description => ""; public virtual string Category => ""; }
    public abstract class PropertyDescriptor : MemberDescriptor { }
    public class Win32Exception : Runtime.InteropServices.ExternalException { public Win32Exception() { } public Win32Exception(string? message) { } public Win32Exception(string? message, Exception? inner) { } }
    public class InvalidEnumArgumentException : ArgumentException { public InvalidEnumArgumentException() { } public InvalidEnumArgumentException(string? message) { } public InvalidEnumArgumentException(string? message, Exception? inner) { } }
    public sealed class TypeConverterAttribute : Attribute { }
    public sealed class EditorBrowsableAttribute : Attribute { }
    public sealed class DesignerSerializationVisibilityAttribute : Attribute { }
    public sealed class DisplayNameAttribute : Attribute { }
    public sealed class ReadOnlyAttribute : Attribute { }
    public sealed class DefaultPropertyAttribute : Attribute { }
    public sealed class ToolboxItemAttribute : Attribute { }
    public sealed class BindableAttribute : Attribute { }
    public sealed class LocalizableAttribute : Attribute { }
    public sealed class DesignerAttribute : Attribute { }
    public sealed class DesignerCategoryAttribute : Attribute { }
    public sealed class ImmutableObjectAttribute : Attribute { }
    public sealed class PasswordPropertyTextAttribute : Attribute { }
}
namespace System.ComponentModel.DataAnnotations {
    public abstract class ValidationAttribute : Attribute { public string? ErrorMessage { get; set; } }
    public class ValidationResult { public ValidationResult(string? errorMessage) { } public string? ErrorMessage { get; set; } public Collections.Generic.IEnumerable<string> MemberNames => throw null!; }
    public interface IValidatableObject { Collections.Generic.IEnumerable<ValidationResult> Validate(ValidationContext context); }
    public static class Validator { }
    public sealed class ValidationContext { }
    public class RequiredAttribute : ValidationAttribute { }
    public class StringLengthAttribute : ValidationAttribute { }
    public class RangeAttribute : ValidationAttribute { }
    public class MaxLengthAttribute : ValidationAttribute { }
    public class MinLengthAttribute : ValidationAttribute { }
    public class RegularExpressionAttribute : ValidationAttribute { }
    public class CompareAttribute : ValidationAttribute { }
    public class DataTypeAttribute : ValidationAttribute { }
    public class EmailAddressAttribute : ValidationAttribute { }
    public class PhoneAttribute : ValidationAttribute { }
    public class UrlAttribute : ValidationAttribute { }
    public class CustomValidationAttribute : ValidationAttribute { }
    public class ValidationException : Exception { public ValidationException() { } public ValidationException(string? message) { } public ValidationException(string? message, Exception? inner) { } }
    public sealed class DisplayAttribute : Attribute { }
    public sealed class DisplayFormatAttribute : Attribute { }
    public sealed class KeyAttribute : Attribute { }
    public sealed class EditableAttribute : Attribute { }
    public sealed class ScaffoldColumnAttribute : Attribute { }
    public sealed class TimestampAttribute : Attribute { }
    public sealed class ConcurrencyCheckAttribute : Attribute { }
}
namespace System.ComponentModel.DataAnnotations.Schema {
    public sealed class TableAttribute : Attribute { }
    public sealed class ColumnAttribute : Attribute { }
    public sealed class ForeignKeyAttribute : Attribute { }
    public sealed class NotMappedAttribute : Attribute { }
    public sealed class DatabaseGeneratedAttribute : Attribute { }
    public sealed class InversePropertyAttribute : Attribute { }
}
namespace System.Globalization {
    [Flags] public enum NumberStyles { None = 0, AllowLeadingWhite = 1, AllowTrailingWhite = 2, AllowLeadingSign = 4, AllowDecimalPoint = 32, AllowThousands = 64, AllowExponent = 128, AllowHexSpecifier = 512, Integer = 7, HexNumber = 515, Number = 111, Float = 167, Any = 511 }
    [Flags] public enum DateTimeStyles { None = 0, AllowLeadingWhite = 1, AllowTrailingWhite = 2, AllowInnerWhite = 4, AllowWhiteSpaces = 7, AdjustToUniversal = 16, AssumeLocal = 32, AssumeUniversal = 64, RoundtripKind = 128 }
    [Flags] public enum CompareOptions { None = 0, IgnoreCase = 1, IgnoreNonSpace = 2, IgnoreSymbols = 4, OrdinalIgnoreCase = 268435456, Ordinal = 1073741824 }
    public enum CalendarWeekRule { FirstDay, FirstFullWeek, FirstFourDayWeek }
    public enum CultureTypes { NeutralCultures = 1, SpecificCultures = 2, InstalledWin32Cultures = 4, AllCultures = 7 }
    public sealed class NumberFormatInfo : IFormatProvider { public string NumberDecimalSeparator { get; set; } public string NumberGroupSeparator { get; set; } public string CurrencySymbol { get; set; } public string PercentSymbol { get; set; } }
    public sealed class DateTimeFormatInfo : IFormatProvider { public string ShortDatePattern { get; set; } public string LongDatePattern { get; set; } public string ShortTimePattern { get; set; } public string LongTimePattern { get; set; } public DayOfWeek FirstDayOfWeek { get; set; } public string[] DayNames { get; set; } public string[] MonthNames { get; set; } }
    public class RegionInfo { public RegionInfo(string name) { } public static RegionInfo CurrentRegion => throw null!; public virtual string Name => ""; public virtual string DisplayName => ""; public virtual string EnglishName => ""; public virtual string CurrencySymbol => ""; public virtual string ISOCurrencySymbol => ""; public virtual string TwoLetterISORegionName => ""; }
    public abstract class Calendar { }
    public class GregorianCalendar : Calendar { }
    public class TextInfo { }
    public class CompareInfo { }
    public class StringInfo { public StringInfo(string value) { } public int LengthInTextElements => 0; }
    public static class ISOWeek { }
    public static class CharUnicodeInfo { }
    public class CultureNotFoundException : ArgumentException { public CultureNotFoundException() { } public CultureNotFoundException(string? message) { } public CultureNotFoundException(string? message, Exception? inner) { } }
}
namespace System.Reflection {
    [Flags] public enum BindingFlags { Default = 0, IgnoreCase = 1, DeclaredOnly = 2, Instance = 4, Static = 8, Public = 16, NonPublic = 32, FlattenHierarchy = 64, InvokeMethod = 256 }
    public abstract class MemberInfo { public abstract string Name { get; } public abstract Type? DeclaringType { get; } }
    public abstract class Assembly { public virtual string? FullName => null; public virtual string Location => ""; public virtual AssemblyName GetName() => throw null!; }
    public sealed class AssemblyName { public string? Name { get; set; } public string FullName => ""; public Version? Version { get; set; } }
    public class ParameterInfo { public virtual string? Name => null; public virtual Type ParameterType => throw null!; }
    public abstract class MethodBase : MemberInfo { }
    public abstract class PropertyInfo : MemberInfo { public abstract Type PropertyType { get; } public abstract bool CanRead { get; } public abstract bool CanWrite { get; } }
    public abstract class FieldInfo : MemberInfo { public abstract Type FieldType { get; } }
    public abstract class Module { }
    public static class CustomAttributeExtensions { }
    public class EventInfo : MemberInfo { }
    public class MethodInfo : MethodBase { }
    public class ConstructorInfo : MethodBase { }
    public class TargetInvocationException : ApplicationException { public TargetInvocationException() { } public TargetInvocationException(string? message) { } public TargetInvocationException(string? message, Exception? inner) { } }
    public class TargetException : ApplicationException { public TargetException() { } public TargetException(string? message) { } public TargetException(string? message, Exception? inner) { } }
    public sealed class AssemblyTitleAttribute : Attribute { }
    public sealed class AssemblyDescriptionAttribute : Attribute { }
    public sealed class AssemblyCompanyAttribute : Attribute { }
    public sealed class AssemblyProductAttribute : Attribute { }
    public sealed class AssemblyCopyrightAttribute : Attribute { }
    public sealed class AssemblyVersionAttribute : Attribute { }
    public sealed class AssemblyFileVersionAttribute : Attribute { }
    public sealed class AssemblyInformationalVersionAttribute : Attribute { }
    public sealed class AssemblyMetadataAttribute : Attribute { }
    public sealed class AssemblyConfigurationAttribute : Attribute { }
    public sealed class AssemblyTrademarkAttribute : Attribute { }
    public sealed class AssemblyCultureAttribute : Attribute { }
    public sealed class DefaultMemberAttribute : Attribute { }
    public sealed class ObfuscationAttribute : Attribute { }
}
namespace System.Resources {
    public class ResourceManager { public ResourceManager(string baseName, Reflection.Assembly assembly) { } public virtual string BaseName => ""; public virtual string? GetString(string name) => null; public virtual string? GetString(string name, Globalization.CultureInfo? culture) => null; public virtual object? GetObject(string name) => null; }
    public sealed class NeutralResourcesLanguageAttribute : Attribute { }
}
namespace System.Runtime.CompilerServices {
    public interface INotifyCompletion { void OnCompleted(Action continuation); }
    public interface ICriticalNotifyCompletion : INotifyCompletion { void UnsafeOnCompleted(Action continuation); }
    public interface ITuple { int Length { get; } object? this[int index] { get; } }
    public interface IAsyncStateMachine { }
    public readonly struct TaskAwaiter : ICriticalNotifyCompletion { public bool IsCompleted => false; }
    public readonly struct TaskAwaiter<TResult> : ICriticalNotifyCompletion { public bool IsCompleted => false; }
    [Flags] public enum MethodImplOptions { NoInlining = 8, Synchronized = 32, NoOptimization = 64, AggressiveInlining = 256, AggressiveOptimization = 512 }
    public ref struct DefaultInterpolatedStringHandler { }
    public readonly struct ConfiguredTaskAwaitable { }
    public static class RuntimeHelpers { }
    public static class Unsafe { }
    public static class IsExternalInit { }
    public sealed class CallerFilePathAttribute : Attribute { }
    public sealed class CallerLineNumberAttribute : Attribute { }
    public sealed class CallerArgumentExpressionAttribute : Attribute { }
    public sealed class ExtensionAttribute : Attribute { }
    public sealed class MethodImplAttribute : Attribute { }
    public sealed class RequiredMemberAttribute : Attribute { }
    public sealed class CompilerFeatureRequiredAttribute : Attribute { }
    public sealed class AsyncMethodBuilderAttribute : Attribute { }
    public sealed class InterpolatedStringHandlerAttribute : Attribute { }
    public sealed class InterpolatedStringHandlerArgumentAttribute : Attribute { }
    public sealed class SkipLocalsInitAttribute : Attribute { }
    public sealed class TypeForwardedToAttribute : Attribute { }
    public sealed class OverloadResolutionPriorityAttribute : Attribute { }
    public sealed class IndexerNameAttribute : Attribute { }
    public sealed class EnumeratorCancellationAttribute : Attribute { }
    public sealed class InlineArrayAttribute : Attribute { }
    public sealed class CollectionBuilderAttribute : Attribute { }
}
namespace System.Runtime.InteropServices {
    public enum LayoutKind { Sequential = 0, Explicit = 2, Auto = 3 }
    public enum CharSet { None = 1, Ansi = 2, Unicode = 3, Auto = 4 }
    public enum CallingConvention { Winapi = 1, Cdecl = 2, StdCall = 3, ThisCall = 4, FastCall = 5 }
    public enum UnmanagedType { Bool = 2, I1 = 3, U1 = 4, I2 = 5, U2 = 6, I4 = 7, U4 = 8, I8 = 9, U8 = 10, R4 = 11, R8 = 12, LPStr = 20, LPWStr = 21, ByValTStr = 23, Interface = 28, ByValArray = 30, LPArray = 42, LPStruct = 43, LPUTF8Str = 48 }
    public enum GCHandleType { Weak, WeakTrackResurrection, Normal, Pinned }
    public enum Architecture { X86, X64, Arm, Arm64 }
    public struct GCHandle { public bool IsAllocated => false; public object? Target { get; set; } }
    public readonly struct OSPlatform { public static OSPlatform Windows => default; public static OSPlatform Linux => default; public static OSPlatform OSX => default; }
    public abstract class SafeHandle : IDisposable { public bool IsClosed => false; public abstract bool IsInvalid { get; } public void Dispose() { } }
    public static class RuntimeInformation { public static string FrameworkDescription => ""; public static string OSDescription => ""; public static Architecture OSArchitecture => default; public static Architecture ProcessArchitecture => default; }
    public static class Marshal { }
    public static class MemoryMarshal { }
    public static class CollectionsMarshal { }
    public static class NativeLibrary { }
    public class ExternalException : SystemException { public ExternalException() { } public ExternalException(string? message) { } public ExternalException(string? message, Exception? inner) { } }
    public class COMException : ExternalException { public COMException() { } public COMException(string? message) { } public COMException(string? message, Exception? inner) { } }
    public class SEHException : ExternalException { public SEHException() { } public SEHException(string? message) { } public SEHException(string? message, Exception? inner) { } }
    public sealed class DllImportAttribute : Attribute { }
    public sealed class LibraryImportAttribute : Attribute { }
    public sealed class StructLayoutAttribute : Attribute { }
    public sealed class FieldOffsetAttribute : Attribute { }
    public sealed class MarshalAsAttribute : Attribute { }
    public sealed class GuidAttribute : Attribute { }
    public sealed class ComVisibleAttribute : Attribute { }
    public sealed class ComImportAttribute : Attribute { }
    public sealed class InAttribute : Attribute { }
    public sealed class OutAttribute : Attribute { }
    public sealed class OptionalAttribute : Attribute { }
    public sealed class InterfaceTypeAttribute : Attribute { }
    public sealed class CoClassAttribute : Attribute { }
    public sealed class DispIdAttribute : Attribute { }
    public sealed class UnmanagedFunctionPointerAttribute : Attribute { }
    public sealed class UnmanagedCallersOnlyAttribute : Attribute { }
    public sealed class PreserveSigAttribute : Attribute { }
}
namespace System.Runtime.Serialization {
    public interface ISerializable { }
    public readonly struct StreamingContext { }
    public sealed class SerializationInfo { }
    public sealed class DataContractSerializer { public DataContractSerializer(Type type) { } }
    public class SerializationException : SystemException { public SerializationException() { } public SerializationException(string? message) { } public SerializationException(string? message, Exception? inner) { } }
    public sealed class DataContractAttribute : Attribute { }
    public sealed class DataMemberAttribute : Attribute { }
    public sealed class EnumMemberAttribute : Attribute { }
    public sealed class IgnoreDataMemberAttribute : Attribute { }
    public sealed class KnownTypeAttribute : Attribute { }
    public sealed class OnDeserializedAttribute : Attribute { }
    public sealed class OnDeserializingAttribute : Attribute { }
    public sealed class OnSerializedAttribute : Attribute { }
    public sealed class OnSerializingAttribute : Attribute { }
    public sealed class CollectionDataContractAttribute : Attribute { }
}
namespace System.Runtime.Versioning {
    public sealed class SupportedOSPlatformAttribute : Attribute { }
    public sealed class UnsupportedOSPlatformAttribute : Attribute { }
    public sealed class TargetFrameworkAttribute : Attribute { }
    public sealed class RequiresPreviewFeaturesAttribute : Attribute { }
}
namespace System.Runtime.ExceptionServices {
    public sealed class ExceptionDispatchInfo { public Exception SourceException => throw null!; }
}
namespace System.Security {
    public sealed class SecureString : IDisposable { public int Length => 0; public void Dispose() { } }
    public class SecurityException : SystemException { public SecurityException() { } public SecurityException(string? message) { } public SecurityException(string? message, Exception? inner) { } }
}
namespace System.Security.Cryptography {
    public abstract class HashAlgorithm : IDisposable { public virtual byte[]? Hash => null; public virtual int HashSize => 0; public void Dispose() { } }
    public interface ICryptoTransform : IDisposable { }
    public enum CryptoStreamMode { Read, Write }
    public class CryptoStream : IO.Stream { }
    public abstract class SymmetricAlgorithm : IDisposable { public virtual int KeySize { get; set; } public virtual byte[] Key { get; set; } public virtual byte[] IV { get; set; } public void Dispose() { } }
    public abstract class AsymmetricAlgorithm : IDisposable { public virtual int KeySize { get; set; } public void Dispose() { } }
    public readonly struct HashAlgorithmName { public string? Name => null; }
    public class MD5 : HashAlgorithm { }
    public class SHA1 : HashAlgorithm { }
    public class SHA256 : HashAlgorithm { }
    public class SHA384 : HashAlgorithm { }
    public class SHA512 : HashAlgorithm { }
    public class HMAC : HashAlgorithm { }
    public class HMACSHA1 : HMAC { }
    public class HMACSHA256 : HMAC { }
    public class HMACSHA512 : HMAC { }
    public class Aes : SymmetricAlgorithm { }
    public class TripleDES : SymmetricAlgorithm { }
    public class RSA : AsymmetricAlgorithm { }
    public class ECDsa : AsymmetricAlgorithm { }
    public abstract class RandomNumberGenerator { }
    public abstract class DeriveBytes { }
    public class Rfc2898DeriveBytes : DeriveBytes { }
    public class CryptographicException : SystemException { public CryptographicException() { } public CryptographicException(string? message) { } public CryptographicException(string? message, Exception? inner) { } }
}
namespace System.Security.Principal {
    public interface IIdentity { string? AuthenticationType { get; } bool IsAuthenticated { get; } string? Name { get; } }
    public interface IPrincipal { IIdentity? Identity { get; } bool IsInRole(string role); }
}
namespace System.Security.Claims {
    public class Claim { public Claim(string type, string value) { } public string Type => ""; public string Value => ""; }
    public class ClaimsIdentity : Principal.IIdentity { public virtual string? Name => null; public virtual bool IsAuthenticated => false; }
    public class ClaimsPrincipal : Principal.IPrincipal { public virtual Principal.IIdentity? Identity => null; }
}
namespace System.Numerics {
    public struct Vector2 { public float X; public float Y; public Vector2(float x, float y) { } }
    public struct Vector3 { public float X; public float Y; public float Z; public Vector3(float x, float y, float z) { } }
    public struct Vector4 { public float X; public float Y; public float Z; public float W; }
    public struct Quaternion { public float X; public float Y; public float Z; public float W; }
    public struct Plane { public Vector3 Normal; public float D; }
    public struct Matrix3x2 { }
    public struct Matrix4x4 { }
    public readonly struct BigInteger : IComparable, IFormattable { public bool IsZero => false; public int Sign => 0; }
    public readonly struct Complex : IFormattable { public double Real => 0; public double Imaginary => 0; public double Magnitude => 0; public double Phase => 0; }
    public interface INumber<TSelf> { }
    public interface INumberBase<TSelf> { }
}
namespace System.Drawing {
    public struct Point { public Point(int x, int y) { } public int X { get; set; } public int Y { get; set; } }
    public struct PointF { public PointF(float x, float y) { } public float X { get; set; } public float Y { get; set; } }
    public struct Size { public Size(int width, int height) { } public int Width { get; set; } public int Height { get; set; } }
    public struct SizeF { public SizeF(float width, float height) { } public float Width { get; set; } public float Height { get; set; } }
    public struct Rectangle { public Rectangle(int x, int y, int width, int height) { } public int X { get; set; } public int Y { get; set; } public int Width { get; set; } public int Height { get; set; } }
    public struct RectangleF { public float X { get; set; } public float Y { get; set; } public float Width { get; set; } public float Height { get; set; } }
    public readonly struct Color { public byte A => 0; public byte R => 0; public byte G => 0; public byte B => 0; public string Name => ""; }
}
namespace System.Timers {
    public class ElapsedEventArgs : EventArgs { public DateTime SignalTime => default; }
    public delegate void ElapsedEventHandler(object? sender, ElapsedEventArgs e);
    public class Timer : ComponentModel.Component { public Timer() { } public Timer(double interval) { } public double Interval { get; set; } public bool Enabled { get; set; } public bool AutoReset { get; set; } public event ElapsedEventHandler? Elapsed; }
}
namespace System.Buffers {
    public interface IBufferWriter<T> { }
    public abstract class ArrayPool<T> { public static ArrayPool<T> Shared => throw null!; }
    public interface IMemoryOwner<T> : IDisposable { Memory<T> Memory { get; } }
}
namespace System.Data {
    public enum ConnectionState { Closed = 0, Open = 1, Connecting = 2, Executing = 4, Fetching = 8, Broken = 16 }
    public enum CommandType { Text = 1, StoredProcedure = 4, TableDirect = 512 }
    public interface IDbConnection : IDisposable { string ConnectionString { get; set; } string Database { get; } ConnectionState State { get; } }
    public interface IDbCommand : IDisposable { }
    public interface IDataRecord { int FieldCount { get; } }
    public interface IDataReader : IDataRecord, IDisposable { }
    public interface IDbTransaction : IDisposable { }
    public class DataSet { public string DataSetName { get; set; } }
    public class DataTable { public DataTable() { } public string TableName { get; set; } public DataRowCollection Rows => throw null!; public DataColumnCollection Columns => throw null!; public DataView DefaultView => throw null!; }
    public class DataRow { public object[] ItemArray { get; set; } public DataTable Table => throw null!; }
    public class DataColumn { public string ColumnName { get; set; } public Type DataType { get; set; } }
    public class DataView : Collections.IList { public int Count => 0; public string? Sort { get; set; } public string? RowFilter { get; set; } }
    public class DataRowView { public DataRow Row => throw null!; }
    public sealed class DataRowCollection : Collections.ICollection { public int Count => 0; }
    public sealed class DataColumnCollection : Collections.ICollection { public int Count => 0; }
    public class DataException : SystemException { public DataException() { } public DataException(string? message) { } public DataException(string? message, Exception? inner) { } }
}
namespace System.Data.Common {
    public abstract class DbConnection { }
    public abstract class DbCommand { }
    public abstract class DbDataReader { }
    public abstract class DbParameter { }
    public abstract class DbTransaction { }
    public abstract class DbProviderFactory { }
    public class DbException : Runtime.InteropServices.ExternalException { public DbException() { } public DbException(string? message) { } public DbException(string? message, Exception? inner) { } }
}
namespace System.Windows.Input {
    public interface ICommand { event EventHandler? CanExecuteChanged; bool CanExecute(object? parameter); void Execute(object? parameter); }
}
namespace System.Xml {
    public abstract class XmlNode : ICloneable, Collections.IEnumerable { public abstract string Name { get; } public virtual string? Value { get; set; } public virtual string InnerText { get; set; } public virtual string InnerXml { get; set; } public virtual string OuterXml => ""; public virtual XmlNode? ParentNode => null; public virtual XmlNodeList ChildNodes => throw null!; public virtual object Clone() => this; }
    public abstract class XmlNodeList : Collections.IEnumerable { public abstract int Count { get; } }
    public abstract class XmlReader : IDisposable { public void Dispose() { } }
    public abstract class XmlWriter : IDisposable { public void Dispose() { } }
    public class XmlDocument : XmlNode { }
    public class XmlElement : XmlNode { }
    public class XmlAttribute : XmlNode { }
    public sealed class XmlReaderSettings { }
    public sealed class XmlWriterSettings { }
    public class XmlNamespaceManager { }
    public class XmlException : SystemException { public XmlException() { } public XmlException(string? message) { } public XmlException(string? message, Exception? inner) { } }
}
namespace System.Xml.Linq {
    public abstract class XObject { public string BaseUri => ""; public XElement? Parent => null; }
    public abstract class XNode : XObject { }
    public abstract class XContainer : XNode { }
    public class XElement : XContainer { public XElement(XName name) { } public XName Name { get; set; } public string Value { get; set; } public bool HasElements => false; public bool HasAttributes => false; public bool IsEmpty => false; }
    public class XDocument : XContainer { public XDocument() { } public XElement? Root => null; }
    public class XAttribute : XObject { public XAttribute(XName name, object value) { } public XName Name => throw null!; public string Value { get; set; } }
    public sealed class XName { public string LocalName => ""; public string NamespaceName => ""; public static implicit operator XName(string name) => throw null!; }
    public sealed class XNamespace { public string NamespaceName => ""; }
    public class XDeclaration { }
    public class XText : XNode { }
    public class XComment : XNode { }
}
namespace System.Xml.Serialization {
    public class XmlSerializer { public XmlSerializer(Type type) { } }
    public interface IXmlSerializable { }
    public sealed class XmlElementAttribute : Attribute { }
    public sealed class XmlAttributeAttribute : Attribute { }
    public sealed class XmlIgnoreAttribute : Attribute { }
    public sealed class XmlRootAttribute : Attribute { }
    public sealed class XmlArrayAttribute : Attribute { }
    public sealed class XmlArrayItemAttribute : Attribute { }
    public sealed class XmlTypeAttribute : Attribute { }
    public sealed class XmlIncludeAttribute : Attribute { }
    public sealed class XmlTextAttribute : Attribute { }
    public sealed class XmlEnumAttribute : Attribute { }
    public sealed class XmlNamespaceDeclarationsAttribute : Attribute { }
}
