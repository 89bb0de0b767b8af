using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Settings from the summon screen's template.</summary>
/// <param name="Films">The films in the order of <see cref="SummonFilm"/>.</param>
/// <param name="LoopTheme">Music while the player waits.</param>
/// <param name="ResultsTheme">Music while the guests appear.</param>
/// <param name="LoopTransition">Sound at the end of the waiting.</param>
/// <param name="BlockedToasts">Toasts that wait until all guests have been shown.</param>
/// <param name="Owner">The object that plays the sounds.</param>
public sealed record SummonStaging(
    VideoLoader? Films, AudioClip? LoopTheme, AudioClip? ResultsTheme, AudioClip? LoopTransition, NotificationOverlayType BlockedToasts, SceneObject Owner);

/// <summary>The screen on which the player invites characters and postcards.</summary>
/// <remarks>User object: the banner to show first, or its name.</remarks>
public sealed class SummonView : UICanvasComponentView<SummonViewModel>, IComesBack
{
    [Authored] private BannerCarouselProvider CarouselProvider = null!;
    [Authored] private VideoLoader? videoLoader;
    [Authored] private AudioClip? SummonVideoLoopTheme;
    [Authored] private AudioClip? summonResultsTheme;
    [Authored] private AudioClip? loopTransistionTheme;
    [Authored] private NotificationOverlayType SummonSequenceBlockNotificationType;

    public string OwnPath => "Home/Summon";

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    /// <summary>There is no way back while an invitation is being sent.</summary>
    public override bool PreventGlobalBackInput() => !ViewModel.CanDoSummon;

    [Wired]
    public void SkipVideo() => ViewModel.SkipVideo();

    [Wired]
    public void SkipLoopVideo() => ViewModel.SkipLoopVideo();

    [Wired]
    public void DoSkipNonSSRCharacters() => ViewModel.DoSkipNonSSRCharacters();

    public static void Show(IPopupFactory popupFactory) => popupFactory.ShowPopupOnTopAsync<SummonView>().Forget();

    public static void Show(BannerDetails? banner, IPopupFactory popupFactory) => popupFactory.ShowPopupOnTopAsync<SummonView>(banner).Forget();

    /// <summary>Shows the screen. Completes when the player has left it.</summary>
    public static async Task ShowAsync(BannerDetails? banner, IPopupFactory popupFactory)
    {
        if (await popupFactory.ShowPopupOnTopAsync<SummonView>(banner) is { } view)
            await view.WaitForExitAsync();
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Initialize(new(videoLoader, SummonVideoLoopTheme, summonResultsTheme, loopTransistionTheme,
            SummonSequenceBlockNotificationType, SceneObject));
        ShowBanner(userObjects);
    }

    protected override void OnViewReload(object?[]? userObjects) => ShowBanner(userObjects);

    protected override void OnViewEnter(object?[]? userObjects) => Logger.Log(nameof(SummonView), "Entering Summon View");

    protected override void OnViewReturn() => CarouselProvider.Refresh();

    private void ShowBanner(object?[]? userObjects) => CarouselProvider.GoToSelected(
        userObjects?.ElementAtOrDefault(0) switch
        {
            BannerDetails banner => banner,
            string name => new CarouselDetails { Name = name },
            _ => null
        }, immediate: true);
}
