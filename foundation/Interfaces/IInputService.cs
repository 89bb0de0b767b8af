namespace Brindle;

/// <summary>Blocks the player's input by name, and counts the requests to keep the screen awake.</summary>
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
