using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Something that the player had never got before.</summary>
public sealed record FirstOfItsKind(string Name)
{
    public string NameKey => Name + "Name";
    public string DescriptionKey => Name + "Description";
}

public sealed partial class RewardsLootViewModel(PlayerSave save) : VisualViewModelBase
{
    /// <summary>All bundles as one.</summary>
    [ObservableProperty] private PackagePayout? rewardPackage;

    /// <summary>False for a moment, so that nobody taps the rewards away unseen.</summary>
    [ObservableProperty] private bool canClose;

    /// <summary>What it is good for is told once, for two things at a time.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasFirst))] private FirstOfItsKind? first;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasSecond))] private FirstOfItsKind? second;

    public bool HasFirst => First is not null;
    public bool HasSecond => Second is not null;

    public void Initialize(float delay)
    {
        Explain();
        CloseDelay(delay).Forget();
    }

    private void Explain()
    {
        if (save.Data is not { } data || RewardPackage is not { } all)
            return;
        string[] news = [.. (all.Currency?.Keys ?? Enumerable.Empty<string>()).Concat(all.ImproveItems?.Keys.Select(static x => $"{x}") ?? []).Where(x => !data.GetCustomBool("Got" + x, otherwise: false)).Take(2)];
        if (news.Length == 0)
            return;
        (First, Second) = (new(news[0]), news.Length > 1 ? new(news[1]) : null);
        foreach (var name in news)
            data.SetCustomBool("Got" + name, true);
        save.WriteAsync().Forget();
    }

    public async Task CloseDelay(float delay)
    {
        await Wait.Seconds((int)(delay * 1000) / 1000.0);
        CanClose = true;
    }
}

/// <summary>Shows what the player received.</summary>
/// <remarks>User objects: the bundles.</remarks>
public class RewardsLootView : UICanvasComponentView<RewardsLootViewModel>
{
    private const float HeightForAll = 2100;

    [Authored] private PackageItemDataContentProvider? rewards;
    [Authored] private GridView? gridView;
    [Authored] private float closeDelay = 0.3f;

    /// <summary>Grows with the rewards, up to so many lines.</summary>
    [Authored] private LayoutElement? window;
    [Authored] private int mostLines = 4;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory, params PackagePayout?[] payouts) => ShowAsync(popupFactory, payouts).Forget();

    /// <summary>Ends when the popup is open. Whoever must wait for the player awaits the view's exit.</summary>
    public static Task<RewardsLootView?> ShowAsync(IPopupFactory popupFactory, params PackagePayout?[] payouts) =>
        popupFactory.ShowPopupOnTopAsync<RewardsLootView>([.. payouts]);

    public override bool PreventGlobalBackInput() => !ViewModel.CanClose;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        var all = new PackagePayout();
        foreach (var payout in (userObjects ?? []).OfType<PackagePayout>())
            all.AddPayout(payout);
        ViewModel.RewardPackage = all;
        ViewModel.Initialize(closeDelay);
        // In a low window, what is explained below them takes the place of a line.
        var lines = ViewModel.HasFirst && Host.Part<GameScreen>().Size.Y < HeightForAll ? mostLines - 1 : mostLines;
        if (gridView != null && rewards != null)
            Fit(gridView, rewards.Count, window, lines);
    }

    /// <summary>A few things stand in the middle unless they keep to columns; many take more lines.</summary>
    public static void Fit(GridView grid, int count, LayoutElement? window, int mostLines, bool keepsColumns = false)
    {
        if (grid.FixedCount >= count && !keepsColumns)
        {
            grid.FixedCount = count;
            grid.childAlignment = Align.Center;
        }
        if (window == null)
            return;
        var lines = Math.Clamp((count + grid.FixedCount - 1) / grid.FixedCount, 1, mostLines);
        window.PreferredHeight = lines * (grid.CellSize.Y + grid.Spacing.Y) - grid.Spacing.Y;
    }
}
