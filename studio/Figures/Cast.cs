using System.Text.Json;

namespace Nightlore.Studio;

/// <summary>Everybody there is, by house, as the files under <c>content/cast</c> describe them.</summary>
public sealed class Cast
{
    private static readonly JsonSerializerOptions format = new(JsonSerializerDefaults.Web) { UnmappedMemberHandling = System.Text.Json.Serialization.JsonUnmappedMemberHandling.Disallow };

    private Cast(House[] houses) => Houses = houses;

    public House[] Houses { get; }

    public IEnumerable<(Character Who, House House)> People => from house in Houses from who in house.People select (who, house);

    public static Cast Load(string folder) => new([.. Directory.GetFiles(folder, "*.json").Order(StringComparer.Ordinal).Select(Read)]);

    private static House Read(string file)
    {
        try
        {
            return JsonSerializer.Deserialize<House>(File.ReadAllText(file), format) ?? throw new JsonException("The file is empty.");
        }
        catch (JsonException e)
        {
            throw new InvalidDataException($"{file}: {e.Message}", e);
        }
    }

    public (Character Who, House House) Find(string name) =>
        People.FirstOrDefault(p => p.Who.Key == name || p.Who.Name == name || p.Who.Short == name) is { Who: not null } found
            ? found : throw new ArgumentException($"Nobody in the cast is called \"{name}\".");
}
