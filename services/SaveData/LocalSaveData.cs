using System.Text.Json.Serialization;
using Duskmere;

namespace Nightlore;

/// <summary>What this device remembers of the player: who it is, how the game is set, and what was seen already.</summary>
public sealed partial class LocalSaveData
{
    /// <summary>Without it there is no account, and so no save.</summary>
    public string? Uid { get; set; }

    [Secret]
    public string? Clid { get; set; }

    [Secret]
    public string? Rcode { get; set; }

    /// <summary>The id of the world that has the account. Saves of earlier versions, and of worlds that tell none, don't have it.</summary>
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public string? World { get; set; }

    /// <summary>When another account took this one's place, in Unix milliseconds.</summary>
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingDefault)]
    public long LeftAt { get; set; }

    public string[]? Chibis { get; set; }
    public LocalSaveTeamManagement? Team { get; set; }
    public LocalSaveBag? Bag { get; set; }
    public GameSettings? GameSettings { get; set; }
    public LocalRankings? Rankings { get; set; }
    public HomeData? HomeData { get; set; }
    public Dictionary<string, string?>? CustomStrings { get; set; }
    public Dictionary<string, bool>? CustomBools { get; set; }
    public Dictionary<string, float>? CustomFloats { get; set; }
    public Dictionary<string, long>? CustomLongs { get; set; }

    /// <summary>Summon banners whose showcase was shown, with the time at which each ends.</summary>
    public Dictionary<string, long>? SummonSeenStopUTX { get; set; }

    /// <summary>Families of story events whose showcase was shown, and when.</summary>
    public Dictionary<string, long>? StorySeenStopUTX { get; set; }

    /// <summary>By shard: the start of the war to which the player was invited last.</summary>
    public Dictionary<int, long>? ClusterInvitation { get; set; }

    /// <summary>By shard: the war bracket that was looked at last.</summary>
    public Dictionary<string, string>? CW_Bracket { get; set; }

    public static LocalSaveData ForAccount(string? uid, string? credential, string? restoreCode) => new()
    {
        Uid = uid,
        Clid = credential,
        Rcode = restoreCode,
        SummonSeenStopUTX = [],
        StorySeenStopUTX = [],
        ClusterInvitation = [],
        CW_Bracket = [],
    };

    /// <summary>Fills in what saves of older versions don't contain yet.</summary>
    public void AddMissingParts()
    {
        Team ??= new();
        Bag ??= new();
        GameSettings ??= new();
        Rankings ??= new();
    }
}

public static class LocalSaveDataUtility
{
    public static bool IdsExist(LocalSaveData? save) => !string.IsNullOrEmpty(save?.Uid) && !string.IsNullOrEmpty(save.Clid);
}
