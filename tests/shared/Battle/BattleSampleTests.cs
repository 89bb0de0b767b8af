/*
 * Holds the sample world's catalogues together and guards that battles can be repeated. One test
 * follows the names in the catalogues and collects those that lead nowhere. Another fights whole
 * battles on many threads and compares digests of the recorded packets by seed. That comparison is
 * only worth something if the digest notices each value, so a third test fills the packets by
 * reflection and changes one value at a time.
 */
using Brindle.Battle;
using Duskmere;
using Xunit;

namespace Nightlore.Tests;

/// <summary>The sample world's battles, and that they go the same way everywhere.</summary>
public class BattleSampleTests
{
    /// <summary>
    /// Loaded once and read by several threads at the same time in the seed test, so a fight must
    /// not change what it holds.
    /// </summary>
    private static readonly ContentFolder content = new(SampleContent.Find());

    [Fact]
    public void All_names_in_the_battle_catalogues_exist()
    {
        // Gaps are collected and asserted at the end, so one run reports them all.
        var missing = new List<string>();
        foreach (var monster in content.GetAll<Monster>())
        {
            Expect<Ability>(monster, monster.ActiveSkills);
            Expect<Buff>(monster, monster.PassiveSkills);
            Expect<Buff>(monster, monster.UniqueSkills);
            Expect<AbilityEffect>(monster, monster.AbilityEffects?.Values);
            Expect<AnimationConfig>(monster, monster.ActiveSkillAnimations?.Values);
        }

        foreach (var ability in content.GetAll<Ability>())
        {
            Expect<AbilityConfig>(ability, [ability.Config]);
            Expect<BattleTargeting>(ability, [ability.Targeting]);
            Expect<MonsterConditions>(ability, [ability.UseCondition, ability.RecommendCondition]);
            Expect<AbilityAI>(ability, [ability.AbilityAI]);
            Expect<Buff>(ability, ability.BuffDescriptions);
        }

        foreach (var config in content.GetAll<AbilityConfig>())
        {
            Expect<AbilityComponent>(config, config.Components);
        }

        foreach (var buff in content.GetAll<Buff>())
        {
            Expect<BuffComponent>(buff, buff.Components);
            Expect<AbilityEffect>(buff, [buff.ApplyEffect, buff.PassiveEffect]);
            Expect<MonsterConditions>(buff, [buff.ShowIconCondition]);
            // Besides missing names, a buff that summons a monster must have an ApplyText.
            if (buff.ApplyText == null && buff.Components?.Exists(name => content.Get<BuffComponent>(name) is SummonMonsterBuffComponent) == true)
            {
                missing.Add($"Buff {buff.Name}: nobody is told who comes");
            }
        }

        foreach (var component in content.GetAll<BuffComponent>().Concat<BaseComponent>(content.GetAll<AbilityComponent>()))
        {
            // Components are searched by the name and type of their properties, so a new component
            // that keeps to Buffs, Targeting or a name ending in Condition is checked without a
            // change here. A reference under another name needs its own case. Null values match
            // none of the type patterns and are passed over.
            foreach (var member in component.GetType().GetProperties())
            {
                switch (member.Name, member.GetValue(component))
                {
                    case ("Buffs", List<string> buffs):
                        Expect<Buff>(component, buffs);
                        break;

                    case ("Targeting", string targeting):
                        Expect<BattleTargeting>(component, [targeting]);
                        break;

                    case (var name, string condition) when name.EndsWith("Condition"):
                        Expect<MonsterConditions>(component, [condition]);
                        break;
                }
            }
        }

        Assert.Empty(missing);

        void Expect<T>(Model owner, IEnumerable<string?>? names)
            where T : Model
        {
            missing.AddRange((names ?? []).Where(name => name != null && content.Get<T>(name) == null)
                .Select(name => $"{owner.GetType().Name} {owner.Name}: no {typeof(T).Name} {name}"));
        }
    }

    [Fact]
    public void The_same_seed_gives_the_same_packets_on_every_thread()
    {
        var digests = new ulong[64];
        // Seeds run from 0 to 7, eight fights each: places 5, 13 and 21 all use seed 5. Each fight
        // writes only its own place in the array, so no lock is needed. Eight distinct digests
        // prove that the seed matters at all.
        Parallel.For(0, digests.Length, i => digests[i] = Fight(seed: i % 8));
        Assert.Equal(8, digests.Distinct().Count());
        for (var i = 0; i < digests.Length; i++)
        {
            Assert.Equal(digests[i % 8], digests[i]);
        }
    }

    /// <summary>Changes one member after the other of every packet, nested ones too.</summary>
    [Fact]
    public void The_digest_covers_every_member_of_every_packet()
    {
        foreach (var type in typeof(RemoteBattlePacket).Assembly.GetTypes().Where(type => type.IsSubclassOf(typeof(RemoteBattlePacket))))
        {
            var members = 0;
            // The number of values is known only after a packet has been filled, hence the loop
            // that tests at its end. A packet with two values goes round with 0, 1 and 2; at 2
            // nothing is left to change, members becomes -1 and the loop stops.
            do
            {
                var (plain, changed) = (Fill(type, -1, out _), Fill(type, members, out var seen));
                if (members < seen)
                {
                    Assert.True(Digest(plain) != Digest(changed), $"{type.Name}: member {members} of {seen}");
                }

                members = members < seen ? members + 1 : -1;
            }
            while (members >= 0);
        }

        // Monsters count by order of appearance, so both ids that the packets use must have appeared.
        static ulong Digest(object packet) =>
            PacketDigest.Of([new MonsterAttackPacket { bmi = 5, targets = [6] }, (RemoteBattlePacket)packet]);
    }

    /// <summary>A packet full of values, with the one at place <paramref name="different"/> unlike the others.</summary>
    private static object Fill(Type type, int different, out int seen)
    {
        // Counts the single values in the order in which the recursive Make reaches them. With -1
        // for the different place, no value is changed.
        var place = 0;
        var filled = Make(type);
        seen = place;
        return filled;

        object Make(Type member)
        {
            member = Nullable.GetUnderlyingType(member) ?? member;
            if (member == typeof(string))
            {
                return place++ == different ? "other" : "text";
            }

            if (member == typeof(bool))
            {
                return place++ == different;
            }

            if (member.IsPrimitive)
            {
                // The values 5 and 6 are also the ids that the digest's first packet introduces,
                // so they have to change together. ChangeType is needed because SetValue takes no
                // int for, say, a byte.
                return Convert.ChangeType(place++ == different ? 6 : 5, member);
            }

            if (member == typeof(MonsterInstance))
            {
                // Only the model's name is filled and counted here, not the other members of a
                // monster.
                return new MonsterInstance { ModelType = (string)Make(typeof(string)) };
            }

            if (member == typeof(Buff))
            {
                return new Buff { Name = (string)Make(typeof(string)) };
            }

            if (member == typeof(BattleStatTable))
            {
                var stats = new BattleStatTable();
                foreach (var stat in Enum.GetValues<BattleStats>())
                {
                    stats[stat] = (long)Make(typeof(long));
                }

                return stats;
            }

            // Kept as an object, so that a struct stays in its box and SetValue changes this very
            // value and not a copy.
            var made = Activator.CreateInstance(member)!;
            // Collections come before the reflection below, which would try to set properties such
            // as Count. One entry is enough, and key and value are counted apart.
            if (made is System.Collections.IDictionary map)
            {
                map.Add(Make(member.GenericTypeArguments[0]), Make(member.GenericTypeArguments[1]));
            }
            else if (made is System.Collections.IList list)
            {
                list.Add(Make(member.GenericTypeArguments[0]));
            }
            else
            {
                foreach (var field in member.GetFields())
                {
                    field.SetValue(made, Make(field.FieldType));
                }

                foreach (var property in member.GetProperties())
                {
                    property.SetValue(made, Make(property.PropertyType));
                }
            }

            return made;
        }
    }

    private static ulong Fight(int seed)
    {
        // The order of the catalogue decides who fights: places 0 to 5 against 20 to 25.
        var monsters = content.GetAll<Monster>().ToList();
        var view = new BattleRecorder(withUpdates: true);
        using var battle = Battle.Over(content);
        battle.SetBattleView(view);
        // The computer plays both sides, so no further call is needed before the packets are read.
        // The view must be set earlier to record the beginning.
        battle.StartBattle(Lineup("One", 0), Lineup("Two", 20), seed);
        return PacketDigest.Of(view.Packets);

        BattleLineup Lineup(string id, int first)
        {
            // Each fight makes its own monsters, so threads share none.
            var characters = monsters.Skip(first).Take(6).Select(monster => new MonsterInstance { ModelType = monster.Name, Xp = 50000 });
            return new BattleLineup([.. characters], id) { AI = true, PlayerRank = 50 };
        }
    }
}
