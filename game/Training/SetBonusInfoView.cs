using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What a set gives to whoever wears this many pieces of it.</summary>
public sealed record SetBonusLevel(int Pieces, bool IsActive, string Stat, float Percent)
{
    public bool HasBonus => Stat.Length > 0;
}

public sealed partial class SetBonusInfoViewViewModel(IBattleStatPresetProvider presets) : VisualViewModelBase
{
    private const int MostPieces = 4;

    [ObservableProperty] private SetModel? setModel;

    /// <summary>For one piece, two, three and four.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasBonus))] private SetBonusLevel[] levels = [];

    public bool HasBonus => Array.Exists(Levels, static x => x.HasBonus);

    public void InitializeFromPlayerData(SetModel? shown)
    {
        SetModel = shown;
        var scalars = shown?.Name is { } name ? presets.GetSetScalars(name) : [];
        Levels = [.. Enumerable.Range(1, MostPieces).Select(pieces => scalars.TryGetValue(pieces, out var bonus)
            ? new SetBonusLevel(pieces, shown!.Count >= pieces, bonus.Stat.ToString(), Maths.Percent(bonus.Scalar))
            : new SetBonusLevel(pieces, shown?.Count >= pieces, "", 0))];
    }
}

/// <remarks>User object: the <see cref="SetModel"/>.</remarks>
public sealed class SetBonusInfoView : UICanvasComponentView<SetBonusInfoViewViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.InitializeFromPlayerData(GetUserObjectOrDefault<SetModel>(userObjects, 0));
}
