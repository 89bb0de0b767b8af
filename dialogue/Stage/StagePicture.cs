/*
 * Besides the actors, a stage has a screen cover, a material over the picture, a mosaic and loose
 * objects, and their state is kept here for snapshots. Commands change the cover and the material
 * through ScreenFade and SetScreenMaterial, which remember what they set so that Write can store
 * it. Going back happens in two steps: Read restores the picture and the list of objects, and
 * PutBackObjects later matches that list against what is on stage. Write and Read must handle the
 * same fields in the same order, since the data carries no names. PassOver stands apart from this
 * and keeps a fading copy of the present picture.
 */
using System.Numerics;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// What else is seen of a stage: its objects, and what covers or colours the whole picture. A snapshot holds it as it is;
/// when the story is replayed from there, the same commands change it as before.
/// </summary>
public sealed class StagePicture(DialogueScenePlaybackController stage)
{
    /// <summary>
    /// Filled only while a snapshot is written; between snapshots it doesn't follow the stage.
    /// </summary>
    private readonly PlaybackValue<ObjectState[]> objects = new("objects", []);
    private bool isScreenCovered;
    /// <summary>
    /// Empty while no material is set.
    /// </summary>
    private string screenMaterial = "";
    /// <summary>
    /// Set by Read and cleared by PutBackObjects, so objects are put back once for each snapshot
    /// read.
    /// </summary>
    private bool areObjectsLeft;
    private FormerPicture? former;

    private DialogueScene Scene => stage.Scene;
    private DialogueSceneObjectsManager ObjectsManager => stage.ObjectsManager;
    /// <summary>
    /// Looked up on each use, and null while there is no live presenter or its line view holds no
    /// mosaic.
    /// </summary>
    private MosaicCensorComponent? Mosaic => (stage.Presenter.Live()?.LineView as Component)?.GetComponentInChildren<MosaicCensorController>()?.Mosaic;
    private PositionComposer? MainComposer => Scene.DefaultVirtualCamera?.GetComponent<PositionComposer>();

    /// <summary>Covers the whole screen with a colour, or uncovers it.</summary>
    public void ScreenFade(bool fadeIn, Color? color, float time, Maths.Easing.EasingFunction? easing)
    {
        isScreenCovered = fadeIn;
        stage.Messenger.Send<FullScreenEffectMessage>(new FullScreenFadeMessage(fadeIn) { Duration = time, Color = color, Easing = easing });
    }

    /// <summary>Shows everything on stage in another light; CLEAR ends that.</summary>
    /// <returns>False when the material isn't loaded.</returns>
    public bool SetScreenMaterial(string? name)
    {
        var clears = CommonCommandKeys.CLEAR.Equals(name, StringComparison.OrdinalIgnoreCase);
        Material? material = null;
        // Leaves before anything is changed, so a material that isn't loaded keeps the present one
        // both on screen and in the next snapshot.
        if (!clears && !stage.Presenter!.Resources.TryGetAsset(name, out material))
            return false;
        screenMaterial = clears ? "" : name!;
        stage.CharactersScreen?.Graphic.Material = material;
        return true;
    }

    /// <summary>Whatever changes on stage now takes the place of the present picture gradually.</summary>
    public void PassOver(float seconds)
    {
        // Ends an earlier passing first, so no two former pictures lie over each other. With zero
        // seconds, that is all this does.
        EndPassing();
        // While the story is catching up, changes show at once, without a former picture.
        if (seconds > 0 && !stage.Presenter!.DialogueRunner.IsCatchingUp && stage.CharactersScreen is { } screen)
            former = FormerPicture.Keep(screen, screenMaterial.Length > 0 ? screen.Graphic.Material : null, seconds);
    }

    public void EndPassing()
    {
        former.Live()?.SceneObject.Destroy();
        former = null;
    }

    internal void Write(SnapshotWriterScope writer)
    {
        writer.Write(isScreenCovered);
        writer.Write(screenMaterial);
        writer.Write(MainComposer?.ScreenPosition.X ?? 0);
        var (shake, force) = Scene.EndlessShake;
        writer.Write(shake);
        writer.Write(force);
        // Tells the reader whether six numbers follow, three for the place and three for the size.
        writer.Write(Mosaic is { SceneObject.ActiveSelf: true });
        if (Mosaic is { SceneObject: { ActiveSelf: true, Rect: var rect } })
        {
            Write(writer, rect.AnchoredPosition3D);
            // The size has only two parts; the 0 fills the third so that the same helper can write
            // it, and Read drops it.
            Write(writer, new(rect.SizeDelta, 0));
        }

        objects.Value = [.. ObjectsManager.Objects.Where(static x => x != null).Select(Describe)];
        objects.Write(writer);
    }

    internal void Read(SnapshotReaderScope reader)
    {
        // Sends a message only when the cover differs, and with zero duration, so going back shows
        // no fade.
        if (reader.ReadBoolean() is var isCovered && isCovered != isScreenCovered)
            ScreenFade(isCovered, null, 0, null);
        // An empty name stands for no material and is turned into CLEAR, because SetScreenMaterial
        // would look up an empty name as an asset.
        if (reader.ReadString() is var material && material != screenMaterial)
            SetScreenMaterial(material.Length > 0 ? material : CommonCommandKeys.CLEAR);
        // Read even when there is no composer, or the fields after it would be taken from the
        // wrong place.
        var pan = reader.ReadSingle();
        if (MainComposer is { } composer)
            composer.ScreenPosition = composer.ScreenPosition with { X = pan };
        Scene.EndlessShake = (reader.ReadString(), reader.ReadSingle());
        var hasMosaic = reader.ReadBoolean();
        Mosaic?.SceneObject.SetActive(hasMosaic);
        if (hasMosaic)
        {
            // Both vectors are read before the mosaic is looked for, so the reader stays in step
            // when there is none.
            var (place, size) = (ReadVector(reader), ReadVector(reader));
            if (Mosaic?.SceneObject.Rect is { } rect)
                (rect.AnchoredPosition3D, rect.SizeDelta) = (place, new(size.X, size.Y));
        }

        objects.Read(reader);
        areObjectsLeft = true;
    }

    /// <summary>Comes after the actors: an object may be pinned to one of them.</summary>
    internal void PutBackObjects()
    {
        if (!areObjectsLeft)
            return;
        areObjectsLeft = false;
        // A list of its own, from which PutBack strikes the objects it keeps. What remains came
        // after this moment and is destroyed below.
        var now = ObjectsManager.Objects.FindAll(static x => x != null);
        foreach (var then in objects.ReplayValue)
            PutBack(then, now);
        // Objects that PutBack has replaced are still in this list, hence the second check for
        // null.
        foreach (var item in now.Where(static x => x != null))
            ObjectsManager.DestroyObject(item);
        Scene.InstantCameraStateInvalidation();
    }

    /// <param name="now">The objects on stage that haven't been matched yet; this one is removed.</param>
    private void PutBack(ObjectState then, List<SceneObject> now)
    {
        var item = now.Find(x => x != null && x.Name == then.Name);
        // An object is kept only if it was made in the same way and its pin is as before. One
        // destroyed and made differently under the same name counts as another object.
        var isAsItWas = item is not null && ObjectsManager.HistoryOf(item) == then.History && IsPinned(item) == then.IsPinned;
        if (isAsItWas)
            now.Remove(item!);
        else if (then.History is { } history)
        {
            // The present bearer of the name goes first, so that two objects of one name don't
            // stand on stage together.
            if (item is not null)
                ObjectsManager.DestroyObject(item);
            item = ObjectsManager.MakeAnew(history);
            // The actor to whom it was pinned may have left before this moment.
            if (!then.IsPinned)
                item?.GetComponent<SceneObjectPin>()?.Destroy();
        }
        if (item is null)
            return;
        ObjectsManager.CallBack(item);
        stage.RenderTextureFadeService.ForceCompleteFade(item);
        // Place, scale and activity are set for kept and newly made objects alike, since a kept
        // one may have been moved or hidden since.
        item.SetActive(then.IsActive);
        (item.Transform.LocalPosition, item.Transform.LocalScale) = (then.Place, then.Scale);
        if (then.View is { } view)
            item.GetComponent<DialogueCamera>()?.View = view;
    }

    private static bool IsPinned(SceneObject item) => item.GetComponent<SceneObjectPin>() is { IsHeld: true };

    /// <summary>
    /// The view is null for objects without a dialogue camera, and PutBack then leaves it alone.
    /// </summary>
    private ObjectState Describe(SceneObject item) => new(
        item.Name, ObjectsManager.HistoryOf(item), IsPinned(item), ObjectsManager.IsOnStage(item), item.Transform.LocalPosition,
        item.Transform.LocalScale, item.GetComponent<DialogueCamera>()?.View);

    private static void Write(SnapshotWriterScope writer, Vector3 value)
    {
        writer.Write(value.X);
        writer.Write(value.Y);
        writer.Write(value.Z);
    }

    /// <summary>
    /// Arguments are evaluated from left to right, which matches the order X, Y, Z in which Write
    /// stores them.
    /// </summary>
    private static Vector3 ReadVector(SnapshotReaderScope reader) => new(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle());

    private sealed record ObjectState(string Name, SceneObjectHistory? History, bool IsPinned, bool IsActive, Vector3 Place, Vector3 Scale, CameraView? View);
}
