using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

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

    public bool CanUntrain => onUntrain is not null
        && (Details is { PeculiarityRank: > 0 } or { HistoryLevel: > 0 } or { ArcaneLevel: > 0 } || (ResetLevel && Details is { Track: > 0 }));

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
