using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The position of each film in the template's list.</summary>
public enum SummonFilm
{
    /// <summary>Repeats until the server has answered.</summary>
    Waiting = 0,
    Opening = 1,
    PlainDoor = 2,
    FineDoor = 3,
    GoldenDoor = 4,
}

public sealed partial class SummonViewModel
{
    private const int NoFilm = -1;

    /// <summary>The longest time for all films together, in seconds. Then the guests come, even if a film neither ends nor fails.</summary>
    private const double LongestFilms = 20;
    private const double LongestPreparation = 1;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(ShowsSkip))] private bool canSkipVideo = true;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HidesPage), nameof(ShowsSkip))] private bool isVideoPlaying;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsPlayingLoopVideo), nameof(IsOutside), nameof(IsAtDoor))] private int currentVideoIndex = NoFilm;

    private readonly List<int> videoQueue = [];
    private bool isWaitingOver;

    public bool ShowsSkip => CanSkipVideo && IsVideoPlaying;
    public bool IsPlayingLoopVideo => CurrentVideoIndex == (int)SummonFilm.Waiting;

    /// <summary>Whether the scene around the film goes on beside it in a wide window.</summary>
    public bool IsOutside => CurrentVideoIndex is (int)SummonFilm.Waiting or (int)SummonFilm.Opening;
    public bool IsAtDoor => CurrentVideoIndex >= (int)SummonFilm.PlainDoor;

    private VideoLoader? Films => VideoLoader.CanPlayAssetVideo ? staging.Films : null;

    /// <summary>Chooses the films that follow the waiting. The door hints at the rarity behind it, but promises nothing.</summary>
    /// <param name="banner">The page from which they were invited.</param>
    /// <param name="wonTypes">The guests.</param>
    /// <param name="catalogue">Tells how rare the guests are.</param>
    /// <param name="random">Returns a random number below its argument.</param>
    public static List<int> GenerateSummonSequence(
        BannerDetails? banner, IReadOnlyList<string> wonTypes, IModelMultiContainerProvider catalogue, Func<int, int> random)
    {
        var door = banner is { FeaturedSSRPostCardName.Length: > 0 } ? DoorOfPostCards(banner, wonTypes, random) : DoorOf(wonTypes, catalogue, random);
        return [(int)SummonFilm.Opening, (int)door];
    }

    public void SkipVideo()
    {
        if (CanSkipVideo)
            VideoFinished();
    }

    public void SkipLoopVideo()
    {
        if (!CanSkipVideo || !IsPlayingLoopVideo)
            return;
        Films?.SetLoop(false);
        PlayNextVideo();
    }

    private static SummonFilm DoorOf(IReadOnlyList<string> wonTypes, IModelMultiContainerProvider catalogue, Func<int, int> random)
    {
        var best = wonTypes.Select(catalogue.Find).OfType<Monster>().Select(static x => x.Rarity).DefaultIfEmpty(MonsterRarity.R).Max();
        return best switch
        {
            MonsterRarity.R => SummonFilm.PlainDoor,
            MonsterRarity.SR when random(3) == 2 => SummonFilm.FineDoor,
            _ => SummonFilm.GoldenDoor,
        };
    }

    private static SummonFilm DoorOfPostCards(BannerDetails banner, IReadOnlyList<string> wonTypes, Func<int, int> random)
    {
        if (wonTypes.Any(x => x == banner.FeaturedSRMobName || x == banner.FeaturedSSRMobName))
            return SummonFilm.GoldenDoor;
        return wonTypes.Contains(banner.FeaturedSSRPostCardName!) && random(2) == 0 ? SummonFilm.FineDoor : SummonFilm.PlainDoor;
    }

    private void PlayWaitingFilm()
    {
        isWaitingOver = isHurried = false;
        KeepPageAsync().Forget();
        PlayVideo((int)SummonFilm.Waiting, isLooping: true, newTexture: true);
        if (staging.LoopTheme is { } theme)
            Films?.PlayAudio(theme, loopForever: true, AudioChannelType.BGM, fadeOutTime: 3);
    }

    /// <summary>The page stays until the film's first picture.</summary>
    private async Task KeepPageAsync()
    {
        if (Films is not { } films)
            return;
        using var page = staging.Owner.Host.Part<Display>().Keep();
        var latest = Host.Current.Time.Seconds + LongestPreparation;
        await Wait.Until(() => films.HasPicture || Host.Current.Time.Seconds > latest);
    }

    private void PlayResultFilms(BannerDetails? banner, List<string> wonTypes)
    {
        videoQueue.Clear();
        if (wonTypes.Count > 0)
            videoQueue.AddRange(GenerateSummonSequence(banner, wonTypes, catalogue, Host.Current.Random.Next));
        Films?.SetLoop(false);
        if (isWaitingOver)
            PlayNextVideo();
    }

    private void PlayVideo(int index, bool isLooping, bool newTexture)
    {
        if (Films is not { } films)
            return;
        films.Play(index, isLooping, newTexture);
        IsVideoPlaying = true;
        CurrentVideoIndex = index;
    }

    /// <summary>Goes on when a film has ended or couldn't be played.</summary>
    private void OnVideoFinished(VideoPlayer player)
    {
        if (!IsVideoPlaying)
            return;
        if (!IsDoingSummonRequest)
            PlayNextVideo();
        else if (!player.IsPlaying)
            isWaitingOver = true;
    }

    private void PlayNextVideo()
    {
        if (videoQueue.Count == 0)
        {
            VideoFinished();
            return;
        }
        Films?.Stop(hideRenderTexture: false, stopAudioScope: true);
        if (IsPlayingLoopVideo && staging.LoopTransition is { } sound)
            Films?.PlaySFX(sound, loopForever: false);
        var next = videoQueue[0];
        videoQueue.RemoveAt(0);
        PlayVideo(next, isLooping: false, newTexture: false);
    }

    private void VideoFinished()
    {
        videoQueue.Clear();
        if (!IsVideoPlaying)
            return;
        // The last film's end is seen until the first guest stands there.
        if (IsReceiving)
            KeepPicture();
        IsVideoPlaying = false;
        Films?.Stop(hideRenderTexture: true, stopAudioScope: true);
        CurrentVideoIndex = NoFilm;
    }

    private async Task WaitForFilmsAsync()
    {
        var latest = Host.Current.Time.Seconds + LongestFilms;
        await Wait.Until(() => !IsVideoPlaying || Host.Current.Time.Seconds > latest);
        KeepPicture();
        VideoFinished();
    }
}
