using System.Text.Json;
using System.Text.Json.Serialization;
using Duskmere;

namespace Nightlore;

public sealed class LocalSaveTeamManagement
{
    /// <summary>Leaves line-ups as the player made them.</summary>
    public bool DisableAutoFill { get; set; } = true;
}

public sealed class LocalSaveBag
{
    public bool DisableAutoSell { get; set; }
}

/// <summary>The places that the player and the guild had when they were last looked at. The first place is 1.</summary>
public sealed class LocalRankings
{
    [JsonConverter(typeof(KnownRankings<UserLeaderboard>))]
    public Dictionary<UserLeaderboard, int> User { get; set; } = [];

    [JsonConverter(typeof(KnownRankings<GuildLeaderboard>))]
    public Dictionary<GuildLeaderboard, int> Guild { get; set; } = [];
}

/// <summary>Leaves out the rankings of other versions of the game: one unknown name would make the whole save unreadable.</summary>
internal sealed class KnownRankings<T> : JsonConverter<Dictionary<T, int>>
    where T : struct, Enum
{
    public override Dictionary<T, int> Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options)
    {
        var places = new Dictionary<T, int>();
        foreach (var (name, place) in JsonSerializer.Deserialize<Dictionary<string, int>>(ref reader, options) ?? [])
        {
            if (Enum.TryParse<T>(name, out var board))
                places[board] = place;
        }
        return places;
    }

    public override void Write(Utf8JsonWriter writer, Dictionary<T, int> value, JsonSerializerOptions options) =>
        JsonSerializer.Serialize(writer, value.ToDictionary(static x => x.Key.ToString(), static x => x.Value), options);
}

/// <summary>When characters last spoke on the home screen, by occasion, in Unix seconds.</summary>
public sealed class HomeData
{
    public long? SetUtx { get; set; }
    public long? InboxUtx { get; set; }
    public long? FirstTodayUtx { get; set; }
    public long? First2DaysUtx { get; set; }
    public Dictionary<string, long>? OncePerDay { get; set; }
}
