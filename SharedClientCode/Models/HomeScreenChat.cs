namespace Brindle.Battle;

/// <summary>When a character speaks on the home screen.</summary>
public sealed class HomeScreenChat
{
    public List<HomeScreenChatSchedule>? Schedule { get; set; }
    public List<HomeScreenChatSpecialSchedule>? SpecialSched { get; set; }
}
