using Duskmere;

namespace Nightlore.Server;

/// <summary>What the server keeps about a house beside its public page.</summary>
public sealed class HouseBook
{
    /// <summary>Time of each application, by user id.</summary>
    public Dictionary<string, long> Applicants { get; set; } = [];

    /// <summary>Neighbours whom a member has turned away. They knock again only if nobody else does.</summary>
    public HashSet<string> TurnedAway { get; set; } = [];

    /// <summary>False in older worlds, where no neighbour came any more to a house that had once been large enough.</summary>
    public bool IsSoughtAgain { get; set; }

    /// <summary>Fish in the tank, the latest last; those eaten by cats are gone.</summary>
    public List<GuildFishClient> Fish { get; set; } = [];

    public List<GuildCatClient> Cats { get; set; } = [];

    /// <summary>Day on which <see cref="FishCaught"/> were caught, counted by the shard.</summary>
    public long FishDay { get; set; }
    public int FishCaught { get; set; }
    public long GiftDay { get; set; }

    /// <summary>Id of the chat message that offers today's gift.</summary>
    public string? GiftMessage { get; set; }

    /// <summary>Who has taken today's gift.</summary>
    public HashSet<string> GiftTaken { get; set; } = [];

    public static HouseBook Of(string house, World world) => world.Get<HouseBook>(house);

    public void Save(string house, World world) => world.Store(house, this);

    public int CaughtOn(long day) => FishDay == day ? FishCaught : 0;

    public void Catch(string fish, long day, long now, HouseRules rules)
    {
        (FishCaught, FishDay) = (CaughtOn(day) + 1, day);
        Fish.Add(new() { Name = fish, CatchUTX = now });
        if (Fish.Count > rules.MostFish)
            Fish.RemoveAt(0);
    }
}

/// <summary>A player's history with the cats, and their unclaimed gifts.</summary>
public sealed class CatDiary
{
    /// <summary>When the bounty was claimed, by cat.</summary>
    public Dictionary<string, long> Bounties { get; set; } = [];
    public Dictionary<string, CatMilestoneClient> Visits { get; set; } = [];

    /// <summary>Number of visits that have been rewarded, by cat.</summary>
    public Dictionary<string, int> Claimed { get; set; } = [];
    public List<CatGiftClient> Gifts { get; set; } = [];

    public static CatDiary Of(string uid, World world) => world.Get<CatDiary>(uid);
}
