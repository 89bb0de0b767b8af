/*
 * Tests the course of a battle from the lineups to the winner: the player's prompts and picks,
 * automatic play and skipping, deaths and reinforcements, turn order and battles that cannot end.
 * Most scenarios set up an Arena, call Start, let the active monster act through Act or Pass and
 * read the battle and the packets its view has collected. Tests about pacing put a SlowView in
 * between, which lets the engine run a set number of steps, and send player packets while it
 * stands still.
 */
using Brindle.Battle;
using Duskmere;
using Nightlore.Tests.Characters;
using Xunit;

namespace Nightlore.Tests;

/// <summary>How a battle starts, goes on, waits and ends.</summary>
public class BattleLoopTests
{
    /// <summary>
    /// After Start Home1 has the turn, Home2 is due at 10 and Away1 at 20; the tests on turn order
    /// count with these numbers. Act and Pass move whoever has the turn, on the away side too, as
    /// long as no lineup is set to AI.
    /// </summary>
    private readonly Arena arena = new(home: 2, away: 2);

    [Fact]
    public void A_battle_needs_two_lineups()
    {
        arena.AwayLineup.Lineup!.Clear();
        Assert.Equal("Both teams must have valid lineups", Assert.Throws<InvalidOperationException>(() => arena.Start()).Message);
    }

    /// <summary>
    /// Healing in place of damage means that nobody can fall, so the battle cannot end. The
    /// computer plays both sides, which is why Start itself throws. The message must carry both
    /// lineups as JSON, one directly after the other.
    /// </summary>
    [Fact]
    public void Unarmed_sides_get_stuck_with_both_lineups_in_the_message()
    {
        arena.Ability("Hit", "One", new HealAbilityComponent());
        arena.HomeLineup.AI = arena.AwayLineup.AI = true;
        var stuck = Assert.Throws<StuckBattleException>(() => arena.Start()).Message;
        Assert.StartsWith("Battle got stuck. Aborting:{\"Lineup\":[{\"ModelType\":\"Home1\"", stuck);
        Assert.Contains("}{\"Lineup\":[{\"ModelType\":\"Away1\"", stuck);
    }

    [Fact]
    public void The_engine_waits_for_the_view_unless_the_player_skips()
    {
        var view = new SlowView();
        arena.HomeLineup.AI = arena.AwayLineup.AI = true;
        var battle = Battle.Over(arena);
        battle.SetBattleView(view);
        battle.StartBattle(arena.HomeLineup, arena.AwayLineup, 1);
        // The first step runs without leave from the view, which allows none yet. Two allowed
        // steps later the count is 3. After the skip the battle runs to its end although the view
        // allows no further steps.
        Assert.Equal(1, battle.StepsRun);

        view.StepsAllowed = 2;
        view.NotifyReady!();
        Assert.Equal(3, battle.StepsRun);

        view.SendUserInput!(new SkipBattlePacket());
        view.NotifyReady!();
        Assert.NotNull(battle.Winner);
    }

    /// <summary>A skip must also work just before the player would be asked, because no answer would follow.</summary>
    [Fact]
    public void A_skip_ends_the_battle_whenever_it_comes()
    {
        // Neither side is set to AI, so the skip arrives before, at and after the moment of the
        // first prompt, depending on the steps. Each round fights a new battle over the same
        // arena.
        for (var steps = 0; steps < 8; steps++)
        {
            var view = new SlowView();
            var battle = Battle.Over(arena);
            battle.SetBattleView(view);
            battle.StartBattle(arena.HomeLineup, arena.AwayLineup, 1);
            view.StepsAllowed = steps;
            view.NotifyReady!();
            view.SendUserInput!(new SkipBattlePacket());
            view.NotifyReady!();
            Assert.True(battle.Winner is not null, $"The battle stands still after {steps} steps.");
        }
    }

    /// <summary>
    /// The spirit of monster and team starts at 4, so costs of 5 just miss. HpValue is left at 0
    /// for Never, and nobody has fewer than 0 hit points. Hurt at 1 means anything below full
    /// health, so at the start nobody is recommended as a target.
    /// </summary>
    [Fact]
    public void The_player_is_asked_refused_and_obeyed()
    {
        arena.Condition("Never", new HpValueLessThanBattleCondition());
        arena.Condition("Hurt", new HpPercentLessThanBattleCondition { HpPercent = 1 });
        arena.Ability("Dear", "Self").SpiritCost = 5;
        arena.Ability("Dearer", "Self").TeamSpiritCost = 5;
        arena.Ability("Wrong", "Self").UseCondition = "Never";
        arena.Ability("Once", "One", new DamageAbilityComponent()).UseLimit = 1;
        arena.Get<Ability>("Once")!.RecommendCondition = "Hurt";
        arena.Record("Home1").ActiveSkills = ["Once", "Dear", "Dearer", "Wrong"];
        arena.Start();

        var prompt = arena.View.Packets.OfType<PromptAbilityPickPacket>().Single();
        Assert.Equal((arena.Home1.Id, 4, 4, 100), (prompt.bmi, prompt.spirit, prompt.teamSpirit, prompt.tuCosts["Once"]));
        // A failed condition is reported as its name plus Failure, hence NeverFailure. Once is
        // missing from the list because it can still be used.
        Assert.Equal(["NotEnoughSpiritFailure", "NotEnoughTeamSpiritFailure", "NeverFailure"], prompt.unusable.Values);
        Assert.Empty(prompt.recommended);

        arena.Battle.ReceivePacket(new AbilityPickedPacket { ability = "Dear" });
        Assert.Equal("NotEnoughSpiritFailure", arena.View.Packets.OfType<AbilityPickError>().Single().key);

        // One full round: Home1 and Home2 strike Away1, then Away1 and Away2 strike Home2. After
        // it Home1 is asked again, with the one use of Once spent. The recommendation still names
        // the wounded Away1, although the ability is now unusable.
        arena.Act("Once", arena.Away1);
        Assert.Equal(900, arena.Away1.Hp);
        arena.Act("Hit", arena.Away1);
        arena.Act("Hit", arena.Home2);
        arena.Act("Hit", arena.Home2);
        prompt = arena.View.Packets.OfType<PromptAbilityPickPacket>().Last();
        Assert.Equal("AbilityUsageLimitFailure", prompt.unusable["Once"]);
        Assert.Equal([arena.Away1.Id], prompt.recommended["Once"]);
    }

    /// <summary>
    /// Automatic play makes one attack and then waits for a confirmation. A confirmation with on
    /// set brings the next attack; one without it, as on is false by default, ends automatic play.
    /// </summary>
    [Fact]
    public void Automatic_play_takes_the_open_turn_and_asks_before_the_next()
    {
        arena.Start();
        arena.Battle.ReceivePacket(new AutoPlayPacket());
        Assert.Single(arena.View.Packets.OfType<MonsterAttackPacket>());
        Assert.Single(arena.View.Packets.OfType<ConfirmAutoPacket>());

        arena.Battle.ReceivePacket(new ConfirmAutoPlayPacket { on = true });
        Assert.Equal(2, arena.View.Packets.OfType<MonsterAttackPacket>().Count());

        arena.Battle.ReceivePacket(new ConfirmAutoPlayPacket());
        Assert.False(arena.Battle.IsAutoPlay);

        // The player wasn't asked, so the prompt comes again instead of a turn without a decision.
        arena.Battle.ReceivePacket(new ConfirmAutoPlayPacket { on = true });
        Assert.IsType<PromptAbilityPickPacket>(arena.View.Packets[^1]);
    }

    /// <summary>
    /// The skip arrives while the confirmation is still open. The refusal that follows must not
    /// bring the battle to a halt.
    /// </summary>
    [Fact]
    public void Who_skips_the_battle_is_asked_no_more()
    {
        arena.Start();
        arena.Battle.ReceivePacket(new AutoPlayPacket());
        arena.Battle.ReceivePacket(new SkipBattlePacket());
        arena.Battle.ReceivePacket(new ConfirmAutoPlayPacket());
        Assert.NotNull(arena.Battle.Winner);
    }

    /// <summary>
    /// Home2 moves up from 10 to 0 and Away1 from 20 to 10. Home1 is placed one unit behind Away1,
    /// the first enemy, at 11.
    /// </summary>
    [Fact]
    public void A_pass_waits_until_right_after_the_first_enemy()
    {
        arena.Start();
        arena.Pass();
        Assert.Equal(arena.Home2, arena.Battle.ActiveMonster);
        Assert.Equal((10, 11), (arena.Battle.TuForMonster(arena.Away1), arena.Battle.TuForMonster(arena.Home1)));
    }

    /// <summary>
    /// Time adds up across calls: 95 units bring nothing, and with 110 more the total of 205 brings
    /// 2 points to both teams, from 4 to 6. The 5000 units would bring 50, but 10 is the cap.
    /// </summary>
    [Fact]
    public void Team_spirit_comes_with_every_hundred_time_units()
    {
        arena.Start();
        arena.PassTime(95);
        Assert.Equal(4, arena.Home.Spirit);
        arena.PassTime(110);
        Assert.Equal((6, 6), (arena.Home.Spirit, arena.Away.Spirit));
        arena.PassTime(5000);
        Assert.Equal(10, arena.Home.Spirit);
    }

    /// <summary>
    /// Awakening 1 picks the entry at index 1 of UniqueSkills, so Adept comes and Novice does not.
    /// The team's buffs follow in their listed order, and Ready is last because Opening gives it
    /// when the battle starts.
    /// </summary>
    [Fact]
    public void A_monster_enters_with_its_own_buffs_then_those_of_its_grade_and_its_team()
    {
        arena.Buff("Novice");
        arena.Buff("Adept");
        arena.Buff("Anthem", new BattleStatScalarBuffComponent { Stat = BattleStats.HP, Scalar = 0.5f });
        arena.Record("Home1").PassiveSkills = ["Mark"];
        arena.Record("Home1").UniqueSkills = ["Novice", "Adept"];
        arena.HomeLineup.Lineup![0].Awakening = 1;
        arena.Buff("Ready");
        arena.Buff("Opening", new BuffOnBattleStartBuffComponent { Buffs = ["Ready"], Targeting = "Self" });
        arena.HomeLineup.PassiveBuffs = ["Opening", "Anthem"];
        arena.Start();

        Assert.Equal(["Mark", "Adept", "Opening", "Anthem", "Ready"], arena.Home1.Buffs.Select(buff => buff.ModelType));
        // Anthem raises the maximum by half for the home side, and its monsters begin with the
        // raised value filled, not with 1000 of 1500.
        Assert.Equal((1500, 1500, 1000), (arena.Home1.Hp, arena.Home2.Hp, arena.Away1.Hp));
    }

    /// <summary>A lineup from the server names what its characters wear; the records come from the battle's catalogues.</summary>
    [Fact]
    public void Equipment_counts_in_battle()
    {
        var worn = new Equipped();
        var character = worn.Character;
        // Worked out without a battle, from the same provider, so the test compares two ways to
        // the same stats instead of fixed figures.
        var expected = character.CalculateBattleStats(Equipped.PlayerRank, worn.Provider, null, 0, 0, 1);
        arena.BattleStatsProvider = worn.Provider;
        arena.Add(character.Monster!);
        arena.Add(character.PostCard!.PostCard!);
        arena.Add(character.MainAccessory!.Accessory!);
        arena.Add(character.Spirit![1]!.Spirit!);
        foreach (var accessory in character.SubAccessories!)
        {
            arena.Add(accessory!.SubAccessory!);
        }

        arena.HomeLineup.PlayerRank = Equipped.PlayerRank;
        // The round trip through text leaves the battle with a lineup as it would be sent, so what
        // it lacks has to be found among the records added above.
        arena.HomeLineup.Lineup = [CommonUtils.Deserialize<MonsterInstance>(CommonUtils.Serialize(character))!];
        arena.Start();

        Assert.Equal(expected[BattleStats.HP], arena.Home.ActiveMonsters[0]!.MaxHp);
        Assert.Equal(expected[BattleStats.PAtk], arena.Home.ActiveMonsters[0]!.PAtk);
    }

    /// <summary>
    /// A scalar of 20 fells the four on the field in one blow, and they are listed in the order of
    /// their places. Away5 and Away6 fill the first two places; the others stay null.
    /// </summary>
    [Fact]
    public void The_dead_leave_in_order_and_the_next_in_line_enter()
    {
        var crowd = new Arena(home: 1, away: 6);
        crowd.Ability("Storm", "Enemies", new DamageAbilityComponent { BaseDamageScalar = 20 });
        crowd.Start();
        var killer = crowd.Home1;

        crowd.Act("Storm");
        Assert.Equal(["Away1", "Away2", "Away3", "Away4"], crowd.Away.DeadMonsters.Select(monster => monster.Mi!.ModelType));
        Assert.Equal(["Away5", "Away6", null, null], crowd.Away.ActiveMonsters.Select(monster => monster?.Mi!.ModelType));
        Assert.Equal(4, killer.Kills);

        // Away5 and Away6 pass, which puts both behind Home1, so the second Storm is cast by Home1
        // again.
        crowd.Pass();
        crowd.Pass();
        crowd.Act("Storm");
        Assert.Equal("Home", crowd.Battle.Winner);
        Assert.Equal("Home", Assert.IsType<BattleFinishedPacket>(crowd.View.Packets[^1]).winner);
    }

    /// <summary>
    /// The dead monster loses its own Mark, and Song on Away2 ends because its source has left.
    /// Wake hears of the ally's death and gives Away2 a Mark, which is a different one.
    /// </summary>
    [Fact]
    public void A_death_is_told_to_the_field_and_ends_what_the_dead_held()
    {
        arena.Buff("Wake", new BuffOnAllyDeathBuffComponent { Buffs = ["Mark"], Targeting = "Self" });
        arena.Buff("Song", new RemoveOnSourceLeaveBuffComponent());
        arena.Start();
        var dying = arena.Away1;
        arena.Give("Mark", dying);
        arena.Give("Song", arena.Away2, dying);
        arena.Give("Wake", arena.Away2);
        dying.Hp = 1;

        arena.Act("Hit", dying);

        Assert.Empty(dying.Buffs);
        Assert.Equal(["Wake", "Mark"], arena.Away2.Buffs.Select(buff => buff.ModelType));
    }

    /// <summary>
    /// Storm aims at All and takes the caster along. A draw shows in the packet's flag and leaves
    /// Winner null, so a null Winner alone does not tell that a battle is still running.
    /// </summary>
    [Fact]
    public void When_the_last_ones_fall_together_nobody_wins()
    {
        var duel = new Arena(home: 1, away: 1);
        duel.Ability("Storm", "All", new DamageAbilityComponent { BaseDamageScalar = 20 });
        duel.Start();
        duel.Act("Storm");
        Assert.True(Assert.IsType<BattleFinishedPacket>(duel.View.Packets[^1]).draw);
        Assert.Null(duel.Battle.Winner);
    }

    /// <summary>
    /// The first component sends Away1 to the bench, the second then removes the last one waiting
    /// there. The order matters: with an empty bench the second would find nobody. Afterwards Away
    /// has neither field nor bench.
    /// </summary>
    [Fact]
    public void A_team_without_monsters_has_lost_though_none_of_them_fell()
    {
        var duel = new Arena(home: 1, away: 1);
        duel.Buff("Vanish", new SendToReinforcementsBuffComponent(), new InstantLastReinforcementDeathBuffComponent());
        duel.Ability("Trick", "Enemies", new ApplyBuffAbilityComponent { Buffs = ["Vanish"] });
        duel.Start();
        duel.Act("Trick");
        Assert.Equal("Home", duel.Battle.Winner);
    }

    /// <summary>
    /// The eight on the field fall together, the caster included, yet the battle is no draw while
    /// both sides have someone waiting.
    /// </summary>
    [Fact]
    public void When_the_whole_field_falls_both_benches_go_on()
    {
        var crowd = new Arena(home: 5, away: 5);
        crowd.Buff("Entrance", new EnterBattleBuffComponent { Buffs = ["Mark"], Targeting = "Self" });
        crowd.HomeLineup.PassiveBuffs = ["Entrance"];
        crowd.Ability("Storm", "All", new DamageAbilityComponent { BaseDamageScalar = 20 });
        crowd.Start();
        // Just Entrance itself: the monsters that stand on the field from the beginning do not
        // trigger an entry. Home5 comes in later and holds Entrance and Mark.
        Assert.Single(crowd.Home1.Buffs);
        crowd.Act("Storm");
        Assert.Equal(2, crowd["Home5"].Buffs.Count);
        Assert.Equal(["Home5", "Away5"], crowd.Battle.GetTeams().Select(team => team.ActiveMonsters[0]!.Mi!.ModelType));
        Assert.IsType<PromptAbilityPickPacket>(crowd.View.Packets[^1]);
    }

    /// <summary>
    /// Doomed answers once the decision is made and kills its holder before the ability runs. The
    /// packet is sent directly, because Act returns the attack and here there is none.
    /// </summary>
    [Fact]
    public void A_monster_that_dies_while_it_decides_does_not_act()
    {
        arena.Buff("Curse", new InstantDeathBuffComponent());
        arena.Buff("Doomed", new BuffOnTurnBuffComponent { Buffs = ["Curse"], Targeting = "Self" });
        arena.Start();
        var doomed = arena.Home1;
        arena.Give("Doomed", doomed);

        arena.Battle.ReceivePacket(new AbilityPickedPacket { ability = "Hit", targets = [arena.Away1.Id] });

        Assert.Empty(arena.View.Packets.OfType<MonsterAttackPacket>());
        Assert.Contains(doomed, arena.Home.DeadMonsters);
        Assert.Equal(arena.Home2, arena.Battle.ActiveMonster);
    }

    /// <summary>
    /// Each stun adds 4 and sends Home2 back into the order before it is asked. When its time comes
    /// the turn start is notified again, which stuns it again.
    /// </summary>
    [Fact]
    public void Who_is_held_up_at_the_start_of_a_turn_begins_it_anew_when_its_time_comes()
    {
        arena.Buff("Stun", new StunBuffComponent { Amount = 4 });
        arena.Buff("Late", new BuffOnTurnStartBuffComponent { Buffs = ["Stun"], Targeting = "Self" });
        arena.Start();
        var late = arena.Give("Late", arena.Home2);
        arena.Act("Hit", arena.Away1);

        // From 10 to 14 and 18 with no monster ahead, then behind Away1 at 20.
        Assert.Equal([arena.Home1.Id, arena.Away1.Id], arena.View.Packets.OfType<PromptAbilityPickPacket>().Select(prompt => prompt.bmi));
        // Without Late the next turn start holds Home2 up no longer, so it gets its turn after
        // Away1.
        arena.Battle.RemoveBuff(late);
        arena.Act("Hit", arena.Home1);
        Assert.Equal(arena.Home2, arena.Battle.ActiveMonster);
    }

    /// <summary>
    /// A wound gives Sting, Sting wounds again, and at 1 hit point the buff keeps its holder alive,
    /// so the chain of reactions within one step has no end. The engine must give up there too, not
    /// just after too many turns.
    /// </summary>
    [Fact]
    public void A_step_that_never_ends_is_given_up_like_a_battle_that_never_ends()
    {
        arena.Buff("Sting", new FlatAdjustHpBuffComponent { Amount = 1 });
        arena.Buff("Undying", new HoldGroundBuffComponent { TriggerAtOneHp = true }, new BuffOnHurtBuffComponent { Buffs = ["Sting"], Targeting = "Self" });
        arena.Start();
        arena.Give("Undying", arena.Away1);
        Assert.StartsWith("Battle got stuck", Assert.Throws<StuckBattleException>(() => arena.Act("Hit", arena.Away1)).Message);
    }

    /// <summary>
    /// The second tap and the confirmation arrive while the first pick is still being carried out.
    /// Had one of them counted, Away1 would have lost more than 100 or the battle would have moved
    /// past Home2.
    /// </summary>
    [Fact]
    public void A_pick_that_nobody_waits_for_changes_nothing()
    {
        arena.Buff("Brief", new RemoveAfterTurnsBuffComponent { Turns = 1 });
        arena.Start();
        var view = new SlowView();
        arena.Battle.SetBattleView(view);
        var (first, hit) = (arena.Home1, new AbilityPickedPacket { ability = "Hit", targets = [arena.Away1.Id] });
        arena.Give("Brief", first);

        // The hit is still shown when the player taps again.
        view.StepsAllowed = 2;
        arena.Battle.ReceivePacket(hit);
        arena.Battle.ReceivePacket(hit);
        arena.Battle.ReceivePacket(new ConfirmAutoPlayPacket { on = true });
        view.StepsAllowed = 100;
        arena.Battle.ViewNotifyCanContinue();

        // Brief lasts for one turn, so its absence shows that the first pick ended the turn
        // properly.
        Assert.Empty(first.Buffs);
        Assert.Equal((900, arena.Home2), (arena.Away1.Hp, arena.Battle.ActiveMonster));
    }

    /// <summary>The computer has the turn already, but the view is not ready for it.</summary>
    [Fact]
    public void Automatic_play_that_ends_before_the_turn_ran_leaves_the_turn_to_the_computer()
    {
        arena.Start();
        var view = new SlowView { StepsAllowed = 0 };
        arena.Battle.SetBattleView(view);
        arena.Battle.ReceivePacket(new AutoPlayPacket());
        arena.Battle.ReceivePacket(new ConfirmAutoPlayPacket());
        view.StepsAllowed = 100;
        arena.Battle.ViewNotifyCanContinue();

        // The computer chooses the target, so the lower value of the two enemies is taken: 900
        // means one hit. Home2 then waits for the player, because automatic play is off.
        Assert.Equal((900, arena.Home2), (Math.Min(arena.Away1.Hp, arena.Away2.Hp), arena.Battle.ActiveMonster));
        Assert.False(arena.Battle.IsAutoPlay);
    }

    /// <summary>
    /// Each brother's turn gives the other an extra one. If that took effect before the holder had
    /// acted, they could hand the turn back and forth without an attack. The four cases cover both
    /// moments, turn start and decision, for player and computer; the attackers must be Home1, then
    /// Home2.
    /// </summary>
    [Theory]
    [InlineData(false, false, "Home1 Home2")]
    [InlineData(false, true, "Home1 Home2")]
    [InlineData(true, false, "Home1 Home2")]
    [InlineData(true, true, "Home1 Home2")]
    public void Monsters_that_give_each_other_extra_turns_do_not_wait_for_ever(bool afterTheDecision, bool computer, string expected)
    {
        arena.Buff("Again", new GetTurnBuffComponent());
        arena.Add(new BattleTargeting { Name = "Others", TargetAllFriendly = true, ExcludeSelf = true });
        TurnBuffComponent gift = afterTheDecision ? new BuffOnTurnBuffComponent() : new BuffOnTurnStartBuffComponent();
        (gift.Buffs, gift.Targeting) = (["Again"], "Others");
        arena.Buff("Generous", gift);
        arena.Record("Home1").PassiveSkills = arena.Record("Home2").PassiveSkills = ["Generous"];
        arena.HomeLineup.AI = arena.AwayLineup.AI = computer;
        arena.Start();
        // With the computer on both sides Start has already played the whole battle, so only the
        // first two attacks are compared.
        if (!computer)
        {
            arena.Act("Hit", arena.Away1);
            arena.Act("Hit", arena.Away1);
        }

        var attackers = arena.View.Packets.OfType<MonsterAttackPacket>().Select(attack => arena.Battle.MonsterForId(attack.bmi).Mi!.ModelType);
        Assert.Equal(expected, string.Join(' ', attackers.Take(2)));
    }

    /// <summary>
    /// Home1 would be sent back again at each entry because Shy is its own passive skill. It has to
    /// stay on the bench, and the turn goes to Home2.
    /// </summary>
    [Fact]
    public void A_monster_whose_own_buff_sends_it_back_does_not_hold_up_the_others()
    {
        arena.Buff("Shy", new SendToReinforcementsBuffComponent());
        arena.Record("Home1").PassiveSkills = ["Shy"];
        arena.Start();

        Assert.Equal([arena.Home1], arena.Home.Reinforcements);
        Assert.Equal(arena.Home2, arena.Battle.ActiveMonster);
    }

    /// <summary>
    /// Curfew sends everyone off when Home2's turn starts. A monster leaves its buffs behind on the
    /// way to the bench, so Curfew goes too and the newcomers are not sent off again. The Home in
    /// Buffs names the buff, not the team.
    /// </summary>
    [Fact]
    public void The_field_may_empty_at_the_start_of_a_turn()
    {
        arena.Buff("Home", new SendToReinforcementsBuffComponent());
        arena.Buff("Curfew", new BuffOnTurnStartBuffComponent { Buffs = ["Home"], Targeting = "All" });
        arena.Start();
        arena.Give("Curfew", arena.Home2);
        arena.Act("Hit", arena.Away1);

        // All monsters have entered again, and the player wasn't asked before.
        Assert.Equal(4, arena.Battle.GetTeams().Sum(team => team.ActiveMonsters.Count(monster => monster != null)));
        Assert.Equal(2, arena.View.Packets.OfType<PromptAbilityPickPacket>().Count());
    }

    /// <summary>
    /// Of five home monsters the last one waits on the bench. There -1 stands for no place in the
    /// turn order, and neither a delay nor an extra turn may create one.
    /// </summary>
    [Fact]
    public void Effects_on_the_bench_give_no_turn()
    {
        var crowd = new Arena(home: 5, away: 1);
        crowd.Buff("Stun", new StunBuffComponent { Amount = 10 });
        crowd.Buff("Again", new GetTurnBuffComponent());
        crowd.Start();
        crowd.Give("Stun", crowd["Home5"]);
        crowd.Give("Again", crowd["Home5"]);
        Assert.Equal(-1, crowd.Battle.TuForMonster(crowd["Home5"]));
    }

    /// <summary>The view shows what the ability does before what it triggers, and both before the next turn.</summary>
    [Fact]
    public void A_turn_is_told_in_the_order_in_which_it_happens()
    {
        arena.Buff("Mark").ApplyEffect = "Stamp";
        arena.Buff("Zeal", new BuffOnHitBuffComponent { Buffs = ["Mark"], Targeting = "Self" },
            new BuffOnTurnEndBuffComponent { Buffs = ["Mark"], Targeting = "Self" });
        arena.Ability("Stamp", "One", new DamageAbilityComponent(), new DamageAbilityComponent(), new ApplyBuffAbilityComponent { Buffs = ["Mark"] });
        arena.Start();
        arena.Give("Zeal", arena.Home1);
        // Drops the packets of the start, so that the list below begins with the attack.
        arena.View.Packets.Clear();

        var attack = arena.Act("Stamp", arena.Away1);

        Assert.Equal("Attack Update Effect Update Effect Update QueueChange Prompt", arena.PacketKinds);
        // Two damage components of 100 each are told as one effect with the sum, and with the hit
        // points left after both.
        Assert.Equal((200, 800), (attack.abilityEffects.Single().damage, attack.abilityEffects.Single().remainingHp));
        // The first effect packet holds the Mark of the ability on Away1, then two for Home1,
        // because Zeal answers each of the two hits. The Mark for the turn end follows in the
        // second packet.
        Assert.Equal([arena.Away1.Id, arena.Home1.Id, arena.Home1.Id],
            arena.View.Packets.OfType<EffectBattlePacket>().First().effects.Select(effect => effect.target));
    }

    /// <summary>
    /// The first update was sent before the buff doubled the maximum. It must still read 1000
    /// afterwards, so a packet may not share live state with the battle. The id has to survive the
    /// way through the data.
    /// </summary>
    [Fact]
    public void A_snapshot_stays_as_it_was()
    {
        arena.Buff("Up", new BattleStatScalarBuffComponent { Stat = BattleStats.HP, Scalar = 1 });
        arena.Start();
        arena.Give("Up", arena.Home1);
        var before = arena.View.Packets.OfType<BattleUpdatePacket>().First();
        var after = arena.View.Packets.OfType<BattleUpdatePacket>().Last();
        Assert.Equal(1000, BattleTeam.FromData(before.team1).ActiveMonsters[0]!.MaxHp);
        Assert.Equal(2000, BattleTeam.FromData(after.team1).ActiveMonsters[0]!.MaxHp);
        Assert.Equal(arena.Home1.Id, BattleTeam.FromData(after.team1).ActiveMonsters[0]!.Id);
    }

    /// <summary>
    /// Gives the engine a budget of steps and drops the packets, so tests that use it look at the
    /// battle instead. SetBattleView has to come first, since the battle fills in the two
    /// callbacks.
    /// </summary>
    private sealed class SlowView : IBattleView
    {
        public int StepsAllowed { get; set; }

        public Action<ClientBattlePacket>? SendUserInput { get; set; }

        public Action? NotifyReady { get; set; }

        /// <summary>
        /// Reading this uses up a step. A refusal lowers the count as well, below zero, so tests
        /// assign StepsAllowed anew instead of adding to it.
        /// </summary>
        public bool CanContinue => StepsAllowed-- > 0;

        public bool IsStub => false;

        public void AddPacket(RemoteBattlePacket packet)
        {
        }

        public void AddPackets(List<RemoteBattlePacket> packets)
        {
        }

        public void LogDebug(string message)
        {
        }

        public void LogError(string message)
        {
        }
    }
}
