namespace Nightlore;

/// <summary>What the player asked about on the way to where it can be had. The screen that they come to takes it from here, and shows it.</summary>
[GameService]
public sealed class SoughtThing
{
    private string? name;

    public void LookFor(PackageItemData? thing) => name = thing is null ? null : ItemPlaces.NameOf(thing);

    public string? Take()
    {
        var sought = name;
        name = null;
        return sought;
    }
}
