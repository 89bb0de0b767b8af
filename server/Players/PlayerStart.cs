using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>What a new player gets.</summary>
public sealed class PlayerStart
{
    public string Name { get; set; } = "";
    public long Exp { get; set; }

    /// <summary>Presents that were claimed, including today's.</summary>
    public int LoginBonusesClaimed { get; set; }
    public int VipPoints { get; set; }

    /// <summary>Floors of the tower that are beaten.</summary>
    public long TowerFloor { get; set; }

    /// <summary>Levels of what stands on the campus.</summary>
    public Dictionary<string, int> Campus { get; set; } = [];

    /// <summary>Enough for the first lessons there.</summary>
    public float CampusCapital { get; set; }
    public float CampusInspiration { get; set; }

    /// <summary>Who sits in which classroom.</summary>
    public Dictionary<string, List<string>> Teachers { get; set; } = [];

    public Dictionary<string, StartingCharacter> Characters { get; set; } = [];
    public PackagePayout Belongings { get; set; } = new();

    /// <summary>Letters in the mailbox, newest last.</summary>
    public List<StartingLetter> Letters { get; set; } = [];

    /// <summary>Relationships that are completed.</summary>
    public HashSet<string> Relationships { get; set; } = [];

    /// <summary>Affinity of characters, by their short names.</summary>
    public Dictionary<string, int> Affinity { get; set; } = [];

    public void GiveTo(Player player, Call call)
    {
        (player.Profile.CustomName, player.Profile.Exp) = (Name, Exp);
        (player.Record.TowerFloor, player.Record.MeetsSpecialsInTurn) = (TowerFloor, TowerFloor == 0);
        player.Save();
        foreach (var (person, affinity) in Affinity)
            player.Add(Stock.CharacterAffinity, person, affinity);
        foreach (var (name, character) in Characters)
        {
            call.World.Store(player.Uid, character.Dress(name), name);
            player.Add(Stock.Awks, name, character.Awakening);
        }
        // A player who begins on a high floor has been there for days, so the next opponent is tired.
        if (TowerFloor > 0)
        {
            var done = call.Content.Tower.Stages.Values.Where(x => x.RequiredFloor <= TowerFloor)
                .ToLookup(static x => x.StageType == ConquestStageType.RhythmFight, static x => x.Name);
            call.World.Store(player.Uid, new TowerClimb
            {
                LastDay = player.Today - call.Content.Tower.MostTiredDays, Stages = [.. done[false]],
                RhythmStages = done[true].ToDictionary(static x => x, static _ => 2)
            });
        }
        call.World.Store(player.Uid, CampusBook.Found(this, call.Content.Campus, call.Now));
        if (Teachers.Count > 0)
            new CampusBook(player, call).Seat(Teachers);
        // Equipment that characters already wear isn't given again.
        player.Receive(Belongings);
        foreach (var letter in Letters)
            Mail.Send(call, player.Uid, letter.Letter, call.Content.Payout(letter.Package), [.. letter.Places]);
        player.Record.CharactersEver += Characters.Count;
        player.Record.PostcardsEver += Characters.Values.Count(static x => x.PostCard is not null);
        player.Record.Relationships.UnionWith(Relationships);
        player.Record.LoginBonusesClaimed = LoginBonusesClaimed;
        player.Record.VipPoints = VipPoints;
        if (LoginBonusesClaimed > 0)
            LoginCalendar.Claim(player);
        player.SaveRecord();
        call.World.Store(player.Uid, FirstTeam(player));
        var nextDay = call.Content.NextDayOn(player.ProfileSeen.Shard, call.Now);
        call.World.Store(player.Uid, Refills.Full(call.Content.Refills, call.Now, nextDay));
    }

    /// <summary>Teams of all characters, the strongest first.</summary>
    internal static PlatoonsIncidental FirstTeam(Player player) => new()
    {
        PlatoonTypeToPage = new() { [PlatoonType.Main] = 0 },
        PlatoonPages = new() { [0] = player.TeamsOfStrongest(Constants.PLATOONS_PER_PAGE) },
    };
}

public sealed class StartingLetter
{
    public string Letter { get; set; } = "";
    public string Package { get; set; } = "";
    public List<string> Places { get; set; } = [];
}

public sealed class StartingCharacter
{
    public int Level { get; set; } = 1;
    public int LimitBreak { get; set; }
    public int Awakening { get; set; }
    public string? Accessory { get; set; }
    public List<string> SubAccessories { get; set; } = [];
    public string? PostCard { get; set; }
    public List<string> Spirits { get; set; } = [];

    public MonsterInstance Dress(string name) => new()
    {
        ModelType = name,
        Xp = Tables.CharXpAtLevel(Level),
        // Raises the limit to the character's level.
        LimitBreak = Math.Max(LimitBreak, (Level - 1) / Tables.LEVEL_CAP),
        Awakening = Awakening,
        MainAccessory = Accessory is null ? null : new() { ModelType = Accessory, ID = Player.CreateId() },
        SubAccessories = SubAccessories.Count == 0
            ? null
            : [.. Fill(SubAccessories, MonsterInstance.MAX_SUB_ACCESSORIES, x => new SubAccessoryInstance { ModelType = x, ID = Player.CreateId() })],
        PostCard = PostCard is null ? null : new() { ModelType = PostCard },
        Spirit = Spirits.Count == 0 ? null : [.. Fill(Spirits, MonsterInstance.MAX_SPIRITS, x => new SpiritInstance { ModelType = x, ID = Player.CreateId() })],
    };

    private static IEnumerable<T?> Fill<T>(List<string> names, int slots, Func<string, T> create)
        where T : class =>
        Enumerable.Range(0, slots).Select(x => x < names.Count ? create(names[x]) : null);
}
