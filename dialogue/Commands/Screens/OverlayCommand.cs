using System.Collections;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// <c>OVERLAY Fade TO=1 TIME=0.5</c> covers the whole stage, <c>TO=0</c> uncovers it. <c>OVERLAY Slide left white TO=1</c> sets the side and the colour.
/// The names are in the presets.
/// </summary>
public sealed class OverlayTransitionCommandKey : StoryCommandKeyBase
{
    public const string COMMAND_NAME = "OVERLAY";
    public const string TO = "TO";
    public const string TIME = "TIME";

    public override string CommandName => COMMAND_NAME;

    /// <summary>A colour may follow the name.</summary>
    public override string WordsBehind(DialogueCommand command) => $"* * TO= TIME= {string.Join(' ', TransitionWords.Known)}";

    public static string? TransitionName(DialogueCommand command) =>
        command.FindFirstValue(static x => !x.HasKey && !TransitionWords.Known.Contains(x.Value, StringComparer.OrdinalIgnoreCase));
}

public sealed class OverlayTransitionPlaybackCommandHandler(OverlayTransitionCommandKey key) : PlaybackCommandHandlerBase(key)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = null;
        if (OverlayTransitionCommandKey.TransitionName(command) is not { } name)
            LogError("OverlayPlaybackCommand", $"Invalid overlay command: {string.Join(' ', command.Args)}");
        else if (Presenter.GetPlaybackView<FullScreenEffectPlaybackController>() is { } overlay)
            routine = overlay.StartRoutine(Playback_OVERLAY(overlay, name, command));
        else
            LogError("OverlayPlaybackCommand", $"No screen of this story shows transitions, so '{name}' isn't seen.");
        return true;
    }

    private static IEnumerator Playback_OVERLAY(FullScreenEffectPlaybackController overlay, string name, DialogueCommand command)
    {
        var words = TransitionWords.Parse(command.Args.Where(x => !x.HasKey && x.Value is not null && x.Value != name).Select(x => x.Value!));
        var transition = overlay.StartTransition(
            name, command.ParseFloatForKey(OverlayTransitionCommandKey.TO), command.ParseFloatForKey(OverlayTransitionCommandKey.TIME), words.Options);
        while (transition.IsPlaying)
            yield return null;
    }
}

public sealed class OverlayTransitionCommandLoader(OverlayTransitionCommandKey key) : StoryCommandAssetProviderBase<OverlayTransitionCommandKey>(key)
{
    public override void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected)
    {
        var preset = StoryPresets.CreateFunc_GetPresetAddress(resources.StoryPresets.Transitions);
        if (resources.TryGetAssetPathByKey(OverlayTransitionCommandKey.TransitionName(command), preset, out var name, out var address))
            resources.AddAssetPath<SceneObject>(name, address, assetsCollected);
    }
}
