using System.Buffers;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Duskmere;

/// <summary>The one JSON form that client, server, caches and files on the device share.</summary>
public static partial class CommonUtils
{
    private const int StreamChunk = 16384;
    private const int MostSpareText = 1 << 20;

    /// <summary>Thousands of texts a second are needed only until they are compressed.</summary>
    [ThreadStatic]
    private static ArrayBufferWriter<byte>? spareText;

    private static readonly DefaultJsonTypeInfoResolver everyType = new();
    private static readonly LearntRecords learnt = new();
    private static readonly JsonSerializerOptions options = CreateOptions();
    private static readonly JsonSerializerOptions optionsPretty = CreateOptions(pretty: true);
    private static readonly JsonSerializerOptions optionsIncludeFields = CreateOptions(includeFields: true);

    /// <summary>Records of another room whose form was found out when it was built. Whatever is read before is slow once, and the same.</summary>
    public static void Learn(IJsonTypeInfoResolver records) => learnt.Add(records);

    /// <summary>Writes the object as what it is, not as what the caller's variable is declared to be.</summary>
    public static string Serialize(object o, bool pretty = false, bool includeFields = false) =>
        Serialize(o, includeFields ? optionsIncludeFields : pretty ? optionsPretty : options);

    public static string Serialize(object o, JsonSerializerOptions customOptions) =>
        JsonSerializer.Serialize(o, o.GetType(), customOptions);

    public static T? Deserialize<T>(string json) => Deserialize<T>(json, options);

    /// <summary>Of UTF-8.</summary>
    public static T? Deserialize<T>(ReadOnlySpan<byte> json) => JsonSerializer.Deserialize<T>(json, options);

    public static T? Deserialize<T>(string json, JsonSerializerOptions customOptions) =>
        JsonSerializer.Deserialize<T>(json, customOptions);

    /// <summary>With copies of all that it holds.</summary>
    public static T Copy<T>(T original) where T : class => Deserialize<T>(Serialize(original))!;

    /// <summary>As UTF-8.</summary>
    public static void Serialize(object o, IBufferWriter<byte> to)
    {
        using var writer = new Utf8JsonWriter(to, new() { Encoder = options.Encoder, SkipValidation = true });
        JsonSerializer.Serialize(writer, o, o.GetType(), options);
    }

    public static byte[] SerializeBinary(object o) => SerializeBinary(o, ..);

    /// <param name="part">Of the text. Several that are compressed one by one and sent one after the other are one text, too.</param>
    public static byte[] SerializeBinary(object o, Range part)
    {
        var text = spareText ?? new();
        spareText = null;
        Serialize(o, text);
        var packed = TextCompression.CompressText(text.WrittenSpan[part]);
        if (text.Capacity <= MostSpareText)
        {
            text.ResetWrittenCount();
            spareText = text;
        }
        return packed;
    }

    public static T? DeserializeBinary<T>(byte[] bytes) => DeserializeBinary<T>(bytes, options);

    public static T? DeserializeBinary<T>(byte[] bytes, JsonSerializerOptions customOptions) =>
        Deserialize<T>(TextCompression.UncompressBytes(bytes), customOptions);

    /// <summary>For files on the device, where a value that happens to be the default must still be found again.</summary>
    public static JsonSerializerOptions CreateOption_DontIgnoreDefaultProperties() => CreateOptions(keepDefaults: true);

    public static byte[] ReadStream(Stream stream)
    {
        using var memory = new MemoryStream();
        stream.CopyTo(memory, StreamChunk);
        return memory.ToArray();
    }

    public static byte[] BytesFromBase64String(string text) => Convert.FromBase64String(text);

    private static JsonSerializerOptions CreateOptions(bool pretty = false, bool includeFields = false, bool keepDefaults = false) => new()
    {
        TypeInfoResolver = includeFields ? everyType : JsonTypeInfoResolver.Combine(StartRecords.Default, learnt, everyType),
        WriteIndented = pretty,
        IncludeFields = includeFields,
        DefaultIgnoreCondition = keepDefaults ? JsonIgnoreCondition.Never : JsonIgnoreCondition.WhenWritingDefault,
        // Nothing here ends up in a web page, and names in Japanese are three times shorter unescaped.
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        Converters = { new JsonStringEnumConverter(), new PlainValueConverter() },
    };

    private sealed class LearntRecords : IJsonTypeInfoResolver
    {
        private volatile IJsonTypeInfoResolver[] all = [];

        public void Add(IJsonTypeInfoResolver records)
        {
            lock (this)
            {
                if (!all.Contains(records))
                    all = [.. all, records];
            }
        }

        public JsonTypeInfo? GetTypeInfo(Type type, JsonSerializerOptions options)
        {
            foreach (var records in all)
            {
                if (records.GetTypeInfo(type, options) is { } known)
                    return known;
            }
            return null;
        }
    }
}
