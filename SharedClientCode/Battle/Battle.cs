using Duskmere;

namespace Brindle.Battle;

/// <summary>
/// A turn-based battle between two teams. The same lineups and seed give the same packets on every machine:
/// no clock, no unordered container and no other source of chance takes part in a decision.
/// </summary>
public sealed partial class Battle(
    IModelContainerProvider<Buff> buffs,
    IModelContainerProvider<BuffComponent> buffComponents,
    IModelContainerProvider<Ability> abilities,
    IModelContainerProvider<AbilityComponent> abilityComponents,
    IModelContainerProvider<AbilityConfig> abilityConfigs,
    IModelContainerProvider<BattleTargeting> targetings,
#pragma warning disable CS9113 // The engine only passes on the names of effects; views read their records.
    IModelContainerProvider<AbilityEffect> abilityEffects,
#pragma warning restore CS9113
    IModelContainerProvider<Monster> monsters,
    IModelContainerProvider<PostCard> postCards,
    IModelContainerProvider<Accessory> accessories,
    IModelContainerProvider<SubAccessory> subAccessories,
    IModelContainerProvider<Spirit> spirits,
    IModelContainerProvider<MonsterConditions> monsterConditions,
    IBattleStatPresetProvider statPresets,
    IModelContainerProvider<AbilityAI> abilityAIs) : IDisposable
{
    public const int MAX_SPIRIT = 10;
    public const int STARTING_SPIRIT = 4;
    public const int STARTING_TEAM_SPIRIT = 4;

    /// <summary>Each full stretch of this much battle time gives either team one spirit.</summary>
    public const int TEAM_SPIRIT_REGEN_TU = 100;

    /// <summary>More than this within one call, steps and the changes that they put off, means that the battle will never end.</summary>
    private const int StepLimit = 30000;

    private BattleStep? currentStep;
    private BattleTeam? team1;
    private BattleTeam? team2;
    private IBattleView? battleView;
    private bool viewDirty;
    private int stepsOfCall;
    private readonly Dictionary<int, BattleMonsterInstance> battleMonsterIds = [];
    private readonly Dictionary<int, long> monsterSaveHp = [];
    private readonly BattleQueue battleQueue = new();
    private readonly List<EffectEntry> pendingEffects = [];
    private readonly Queue<IBetweenStepAction> betweenStepActions = [];
    private BattleLineup? lineup1ForLogging;
    private BattleLineup? lineup2ForLogging;

    /// <summary>The id of the winning team. Null until the end, and when both teams fell together.</summary>
    public string? Winner { get; private set; }

    public IBattleRandom Random { get; set; } = new BattleRandom(0);

    /// <summary>Time units since the battle began.</summary>
    public int TimePassed { get; set; }

    /// <summary>Steps run so far.</summary>
    public int StepsRun { get; private set; }

    /// <summary>A battle over the records of one set of catalogues.</summary>
    public static Battle Over(IModelMultiContainerProvider content)
    {
        return new Battle(
            content.GetProvider<Buff>(),
            content.GetProvider<BuffComponent>(),
            content.GetProvider<Ability>(),
            content.GetProvider<AbilityComponent>(),
            content.GetProvider<AbilityConfig>(),
            content.GetProvider<BattleTargeting>(),
            content.GetProvider<AbilityEffect>(),
            content.GetProvider<Monster>(),
            content.GetProvider<PostCard>(),
            content.GetProvider<Accessory>(),
            content.GetProvider<SubAccessory>(),
            content.GetProvider<Spirit>(),
            content.GetProvider<MonsterConditions>(),
            content.BattleStatsProvider,
            content.GetProvider<AbilityAI>());
    }

    public void SetBattleView(IBattleView view) => battleView = view;

    /// <summary>Runs the battle until it first has to wait; with a view that never waits, to its end.</summary>
    public void StartBattle(BattleLineup lineup1, BattleLineup lineup2, int randomSeed)
    {
        if (lineup1.Lineup is not { Count: > 0 } || lineup2.Lineup is not { Count: > 0 })
        {
            throw new InvalidOperationException("Both teams must have valid lineups");
        }

        lineup1ForLogging = lineup1;
        lineup2ForLogging = lineup2;
        if (battleView != null)
        {
            battleView.SendUserInput = ReceivePacket;
            battleView.NotifyReady = ViewNotifyCanContinue;
        }

        Random = new BattleRandom(randomSeed);
        ChangeStep(new StartBattleStep(this, lineup1, lineup2));
        ProcessBattleSteps();
    }

    public void ViewNotifyCanContinue() => ProcessBattleSteps();

    public void ProcessBattleSteps()
    {
        stepsOfCall = 0;
        while (true)
        {
            if (battleView is { CanContinue: false } && !skipping)
            {
                return;
            }

            if (currentStep == null)
            {
                return;
            }

            ChangeStep(currentStep.OrWhatComesFirst());
            if (viewDirty)
            {
                SendBattleUpdatePacket();
            }

            CountStep();
        }
    }

    /// <summary>Runs one step, then the changes that it put off, and then sends the results to the view.</summary>
    public void ChangeStep(BattleStep? step)
    {
        if (step == null)
        {
            return;
        }

        if (team1 != null && team2 != null)
        {
            foreach (var monster in Field)
            {
                monster.RecalculateCachedBattleStats();
            }
        }

        StepsRun++;
        currentStep = step.DoStep();
        if (viewDirty)
        {
            SendBattleUpdatePacket();
        }

        while (betweenStepActions.TryDequeue(out var action))
        {
            action.PerformAction(this);
            CountStep();
        }

        SendPendingEffects();
    }

    /// <summary>
    /// Puts a change off to the end of the step. Slots, waiting lists and buff lists are walked while a step runs
    /// and may not change under the walk.
    /// </summary>
    public void QueueBetweenStepAction(IBetweenStepAction action) => betweenStepActions.Enqueue(action);

    /// <summary>False when only the winner counts: then no packets are built.</summary>
    private bool IsHeard => battleView is not (null or BattleViewStub);

    public void AddPacket(RemoteBattlePacket packet) => battleView?.AddPacket(packet);

    public void LogDebug(string message) => battleView?.LogDebug(message);

    public void LogError(string message) => battleView?.LogError(message);

    public void MarkViewDirty() => viewDirty = true;

    /// <summary>Forgets the view; nothing is reported afterwards.</summary>
    public void Dispose() => battleView = null;

    private void CountStep()
    {
        if (++stepsOfCall >= StepLimit)
        {
            throw new StuckBattleException(
                "Battle got stuck. Aborting:" + CommonUtils.Serialize(lineup1ForLogging!) + CommonUtils.Serialize(lineup2ForLogging!));
        }
    }

    internal void SendBattleUpdatePacket()
    {
        if (battleView is not { IsStub: false })
        {
            return;
        }

        AddPacket(new BattleUpdatePacket
        {
            team1 = team1!.ToData(this, monsterConditions),
            team2 = team2!.ToData(this, monsterConditions),
            queue = battleQueue.GetQueueById(),
            queueJumpers = battleQueue.GetQueueJumpersAndClear(),
        });
        viewDirty = false;
    }

    internal void SendPendingEffects()
    {
        if (pendingEffects.Count == 0)
        {
            return;
        }

        AddPacket(new EffectBattlePacket { effects = [.. pendingEffects] });
        pendingEffects.Clear();
    }

    internal BattleTeam SetupBattleTeam(BattleLineup lineup)
    {
        var team = new BattleTeam
        {
            Ai = lineup.AI,
            Id = lineup.ID,
            PlayerRank = lineup.PlayerRank,
            WarWins = lineup.WarWins,
        };
        foreach (var instance in lineup.Lineup!)
        {
            team.Reinforcements.Add(GenerateBattleMonsterForMonsterInstance(
                instance,
                team,
                lineup.OverrideStats?.GetValueOrDefault(instance),
                lineup.StatBuffs,
                lineup.CampusStatBonus,
                lineup.FinalBaseStatScalar));
        }

        team.Spirit = STARTING_TEAM_SPIRIT;
        team.ExtraPassiveBuffs = lineup.PassiveBuffs;
        return team;
    }

    internal bool IsBattleFinished => team1!.IsEmpty || team2!.IsEmpty;

    internal void FinishBattle()
    {
        if (!IsBattleFinished)
        {
            return;
        }

        if (team1!.IsEmpty && team2!.IsEmpty)
        {
            AddPacket(new BattleFinishedPacket { draw = true });
            return;
        }

        Winner = team1.IsEmpty ? team2!.Id : team1.Id;
        AddPacket(new BattleFinishedPacket { winner = Winner });
    }

    private static T Require<T>(IModelContainerProvider<T> provider, string? name)
        where T : Model
    {
        return (name == null ? null : provider.Get(name))
            ?? throw new KeyNotFoundException($"The battle's content has no {typeof(T).Name} named \"{name}\"");
    }
}
