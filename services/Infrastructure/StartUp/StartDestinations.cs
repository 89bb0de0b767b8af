using Duskmere;

namespace Nightlore;

/// <summary>What the start must know of the player's account.</summary>
public interface IStartAccount
{
    string? Uid { get; }
    string GetClientVariable(ClientVariable variable, string otherwise);
}

/// <summary>The platform's own services: messages, statistics, crash reports. They never stop the start.</summary>
public interface IStartPlatform
{
    Task InitPushServiceAsync();
}

/// <summary>The stories into which the start may lead.</summary>
public interface IStartStories
{
    /// <summary>Opens the prologue, which calls back when it can be seen. False when there is none.</summary>
    bool ShowPrologue(Action whenReady);

    /// <summary>Completes when the chapter is over. False when there is none of that name.</summary>
    Task<bool> PlayTutorialAsync(string chapter);
}

public interface IHomeNavigation
{
    Task GoHomeAsync(bool waitInit);
}
