/*
 * Keeps the cover and material over the picture, and writes and reads the part of a snapshot that
 * holds them together with camera pan, mosaic, objects and cameras. WritePicture and ReadPicture
 * mirror each other: the data carries no names or lengths for its fields, so both must handle the
 * same values in the same order and types. Reading changes the stage that is there: objects are
 * matched by name, missing ones are instantiated, and those left over are destroyed.
 */
using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// What else is seen of a stage: its objects and cameras, and what lies over the picture. Snapshots hold it as it stands;
/// when the story is told again, the same commands change it as they did.
/// </summary>
public sealed partial class DialogueScenePlaybackController
{
    private bool isScreenCovered;
    /// <summary>
    /// Empty when no material is set. Snapshots hold this name and not the material.
    /// </summary>
    private string screenMaterial = "";

    /// <summary>
    /// Searched for at each use; null as soon as one link is missing.
    /// </summary>
    private MosaicCensorComponent? Mosaic => (Presenter.Live()?.LineView as Component)?.GetComponentInChildren<MosaicCensorController>()?.Mosaic;

    private PositionComposer? MainComposer => Scene.DefaultVirtualCamera?.GetComponent<PositionComposer>();

    /// <summary>Another light for everything on stage. False when it isn't loaded; CLEAR ends it.</summary>
    public bool SetScreenMaterial(string? name)
    {
        var clears = CommonCommandKeys.CLEAR.Equals(name, StringComparison.OrdinalIgnoreCase);
        Material? material = null;
        // Leaves before anything is changed, so a material that isn't loaded keeps the present one
        // in place.
        if (!clears && !Resources.TryGetAsset(name, out material))
            return false;
        screenMaterial = clears ? "" : name!;
        CharactersScreen?.Graphic.Material = material;
        return true;
    }

    private void WritePicture(SnapshotWriterScope writer)
    {
        writer.Write(isScreenCovered);
        writer.Write(screenMaterial);
        writer.Write(MainComposer?.ScreenPosition.X ?? 0);
        writer.Write(Mosaic is { SceneObject.ActiveSelf: true });
        // Has to hold exactly when the flag above is true, since the reader then expects two
        // vectors, which are six numbers.
        if (Mosaic is { SceneObject: { ActiveSelf: true, Rect: var rect } })
        {
            Write(writer, rect.AnchoredPosition3D);
            Write(writer, new(rect.SizeDelta, 0));
        }

        // Destroyed objects are dropped before counting, because the reader takes exactly as many
        // records as the count says.
        var objects = ObjectsManager.Objects.FindAll(static x => x != null);
        writer.Write(objects.Count);
        foreach (var item in objects)
        {
            writer.Write(item.Name);
            writer.Write(item.ActiveSelf);
            Write(writer, item.Transform.LocalPosition);
            Write(writer, item.Transform.LocalScale);
            var camera = item.GetComponent<DialogueCamera>();
            // Tells the reader whether three camera values follow.
            writer.Write(camera is not null);
            if (camera is null)
                continue;
            writer.Write(camera.Priority);
            writer.Write(camera.Zoom);
            writer.Write(camera.Dutch);
        }
    }

    private void ReadPicture(SnapshotReaderScope reader)
    {
        // The pattern matches any value, so the flag is read in any case; the cover is touched
        // when it differs.
        if (reader.ReadBoolean() is var isCovered && isCovered != isScreenCovered)
            ScreenFade(isCovered, null, 0, null);
        // No material is saved as an empty name, which has to become CLEAR, or it would be looked
        // up as an asset.
        if (reader.ReadString() is var material && material != screenMaterial)
            SetScreenMaterial(material.Length > 0 ? material : CommonCommandKeys.CLEAR);
        // Read before asking for the composer: a value left unread would shift all that follow.
        var pan = reader.ReadSingle();
        if (MainComposer is { } composer)
            composer.ScreenPosition = composer.ScreenPosition with { X = pan };
        var hasMosaic = reader.ReadBoolean();
        Mosaic?.SceneObject.SetActive(hasMosaic);
        if (hasMosaic)
        {
            var (place, size) = (ReadVector(reader), ReadVector(reader));
            if (Mosaic?.SceneObject.Rect is { } rect)
                (rect.AnchoredPosition3D, rect.SizeDelta) = (place, new(size.X, size.Y));
        }

        // A copy, from which ReadObject strikes out what the snapshot knows. With Lamp and Rain on
        // stage and Lamp alone in the snapshot, Rain is left and destroyed.
        var later = ObjectsManager.Objects.FindAll(static x => x != null);
        for (var left = reader.ReadInt32(); left > 0; left--)
            ReadObject(reader, later);
        foreach (var item in later)
            ObjectsManager.DestroyObject(item);
        Scene.InstantCameraStateInvalidation();
    }

    /// <param name="later">Loses the object: it was there already.</param>
    private void ReadObject(SnapshotReaderScope reader, List<SceneObject> later)
    {
        var name = reader.ReadString();
        // Objects of the same name are matched one after the other, as each match leaves the list.
        // Null when the template isn't loaded; the values are read nevertheless.
        var item = later.Find(x => x.Name == name) ?? ObjectsManager.InstantiateObject(name, null);
        var (isActive, place, scale, isCamera) = (reader.ReadBoolean(), ReadVector(reader), ReadVector(reader), reader.ReadBoolean());
        if (item is not null)
        {
            later.Remove(item);
            // Before SetActive, since the end of a fade-out can switch the object off.
            RenderTextureFadeService.ForceCompleteFade(item);
            item.SetActive(isActive);
            (item.Transform.LocalPosition, item.Transform.LocalScale) = (place, scale);
        }
        if (!isCamera)
            return;
        // Read even when there is no camera to take them, so that the next record starts at the
        // right place.
        var (priority, zoom, dutch) = (reader.ReadInt32(), reader.ReadSingle(), reader.ReadSingle());
        if (item?.GetComponent<DialogueCamera>() is { } camera)
            (camera.Priority, camera.Zoom, camera.Dutch) = (priority, zoom, dutch);
    }

    private static void Write(SnapshotWriterScope writer, Vector3 value)
    {
        writer.Write(value.X);
        writer.Write(value.Y);
        writer.Write(value.Z);
    }

    /// <summary>
    /// Arguments are evaluated from left to right, which gives X, Y, Z as Write put them.
    /// </summary>
    private static Vector3 ReadVector(SnapshotReaderScope reader) => new(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle());
}
