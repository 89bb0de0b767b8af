/*
 * Describes the rain command to the script system and names the assets to load for it beforehand.
 * LevelOf serves both sides: the loader uses it to find the backdrop, and RainfallController to
 * choose what to show.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary><c>RAIN LIGHT</c>, <c>MODERATE</c> or <c>HEAVY</c>: behind the people, and down the pane before them. <c>RAIN</c> alone ends it.</summary>
public sealed class RainfallEffectCommandKey : StoryCommandKeyBase
{
    public const string PaneAddress = "RainfallPane";
    public const string LIGHT = nameof(LIGHT);
    public const string MODERATE = nameof(MODERATE);
    public const string HEAVY = nameof(HEAVY);
    public const string DONT_DISTORT_SCREEN = nameof(DONT_DISTORT_SCREEN);
    public const string DONT_USE_BACKDROP = nameof(DONT_USE_BACKDROP);

    public override string CommandName => "RAIN";

    public override string WordsBehind(DialogueCommand command) => "LIGHT MODERATE HEAVY DONT_DISTORT_SCREEN DONT_USE_BACKDROP";

    /// <summary>
    /// The empty string stands for no level and ends the rain. Find ignores case, so LIGHT leads to
    /// the level named Light.
    /// </summary>
    public static string LevelOf(DialogueCommand command) =>
        command.FindFirstValue(static x => x.EqualsValue(LIGHT) || x.EqualsValue(MODERATE) || x.EqualsValue(HEAVY)) ?? "";
}

public sealed class RainfallEffectLoader(RainfallEffectCommandKey key) : StoryCommandAssetProviderBase<RainfallEffectCommandKey>(key)
{
    public override void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected)
    {
        resources.AddAssetPath<SceneObject>(RainfallEffectCommandKey.PaneAddress, RainfallEffectCommandKey.PaneAddress, assetsCollected);
        // Only the usual levels are searched, so for LIGHT this adds RainfallBackdrop_Light. A
        // backdrop known only to the controller's own ControlParameters is loaded when the rain
        // begins.
        if (RainfallControlParameters.Find(RainfallControlParameters.Usual, RainfallEffectCommandKey.LevelOf(command)) is { } level)
            resources.AddAssetPath<SceneObject>(level.BackdropAddress, level.BackdropAddress, assetsCollected);
    }
}
