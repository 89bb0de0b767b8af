namespace Brindle;

/// <summary>Shuts out the player's input by name, and keeps the screen awake by count.</summary>
public interface IInputService
{
    List<string> Blocks { get; set; }
    bool IsSleepBlocked { get; }
    void AddSleepTimeoutBlocker();
    bool HasBlock(string block);
    void RemoveBlock(string block);
    void RemoveSleepTimeoutBlocker();
    void SetBlock(string block, bool network = false);
    void ShowIAPIndicator(bool show);
}
