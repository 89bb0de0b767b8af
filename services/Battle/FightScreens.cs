using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A fight on the screen.</summary>
public interface IFight : IVisualCanvasBase
{
    /// <summary>Ends when both sides are in their places and the first fighter strikes.</summary>
    Task WaitForIntroAsync();

    /// <summary>After a defeat, the player wants another fight at once.</summary>
    bool IsWantedAnew { get; }

    /// <summary>Ends when the screen is open that the player has chosen on the result in place of going back; at once if there is none.</summary>
    Task Departure { get; }
}

/// <summary>Opens fights for other features.</summary>
public static class FightScreens
{
    /// <summary>Shows who will meet, unless the player wants to see it no more today.</summary>
    /// <param name="company">All opponents.</param>
    public static void Ask(
        IPopupFactory popupFactory, MonsterInstance enemy, Action? onStartBattle, PlayerSave save, int maxPlatoons, string? background, PlatoonType type,
        List<TowerGuest>? company = null) =>
        AskOrStart(popupFactory, save, onStartBattle, onStartBattle, maxPlatoons, type, background, enemy, company);

    /// <summary>The same where only the enemy's name and level are known.</summary>
    public static void Ask(
        IPopupFactory popupFactory, string? enemyName, long enemyLevel, Action? onStartBattle, PlayerSave save,
        int maxPlatoons, string? background, PlatoonType type) =>
        AskOrStart(popupFactory, save, onStartBattle, onStartBattle, maxPlatoons, type, background, enemyName, enemyLevel);

    /// <param name="fight">A replay, or a <see cref="LocalBattleInfo"/>.</param>
    /// <param name="outcome">What it brings: see the first objects of the battle screen.</param>
    public static async Task<IFight?> ShowAsync(IPopupFactory popupFactory, object fight, params object?[] outcome) =>
        await popupFactory.ShowPopupOnTopByAddressAsync("Battle", [fight, .. outcome]) as IFight;

    /// <summary>The fight that the server has decided for the tower or an event.</summary>
    public static ReplayDesc? FindFight(EventsResponse response) => response.Replay is { } config
        ? new() { Config = config, Type = ReplayType.Event, Winner = response.BattleWon ? config.P1 : config.P2 }
        : null;

    private static void AskOrStart(IPopupFactory popupFactory, PlayerSave save, Action? onStartBattle, params object?[] userObjects)
    {
        // A tutorial that shows a fight shows this question, too.
        if (save.Data?.GameSettings?.HideBattleConfirmationUntilUTX >= GameSettings.LocalSeconds && popupFactory.FindTopPopup<TutorialEventView>() is null)
            onStartBattle?.Invoke();
        else
            popupFactory.ShowPopupOnTopByAddressAsync("BattleConfirmation", userObjects).Forget();
    }
}
