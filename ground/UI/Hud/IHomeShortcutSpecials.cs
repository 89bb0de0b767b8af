namespace Nightlore;

/// <summary>A special that wants a button at home.</summary>
public interface IHomeShortcutSpecial
{
    string? HomeShortcutSprite { get; }
    string Name { get; }
    string LocalizeNameButton { get; }
    bool HasNotification { get; }
}

/// <summary>Where home learns of them. Whoever keeps the specials answers.</summary>
public interface IHomeShortcutSpecials
{
    bool IsInitialized { get; }

    /// <summary>One for each picture, in the specials' order.</summary>
    IEnumerable<IHomeShortcutSpecial> HomeShortcutSpecials { get; }

    /// <summary>The name of the one of this kind, if it is on. Waits for the first list.</summary>
    Task<string?> FindAsync(string template);

    event Action? OnSpecialsUpdated;
}
