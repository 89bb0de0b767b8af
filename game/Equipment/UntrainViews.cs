using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows what comes back before a piece is taken apart. The screen of the piece does it.</summary>
public abstract partial class EquipmentUntrainViewModel(IBattleStatPresetProvider presets) : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanUntrain))] private EquipmentInstanceDetails? details;

    /// <summary>Its plain self.</summary>
    [ObservableProperty] private EquipmentInstanceDetails? untrainDetails;
    [ObservableProperty] private PackagePayout packagePayout = new();

    /// <summary>What the wearer has with the piece as it is, and with its plain self.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasLosses))] private ListModel<StatLine> losses = [];

    /// <summary>A postcard gives its levels back, too.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanUntrain))] private bool resetLevel;
    private Func<bool, PackagePayout?>? onUntrain;

    public bool HasLosses => Losses.Count > 0;

    public bool CanUntrain => onUntrain is not null && (Details is { PeculiarityRank: > 0 } or { HistoryLevel: > 0 } or { ArcaneLevel: > 0 } || (ResetLevel && Details is { Track: > 0 }));

    public void InitializeFromPlayerData(EquipmentInstanceDetails piece, Func<bool, PackagePayout?>? untrain)
    {
        onUntrain = untrain;
        Details = piece;
        Reckon(piece);
    }

    /// <summary>Once for each opening.</summary>
    /// <returns>What has come back.</returns>
    public PackagePayout? Untrain()
    {
        if (!CanUntrain)
            return null;
        var untrain = onUntrain!;
        onUntrain = null;
        OnPropertyChanged(nameof(CanUntrain));
        return untrain(ResetLevel);
    }

    partial void OnResetLevelChanged(bool value)
    {
        if (Details is { } piece)
            Reckon(piece);
    }

    private void Reckon(EquipmentInstanceDetails piece)
    {
        PackagePayout = Tables.Refund(piece.InstanceEquippable, presets, ResetLevel);
        EquipmentInstanceDetails? plain = piece switch
        {
            AccessoryInstanceDetails accessory => accessory.UntrainedCopy(),
            PostCardInstanceDetails card => card.UntrainedCopy(),
            _ => null,
        };
        plain?.Untrain(ResetLevel);
        UntrainDetails = plain;
        Losses = new([.. StatLine.Of(piece.Holder, plain?.Holder).Where(static x => x.Gain < 0)]);
    }
}

public sealed class StatLineCell : ListElementT<StatLine>;

[DefaultListElement(typeof(StatLineCell))]
public sealed class StatLineList : ListModelContentProvider<StatLine>;

public sealed class PostCardUntrainViewModel(IBattleStatPresetProvider presets) : EquipmentUntrainViewModel(presets);

public sealed class AccessoryUntrainViewModel(IBattleStatPresetProvider presets) : EquipmentUntrainViewModel(presets);

/// <remarks>User objects: the piece, and the function that takes it apart. It gets whether the levels go, too, and returns what has come back.</remarks>
public abstract class EquipmentUntrainView<T> : UICanvasComponentView<T> where T : EquipmentUntrainViewModel
{
    private IPopupFactory popupFactory = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Inject]
    public void Constructor(IPopupFactory popups) => popupFactory = popups;

    [Wired]
    public void DoResetLevel(bool reset) => ViewModel.ResetLevel = reset;

    [Wired]
    public void Untrain()
    {
        if (ViewModel.Untrain() is { } refund)
            ShowRefundAsync(refund).Forget();
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        if (GetUserObjectOrDefault<EquipmentInstanceDetails>(userObjects, 0) is { } piece)
            ViewModel.InitializeFromPlayerData(piece, userObjects!.ElementAtOrDefault(1) as Func<bool, PackagePayout?>);
    }

    private async Task ShowRefundAsync(PackagePayout refund)
    {
        if (await RewardsLootView.ShowAsync(popupFactory, refund) is { } rewards)
            await rewards.WaitForExitAsync();
        await popupFactory.CloseThisPopupAsync(this);
    }
}

public sealed class PostCardUntrainView : EquipmentUntrainView<PostCardUntrainViewModel>
{
    public static void Show(IPopupFactory popupFactory, PostCardInstanceDetails card, Func<bool, PackagePayout?> untrain) =>
        popupFactory.ShowPopupOnTopAsync<PostCardUntrainView>(card, untrain).Forget();
}

public sealed class AccessoryUntrainView : EquipmentUntrainView<AccessoryUntrainViewModel>
{
    public static void Show(IPopupFactory popupFactory, AccessoryInstanceDetails accessory, Func<bool, PackagePayout?> untrain) =>
        popupFactory.ShowPopupOnTopAsync<AccessoryUntrainView>(accessory, untrain).Forget();
}
