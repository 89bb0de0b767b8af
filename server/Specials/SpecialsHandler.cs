using Duskmere;

namespace Nightlore.Server;

internal sealed class SpecialsHandler : RequestHandler<SpecialsRequest, SpecialsResponse>
{
    public override SpecialsResponse Answer(SpecialsRequest request, Call call)
    {
        var specials = SpecialsOf(call);
        return new()
        {
            Specials = specials, Refresh = specials.Select(static x => x.Stop).Where(static x => x > 0).Append(call.NextDay).Min(),
            Fountains = FountainHandler.FountainsOf(call)
        };
    }

    /// <summary>The specials that are open for this player, with a red dot where something can be claimed.</summary>
    public static List<SpecialDetail> SpecialsOf(Call call) => [.. Rules(call).Select(x => Describe(x.Key, x.Value, call)).OrderBy(x => x.Arrange)];

    /// <summary>The names of those with a red dot.</summary>
    public static List<string> ClaimsOf(Call call) =>
        [.. Rules(call).Where(x => HasNotification(x.Key, x.Value, call)).OrderBy(x => x.Value.Arrange).Select(x => NameOf(x.Key, x.Value, call))];

    /// <summary>New players get the specials one after the other. Players from before that rule have all of them.</summary>
    public static bool IsOpen(string special, Call call)
    {
        var (player, record) = (call.Player, call.Player.RecordSeen);
        // The list of a new day may be asked for before its login.
        return !HasEnded(special, call.Now, call.Content)
            && HasCome(special, record, player.Done(Deed.LogIn) + (record.LastLoginDay == player.Today ? 0 : 1), call.Content);
    }

    /// <param name="nights">The number of days on which the player has logged in.</param>
    public static bool HasCome(string special, PlayerRecord record, long nights, WorldContent content) =>
        !record.MeetsSpecialsInTurn
            || nights >= content.Once(static x => x.Read<Dictionary<string, int>>("Server/FirstNights.json")).GetValueOrDefault(special);

    /// <summary>What belongs to the special is closed from then on: its shop, fountain, egg or missions.</summary>
    public static bool HasEnded(string special, long now, WorldContent content) =>
        content.Specials.GetValueOrDefault(special) is { Stop: > 0 and var stop } && stop <= now;

    /// <summary>When this week's missions of a page end.</summary>
    public static long EndOfWeek(string page, Player player, WorldContent content) =>
        content.Specials.GetValueOrDefault(page) is { Stop: > 0 and var stop } ? Math.Min(stop, player.Missions.NextWeek) : player.Missions.NextWeek;

    private static IEnumerable<KeyValuePair<string, SpecialRule>> Rules(Call call) => All(call).Where(x => IsOpen(x.Key, call));

    private static IEnumerable<KeyValuePair<string, SpecialRule>> All(Call call)
    {
        foreach (var special in call.Content.Specials)
        {
            if (special.Value.Type != SpecialType.BeginnerFountain || FountainHandler.HasSteps(special.Key, call))
                yield return special;
        }
        foreach (var (name, spin) in TimedCumulativeBonusPackageHandler.Packages(call))
        {
            if (spin.Special && spin.Start <= call.Now && spin.Stop > call.Now)
                yield return new(name, RuleOf(spin));
        }
    }

    private static SpecialRule RuleOf(TimedCumulativeBonusPackage spin) => new()
    {
        LocalizeNameKey = spin.LocalizeNameKey,
        Type = SpecialType.TimedCumulative,
        Arrange = spin.Arrange,
        Template = spin.Template,
        ButtonSprite = spin.ButtonSprite,
        HomeShortcutSprite = spin.HomeShortcutSprite,
        Stop = spin.Stop,
    };

    private static SpecialDetail Describe(string name, SpecialRule rule, Call call)
    {
        return new()
        {
            Name = NameOf(name, rule, call),
            LocalizeNameKey = rule.LocalizeNameKey,
            Type = rule.Type,
            Arrange = rule.Arrange,
            Template = rule.Template,
            ButtonSprite = rule.ButtonSprite,
            HomeShortcutSprite = rule.HomeShortcutSprite,
            Extra = rule.Extra,
            Stop = rule.Type == SpecialType.LimitedMissionPage ? EndOfWeek(name, call.Player, call.Content) : rule.Stop,
            HasNotification = HasNotification(name, rule, call),
        };
    }

    private static string NameOf(string name, SpecialRule rule, Call call) =>
        rule.Type == SpecialType.LimitedMissionPage ? call.Player.Missions.NameOf(PageOf(name, call)) : name;

    private static MissionRules.WeeklyPage PageOf(string name, Call call) => call.Content.Missions.Pages.First(x => x.Name == name);

    private static bool HasNotification(string name, SpecialRule rule, Call call) => rule.Type switch
    {
        SpecialType.LimitedMissionPage => call.Player.Missions.CanClaim(PageOf(name, call)),
        SpecialType.TimedCumulative => TimedCumulativeBonusPackageHandler.HasFreeSpin(name, call),
        SpecialType.ImprovingEgg => ImprovingEggHandler.CanStep(name, call),
        SpecialType.IAPTrack => RankTracks.HasClaim(name, call),
        _ => false,
    };
}

/// <summary>A special as "Server/Specials*.json" has it. Its name is that of the shop, egg or fountain on its page.</summary>
public sealed class SpecialRule
{
    public string LocalizeNameKey { get; set; } = "";
    public SpecialType Type { get; set; }
    public int Arrange { get; set; }
    public string Template { get; set; } = "";
    public string? ButtonSprite { get; set; }
    public string? HomeShortcutSprite { get; set; }
    public string? Extra { get; set; }

    /// <summary>In Unix seconds; 0 if it has no end.</summary>
    public long Stop { get; set; }
}
