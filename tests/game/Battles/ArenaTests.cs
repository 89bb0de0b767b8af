using Autofac;
using Brindle;
using Duskmere;
using Nightlore.Engine;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests.Battles;

public sealed class ArenaTests
{
    [Fact]
    public void A_challenge_leads_from_the_list_over_the_fight_to_a_new_score_and_its_replay()
    {
        using var played = new PlayedScreen("Arena");
        var arena = played.Top<ArenaView>().ViewModel;
        played.Until(() => arena.Opponents.Count > 0);
        played.Scene.Run(0.5);
        played.SavePicture("arena");
        var (score, tries) = (arena.User.Score, arena.ArenaCurrency!.Amount);

        played.Scene.Click("Challenge");
        played.Until(() => played.Popups.GetCurrentPopup() is BattleConfirmationView { CanStartBattle: true });
        played.Scene.Run(0.5);
        played.SavePicture("arena-confirmation");
        played.Scene.Click("Start");
        played.Until(() => played.Popups.GetCurrentPopup() is BattleView { OpeningComplete: true });
        var battle = played.Top<BattleView>();
        played.Scene.Run(2);
        played.SavePicture("arena-fight");
        played.Scene.Run(2);
        played.SavePicture("arena-fight-2");

        played.Scene.Click("Skip");
        played.Until(() => played.Popups.GetCurrentPopup() is BattleVictoryView or BattleDefeatView);
        played.Scene.Run(1);
        played.SavePicture("arena-result");
        var isWon = played.Popups.GetCurrentPopup() is BattleVictoryView;
        played.Scene.Click("Onward");
        played.Until(() => battle.IsExited && played.Popups.GetCurrentPopup() is RewardsLootView { ViewModel.CanClose: true });
        played.Scene.Run(0.5);
        played.SavePicture("arena-reward");
        played.Scene.Click("Close");
        played.Until(() => played.Popups.GetCurrentPopup() is ArenaView && arena.User.Score != score);

        Assert.Equal(isWon, arena.User.Score > score);
        Assert.Equal(tries - 1, arena.ArenaCurrency!.Amount);

        played.Scene.Run(1);
        played.Scene.Click("Replays");
        played.Until(() => played.Popups.GetCurrentPopup() is ArenaReplaysView { ViewModel.HasReplays: true });
        played.Scene.Run(0.5);
        played.SavePicture("arena-replays");
        played.Scene.Click("Watch");
        played.Until(() => played.Popups.GetCurrentPopup() is BattleView { OpeningComplete: true });
        Assert.Empty(played.Complaints);
    }
}
