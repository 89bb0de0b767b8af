using System.Collections;
using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

public abstract partial class UICanvasBase<ViewModelT>
{
    private Vector2 lastResizeScreen;
    private float aside;

    /// <summary>
    /// Returns a text from the user objects. If there is none, returns the default, or an empty text if that is null and <c>allowMissing</c> is false.
    /// </summary>
    public static string? GetUserStringOrDefault(object?[]? userObjects, int index, string? defaultString = null, bool allowMissing = false)
    {
        if (Read<string>(userObjects, index) is string text)
            return text;
        return defaultString is not null || allowMissing ? defaultString : "";
    }

    /// <summary>Returns the default for an element that doesn't exist. For one of another type, returns the type's zero value.</summary>
    public static T? GetUserObjectOrDefault<T>(object?[]? userObjects, int index, T? defaultValue = default)
    {
        if (userObjects is null || index < 0 || index >= userObjects.Length)
            return defaultValue;
        return Read<T>(userObjects, index) is T value ? value : default;
    }

    public static bool TryGetUserObject<T>(object?[]? userObjects, int index, [MaybeNullWhen(false)] out T value)
    {
        value = default;
        if (Read<T>(userObjects, index) is not T found)
            return false;
        value = found;
        return true;
    }

    /// <summary>Accepts the value itself or its exact name.</summary>
    public static T GetUserEnumOrDefault<T>(object?[]? userObjects, int index, T defaultValue = default) where T : struct, Enum =>
        ElementAt(userObjects, index) switch
        {
            T value => value,
            string name when Enum.TryParse<T>(name, out var value) => value,
            _ => defaultValue,
        };

    private static object? ElementAt(object?[]? userObjects, int index) =>
        userObjects is not null && index >= 0 && index < userObjects.Length ? userObjects[index] : null;

    private static object? Read<T>(object?[]? userObjects, int index)
    {
        var given = ElementAt(userObjects, index);
        UserObjectReads.Note<T>(given, index);
        return given;
    }

    /// <summary>Searches from the content up to the view itself, never above it.</summary>
    public bool TryGetComponentAncestorOrSelfWithinView<T>([NotNullWhen(true)] out T? component) where T : class
    {
        component = null;
        var start = RootCanvasGroup.Live()?.Transform ?? Transform;
        for (var at = start; at is not null && at != Transform.Parent; at = at.Parent)
        {
            if (at.SceneObject.TryGetComponent(out component))
                return true;
        }
        return false;
    }

    /// <summary>Makes a plain copy, without injection.</summary>
    protected T InstantiateToView<T>(T template, Transform? parent = null) where T : Component => ObjectCopier.Copy(template, parent ?? Transform);

    /// <summary>Waits a frame for the canvas to have its size. Overrides must call the base method.</summary>
    protected override void OnEnabled() => StartRoutine(ResizeNextFrame());

    protected override void OnRectChanged()
    {
        lastResizeScreen = default;
        ResizeView();
    }

    private IEnumerator ResizeNextFrame()
    {
        yield return null;
        ResizeView();
    }

    /// <summary>The distance of the content from the middle of the window, positive to the right.</summary>
    public float Aside
    {
        get => aside;
        set
        {
            if (RootCanvasGroup.Live() is { } group)
                group.SceneObject.Rect.AnchoredPosition += new Vector2(value - aside, 0);
            aside = value;
        }
    }

    /// <summary>Keeps the content within 9:16 and 6:13, centred on a wider screen and at the bottom of a taller one.</summary>
    private void ResizeView()
    {
        if (RootCanvasGroup.Live() is not { } group)
            return;
        if (group.SceneObject == SceneObject)
        {
            Log.Error($"{Name}: We cannot attach our View as the RootCanvasGroup");
            return;
        }
        if (AttachedCanvas is not { } canvas)
            return;

        var screen = canvas.DisplaySize;
        if (screen == lastResizeScreen)
            return;
        lastResizeScreen = screen;

        var content = group.SceneObject.Rect;
        content.OffsetMin = content.OffsetMax = Vector2.Zero;
        var padding = BrindleRectTransformUtility.GetCanvasPadding(screen, content.Size);
        content.OffsetMin = new(padding.X + aside, 0);
        content.OffsetMax = new(aside - padding.X, -padding.Y);
        if (GetComponent<CanvasScaler>() is { } scaler)
            scaler.MatchWidthOrHeight = 0;
    }
}
