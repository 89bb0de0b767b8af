using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Tells above everything else how strong a character has become, and goes by itself.</summary>
/// <remarks>User objects: the character, the gain, and whether a screen below shows the small figure already.</remarks>
public sealed class PowerUpView : UICanvasComponentView<PowerUpViewModel>, IPassingNote
{
    [Authored] private List<string> defaultAnimations = ["Pumping", "Waving", "Dance"];
    [Authored] private float timeToLive = 3.5f;
    private readonly LatestTask closing = new();
    private IPopupFactory popupFactory = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    /// <summary>Further gains of the same character are added to the one that is shown.</summary>
    public static void Show(IPopupFactory popupFactory, MonsterInstanceDetails details, long delta, bool hideChibi)
    {
        if (popupFactory.FindTopPopup<PowerUpView>() is { } shown)
        {
            if (shown.ViewModel.Details?.Name == details.Name)
            {
                shown.Reload(details, delta, hideChibi);
                return;
            }
            popupFactory.CloseThisPopupAsync(shown).Forget();
        }
        popupFactory.ShowPinnedPopupAsync<PowerUpView>(details, delta, hideChibi).Forget();
    }

    public static void Close(IPopupFactory popupFactory)
    {
        if (popupFactory.FindTopPopup<PowerUpView>() is { } shown)
            popupFactory.CloseThisPopupAsync(shown).Forget();
    }

    [Inject]
    public void Constructor(IPopupFactory popups) => popupFactory = popups;

    public void Reload(MonsterInstanceDetails details, long delta, bool hideChibi) => Initialize(details, ViewModel.Delta + delta, hideChibi);

    protected override void OnViewInitialize(object?[]? userObjects) =>
        Initialize(GetUserObjectOrDefault<MonsterInstanceDetails>(userObjects, 0), GetUserObjectOrDefault(userObjects, 1, 0L),
            GetUserObjectOrDefault(userObjects, 2, false));

    protected override void OnViewExit() => closing.Cancel();

    private void Initialize(MonsterInstanceDetails? details, long delta, bool hideChibi)
    {
        ViewModel.Initialize(defaultAnimations.ElementAtOrDefault(Host.Random.Next(Math.Max(defaultAnimations.Count, 1))), details, delta, hideChibi);
        AutoCloseAsync(closing.Begin(DestroyToken)).Forget();
    }

    private async Task AutoCloseAsync(CancellationToken cancel)
    {
        await Wait.Seconds(timeToLive, cancel);
        await popupFactory.CloseThisPopupAsync(this);
    }
}
