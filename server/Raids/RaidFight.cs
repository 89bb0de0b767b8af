using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Everybody strikes once. Together they must reach what the large thing can bear.</summary>
internal static class RaidFight
{
    public const string Wins = "raid wins";

    /// <summary>None outside of the hours.</summary>
    public static int WinsLeft(Call call) =>
        RaidHandler.TimingOn(call.Player.ProfileSeen.Shard, call) < 0 ? 0 : Math.Max(0, RaidRules.Of(call.Content).WinsPerDay - call.Player.Used(Wins, Period.Day));

    public static void Decide(RaidRoom room, Call call)
    {
        var rules = RaidRules.Of(call.Content);
        var category = rules.CategoryOf(room.State.RaidName);
        room.State.Hits = [];
        foreach (var player in call.FindPlayers(room.State.UserMobs!.Keys))
        {
            if (HasGuestOfTheNight(player, call))
                room.HadBonus.Add(player.Uid);
            room.State.Hits[player.Uid] = (int)Math.Min(int.MaxValue, HitOf(player, call) * call.Chance.Next(900, 1101) / 1000.0);
        }
        room.State.Completed = true;
        if (room.State.Hits.Values.Sum(static x => (long)x) < rules.BossHp[category])
            return;
        foreach (var player in call.FindPlayers(room.State.UserMobs.Keys.Where(x => call.World.Find<Neighbour>(x) is null)))
            Reward(player, rules.Describe(category, call.World.Get<RaidDiary>(player.Uid).Won.Contains(room.State.RaidName)), room, call);
    }

    /// <summary>What a team hits for on an ordinary evening; everybody has better and worse ones.</summary>
    public static long HitOf(Player player, Call call) => (long)(RaidRoom.PowerOf(player) * (HasGuestOfTheNight(player, call) ? RaidRules.Of(call.Content).BonusCharacter : 1));

    /// <summary>Hands out what waits for the player, once.</summary>
    public static void Take(RaidRoom room, string uid, Call call)
    {
        if (!room.Prizes.Remove(uid, out var prize) || call.FindPlayer(uid) is not { } player)
            return;
        player.Receive(prize);
        player.Profile.Exp += room.Xp.GetValueOrDefault(uid);
        player.Save();
    }

    /// <summary>Beyond the day's wins one still helps, but wins nothing.</summary>
    private static void Reward(Player player, RaidCategoryClient raid, RaidRoom room, Call call)
    {
        player.Did(Deed.FightRaid);
        var diary = call.World.Get<RaidDiary>(player.Uid);
        diary.Companions = [.. room.State.UserMobs!.Keys.Where(x => call.World.Find<Neighbour>(x) is not null)];
        call.World.Store(player.Uid, diary);
        if (player.Used(Wins, Period.Day) >= RaidRules.Of(call.Content).WinsPerDay)
            return;
        player.Use(Wins, RaidRules.Of(call.Content).WinsPerDay, Period.Day);
        player.Did(Deed.WinRaidStars, raid.Category + 1);
        diary.Won.Add(raid.RaidName);
        call.World.Store(player.Uid, diary);
        var prize = call.Content.Payout(raid.HasWin ? raid.RepeatRewardPkg : raid.FirstRewardPkg);
        (room.Prizes[player.Uid], room.Xp[player.Uid]) = (prize, raid.HasWin ? raid.RepeatXp : raid.FirstXp);
        if (player.House is not { } house)
            return;
        house.Xp += HouseRules.Of(call.Content).RaidExp;
        Residence.Save(house, call.World);
    }

    private static bool HasGuestOfTheNight(Player player, Call call) =>
        RaidRoom.TeamOf(player).Any(x => call.Content.Catalogues.Get<Monster>(x.ModelType)?.CharacterName is { } name
            && Constants.MobShortNameToTeam.GetValueOrDefault(name) == RaidHours.HouseOfTheNight(player.Today));
}
