using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Plays the fights over a castle: the two fighters large above, and the waiting teams on the field. The server has decided who wins.</summary>
public sealed partial class WarStage : Component
{
    private const float SecondsOfVersus = 0.8f;

    [Authored] private WarBattlefield field = null!;
    [Authored] private WarTopCharacter attacker = null!;
    [Authored] private WarTopCharacter defender = null!;

    /// <summary>The sign between two fighters who meet.</summary>
    [Authored] private CanvasGroup versus = null!;

    [Inject] private IAssetCatalogService assets = null!;

    /// <summary>True while another screen covers the stage: then fights play without sound.</summary>
    public bool IsCovered { get; set; }

    private IAssetScope Scope => assets.GetScope(SceneObject) ?? throw new InvalidOperationException($"Nobody above {Name} owns assets.");

    /// <summary>Shows a state without a fight.</summary>
    public void Show(WarBattleState state, WarSide? attacks, WarSide? defends, Func<string, string?> figureOf, bool atOnce)
    {
        Show(attacks, defends, figureOf);
        attacker.ShowResult(ResultOf(attacks, state, attacks: true), atOnce);
        defender.ShowResult(ResultOf(defends, state, attacks: false), atOnce);
        field.Arrange(state.PlacesOf(attackers: true), state.PlacesOf(attackers: false), figureOf,
            state.Battle is { AttackerWon: var won } ? state.FighterOf(!won) : null, atOnce);
    }

    /// <param name="meet">Called when the stage is free for the new fighters, to show who they are.</param>
    /// <param name="decide">Called when the fight is over, to show who has won.</param>
    public async Task FightAsync(
        WarBattleState state, WarSide? attacks, WarSide? defends, Func<string, string?> figureOf,
        Action meet, Action decide, float speed, CancellationToken left)
    {
        // A fade also ends when the stage is destroyed.
        using var end = CancellationTokenSource.CreateLinkedTokenSource(left, DestroyToken);
        var cancel = end.Token;
        WarTopCharacter[] changed = [.. new[] { (Top: attacker, Side: attacks), (Top: defender, Side: defends) }.Where(static x => x.Top.Team != x.Side?.Key)
            .Select(static x => x.Top)];
        await Task.WhenAll(changed.Select(x => x.LeaveAsync(speed)));
        cancel.ThrowIfCancellationRequested();
        attacker.ShowResult(null, atOnce: true);
        defender.ShowResult(null, atOnce: true);
        Show(attacks, defends, figureOf);
        meet();
        if (state.Battle is { Attacker: not null, Defender: not null })
            ShowVersus();
        var (first, second) = (state.TeamsOf(attackers: true, beforeFight: true), state.TeamsOf(attackers: false, beforeFight: true));
        field.Arrange([.. first], [.. second], figureOf, beaten: null, atOnce: false);
        await Task.WhenAll(changed.Select(x => x.EnterAsync(speed)));
        cancel.ThrowIfCancellationRequested();

        var won = state.Battle!.AttackerWon;
        var (winner, loser) = (field.FighterOf(state.FighterOf(won)), field.FighterOf(state.FighterOf(!won)));
        var (topWinner, topLoser) = won ? (attacker, defender) : (defender, attacker);
        await Task.WhenAll(
            PlayAsync(AttackOf(winner), winner, loser, Shows.Everything, () => field.DriveBack([.. won ? second : first]), speed, cancel),
            PlayAsync(AttackOf(topWinner.Character), topWinner.Character, topLoser.Character, Shows.Moves, null, speed, cancel));
        winner?.Rest(WarCharacterSkeletonController.Ready);
        decide();
        topWinner.ShowResult(true, atOnce: false);
        if (topLoser.Team is not null)
            topLoser.ShowResult(false, atOnce: false);
        await PlayAsync(effects.Get("VictoryDefeat"), topWinner.Character, topLoser.Character, Shows.Effects, null, speed, cancel);
    }

    private void Show(WarSide? attacks, WarSide? defends, Func<string, string?> figureOf)
    {
        attacker.SceneObject.SetActive(attacks?.Key is not null || defends?.Key is not null);
        defender.SceneObject.SetActive(attacker.SceneObject.ActiveSelf);
        attacker.Show(attacks, attacks?.Key is { } first ? figureOf(first) : null, Scope);
        defender.Show(defends, defends?.Key is { } second ? figureOf(second) : null, Scope);
    }

    /// <summary>A team that waits for its fight shows no result.</summary>
    private static bool? ResultOf(WarSide? side, WarBattleState state, bool attacks) =>
        side?.Key is { } team && team == state.FighterOf(attacks) ? state.HasWon(attacks) : null;

    private void ShowVersus()
    {
        versus.Alpha = 1;
        versus.Transform.LocalScale = new(0, 0, 1);
        Tween.Scale(versus.Transform, System.Numerics.Vector3.One, SecondsOfVersus / 2).Ease("OutBack");
        Tween.Alpha(versus, 0, SecondsOfVersus / 2).After(SecondsOfVersus);
    }
}
