using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;

namespace Nightlore;

/// <summary>The house in which the player lives, the player's next catch from its pond, and the cats that were met there.</summary>
public sealed class HouseMembership(TimeService time, IMessenger messenger)
{
    private static readonly string[] dots =
    [
        NotificationFlags.GuildLogin, NotificationFlags.RaidAttempts, NotificationFlags.CatGifts, NotificationFlags.CatsToSpot, NotificationFlags.CanSendGift,
        NotificationFlags.HouseGift, NotificationFlags.CanFish, NotificationFlags.GuildApplicants, NotificationFlags.GuildBulletin,
        NotificationFlags.GuildWarFightPhase, NotificationFlags.ClusterWarFightPhase,
    ];

    private long nextFish = long.MaxValue;
    private bool isFishTold;
    private string? player;

    /// <summary>Null for a player without a house.</summary>
    public GuildIncidental? Guild { get; private set; }
    public string? Gid => Guild?.Gid;
    public GuildRole? Role => player is null ? null : Guild?.Members?.GetValueOrDefault(player)?.Role;
    public long Xp => Guild?.Xp ?? 0;
    public int Level => Tables.GuildLevel(Xp);

    /// <summary>0 or less at the highest level.</summary>
    public long XpMissing => Tables.XpToNextGuildLevel(Xp);

    /// <summary>How much of the way from this level to the next is done.</summary>
    public float LevelProgress => XpMissing <= 0 ? 1 : 1 - (float)XpMissing / (Tables.GuildXpForLevel(Level + 1) - Tables.GuildXpForLevel(Level));
    public int MostMembers => Tables.GuildMemberLimit(Level);

    /// <summary>Earliest time of the next visit that counts. Only this run of the game remembers it.</summary>
    public long NextLogin { get; set; }

    public Dictionary<string, long> CatBounties { get; private set; } = [];
    public Dictionary<string, CatMilestoneClient> CatMilestones { get; private set; } = [];
    public Dictionary<string, int> CatMilestonesClaimed { get; private set; } = [];

    public bool CanFish => Guild is not null && time.NowUTX >= nextFish;

    /// <summary>For every frame. Time alone brings the next catch.</summary>
    public void Tick()
    {
        if (CanFish != isFishTold)
            TellOfFish();
    }

    /// <summary>The player lives nowhere any more, and nothing waits in the house.</summary>
    public void Leave()
    {
        if (Guild is null)
            return;
        Guild = null;
        foreach (var flag in dots)
            messenger.ShowDot(flag, isWaiting: false);
        messenger.Send(new HouseChangedMessage());
    }

    public void TakePlayer(UserDataIncidental user)
    {
        // The answer with the house's end may have been lost.
        if (user.Gid is null)
            Leave();
        nextFish = user.NextFish;
        TellOfFish();
    }

    /// <param name="bulletinRead">When the player has read the house's noticeboard last.</param>
    public void Take(Incidentals news, string? uid, long bulletinRead)
    {
        player = uid;
        (CatBounties, CatMilestones, CatMilestonesClaimed) =
            (news.Ownership?.CatsBountied ?? CatBounties, news.CatMilestones ?? CatMilestones, news.CatMilestonesClaimed ?? CatMilestonesClaimed);
        if (uid is null || news.Guilds?.Find(x => x.Members?.ContainsKey(uid) == true) is not { } guild)
            return;
        var former = Guild;
        Guild = guild;
        if (former is not null)
            guild.Xp ??= former.Xp ?? 0;
        else
            TellOfFish();
        messenger.ShowDot(NotificationFlags.GuildBulletin, bulletinRead < guild.MessageLastChange && !string.IsNullOrEmpty(guild.Message));
        if (former?.Gid != guild.Gid)
            messenger.Send(new HouseChangedMessage());
    }

    private void TellOfFish()
    {
        isFishTold = CanFish;
        messenger.ShowDot(NotificationFlags.CanFish, isFishTold);
    }
}
