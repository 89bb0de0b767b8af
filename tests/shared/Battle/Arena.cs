using Brindle.Battle;
using Duskmere;

namespace Nightlore.Tests;

/// <summary>
/// A small battle between "Home" and "Away" for tests. Every monster has 1000 hit points, and a plain "Hit" takes 100.
/// Home1 acts first, at time 0, then Home2 at 10, and so on, then Away1. Both sides wait for picks.
/// </summary>
internal sealed class Arena : IModelMultiContainerProvider
{
    private readonly List<Model> models = [];

    public Arena(int home = 2, int away = 2)
    {
        HomeLineup = MakeLineup("Home", home, 1000);
        AwayLineup = MakeLineup("Away", away, 1000 - 100 * home);
        Add(new BattleTargeting { Name = "One", EnemyTargets = 1 });
        Add(new BattleTargeting { Name = "Self", Self = true });
        Add(new BattleTargeting { Name = "Enemies", TargetAllEnemy = true });
        Add(new BattleTargeting { Name = "Friends", TargetAllFriendly = true });
        Add(new BattleTargeting { Name = "All", TargetAll = true });
        Ability("Hit", "One", new DamageAbilityComponent());
        Buff("Mark");
    }

    public BattleLineup HomeLineup { get; }

    public BattleLineup AwayLineup { get; }

    public BattleRecorder View { get; } = new(withUpdates: true);

    /// <summary>The kinds of packets that the view received, such as "Attack Update Prompt".</summary>
    public string PacketKinds => string.Join(' ', View.Packets.Select(packet => packet switch
    {
        MonsterAttackPacket => "Attack",
        BattleUpdatePacket => "Update",
        EffectBattlePacket => "Effect",
        BattleQueueChangePacket => "QueueChange",
        PromptAbilityPickPacket => "Prompt",
        _ => packet.GetType().Name,
    }));

    public Battle Battle { get; private set; } = null!;

    public BattleTeam Home => Battle.GetTeams()[0];

    public BattleTeam Away => Battle.GetTeams()[1];

    public BattleMonsterInstance Home1 => this["Home1"];

    public BattleMonsterInstance Home2 => this["Home2"];

    public BattleMonsterInstance Away1 => this["Away1"];

    public BattleMonsterInstance Away2 => this["Away2"];

    public IBattleStatPresetProvider BattleStatsProvider { get; set; } = new BattleStatPresetProvider(new BattleStatPresets());

    public RelationshipBuffs? Buffs => null;

    public float CampusStatBonus => 0;

    public BattleMonsterInstance this[string name] =>
        Home.AllMonsters().Concat(Away.AllMonsters()).First(monster => monster.Mi!.ModelType == name);

    public T Add<T>(T model)
        where T : Model
    {
        models.RemoveAll(old => old is T && old.Name == model.Name);
        models.Add(model);
        return model;
    }

    public Buff Buff(string name, params BuffComponent[] components)
    {
        return Add(new Buff { Name = name, Components = Register(name, components) });
    }

    public Ability Ability(string name, string targeting, params AbilityComponent[] components)
    {
        Add(new AbilityConfig { Name = name, Components = Register(name, components) });
        return Add(new Ability { Name = name, Config = name, Targeting = targeting, TUCost = 100 });
    }

    public MonsterConditions Condition(string name, BattleCondition? question = null)
    {
        var condition = Add(new MonsterConditions { Name = name });
        if (question != null)
        {
            typeof(MonsterConditions).GetProperty(question.GetType().Name)!.SetValue(condition, question);
        }

        return condition;
    }

    public Monster Record(string name) => Get<Monster>(name)!;

    public Arena Start(int seed = 1)
    {
        Battle = Battle.Over(this);
        Battle.SetBattleView(View);
        Battle.StartBattle(HomeLineup, AwayLineup, seed);
        return this;
    }

    /// <summary>The monster at the front acts, and the battle runs on to the next pick.</summary>
    public MonsterAttackPacket Act(string ability, params BattleMonsterInstance[] targets)
    {
        var before = View.Packets.Count;
        Battle.ReceivePacket(new AbilityPickedPacket { ability = ability, targets = [.. targets.Select(target => target.Id)] });
        return View.Packets.Skip(before).OfType<MonsterAttackPacket>().First();
    }

    public void Pass() => Battle.ReceivePacket(new AbilityPickedPacket { ability = Brindle.Battle.Ability.PASS_ABILITY });

    /// <summary>Applies a buff as if between two turns.</summary>
    public BuffInstance Give(string buff, BattleMonsterInstance target, BattleMonsterInstance? source = null)
    {
        Battle.ApplyBuff(buff, target, source ?? target);
        var given = target.Buffs.LastOrDefault(held => held.ModelType == buff);
        Settle();
        return given!;
    }

    public void PassTime(int tu)
    {
        Battle.NotifyTimePassed(tu);
        Settle();
    }

    /// <summary>Performs what was put off to the end of the step.</summary>
    public void Settle() => Battle.ChangeStep(new EmptyStep(Battle));

    public long Damage(BattleMonsterInstance attacker, BattleMonsterInstance defender, long amount, bool deal = true)
    {
        var dealt = Battle.DealDamage(new Damage(amount, attacker, defender) { NotifyHit = true, NotifyHurt = true, AssignKiller = true }, deal);
        Settle();
        return dealt;
    }

    public M? Get<M>(string name)
        where M : Model
    {
        return models.OfType<M>().FirstOrDefault(model => model.Name == name);
    }

    public Model? Find(string? name) => models.Find(model => model.Name == name);

    public IModelContainerProvider<M> GetProvider<M>()
        where M : Model
    {
        return new Provider<M>(this);
    }

    public IEnumerable<M> GetAll<M>()
        where M : Model
    {
        return models.OfType<M>();
    }

    private List<string> Register<T>(string owner, T[] components)
        where T : BaseComponent
    {
        var names = new List<string>();
        foreach (var component in components)
        {
            component.Name = $"{owner}.{names.Count}";
            names.Add(Add<T>(component).Name);
        }

        return names;
    }

    private BattleLineup MakeLineup(string id, int size, int speed)
    {
        var lineup = new BattleLineup([], id) { OverrideStats = [] };
        for (var i = 1; i <= size; i++)
        {
            Add(new Monster { Name = id + i, ActiveSkills = ["Hit"], Speed = speed - 100 * (i - 1) });
            var instance = new MonsterInstance { ModelType = id + i };
            lineup.Lineup!.Add(instance);
            lineup.OverrideStats[instance] = Enum.GetValues<BattleStats>().ToDictionary(stat => stat, _ => 500L);
            lineup.OverrideStats[instance][BattleStats.HP] = 1000;
        }

        return lineup;
    }

    private sealed class Provider<M>(Arena arena) : IModelContainerProvider<M>
        where M : Model
    {
        public M? Get(string type) => arena.Get<M>(type);
    }

    private sealed class EmptyStep(Battle battle) : BattleStep(battle)
    {
        public override BattleStep? DoStep() => null;
    }
}
