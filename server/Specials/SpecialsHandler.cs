using Duskmere;

namespace Nightlore.Server;

internal sealed class SpecialsHandler : RequestHandler<SpecialsRequest, SpecialsResponse>
{
    public override SpecialsResponse Answer(SpecialsRequest request, Call call)
    {
        var specials = SpecialsOf(call);
        return new() { Specials = specials, Refresh = specials.Select(x => x.Stop).Append(call.NextDay).Min(), Fountains = FountainHandler.FountainsOf(call) };
    }

    /// <summary>What is on for this player, with a red dot where something can be had at once.</summary>
    public static List<SpecialDetail> SpecialsOf(Call call) =>
        [.. Rules(call).Where(x => x.Value.Type != SpecialType.BeginnerFountain || FountainHandler.HasSteps(x.Key, call)).Select(x => Describe(x.Key, x.Value, call)).OrderBy(x => x.Arrange)];

    private static IEnumerable<KeyValuePair<string, SpecialRule>> Rules(Call call) =>
        call.Content.Specials.Concat(TimedSpinHandler.Packages(call).Where(x => x.Value.Special && x.Value.Start <= call.Now && x.Value.Stop > call.Now).Select(x => KeyValuePair.Create(x.Key, new SpecialRule
        {
            LocalizeNameKey = x.Value.LocalizeNameKey, Type = SpecialType.TimedCumulative, Arrange = x.Value.Arrange, Template = x.Value.Template,
            ButtonSprite = x.Value.ButtonSprite, HomeShortcutSprite = x.Value.HomeShortcutSprite, Stop = x.Value.Stop,
        })));

    private static SpecialDetail Describe(string name, SpecialRule rule, Call call)
    {
        var book = call.Player.Missions;
        var isWeek = rule.Type == SpecialType.LimitedMissionPage;
        return new()
        {
            Name = isWeek ? book.WeekName : name,
            LocalizeNameKey = rule.LocalizeNameKey,
            Type = rule.Type,
            Arrange = rule.Arrange,
            Template = rule.Template,
            ButtonSprite = rule.ButtonSprite,
            HomeShortcutSprite = rule.HomeShortcutSprite,
            Extra = rule.Extra,
            Stop = isWeek ? book.NextWeek : rule.Stop > 0 ? rule.Stop : EndOfRun(rule.Days, call),
            HasNotification = rule.Type switch
            {
                SpecialType.LimitedMissionPage => book.CanClaimOfWeek,
                SpecialType.TimedCumulative => TimedSpinHandler.HasFreeSpin(name, call),
                SpecialType.ImprovingEgg => ImprovingEggHandler.CanStep(name, call),
                SpecialType.BeginnerFountain => FountainHandler.CanStep(name, call),
                SpecialType.IAPTrack => RankTracks.HasClaim(name, call),
                _ => false,
            },
        };
    }

    private static long EndOfRun(int days, Call call) => call.NextDay + (days - 1 - call.Player.Today % days) * Constants.SECONDS_IN_DAY;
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

    /// <summary>How long a run lasts. The next one begins at its end.</summary>
    public int Days { get; set; } = 14;

    /// <summary>In Unix seconds, for what never comes back; 0 otherwise.</summary>
    public long Stop { get; set; }
}
