using Brindle.Battle;
using Nightlore.Engine;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests.Battles;

public sealed class BattleScreenTests
{
    [Fact]
    public void A_battle_is_won_by_hand_and_shown_again()
    {
        using var played = new PlayedScreen("Battle");
        var battle = played.Top<BattleView>();
        var info = (LocalBattleInfo)battle.ViewModel.UserObjects![0]!;
        played.Until(() => battle.ViewModel.IsPicking);
        played.Scene.Run(0.5);
        played.SavePicture("battle-turn");

        for (var turns = 0; !battle.IsExited && turns < 200; turns++)
        {
            var strike = battle.GetComponentsInChildren<BattleAbility>().Find(static x => x.IsUsable)!;
            played.Scene.ClickAt(MiddleOf(strike.SceneObject));
            if (turns == 0)
            {
                played.Scene.Run(0.3);
                played.SavePicture("battle-target");
            }
            if (battle.ViewModel.IsPicking && battle.Stage.LeftSlots.FirstOrDefault(static x => x.SlotHasMonster) is { } foe)
                played.Scene.ClickAt(MiddleOf(foe.SceneObject));
            played.Until(() => battle.IsExited || battle.ViewModel.IsPicking);
        }

        Assert.True(battle.IsExited);
        Assert.Equal(played.Game.Player.Uid, Assert.IsType<BattleFinishedPacket>(info.battleReplayStream![^1]).winner);
        Assert.Empty(played.Complaints);
    }

    private static System.Numerics.Vector2 MiddleOf(SceneObject item) =>
        ScreenMapping.ToScreen(item.Transform.TransformPoint(new(item.Rect.Rect.Center, 0)), ScreenMapping.CameraOf(item.Transform));
}
