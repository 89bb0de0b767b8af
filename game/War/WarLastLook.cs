using System.Numerics;
using System.Text.Json;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The point of the map at which the player looked last. It is kept for one day of the war.</summary>
public sealed record WarLastLook(float X, float Y, int Wday, int Idx, int DayOfYear, string Instance)
{
    public const string Preference = "WarLastMapCameraPosition";

    private static readonly JsonSerializerOptions format = new(JsonSerializerDefaults.Web) { RespectRequiredConstructorParameters = true };

    public Vector2 Place => new(X, Y);

    /// <summary>Null for a record that is missing or unreadable.</summary>
    public static WarLastLook? Read(Preferences preferences)
    {
        try
        {
            return preferences.HasKey(Preference) ? JsonSerializer.Deserialize<WarLastLook>(preferences.GetString(Preference), format) : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    public void Write(Preferences preferences) => preferences.SetString(Preference, JsonSerializer.Serialize(this, format));
}
