using System.Numerics;
using System.Text.Json;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Where the player last looked on a war's map. It holds for one day: then other castles matter.</summary>
public sealed record WarLastLook(float X, float Y, int Wday, int Idx, int DayOfYear, string Instance)
{
    public const string Preference = "WarLastMapCameraPosition";

    private static readonly JsonSerializerOptions format = new(JsonSerializerDefaults.Web) { RespectRequiredConstructorParameters = true };

    public Vector2 Place => new(X, Y);

    /// <summary>What can't be read is as good as nothing.</summary>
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
