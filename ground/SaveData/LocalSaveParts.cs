using Duskmere;

namespace Nightlore;

public sealed class LocalSaveTeamManagement
{
    /// <summary>Leaves line-ups as the player made them.</summary>
    public bool DisableAutoFill { get; set; } = true;
}

public sealed class LocalSaveBag
{
    public bool DisableAutoSell { get; set; }
}

/// <summary>The places that the player and the guild had when they were last looked at. The first place is 1.</summary>
public sealed class LocalRankings
{
    public Dictionary<UserLeaderboard, int> User { get; set; } = [];
    public Dictionary<GuildLeaderboard, int> Guild { get; set; } = [];
}

/// <summary>When characters last spoke on the home screen, by occasion, in Unix seconds.</summary>
public sealed class HomeData
{
    public long? SetUtx { get; set; }
    public long? InboxUtx { get; set; }
    public long? FirstTodayUtx { get; set; }
    public long? First2DaysUtx { get; set; }
    public Dictionary<string, long>? OncePerDay { get; set; }
}
