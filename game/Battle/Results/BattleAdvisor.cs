using Autofac.Features.OwnedInstances;
using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public enum BattleRemedy { Luck, Team, Training }

/// <summary>One sentence about what would have helped.</summary>
public sealed record BattleAdvice(BattleRemedy Remedy, string TextKey, params object?[] Args)
{
    /// <summary>Those of the team who must first dress better or awaken, which costs nothing.</summary>
    public IReadOnlyList<string> Unready { get; init; } = [];
}

/// <summary>Fights a lost battle again on trial, with other luck, another friend or more levels, by the rules that decided it.</summary>
[GameService]
public sealed class BattleAdvisor(
    Func<Owned<Battle>> battles, INLInventoryProvider inventory, IModelMultiContainerProvider catalogues, ILocalization localization, IEnumerable<ITrainingNotices> training)
{
    private const int Trials = 10;
    private const int OftenEnough = 6;

    /// <summary>From here on it was bad luck.</summary>
    private const int EvenChance = 4;
    private const int FriendsAsked = 5;
    private static readonly int[] lessons = [2, 5, 10, 20];

    /// <param name="lost">By its first side.</param>
    /// <param name="isOver">Nobody waits for the answer any more.</param>
    /// <returns>Nothing if none of it would do.</returns>
    public async Task<BattleAdvice?> FindAsync(ServerBattleConfig lost, Func<bool> isOver)
    {
        var team = lost.P1Mobs!;
        var before = await CountWinsAsync(lost, team, isOver);
        if (before >= EvenChance)
            return new(BattleRemedy.Luck, "UI/BattleTipLuck", before, Trials);

        var free = Constants.PLATOON_SIZE - team.Count;
        if (free > 0 && Bench(team, null).Take(free).ToArray() is { Length: > 0 } idle)
        {
            var wins = await CountWinsAsync(lost, [.. team, .. idle], isOver);
            if (wins >= OftenEnough)
                return new(BattleRemedy.Team, "UI/BattleTipJoin", free, wins, Trials);
        }
        var ready = training.Aggregate(team, static (x, y) => y.MakeReady(x));
        string[] unready = [.. team.Zip(ready).Where(static x => !x.First.ContentsAreEqual(x.Second)).Select(static x => x.First.ModelType)];
        if (unready.Length > 0)
        {
            var wins = await CountWinsAsync(lost, ready, isOver);
            if (wins >= EvenChance)
                return Train("UI/BattleTipThen", wins, Trials);
        }
        var (foe, weakest) = (lost.P2Mobs![0], team.MinBy(static x => x.Xp)!);
        // A beginner would only be lucky there.
        foreach (var friend in Bench(team, foe).Where(x => Tables.CharLevel(x.Xp) * 2 > Tables.CharLevel(weakest.Xp)).Take(FriendsAsked).ToArray())
        {
            var wins = await CountWinsAsync(lost, team.ConvertAll(x => x == weakest ? friend : x), isOver);
            if (wins >= OftenEnough)
                return new(BattleRemedy.Team, IsStrong(friend, foe) ? "UI/BattleTipElement" : "UI/BattleTipFriend", NameOf(friend), NameOf(weakest), wins, Trials);
        }
        // Where somebody stands at their limit, lifting it is nearly all that the next levels bring.
        var limited = ready.Where(StandsAtLimit).OrderBy(static x => x.Xp).ToArray();
        for (var lifted = 1; lifted <= limited.Length; lifted++)
        {
            var pupils = limited[..lifted];
            var wins = await CountWinsAsync(lost, ready.ConvertAll(x => pupils.Contains(x) ? Teach(x, lessons[0]) : x), isOver);
            if (wins >= OftenEnough)
            {
                return CountMissingApples(pupils) is > 0 and var missing
                    ? Train("UI/BattleTipLimitLater", lifted, wins, Trials, missing)
                    : Train("UI/BattleTipLimit", lifted, wins, Trials);
            }
        }
        foreach (var levels in lessons)
        {
            var wins = await CountWinsAsync(lost, ready.ConvertAll(x => Teach(x, levels)), isOver);
            if (wins >= OftenEnough)
            {
                return CountMissingSeeds(ready, levels) is > 0 and var missing
                    ? Train("UI/BattleTipLevelsLater", levels, wins, Trials, missing)
                    : Train("UI/BattleTipLevels", levels, wins, Trials);
            }
        }
        return null;

        BattleAdvice Train(string text, params object?[] args) => new(BattleRemedy.Training, text, args) { Unready = unready };
    }

    /// <summary>Whoever is strong against that foe comes first, then whoever has learned most.</summary>
    private IEnumerable<MonsterInstance> Bench(List<MonsterInstance> team, MonsterInstance? foe)
    {
        var busy = team.Select(x => ModelOf(x).CharacterName).ToHashSet();
        return inventory.GetMonsters().Where(x => !busy.Contains(ModelOf(x).CharacterName)).OrderByDescending(x => foe is not null && IsStrong(x, foe)).ThenByDescending(static x => x.Xp);
    }

    private bool IsStrong(MonsterInstance friend, MonsterInstance foe) => Damage.IsElementStrongAgainst(ModelOf(friend).Element, ModelOf(foe).Element);

    private Monster ModelOf(MonsterInstance character) => catalogues.GetProvider<Monster>().Get(character.ModelType)!;

    private string? NameOf(MonsterInstance character) => localization.GetLocalizedString(ModelOf(character).NameKey, "Monsters");

    private bool StandsAtLimit(MonsterInstance character) =>
        character.LimitBreak < Tables.MaxLimitBreaks(ModelOf(character).Rarity) && Tables.CharLevel(character.Xp) + lessons[0] > Tables.MaxCharacterLevel(character.LimitBreak);

    /// <summary>To lift the limit of each of them once.</summary>
    private long CountMissingApples(MonsterInstance[] pupils)
    {
        var cost = new PackagePayout();
        foreach (var pupil in pupils.Select(CommonUtils.Copy))
        {
            pupil.Monster = ModelOf(pupil);
            foreach (var (item, count) in Tables.CostToImproveCharacter(pupil, new() { LimitBreaksToAdd = 1 }).ImproveItems!)
                cost.AddImproveItems(item, count);
        }
        var apples = CurrencyCost.ImproveItems(cost.ImproveItems, inventory, ImproveItemName.LimBreakFruit);
        return apples.Cost - apples.Held;
    }

    private long CountMissingSeeds(List<MonsterInstance> pupils, int levels) =>
        pupils.Sum(x => Teach(x, levels).Xp - x.Xp) - inventory.GetAmount(InventoryKeys.ImproveItem(nameof(ImproveItemName.ExpSeed)));

    private static MonsterInstance Teach(MonsterInstance character, int levels)
    {
        var pupil = CommonUtils.Copy(character);
        var level = Tables.CharLevel(character.Xp) + levels;
        (pupil.Xp, pupil.LimitBreak) = (Tables.CharXpAtLevel(level), Math.Max(character.LimitBreak, (level - 1) / Tables.LEVEL_CAP));
        return pupil;
    }

    /// <summary>One fight a frame, so that the screen goes on.</summary>
    private async Task<int> CountWinsAsync(ServerBattleConfig lost, List<MonsterInstance> team, Func<bool> isOver)
    {
        var wins = 0;
        for (var seed = 0; seed < Trials && !isOver(); seed++)
        {
            // A battle changes who takes part in it.
            var trial = CommonUtils.Copy(lost);
            trial.P1Mobs = team.ConvertAll(CommonUtils.Copy);
            using var battle = battles();
            battle.Value.SetBattleView(new BattleViewStub());
            var (one, two) = trial.CreateLineups();
            battle.Value.StartBattle(one, two, seed);
            wins += battle.Value.Winner == lost.P1 ? 1 : 0;
            await Wait.Frames(1);
        }
        return wins;
    }
}
