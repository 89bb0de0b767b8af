/*
 * Plays single skills of the sample world in small fights and checks what they leave behind. Start
 * builds a fight between monsters given by name and hands the turn to the first at home; the test
 * then arranges hit points or time. Use performs a skill and settles what it put off, and only
 * then are the results read. Expected values depend on the sample content, so a change to a skill
 * or a monster there can fail a test here.
 */
using Brindle.Battle;
using Duskmere;
using Xunit;

namespace Nightlore.Tests;

/// <summary>Skills of the sample world do what their descriptions promise, also where their parts could get in each other's way.</summary>
public class SkillTests
{
    private static readonly ContentFolder content = new(SampleContent.Find());

    [Fact]
    public void Applause_is_for_friends_who_have_fought_for_a_while_and_for_the_user()
    {
        using var battle = Start("CharEmiAcademy monLostUmbrella monLostUmbrella", "monBookworm");
        var (user, friend) = (battle.GetTeams()[0].ActiveMonsters[0]!, battle.GetTeams()[0].ActiveMonsters[1]!);
        Assert.False(battle.IsAbilityUsable("Applause", out _));

        // At the very start the skill is refused, as no friend has been in the fight for long
        // enough. Time passes here without anyone taking a turn.
        battle.NotifyTimePassed(150);
        Assert.True(battle.IsAbilityUsable("Applause", out _));
        Use(battle, "Applause");

        Assert.Equal(Battle.STARTING_SPIRIT + 1, friend.Spirit);
        Assert.Equal(Battle.STARTING_SPIRIT + 2, user.Spirit);
    }

    /// <summary>Of those who meet a skill's condition, it takes the one with the fewest or the most hit points, whoever else has fewer or more.</summary>
    [Theory]
    [InlineData("CharVerAcademy", "LightsOut", 0.3, 0.2, 0)]
    [InlineData("CharNorAcademy", "HalfMeasures", 0.5, 0.9, 0.5)]
    public void A_skill_with_a_condition_finds_whom_it_can_affect(string who, string skill, double first, double second, double left)
    {
        // The order of the enemies differs by skill, so that the first is the one the condition
        // must spare.
        using var battle = Start(who, skill == "LightsOut" ? "monDustbunny monLostUmbrella" : "monLostUmbrella monDustbunny");
        var (spared, met) = (battle.GetTeams()[1].ActiveMonsters[0]!, battle.GetTeams()[1].ActiveMonsters[1]!);
        (spared.Hp, met.Hp) = ((long)(spared.MaxHp * first), (long)(met.MaxHp * second));
        var before = spared.Hp;
        // Guards the setup: the spared one has to be the more tempting by hit points alone, with
        // fewer for LightsOut and no fewer for HalfMeasures. Otherwise a skill that ignored its
        // condition could still pass.
        Assert.Equal(skill == "LightsOut", before < met.Hp);
        Use(battle, skill);

        // A deadly blow may push hit points below 0, which counts as 0 here.
        Assert.Equal((before, (long)(met.MaxHp * left)), (spared.Hp, Math.Max(0, met.Hp)));
    }

    [Fact]
    public void The_last_in_reserve_replaces_whom_swapped_seats_defeat()
    {
        using var battle = Start("CharVicAcademy", "monDustbunny monDustbunny monDustbunny monDustbunny monRootling monBookworm");
        // With 1 hit point each, whoever the skill strikes is defeated.
        foreach (var enemy in battle.GetTeams()[1].Field)
        {
            enemy.Hp = 1;
        }

        Use(battle, "SwapSeats");

        Assert.True(battle.HasPendingDeaths);
        // The reserve began with monRootling and then monBookworm. While the deaths still wait to
        // be handled, monBookworm has moved to the front and is next to come in.
        Assert.Equal("monBookworm", battle.GetTeams()[1].Reinforcements[0].Mi!.ModelType);
    }

    [Fact]
    public void An_umbrella_takes_over_from_the_understudy_whoever_falls_with_him()
    {
        // Twenty seeds, so that the result can't come from one lucky order of events.
        for (var seed = 1; seed <= 20; seed++)
        {
            using var battle = Start("CharJasAcademy monBookworm monBookworm", "monDustbunny", seed);
            var team = battle.GetTeams()[0];
            // Setting hit points to 0 defeats nobody yet; DoMonsterDeaths does. Three monsters
            // leave no reserve at first, so the umbrella found there must have been brought by the
            // deaths.
            team.ActiveMonsters[0]!.Hp = team.ActiveMonsters[1]!.Hp = 0;
            battle.DoMonsterDeaths();
            Settle(battle);

            Assert.Equal("monLostUmbrella", Assert.Single(team.Reinforcements).Mi!.ModelType);
        }
    }

    [Theory]
    [InlineData("CharSilAcademy", false)]
    [InlineData("CharSilAcademy monLostUmbrella", true)]
    public void Nobody_hides_alone(string team, bool usable)
    {
        using var battle = Start(team, "monDustbunny");
        Assert.Equal(usable, battle.IsAbilityUsable("BehindTheCurtain", out _));
    }

    /// <summary>It neither heals hurt enemies nor gives up a friend for a blow, unless that blow ends the fight. Players may do both.</summary>
    [Theory]
    [InlineData("CharTobAcademy monLostUmbrella", "Nightcap", 1, false, "Nightcap")]
    [InlineData("CharTobAcademy monLostUmbrella", "Nightcap", 0.7, false, "InkSplash")]
    [InlineData("CharTobAcademy monLostUmbrella", "Nightcap", 0.7, true, "InkSplash")]
    [InlineData("CharPerAcademy monLostUmbrella monLostUmbrella monLostUmbrella monLostUmbrella", "SendTheApprentice", 1, false, "InkSplash")]
    [InlineData("CharPerAcademy monLostUmbrella monLostUmbrella monLostUmbrella monLostUmbrella", "SendTheApprentice", 1, true, "InkSplash")]
    [InlineData("CharPerAcademy monLostUmbrella monLostUmbrella monLostUmbrella monLostUmbrella", "SendTheApprentice", 0.7, false, "SendTheApprentice")]
    public void The_computer_does_its_own_side_no_harm(string team, string skill, double enemyHp, bool isEnemyAsleep, string expected)
    {
        using var battle = Start(team, "monSuitOfArmour");
        var (home, enemy) = (battle.GetTeams()[0], battle.GetTeams()[1].ActiveMonsters[0]!);
        // Without team energy, nothing better can be chosen.
        home.Spirit = 0;
        // A hurt friend gives the computer a reason to heal, so turning down Nightcap must come
        // from the hurt enemy.
        home.ActiveMonsters[1]!.Hp /= 2;
        enemy.Hp = (long)(enemy.MaxHp * enemyHp);
        if (isEnemyAsleep)
            battle.ApplyBuff("SoundAsleep", enemy, home.ActiveMonsters[0]!);

        // The skill has to be usable, or its absence from the pick would say nothing about the
        // computer's judgement.
        Assert.True(battle.IsAbilityUsable(skill, out _));
        var pick = battle.ResolveAiForActive();
        Assert.Equal(expected, pick.ability);
        if (expected == "InkSplash")
            Assert.Equal([enemy.Id], pick.targets);
    }

    /// <summary>A fight in which it is the turn of the first in <paramref name="home"/>.</summary>
    private static Battle Start(string home, string away, int seed = 1)
    {
        var battle = Battle.Over(content);
        battle.SetBattleView(new BattleRecorder(withUpdates: false));
        battle.StartBattle(Lineup("Home", home), Lineup("Away", away), seed);
        // Gives the first at home the turn, however fast the others are. The caller has to dispose
        // of the battle.
        battle.MoveMonsterToTu(battle.GetTeams()[0].ActiveMonsters[0]!, 0);
        return battle;

        static BattleLineup Lineup(string id, string names) => new([.. names.Split(' ').Select(name => new MonsterInstance { ModelType = name })], id);
    }

    private static void Use(Battle battle, string skill)
    {
        Assert.True(battle.IsAbilityUsable(skill, out var failure), failure);
        // The target list is empty because the skills used here find their targets by their own
        // rules.
        battle.ExecuteAbility(skill, []);
        Settle(battle);
    }

    /// <summary>Performs what was put off to the end of the step.</summary>
    private static void Settle(Battle battle) => battle.ChangeStep(new EmptyStep(battle));

    private sealed class EmptyStep(Battle battle) : BattleStep(battle)
    {
        /// <summary>
        /// There is nothing to do and no step to follow; changing to this step is what counts.
        /// </summary>
        public override BattleStep? DoStep() => null;
    }
}
