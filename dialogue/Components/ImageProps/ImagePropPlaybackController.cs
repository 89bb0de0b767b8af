/*
 * Puts story pictures on stage by command. The handler starts a routine for each command: with
 * CLEAR it hides the named picture, otherwise it waits for the loader to fetch the sprite and then
 * asks the controller to find or build the picture and show it. The controller keeps built
 * pictures in a list for reuse and the keys of the held ones in a recorded value, from which a
 * snapshot restores what is visible. Presets are applied once, when a picture is built.
 */
using System.Collections;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Holds pictures over the stage. Each is framed once and then only comes and goes.</summary>
public sealed class ImagePropPlaybackController : DialoguePlaybackBase
{
    [Authored] public ImageProp Template = null!;
    [Authored] public RectTransform Content = null!;
    private readonly List<ImageProp> images = [];

    /// <summary>Keys of the pictures that are held up.</summary>
    private readonly PlaybackValue<string[]> shown = new("images", []);
    private IStoryEventService storyEventService = null!;
    private ImageCommandLoader loader = null!;

    [Inject]
    public void Constructor(IStoryEventService storyEventService, ImageCommandLoader loader) =>
        (this.storyEventService, this.loader) = (storyEventService, loader);

    public void Show(ImageProp image, bool enable)
    {
        image.Show(enable);
        // The key is taken out before it is added, so it stands in the array at most once: showing
        // a while [a, b] are held gives [b, a], and hiding it gives [b].
        shown.Value = [.. (shown.Value ?? []).Where(x => x != image.Key).Concat(enable ? [image.Key] : [])];
    }

    public bool TryGetImage(string? key, out ImageProp? image)
    {
        image = images.Find(x => x.Key == key);
        return image is not null;
    }

    public bool TryGetOrCreateImage(string? key, out ImageProp? image)
    {
        if (TryGetImage(key, out image))
            return true;
        // Only an asset that is already loaded is found here, so the loader has to run first. On
        // failure the out value is still null from the search above.
        if (key is null || !Resources.TryGetAsset<Sprite>(key, out var sprite) || sprite is null)
            return false;

        var copy = ObjectCopier.Copy(Template.SceneObject, Content);
        copy.Name = key;
        image = copy.GetComponent<ImageProp>()!;
        image.Show(true);
        (image.Key, image.Image.Sprite) = (key, sprite);
        // Width over height, so 1600 by 800 gives 2; the height check keeps a flat sprite from
        // dividing by zero.
        if (copy.GetComponent<AspectFitter>() is { } fitter && sprite.Size.Y > 0)
            fitter.Ratio = sprite.Size.X / sprite.Size.Y;
        // The sprite's own size comes first because the preset may replace it; without a preset
        // for the key this size stays.
        image.SetSize(sprite.Size.X, sprite.Size.Y);
        image.ApplyPreset(StoryPresets.ImageProps?.GetValueOrDefault(key));
        images.Add(image);
        return true;
    }

    protected override void OnCreated() => ContentLayoutUtility.ApplyTemplateProperties(Template, Content);

    protected override void OnInitialized()
    {
        base.OnInitialized();
        Presenter!.AddCommandHandler(new ImagePlaybackCommandHandler(storyEventService.CreateCommandKey<ImagePropCommandKey>(), this, loader));
        Presenter.CreateReplayRecorderHandler(nameof(ImagePropPlaybackController), SceneObject, shown.Write, ReadSnapshot);
    }

    private void ReadSnapshot(SnapshotReaderScope reader)
    {
        shown.Read(reader);
        // Goes through the built pictures rather than the keys, so that one the snapshot does not
        // name is hidden.
        foreach (var image in images)
            image.Show(shown.Value?.Contains(image.Key) == true);
    }
}

public sealed class ImagePlaybackCommandHandler(
    ImagePropCommandKey key, ImagePropPlaybackController controller, ImageCommandLoader loader) : PlaybackCommandHandlerBase(key)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = controller.StartRoutine(Playback_IMG(command));
        return true;
    }

    private IEnumerator Playback_IMG(DialogueCommand command)
    {
        var picture = command.ValueAt(0);
        // Clearing comes before any loading, and a picture that was never built is passed over.
        if (command.ContainsKV(ImagePropCommandKey.CLEAR_NAME))
        {
            if (controller.TryGetImage(picture, out var shown))
                controller.Show(shown!, false);
            yield break;
        }

        yield return loader.LoadMissing(command, Presenter);
        if (controller.TryGetOrCreateImage(picture, out var image))
            controller.Show(image!, true);
    }
}

public sealed class ImageCommandLoader(ImagePropCommandKey key) : StoryCommandAssetProviderBase<ImagePropCommandKey>(key)
{
    public override void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected)
    {
        var index = resources.FindAssetIndexDefault(command, null);
        if (resources.TryGetAssetPathDefault(command, index, StoryPresets.CreateFunc_GetPresetAddress(GetPresetCollection(resources)),
            out var picture, out var address))
        {
            resources.AddAssetPath<Sprite>(picture, address, assetsCollected);
        }
    }

    public IReadOnlyDictionary<string, ImagePropPreset>? GetPresetCollection(StoryEventResources resources) => resources.StoryPresets.ImageProps;
}

public static class ImagePropPresets
{
    public static void ApplyPreset(this ImageProp image, ImagePropPreset? preset)
    {
        if (preset is null)
            return;
        // A colour that cannot be parsed leaves the present one.
        if (DialogueUtility.TryParseColor(preset.Color, out var color))
            image.Image.Color = color;
        image.PreserveAspect = preset.PreserveAspect ?? image.PreserveAspect;
        // Null counts as yes, and only false skips the native size. An explicit size comes after
        // it and wins: with NativeSize unset and a Size of 300 by 200, the last size set is 300 by
        // 200.
        if (preset.NativeSize != false)
            image.SetNativeSize();
        if (preset.Size is { } size)
            image.SetSize(size.X, size.Y);
        if (preset.LeftPadding is { } left)
            image.SetLeftPadding(left);
        if (preset.RightPadding is { } right)
            image.SetRightPadding(right);
        if (preset.BottomPadding is { } bottom)
            image.SetBottomPadding(bottom);
        if (preset.TopPadding is { } top)
            image.SetTopPadding(top);
    }
}
