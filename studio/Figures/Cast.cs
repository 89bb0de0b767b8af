using System.Text.Json;

namespace Nightlore.Studio;

/// <summary>All characters by house, as described in the files under <c>content/cast</c>.</summary>
public sealed class Cast
{
    private Cast(House[] houses) => Houses = houses;

    public House[] Houses { get; }

    public IEnumerable<(Character Who, House House)> People => from house in Houses from who in house.People select (who, house);

    public static Cast Load(string folder) => new([.. Directory.GetFiles(folder, "*.json").Order(StringComparer.Ordinal).Select(Description.Read<House>)]);

    /// <summary>Everything that a character's pictures depend on, including the colours and the uniform of the house.</summary>
    public static string RecipeOf(Character who, House house) => JsonSerializer.Serialize(who) + JsonSerializer.Serialize(house with { People = [] });

    public string RecipeOf(string name)
    {
        var (who, house) = Find(name);
        return RecipeOf(who, house);
    }

    public (Character Who, House House) Find(string name) =>
        People.FirstOrDefault(p => p.Who.Key == name || p.Who.Name == name || p.Who.Short == name) is { Who: not null } found
            ? found : throw new ArgumentException($"Nobody in the cast is called \"{name}\".");
}
