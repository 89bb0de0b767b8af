using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Where a cat sits while it visits. It fades in and out, and shows a button while its bounty is open.</summary>
public sealed class HouseCatSlot : Component
{
    private const float FadeSeconds = 2;

    private static readonly string[] Moves = ["sitidle_sw", "sleep_sw", "idle_sw"];

    [Authored] private SkeletonAnimation m_Animation = null!;
    [Authored] private CanvasGroup figure = null!;
    [Authored] private SceneObject bountyButton = null!;
    [Inject] private IAssetCatalogService assets = null!;
    [Inject] private IPopupFactory popups = null!;
    [Inject] private HouseService houses = null!;
    private readonly LatestTask load = new();
    private GuildCatClient? cat;
    private Func<GuildCatClient, Task<bool>>? onClaimBounty;
    private Tween? fade;
    private bool isLeaving;

    /// <summary>Fades the former cat out before the new one appears.</summary>
    public void UpdateToCat(GuildCatClient? next, Func<GuildCatClient, Task<bool>>? claimBounty, bool bountyAvailable)
    {
        if (next is not null && next.ExitUtx < CommonUtils.UnixTimeSeconds())
            next = null;
        onClaimBounty = claimBounty;
        bountyButton.SetActive(next is not null && bountyAvailable);
        if (cat?.Name == next?.Name && !isLeaving)
        {
            cat = next;
            return;
        }
        if (cat is null)
            Enter(next);
        else
            Exit(() => Enter(next));
    }

    [Wired]
    public async Task DoClaimBounty()
    {
        if (cat is not null && onClaimBounty is not null && await onClaimBounty(cat))
            bountyButton.SetActive(false);
    }

    /// <summary>Claims the open bounty; without one, opens the cat's page.</summary>
    [Wired]
    public void Greet()
    {
        if (bountyButton.ActiveSelf)
            DoClaimBounty().Forget();
        else if (cat?.Cat is { } known)
            popups.ShowPopupOnTopAsync<HouseCatProfileView>(houses.Describe(known)).Forget();
    }

    protected override void OnCreated() => figure.Alpha = 0;

    protected override void OnDestroyed() => load.Cancel();

    protected override void OnUpdate()
    {
        if (cat is null || isLeaving || cat.ExitUtx >= CommonUtils.UnixTimeSeconds())
            return;
        bountyButton.SetActive(false);
        Exit(null);
    }

    private void Enter(GuildCatClient? next)
    {
        cat = next;
        if (next is null)
            return;
        ShowAsync(next, load.Begin(DestroyToken)).Forget();
    }

    /// <summary>A newer cat cancels the loading of this one.</summary>
    private async Task ShowAsync(GuildCatClient next, CancellationToken cancel)
    {
        var scope = assets.GetScope(SceneObject) ?? throw new InvalidOperationException($"Nobody above {Name} owns assets.");
        var skeleton = await scope.LoadAssetAssetAsync<Skeleton>(next.Name!.Replace("Guildcat", "SmallCat", StringComparison.Ordinal));
        if (cancel.IsCancellationRequested || skeleton is null)
            return;
        m_Animation.Skeleton = skeleton;
        m_Animation.Play(Moves[next.Slot % Moves.Length], loops: true);
        fade = Tween.Alpha(figure, 1, FadeSeconds);
        figure.BlocksRaycasts = true;
    }

    private void Exit(Action? then)
    {
        fade?.Cancel();
        load.Cancel();
        (isLeaving, figure.BlocksRaycasts) = (true, false);
        fade = Tween.Alpha(figure, 0, FadeSeconds).Then(() =>
        {
            (cat, isLeaving) = (null, false);
            then?.Invoke();
        });
    }
}
