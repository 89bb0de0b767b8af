using System.Numerics;
using Brindle.Battle;
using Nightlore.Engine;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests;

/// <summary>Plays the gallery page on which any characters can fight each other.</summary>
public sealed class BattleStageTests : IDisposable
{
    private readonly PlayedScreen played = new("Fighters");
    private readonly FightersView view;

    public BattleStageTests()
    {
        view = played.Top<FightersView>();
        played.Until(() => Slots.All(static x => x.GetComponentInChildren<SkeletonAnimation>() is not null));
    }

    private BattleStage Stage => view.Stage;
    private BattleCharacterSlot Own => Stage.RightSlots[1];
    private BattleCharacterSlot Foe => Stage.LeftSlots[1];
    private IEnumerable<BattleCharacterSlot> Slots => Stage.RightSlots.Concat(Stage.LeftSlots);

    public void Dispose() => played.Dispose();

    private static string MoveOf(BattleCharacterSlot slot) => slot.GetComponentInChildren<SkeletonAnimation>()!.Current.Move!.Name;

    private int Count(string effect) => Stage.GetComponentsInChildren<ParticleSystem>().Count(x => x.Name == effect);

    private void Choose(string dropdown, string option)
    {
        var list = played.Scene.Find<Dropdown>(dropdown);
        list.Value = list.Options.ToList().IndexOf(option);
    }

    [Theory]
    [InlineData("×1", 1)]
    [InlineData("×4", 0.25)]
    public void A_blow_lands_in_the_middle_of_the_move_and_leaves_nothing_behind(string speed, double pace)
    {
        Choose("Speed", speed);
        Choose("Ability", "Slash");
        var (camera, health) = (Stage.SkeletonCamera.Transform.Position, Foe.Bmi!.Hp);
        played.Scene.Press("Attack");
        played.Scene.Release();
        played.Scene.Run(0.3 * pace);
        Assert.Equal(("attack1", health), (MoveOf(Own), Foe.Bmi.Hp));

        played.Until(() => Foe.Bmi.Hp < health);
        Assert.Equal("hurt", MoveOf(Foe));
        Assert.True(Count("Slash") > 0);
        played.Scene.Run(2 * pace);

        Assert.Equal((0, "battleidle", "battleidle"), (Count("Slash"), MoveOf(Own), MoveOf(Foe)));
        Assert.Equal(camera, Stage.SkeletonCamera.Transform.Position);
        Assert.Empty(played.Complaints);
    }

    [Theory]
    [InlineData(2340, 0)]
    [InlineData(1920, 0)]
    [InlineData(1920, 1000)]
    public void Wherever_the_camera_looks_the_backdrop_fills_its_view(float height, float room)
    {
        played.Game.Host.Part<GameScreen>().FitTo(1080, height, room);
        var camera = Stage.SkeletonCamera;
        var (far, ground, front) = (played.Scene.Object("FarPicture"), played.Scene.Object("GroundPicture"), played.Scene.Object("FrontPicture"));
        var (left, right) = (0f, 0f);
        foreach (var ability in played.Get<ModelContainerService<AnimationConfig>>().AllModels())
        {
            foreach (var slot in Slots)
            {
                Stage.Film(ability, slot, [slot]);
                do
                {
                    played.Scene.Run(0.05);
                    var (middle, half) = (camera.Transform.Position, new Vector2(camera.OrthographicSize * camera.Aspect, camera.OrthographicSize));
                    var (above, below) = (BattleBackground.BoundsOf(far.Rect), BattleBackground.BoundsOf(ground.Rect));
                    Assert.True(above.YMax >= middle.Y + half.Y && above.Y <= below.YMax && below.Y <= middle.Y - half.Y,
                        $"{ability.Name} of {slot.Name} shows what lies behind: {above}, {below}");
                    Assert.True(Math.Max(above.X, below.X) <= middle.X - half.X && Math.Min(above.XMax, below.XMax) >= middle.X + half.X,
                        $"{ability.Name} of {slot.Name} shows what lies beside: {above}, {below}");
                    var before = BattleBackground.BoundsOf(front.Rect);
                    Assert.True(!front.GetComponent<Image>()!.Enabled || before.X <= middle.X - half.X && before.XMax >= middle.X + half.X,
                        $"{ability.Name} of {slot.Name} shows where the front ends: {before}");
                    (left, right) = (Math.Min(left, middle.X), Math.Max(right, middle.X));
                }
                while (Stage.Camera.IsMoving);
            }
        }
        // It goes a little way to both sides.
        Assert.InRange(right, 0.3f, 0.8f);
        Assert.Equal(-right, left, 0.01f);
    }

    [Fact]
    public void What_an_ability_shows_at_its_user_or_in_the_middle_comes_once_for_all_targets()
    {
        var packet = new EffectBattlePacket();
        Stage.PlayEffects(packet, [.. Stage.LeftSlots.Select(
            x => new EffectEntry { effect = "GreatBlast", user = Own.Bmi!.Id, target = x.Bmi!.Id, damage = 1, remainingHp = x.Bmi.Hp - 1 })], view.ViewModel);
        Assert.Equal(2.48f, packet.delay, 0.001f);
        played.Until(() => Count("Gather") > 0);
        Assert.Equal(1, Count("Gather"));
        played.Until(() => Count("Blast") > 0);
        Assert.Equal(4, Count("Blast"));
    }

    [Fact]
    public void A_guard_stands_before_the_friend_while_the_blow_lands_and_goes_home()
    {
        var (guard, friend, attack) = (Stage.LeftSlots[3], Foe, new MonsterAttackPacket());
        var (home, place) = (guard.SceneObject.Rect.AnchoredPosition, friend.SceneObject.Rect.AnchoredPosition);
        Stage.ShowGuard(attack, guard, friend, view.ViewModel);
        Stage.ShowGuard(attack, Stage.RightSlots[0], Stage.RightSlots[2], view.ViewModel);
        played.Scene.Run(0.5);
        played.SavePicture("battle-guards");
        Assert.InRange(Vector2.Distance(place, guard.SceneObject.Rect.AnchoredPosition), 50, 150);
        Assert.True(guard.Transform.SiblingIndex > friend.Transform.SiblingIndex);

        // A guard who steps in again before being back still returns to the right place.
        Stage.ShowGuard(attack, guard, Stage.LeftSlots[0], view.ViewModel);
        played.Scene.Run(attack.delay + 0.1);
        Assert.Equal(home.X, guard.SceneObject.Rect.AnchoredPosition.X, 0.01f);
        Assert.Equal(home.Y, guard.SceneObject.Rect.AnchoredPosition.Y, 0.01f);
    }

    [Fact]
    public void What_a_run_would_still_show_ends_with_it()
    {
        var (health, one, two) = (Foe.Bmi!.Hp, Stage.Team1!, Stage.Team2!);
        Stage.PlayEffects(new EffectBattlePacket(),
            [new() { effect = "GreatBlast", user = Own.Bmi!.Id, target = Foe.Bmi.Id, damage = 1, remainingHp = health - 1 }], view.ViewModel);
        Stage.ForgetTeams();
        Stage.SetTeams(one, two);
        played.Scene.Run(3);
        Assert.Equal(health, Foe.Bmi.Hp);
    }

    [Fact]
    public void Whoever_waits_for_a_fighter_is_told_whatever_becomes_of_the_move()
    {
        var told = new List<string>();
        Own.DoAttackMovement(new() { AnimationChain = ["attack1"] }, 1, view.ViewModel, () => told.Add("interrupted"));
        Own.DoAttackMovement(new() { AnimationChain = ["Nonsense"] }, 1, view.ViewModel, () => told.Add("unknown"));
        Assert.Equal(["interrupted", "unknown"], told);

        Own.DoAttackMovement(new() { AnimationChain = ["ability1_pre", "ability1", "attack2"], AnimationCutInIndex = 1 },
            1, view.ViewModel, () => told.Add("great"));
        played.Until(() => Stage.GetComponentInChildren<BattleCutInController>() is not null);
        Assert.Equal("ability1", MoveOf(Own));
        played.Until(() => told.Count == 3);
        Assert.Null(Stage.GetComponentInChildren<BattleCutInController>());

        Own.AddMonsterToSlot(Foe.Bmi, 1, view.ViewModel, true, () => told.Add("no figure"), "Nobody");
        played.Until(() => told.Count == 4);
        Assert.Contains(played.Complaints, static x => x.Contains("has no figure"));
    }

    [Fact]
    public void The_dead_stay_in_their_pain_until_they_are_taken_away_and_the_next_one_walks_in()
    {
        var (fallen, next) = (Foe.Bmi!, Stage.LeftSlots[2].Bmi!);
        Foe.ShowDamage(12345, 0, noHurtReaction: true, 1, view.ViewModel);
        Assert.Equal(["1", "2", "3", "4", "5"], Foe.GetComponentsInChildren<Label>().Where(static x => x.Name == "Digit" && x.SceneObject.ActiveInHierarchy)
            .OrderBy(static x => x.Transform.LocalPosition.X).Select(static x => x.Text));
        played.Scene.Run(2);
        Assert.Equal((0, "hurt"), (fallen.Hp, MoveOf(Foe)));

        var steps = 0;
        Foe.RemoveMonsterInSlot(false, () => steps++, 2);
        played.Scene.Run(0.4);
        Assert.Equal((0, true), (steps, Foe.SlotHasMonster));
        played.Scene.Run(0.2);
        Assert.Equal((1, false), (steps, Foe.SlotHasMonster));

        Foe.AddMonsterToSlot(next, 2, view.ViewModel, false, () => steps++);
        played.Scene.Run(0.3);
        var figure = Foe.GetComponentInChildren<SkeletonAnimation>()!;
        Assert.InRange(figure.Color.A, 0.3f, 0.8f);
        played.Scene.Run(0.4);
        Assert.Equal((2, 1f, 0f), (steps, figure.Color.A, figure.Transform.LocalPosition.X));
    }

    [Fact]
    public void Buffs_show_their_icons_without_gaps_and_their_light_until_they_end()
    {
        BuffInstance Held(string icon, string? condition = null, string? light = null) =>
            BuffInstance.FromData(new()
            {
                Buff = new() { BuffIcon = icon, ShowIconCondition = condition, PassiveEffect = light },
                ShowIconConditionMet = false
            });
        int Icons() => Own.GetComponentsInChildren<BattleBuffIcon>().Count(static x => x.Name == "Buff" && x.SceneObject.ActiveInHierarchy);
        bool Shines() =>
            Own.GetComponentsInChildren<ParticleSystem>().Exists(static x => x is { Name: "Gloom", Loop: true } && x.SceneObject.ActiveInHierarchy);

        var fighter = Own.Bmi!;
        fighter.Buffs.AddRange([Held("BuffCourage", light: "Gloom"), Held("BuffShaken", condition: "Never"), Held("BuffCoat")]);
        Own.UpdateSlot(fighter, view.ViewModel);
        played.Until(() => Icons() == 2 && Shines());

        Own.DoAttackMovement(null, 1, view.ViewModel, null);
        Assert.False(Shines());
        played.Scene.Run(1.2);
        Assert.True(Shines());

        fighter.Buffs.RemoveAt(0);
        Own.UpdateSlot(fighter, view.ViewModel);
        played.Scene.Run(0.05);
        Assert.Equal((1, false), (Icons(), Shines()));
    }
}
