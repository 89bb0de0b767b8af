namespace Nightlore.Studio;

/// <summary>Makes the pictures of the island, its buildings, and the other things on it.</summary>
public sealed class IslandMaker : IMaker
{
    public IEnumerable<Work> Works(string content)
    {
        var plan = Path.Combine(content, "places", "IslandWays.json");
        yield return new Work("IslandGround.png", File.ReadAllText(plan), file => Island.Save(file, plan));
        yield return new Work("IslandSea.png", "", Island.SaveSea);
        foreach (var (name, draw) in Craft.Buildings)
            yield return new Work($"Island{name}.png", name, file => IslandThings.SaveBuilding(file, name, draw));
        foreach (var thing in IslandThings.All)
            yield return new Work($"Island{thing.Name}.png", thing.Name, file => thing.Save(file)) { Parts = thing.Parts };
        yield return new Work("WalkerBalloonCat.png", "", file => BalloonCat.Make().Save(file, .5f));
    }
}
