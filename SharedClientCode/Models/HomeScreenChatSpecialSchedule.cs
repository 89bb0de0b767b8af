/*
 * A named period that a HomeScreenChatSchedule refers to through its SpecialSched.
 */
namespace Brindle.Battle;

public sealed class HomeScreenChatSpecialSchedule
{
    public string Name { get; set; } = null!;
    public string? Start { get; set; }
    public string? End { get; set; }
}
