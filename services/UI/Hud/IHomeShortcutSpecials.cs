namespace Nightlore;

/// <summary>A special with a shortcut on the home screen.</summary>
public interface IHomeShortcutSpecial
{
    string? HomeShortcutSprite { get; }
    string Name { get; }
    string LocalizeNameButton { get; }
    bool HasNotification { get; }
}

/// <summary>The shortcuts for the home screen. The specials feature implements it.</summary>
public interface IHomeShortcutSpecials
{
    bool IsInitialized { get; }

    /// <summary>One shortcut for each picture, in the specials' order.</summary>
    IEnumerable<IHomeShortcutSpecial> HomeShortcutSpecials { get; }

    /// <summary>The name of the current special of a kind, or null. Waits for the first list.</summary>
    Task<string?> FindAsync(string template);

    event Action? OnSpecialsUpdated;
}
