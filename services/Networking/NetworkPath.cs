using Nightlore.Engine;

namespace Nightlore;

public enum NetworkPathType
{
    Game = 0,
    Cache = 1,
}

/// <summary>Where the world is reached. Every address ends in "/".</summary>
public static class NetworkPath
{
    private const string ContentVersion = "Prd6/";

    public static string Game => World.Address + "game/";

    /// <summary>Requests whose answers the server keeps ready.</summary>
    public static string Cache => Game;

    /// <summary>Files of the content version that this game understands.</summary>
    public static string Content => RootContent + ContentVersion;

    /// <summary>Files that all versions share.</summary>
    public static string RootContent => World.Address + "content/";

    /// <summary>Below it lie the live caches and topics.</summary>
    public static string Live => World.Address;

    private static WorldAddress World => Host.Current.Part<WorldAddress>();
}

/// <summary>The world that this game plays in: its own one, unless another one is set before the start.</summary>
public sealed class WorldAddress
{
    private Lazy<string> address = new("http://127.0.0.1:5080/");

    public string Address
    {
        get => address.Value;
        set => address = new(Complete(value));
    }

    /// <summary>The id of the world that answers there. Null until it has answered, and if it tells none.</summary>
    public string? WorldId { get; set; }

    /// <summary>Lets this game make an account in a world of its own.</summary>
    public string? Invitation { get; set; }

    /// <summary>Where in the world a new player begins.</summary>
    public string Region { get; set; } = ServerRegion.OfThisDevice();

    /// <summary>Gets the address only when it is first needed: for a world that opens only when the player wants to go there.</summary>
    public void AskLater(Func<string> open) => address = new(() => Complete(open()));

    private static string Complete(string value) => value.EndsWith('/') ? value : value + "/";
}
