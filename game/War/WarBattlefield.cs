using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The field in front of a castle: the two fighting teams and, behind them, the teams that wait. New teams walk in from the edge.</summary>
public sealed class WarBattlefield : Component
{
    private const int MostShown = 4;
    private const float SizeBehind = 0.55f;
    private const float SecondsToWalk = 0.4f;
    private const float DrivenBack = 70;

    /// <summary>Distances from the middle: the fighter, the waiting teams, and the edge from which new teams walk in.</summary>
    private static readonly float[] places = [210, 330, 390, 445, 620];

    [Authored] private SceneObject fighterTemplate = null!;
    [Inject] private IAssetCatalogService assets = null!;

    private readonly Dictionary<string, WarCharacterSkeletonController> fighters = [];

    public WarCharacterSkeletonController? FighterOf(string? team) => fighters.GetValueOrDefault(team ?? "");

    /// <param name="attackers">Teams by place; null keeps a place free.</param>
    /// <param name="figureOf">Finds the character who stands for a team; null while it is unknown.</param>
    /// <param name="beaten">The team that has just lost: it falls as it leaves.</param>
    public void Arrange(List<string?> attackers, List<string?> defenders, Func<string, string?> figureOf, string? beaten, bool atOnce)
    {
        var (left, right) = (attackers.Take(MostShown).ToArray(), defenders.Take(MostShown).ToArray());
        foreach (var (team, fighter) in fighters.Where(x => !left.Contains(x.Key) && !right.Contains(x.Key)).ToArray())
        {
            fighters.Remove(team);
            fighter.Leave(atOnce ? 0 : SecondsToWalk, team == beaten);
        }
        Arrange(left, isLeft: true, figureOf, atOnce);
        Arrange(right, isLeft: false, figureOf, atOnce);
    }

    /// <summary>Pushes back the team that is hit, and those behind it less and less.</summary>
    public void DriveBack(List<string?> teams)
    {
        for (var place = 0; place < teams.Count; place++)
            FighterOf(teams[place])?.DriveBack(DrivenBack / Math.Max(1, place * 2));
    }

    private void Arrange(string?[] teams, bool isLeft, Func<string, string?> figureOf, bool atOnce)
    {
        var side = isLeft ? -1 : 1;
        // Drawn last, so that the fighter covers the teams behind.
        for (var place = teams.Length - 1; place >= 0; place--)
        {
            if (teams[place] is not { } team)
                continue;
            if (!fighters.TryGetValue(team, out var fighter))
            {
                fighters.Add(team, fighter = ObjectCopier.Copy(fighterTemplate, Transform).GetComponent<WarCharacterSkeletonController>()!);
                fighter.SceneObject.Name = isLeft ? $"Attacker {team}" : $"Defender {team}";
                fighter.WalkTo(side * places[^1], SizeBehind, 0);
            }
            if (figureOf(team) is { } figure && assets.GetScope(SceneObject) is { } scope)
                fighter.ShowAsync(figure, scope).Forget();
            fighter.LooksRight = isLeft;
            fighter.Rest(WarCharacterSkeletonController.Ready);
            fighter.WalkTo(side * places[place], place == 0 ? 1 : SizeBehind, atOnce ? 0 : SecondsToWalk + 0.1f * place);
            fighter.Transform.SetAsLastSibling();
        }
    }
}
