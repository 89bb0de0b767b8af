using System.Runtime.CompilerServices;
using Autofac;
using Microsoft.AspNetCore.Http;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

/// <summary>A bad connection is reported once, never costs players their accounts, and is restored by itself.</summary>
public sealed class BadConnectionTests : IDisposable
{
    private readonly PlayedGame game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_world_that_is_away_at_the_start_is_told_once_and_waited_for()
    {
        game.Start();
        var uid = game.Player.Uid;
        game.Trouble = (http, _) =>
        {
            http.Abort();
            return Task.CompletedTask;
        };
        var scene = game.StartUntil(_ => Notices().Any());
        scene.Run(6);
        Assert.True(Assert.Single(Notices()).InitializationParametersAreEqual("WorldAwayTitle", "WorldAwayMessage", "WorldAwayConfirm", null));

        game.Trouble = null;
        game.Until(() => game.Log.Any(static x => x.Contains("Game start after")) && game.Player.User is not null);
        Assert.Equal(uid, game.Player.Uid);
        Assert.Empty(Notices());
    }

    /// <summary>This includes a connection that was about to be tried again.</summary>
    [Fact]
    public void A_restart_leaves_nothing_of_the_old_game_behind()
    {
        game.Trouble = static (http, next) =>
        {
            if (!http.Request.Path.StartsWithSegments("/live"))
                return next();
            http.Response.StatusCode = StatusCodes.Status503ServiceUnavailable;
            return Task.CompletedTask;
        };
        game.Start();
        var old = Remember();
        game.Restart();
        for (var tries = 0; tries < 10 && old.Any(static x => x.IsAlive); tries++)
        {
            new GalleryScene(game.Host).Run(3);
            GC.Collect();
            GC.WaitForPendingFinalizers();
        }
        Assert.Empty(old.Where(static x => x.IsAlive).Select(static x => x.Target!.GetType().Name));
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    private WeakReference[] Remember() =>
        [new(game.Services.Resolve<ChatService>()), new(game.Services.Resolve<TopicCacheService>()),
            new(game.Services.Resolve<NetworkService>()), new(game.Player)];

    private static GenericOneButtonPopupView[] Notices() =>
        [.. (GameLifetimeScope.FindFast()?.Container?.Resolve<PopupFactory>().AllPinnedPopups ?? [])
            .Select(static x => x.View).OfType<GenericOneButtonPopupView>()];
}
