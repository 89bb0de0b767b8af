using System.Text.Json;
using System.Text.Json.Serialization;

namespace Brindle;

/// <summary>Converts objects to JSON and back, with every member written and enumerations by name.</summary>
public static class CustomJSON
{
    private static readonly JsonSerializerOptions options = new() { Converters = { new JsonStringEnumConverter() } };

    public static string Serialize(object? value) => JsonSerializer.Serialize(value, value?.GetType() ?? typeof(object), options);

    public static T? Deserialize<T>(string text) => JsonSerializer.Deserialize<T>(text, options);
}
