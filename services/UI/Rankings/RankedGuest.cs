using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One of the first three on the steps: a player's favourite character, or a house's sign.</summary>
public sealed record RankedGuest(string Name, ulong Score, string? Character, string? Icon, Action Show)
{
    /// <summary>Counted from 1.</summary>
    public int Place { get; init; }
    public bool IsHouse => Icon is not null;
    public bool IsPerson => !IsHouse;

    public static RankedGuest Of(UserLeaderboardEntryDetails row, PlayerProfile player, IPopupFactory popups) =>
        new(row.UserName, row.Score, FigureOf(row.FavoriteMob ?? (row.Uid == player.Uid ? player.FavoriteMob : null)), null,
            () => NavigateUserProfile.NavigateAsync(row.Uid, player, popups).Forget());

    /// <summary>The default character for players without a favourite.</summary>
    private static string? FigureOf(Monster? favorite) => favorite?.CharacterName ?? favorite?.Name;
}
