namespace Nightlore.Studio;

/// <summary>Everybody there is, by house, as the files under <c>content/cast</c> describe them.</summary>
public sealed class Cast
{
    private Cast(House[] houses) => Houses = houses;

    public House[] Houses { get; }

    public IEnumerable<(Character Who, House House)> People => from house in Houses from who in house.People select (who, house);

    public static Cast Load(string folder) => new([.. Directory.GetFiles(folder, "*.json").Order(StringComparer.Ordinal).Select(Description.Read<House>)]);

    public (Character Who, House House) Find(string name) =>
        People.FirstOrDefault(p => p.Who.Key == name || p.Who.Name == name || p.Who.Short == name) is { Who: not null } found
            ? found : throw new ArgumentException($"Nobody in the cast is called \"{name}\".");
}
