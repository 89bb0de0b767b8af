using System.Diagnostics;
using Autofac;
using Nightlore.Engine;

namespace Nightlore.Bench;

/// <summary>What stands before home when a player comes in the evening: presents, news and questions.</summary>
internal static class Greetings
{
    private const int FramesToOpen = 60;
    private static readonly TimeSpan patience = TimeSpan.FromMinutes(2);

    /// <summary>Closes all of them, until home is reached.</summary>
    public static void Close(GalleryScene scene, Action frame)
    {
        for (var waited = Stopwatch.StartNew(); ; frame())
        {
            // The game may restart meanwhile.
            var current = GameLifetimeScope.FindFast()?.Container?.Resolve<PopupFactory>().GetCurrentPopup();
            if (current is HomeCanvasView)
                return;
            if (waited.Elapsed > patience)
                throw new TimeoutException($"Home isn't reached: {current?.ToString() ?? "nothing"} stands before it.");
            var way = current switch
            {
                NewsLoginView => "NewsLogin/Content/Panel/Claim",
                RewardsLootView => "Rewards/Content/Panel/Close",
                ShowCaseView or StoryShowCaseView => "Buttons/Close",
                ClusterInvitationView => "Panel/Close",
                NotificationsPromptView => "Buttons/Later",
                _ => null,
            };
            if (way is null || !scene.Has(way))
                continue;
            for (var i = 0; i < FramesToOpen; i++)
                frame();
            if (scene.Has(way))
                scene.Click(way);
        }
    }
}
