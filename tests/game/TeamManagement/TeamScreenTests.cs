using Duskmere;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests;

/// <summary>Characters and teams, as a player goes through them.</summary>
public sealed class TeamScreenTests : IDisposable
{
    private readonly PlayedScreen played = new("TeamManagement");

    public void Dispose() => played.Dispose();

    [Fact]
    public void Two_who_are_tapped_change_places_and_stay_there()
    {
        var view = played.Scene.Find<TeamManagementView>("TeamManagement");
        played.Until(() => view.ViewModel.IsInitialized);
        var teams = played.Get<TeamService>();
        string[] First()
        {
            var main = teams.GetMainPlatoon();
            played.Game.Await(main);
            return [.. main.Result.Page.GetPlatoon(0)!.Mobs!.Take(2)];
        }

        var before = First();
        played.Until(() => played.Scene.Has("Places/Place0"));
        played.Scene.Run(1);
        played.Scene.Click("Places/Place0");
        played.Scene.Run(0.3);
        played.Scene.Click("Places/Place1");
        played.Scene.Run(0.3);
        played.Scene.Back();
        played.Until(() => !played.Scene.Has("TeamManagement"));
        played.Until(() => played.Game.Asked.Contains(nameof(SetPlatoonsRequest)));
        played.Until(() => First().SequenceEqual(before.Reverse()));
        Assert.Empty(played.Complaints);
    }
}
