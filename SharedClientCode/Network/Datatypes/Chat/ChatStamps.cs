namespace Duskmere;

/// <summary>The stamps that players send each other, in the groups in which they are chosen.</summary>
public static class ChatStamps
{
    public static readonly IReadOnlyList<Group> Groups =
    [
        new(5, [.. Enumerable.Range(1, 8).Select(static x => new Stamp(x))]),
        new(9, [.. Enumerable.Range(9, 8).Select(static x => new Stamp(x))]),
        new(20, [.. Enumerable.Range(17, 7).Select(static x => new Stamp(x))]),
    ];

    /// <param name="Flag">What the player must have for it; nothing where everybody has it.</param>
    public sealed record Stamp(int Icon, string? Flag = null);

    public sealed record Group(int Icon, IReadOnlyList<Stamp> Stamps);

    /// <summary>Whether there is such a stamp, and the player may send it.</summary>
    public static bool IsOpen(int icon, IReadOnlySet<string> flags) =>
        Groups.SelectMany(static x => x.Stamps).FirstOrDefault(x => x.Icon == icon) is { } stamp && IsOpen(stamp, flags);

    public static bool IsOpen(Stamp stamp, IReadOnlySet<string> flags) => stamp.Flag is not { Length: > 0 } flag || flags.Contains(flag);
}
