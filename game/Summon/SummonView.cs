using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What the summon screen's template gives to its view model.</summary>
/// <param name="Films">The films, in the order of <see cref="SummonFilm"/>.</param>
/// <param name="LoopTheme">Sounds while the invitation is on its way.</param>
/// <param name="ResultsTheme">Sounds while the guests come in.</param>
/// <param name="LoopTransition">Sounds once when the waiting ends.</param>
/// <param name="BlockedToasts">Kept back until all guests are in.</param>
/// <param name="Owner">Owns the sound.</param>
public sealed record SummonStaging(
    VideoLoader? Films, AudioClip? LoopTheme, AudioClip? ResultsTheme, AudioClip? LoopTransition, NotificationOverlayType BlockedToasts, SceneObject Owner);

/// <summary>A screen on which invitations are sent, with the films on top of it.</summary>
public abstract class GuestShowView<T> : UICanvasComponentView<T> where T : GuestShowViewModel
{
    [Authored] private VideoLoader? videoLoader;
    [Authored] private AudioClip? SummonVideoLoopTheme;
    [Authored] private AudioClip? summonResultsTheme;
    [Authored] private AudioClip? loopTransistionTheme;
    [Authored] private NotificationOverlayType SummonSequenceBlockNotificationType;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    /// <summary>No way back while an invitation is on its way.</summary>
    public override bool PreventGlobalBackInput() => !ViewModel.CanDoSummon;

    [Wired]
    public void SkipVideo() => ViewModel.SkipVideo();

    [Wired]
    public void SkipLoopVideo() => ViewModel.SkipLoopVideo();

    [Wired]
    public void DoSkipNonSSRCharacters() => ViewModel.DoSkipNonSSRCharacters();

    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.Initialize(new(videoLoader, SummonVideoLoopTheme, summonResultsTheme, loopTransistionTheme, SummonSequenceBlockNotificationType, SceneObject));
}

/// <summary>Where the player invites characters and postcards.</summary>
/// <remarks>User objects: the banner to begin with, or its name.</remarks>
public sealed class SummonView : GuestShowView<SummonViewModel>
{
    [Authored] private BannerCarouselProvider CarouselProvider = null!;

    public static void Show(IPopupFactory popupFactory) => popupFactory.ShowPopupOnTopAsync<SummonView>().Forget();

    public static void Show(BannerDetails? banner, IPopupFactory popupFactory) => popupFactory.ShowPopupOnTopAsync<SummonView>(banner).Forget();

    /// <summary>Ends when the player has left the screen.</summary>
    public static async Task ShowAsync(BannerDetails? banner, IPopupFactory popupFactory)
    {
        if (await popupFactory.ShowPopupOnTopAsync<SummonView>(banner) is { } view)
            await view.WaitForExitAsync();
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        CarouselProvider.GoToSelected(userObjects?.ElementAtOrDefault(0) switch { BannerDetails banner => banner, string name => new CarouselDetails { Name = name }, _ => null }, immediate: true);
    }

    protected override void OnViewEnter(object?[]? userObjects) => Logger.Log(nameof(SummonView), "Entering Summon View");

    protected override void OnViewReturn() => CarouselProvider.Refresh();
}
