using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A set's bonus for a number of worn pieces.</summary>
public sealed record SetBonusLevel(int Pieces, bool IsActive, string Stat, float Percent)
{
    private const int MostPieces = 4;

    public bool HasBonus => Stat.Length > 0;

    /// <summary>For one piece, two, three and four.</summary>
    public static SetBonusLevel[] Of(SetModel? set, IBattleStatPresetProvider presets)
    {
        var scalars = set?.Name is { } name ? presets.GetSetScalars(name) : [];
        return [.. Enumerable.Range(1, MostPieces).Select(pieces => scalars.TryGetValue(pieces, out var bonus)
            ? new SetBonusLevel(pieces, set!.Count >= pieces, bonus.Stat.ToString(), Maths.Percent(bonus.Scalar))
            : new SetBonusLevel(pieces, set?.Count >= pieces, "", 0))];
    }
}

public sealed partial class SetBonusInfoViewViewModel(IBattleStatPresetProvider presets) : VisualViewModelBase
{
    [ObservableProperty] private SetModel? setModel;

    /// <summary>For one piece, two, three and four.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasBonus))] private SetBonusLevel[] levels = [];

    public bool HasBonus => Array.Exists(Levels, static x => x.HasBonus);

    /// <summary>The number of worn pieces; without a wearer, the number that is needed.</summary>
    [ObservableProperty] private string piecesKey = "TrainingPieces";

    public void InitializeFromPlayerData(SetModel? shown, bool isWorn = true)
    {
        PiecesKey = isWorn ? "TrainingPieces" : "TrainingSetPieces";
        SetModel = shown;
        Levels = SetBonusLevel.Of(shown, presets);
    }
}

/// <remarks>User objects: the <see cref="SetModel"/>, and false when no character wears it.</remarks>
public sealed class SetBonusInfoView : UICanvasComponentView<SetBonusInfoViewViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.InitializeFromPlayerData(
        GetUserObjectOrDefault<SetModel>(userObjects, 0), userObjects?.ElementAtOrDefault(1) as bool? ?? true);
}
