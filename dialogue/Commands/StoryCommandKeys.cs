namespace Nightlore;

/// <summary>A word that stories command with.</summary>
public interface IStoryCommandKey
{
    string CommandName { get; }
    string[] Aliases { get; }
}

/// <summary>A key whose aliases reach its handlers, too. Without it they are only listed.</summary>
public interface IStoryCommandAlias
{
    string[] Aliases { get; }
}

/// <summary>One per command for the whole game, found by itself. It holds no state.</summary>
public abstract class StoryCommandKeyBase : IStoryCommandKey
{
    public abstract string CommandName { get; }

    public virtual string[] Aliases => [];

    /// <summary>
    /// The words that may follow the command, for checks: "LOOP" alone, "TIME=" with a value, "POSITION*=" with more in its name, and "*" for each name.
    /// Numbers are always allowed. Null: everything is allowed.
    /// </summary>
    public virtual string? WordsBehind(DialogueCommand command) => null;

    /// <summary>The command leaves nothing on the stage, so it is skipped when a story returns to the saved place.</summary>
    public virtual bool IsOverAtOnce(DialogueCommand command) => false;
}

/// <summary>Names the assets of a command, so that they are loaded before the story begins. One object of each class serves all stories.</summary>
public interface IStoryCommandAssetProvider
{
    StoryCommandKeyBase Key { get; }

    /// <param name="assetsCollected">Receives the assets that were found, if the caller wants them.</param>
    void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected);
}

public abstract class StoryCommandAssetProviderBase<TKey>(TKey key) : IStoryCommandAssetProvider where TKey : StoryCommandKeyBase
{
    protected readonly TKey key = key;

    public TKey Key => key;

    StoryCommandKeyBase IStoryCommandAssetProvider.Key => key;

    public abstract void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected);
}

public static class StoryCommandAssetProviderUtility
{
    /// <summary>The template that an argument names, or the default one.</summary>
    public static void CollectUITemplateAsset(
        StoryEventResources resources, DialogueCommand command, string parameter, string defaultValue, List<AssetInfo>? assetsCollected)
    {
        var value = command.ValueForKey(parameter, defaultValue);
        if (resources.TryGetAssetPathByKey(value, Duskmere.StoryPresets.CreateFunc_GetPresetAddress(resources.StoryPresets.UITemplates),
            out var key, out var path))
        {
            resources.AddAssetPath<Engine.SceneObject>(key, path, assetsCollected);
        }
    }
}

public readonly record struct CommandKeyNotFoundError
{
    public string Message => "Key not found";
}

public readonly record struct CommandValueNotFoundError
{
    public string Message => "Value not found";
}
