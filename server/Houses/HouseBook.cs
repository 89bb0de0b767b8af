using Duskmere;

namespace Nightlore.Server;

/// <summary>What a house keeps beside the page that everybody sees.</summary>
public sealed class HouseBook
{
    /// <summary>When they applied, by user id.</summary>
    public Dictionary<string, long> Applicants { get; set; } = [];

    /// <summary>Those in the tank, without what the cats have eaten. The latest last.</summary>
    public List<GuildFishClient> Fish { get; set; } = [];

    public List<GuildCatClient> Cats { get; set; } = [];

    /// <summary>In days of the shard, like the next one.</summary>
    public long FishDay { get; set; }
    public int FishCaught { get; set; }
    public long GiftDay { get; set; }

    /// <summary>The line of the house's chat in which today's gift lies.</summary>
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

/// <summary>What a player knows of the cats, and what they have left.</summary>
public sealed class CatDiary
{
    /// <summary>When the bounty was claimed, by cat.</summary>
    public Dictionary<string, long> Bounties { get; set; } = [];
    public Dictionary<string, CatMilestoneClient> Visits { get; set; } = [];

    /// <summary>Number of visits up to which they were rewarded.</summary>
    public Dictionary<string, int> Claimed { get; set; } = [];
    public List<CatGiftClient> Gifts { get; set; } = [];

    public static CatDiary Of(string uid, World world) => world.Get<CatDiary>(uid);
}
