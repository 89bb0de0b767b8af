using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows what a camp has brought. The bars fill up to what the player has now.</summary>
public sealed partial class CampusCampResultViewModel(
    PlayerProfile player, CharacterService characters, ChibiService chibis, IAudioManager audio) : VisualViewModelBase
{
    private const float SecondsToFill = 2;

    [ObservableProperty] private float currentRankProgress;
    [ObservableProperty] private int currentRank;
    [ObservableProperty] private long rankXp;
    [ObservableProperty] private string capital = "";
    [ObservableProperty] private string inspiration = "";
    [ObservableProperty] private long gold;
    [ObservableProperty] private PackagePayout? package;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasCharacters))] private List<CampusCamper> characterAffinities = [];

    public bool HasCharacters => CharacterAffinities.Count > 0;

    public void Initialize(CampusTimePayout payout, List<string> people, long hours, AudioClip? gaugeClip)
    {
        RankXp = payout.Xp;
        Capital = CampusUtils.AmountArrayToFormattedString(payout.Capital!, payout.CapitalIndex, capLowest: false);
        Inspiration = CampusUtils.AmountArrayToFormattedString(payout.Inspiration!, payout.InspirationIndex, capLowest: false);
        Gold = payout.Payout?.Currency?.GetValueOrDefault(Constants.GOLD) ?? 0;
        Package = new(payout.Payout ?? new()) { Currency = null };
        var gain = (int)(CampusUtils.CAMP_AFFINITY_PER_HOUR * hours);
        var (exp, affinities) = (player.Exp - RankXp, people.ConvertAll(x => characters.AffinityForCharacter(x) - gain));
        Show(0);
        FillAsync().Forget();
        if (people.Count > 0)
            chibis.PlayRandomVoiceForTimingAsync(people[Host.Current.Random.Next(people.Count)],
                ChibiVoiceTiming.CampResult, this, stopExistingVoices: true).Forget();

        async Task FillAsync()
        {
            await Wait.Seconds(0.25);
            var counting = gaugeClip is null || Leaving.IsCancellationRequested ? null
                : audio.PlayAudioUnit(gaugeClip, AudioChannelType.SFX, new() { LoopForever = true }, audio.GetTopScope());
            for (var elapsed = 0f; elapsed < SecondsToFill && !Leaving.IsCancellationRequested; await Wait.Frames(1))
            {
                elapsed += Host.Current.Time.Delta;
                Show(Math.Min(1, elapsed / SecondsToFill));
            }
            counting?.Stop();
        }

        void Show(float part)
        {
            var now = exp + (long)(part * RankXp);
            CurrentRank = Tables.HeroLevel(now);
            CurrentRankProgress = Part(now, Tables.HeroXpAtLevel(CurrentRank), Tables.HeroXpAtLevel(CurrentRank + 1));
            CharacterAffinities = [.. people.Select((x, i) => CamperAt(x, affinities[i] + (int)(part * gain)))];
        }
    }

    private static CampusCamper CamperAt(string character, int affinity)
    {
        var level = Tables.AffinityLevel(affinity);
        return new(character, level, Part(affinity, Tables.AffinityXpAtLevel(level), Tables.AffinityXpAtLevel(level + 1)));
    }

    /// <summary>How full the bar is; it is full at the highest level.</summary>
    private static float Part(long value, long from, long to) => to <= from ? 1 : Math.Clamp((value - from) / (float)(to - from), 0, 1);
}
