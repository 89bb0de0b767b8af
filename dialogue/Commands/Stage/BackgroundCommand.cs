using System.Collections;
using System.Numerics;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Finds the picture that a command names: by its preset, or by its address after an "@".</summary>
public abstract class BackgroundCommandKeyBase : StoryCommandKeyBase
{
    public const string OPACITY_NAME = "OPACITY";

    public string? GetAssetKey(DialogueCommand command, StoryEventResources resources) => TryFind(command, resources, out var key, out _) ? key : null;

    /// <summary>None while it isn't loaded.</summary>
    public Sprite? GetAsset(DialogueCommand command, StoryEventResources resources) => resources.GetAssetOrDefault<Sprite>(GetAssetKey(command, resources));

    public string? GetAssetAddress(string assetKey, StoryEventResources resources) => AddressOf(resources)(assetKey);

    internal bool TryFind(DialogueCommand command, StoryEventResources resources, out string key, out string address) =>
        resources.TryGetAssetPathDefault(command, resources.FindAssetIndexDefault(command), AddressOf(resources), out key, out address);

    private static Func<string, string?> AddressOf(StoryEventResources resources) => StoryPresets.CreateFunc_GetPresetAddress(resources.StoryPresets.Backgrounds);
}

public sealed class BackgroundCommandKey : BackgroundCommandKeyBase
{
    public const string COMMAND_NAME = "BACKGROUND";
    public const string PARALLAX = "PARALLAX";

    public override string CommandName => COMMAND_NAME;

    public override string WordsBehind(DialogueCommand command) => $"* in out crossfade PARALLAX= Alignment= WAIT= {CommonCommandKeys.PlacingWords}";

    /// <summary>Reads `PARALLAX=("position": 0.2, "scale": 1)`; either may be left out.</summary>
    public bool TryGetParallaxKey(DialogueCommand command, out float? position, out float? scale)
    {
        (position, scale) = (null, null);
        if (!command.TryGetValue(PARALLAX, out var value) || !CommonCommandHandlers.TryGetJsonString(value, out var json))
            return false;
        using var document = System.Text.Json.JsonDocument.Parse(json!);
        if (document.RootElement.TryGetProperty("position", out var way))
            position = way.GetSingle();
        if (document.RootElement.TryGetProperty("scale", out var size))
            scale = size.GetSingle();
        return true;
    }
}

public sealed class TutorialBackgroundCommandKey : BackgroundCommandKeyBase
{
    public const string COMMAND_NAME = "TUT_BACKGROUND";

    public override string CommandName => COMMAND_NAME;

    public override string WordsBehind(DialogueCommand command) => "* OPACITY=";
}

public sealed class BackgroundCommandLoader(BackgroundCommandKey key) : StoryCommandAssetProviderBase<BackgroundCommandKey>(key)
{
    public override void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected)
    {
        if (!key.TryFind(command, resources, out var asset, out var address))
            return;
        resources.AddAssetPath<Sprite>(asset, address, assetsCollected);
        if (Host.CurrentOrNull is { } host && host.Part<GameScreen>().Room > 0 && WidePlace.Find(host.Part<AssetLibrary>(), address) is { } wide)
            resources.AddAssetPath<Sprite>(wide, wide, assetsCollected);
    }
}

public sealed class TutorialBackgroundCommandLoader(TutorialBackgroundCommandKey key) : StoryCommandAssetProviderBase<TutorialBackgroundCommandKey>(key)
{
    public override void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected)
    {
        if (key.TryFind(command, resources, out var asset, out var address))
            resources.AddAssetPath<Sprite>(asset, address, assetsCollected);
    }
}

/// <summary>Shows a place: at once, or with a fade.</summary>
public sealed class BackgroundPlaybackCommandHandler(BackgroundCommandKey key, DialogueScenePlaybackController sceneController, BackgroundCommandLoader loader)
    : PlaybackCommandHandlerBase(key)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = CommonCommandHandlers.RoutineWaiting(sceneController.StartRoutine(Playback_BACKGROUND(command)), command);
        return true;
    }

    private IEnumerator Playback_BACKGROUND(DialogueCommand command)
    {
        yield return loader.LoadMissing(command, Presenter);
        yield return sceneController.Background.FadeBackgroundWithCommandRoutine(command, InterruptToken, () => Place(command));
    }

    private void Place(DialogueCommand command)
    {
        if (key.TryGetParallaxKey(command, out var position, out var scale))
            sceneController.Background.SetBackgroundWithParallax(position, scale);
        SetCommonCommands(command);
    }

    private void SetCommonCommands(DialogueCommand command)
    {
        if (sceneController.DialogueScene is not { BackgroundFrame: { } frame } scene)
            return;
        var offset = Vector3.Zero;
        foreach (var argument in command.Args)
        {
            if (argument is not { Key: { } key, Value: { } value })
                continue;
            _ = CommonCommandHandlers.SetSceneObjectLayer(frame.SceneObject, key, value)
                || CommonCommandHandlers.SendMessage(frame.SceneObject, key, value)
                || CommonCommandHandlers.SetCustomScale(frame.SceneObject, key, value, x => frame.AdditiveScaleFactor = x)
                || CommonCommandHandlers.SetTransformProperties(frame.SceneObject, scene.Transform, key, value)
                || CommonCommandHandlers.OffsetPosition(frame.SceneObject, key, value, ref offset)
                || SceneObjectWords.SetSortingLayer(frame.SceneObject, key, value)
                || CommonCommandHandlers.SetComponentProperties(frame.SceneObject, key, value)
                || Align(frame, argument);
        }
        frame.Transform.Position += offset;
    }

    private static bool Align(DialogueFrame frame, CommandArgs argument)
    {
        if (!argument.EqualsKey(CommonCommandKeys.Alignment))
            return false;
        if (argument.EqualsValue(CommonCommandKeys.Center))
            frame.AlignCenter();
        else if (argument.EqualsValue(CommonCommandKeys.Left))
            frame.AlignLeft();
        else if (argument.EqualsValue(CommonCommandKeys.Right))
            frame.AlignRight();
        else if (argument.TryParseFloat(out var normalized))
            frame.SetNormalizedAlignment(0, normalized);
        return true;
    }
}
