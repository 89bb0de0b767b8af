using System.Globalization;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The data of a row: a post or a comment.</summary>
/// <param name="Row">Number shown on the row. Comments are numbered after the post.</param>
/// <param name="Data">The record from which the row was made.</param>
/// <param name="CanJoin">Offers to join the thread, as the first post of the front page does.</param>
/// <param name="IsTyping">The comment is still being typed.</param>
public sealed record LampHiveRow(int Row, string Thread, string User, string Time, string Title, string Message, int Depth,
    LampHiveEntryData Data, bool CanJoin = false, bool IsTyping = false)
{
    public string? IconAddress => Data.User is { Length: > 0 } user ? user + "ChatIcon" : null;
    public Color IconColor => LampTokFragment.ParseUserIconBGColor(Data.User, Data.UserIconBGColor);
    public bool HasMessage => Message.Length > 0;
    public bool HasFoot => Thread.Length > 0 || Comments > 0;
    public bool HasLikes => !Data.HideLikes && !IsTyping;
    public bool HasVotes => Data.HideLikes && !IsTyping;
    public long Likes => Data.Likes;
    public long Comments => Data.CommentsAmount;
}

public sealed class LampHiveElement : ListElementT<LampHiveRow>
{
    private const float Indent = 40;

    [Authored] private Graphic? HeaderIconBG;
    [Authored] private RectTransform? DisplayImageMask;
    [Authored] private Image? DisplayImage;
    [Authored] private LayoutElement? indent;
    [Inject] private IAssetCatalogService assets = null!;
    private AssetHandle<Sprite> load;

    /// <summary>The layout element that sets the height of the picture's frame.</summary>
    private LayoutElement? Frame => DisplayImageMask?.SceneObject.GetComponent<LayoutElement>();

    public void SetDisplayImage(Sprite? sprite, LampHiveImageLayout? layout)
    {
        if (DisplayImageMask is not { } mask || DisplayImage is not { } image)
            return;
        mask.SceneObject.SetActive(sprite is not null);
        image.Sprite = sprite;
        if (sprite is null)
            return;
        if (Frame is { } frame && FindHeight(layout?.Height, frame.PreferredWidth, sprite) is { } height)
            frame.PreferredHeight = height;
        var rect = image.SceneObject.Rect;
        if (layout?.Pivot is { Length: > 0 } pivot)
            rect.Pivot = FindPivot(pivot, rect.Pivot);
        if (image.GetComponent<AspectFitter>() is not { } fitter)
            return;
        // The row may have fitted another picture before.
        (rect.OffsetMin, rect.OffsetMax) = (default, default);
        fitter.Mode = Enum.TryParse<AspectMode>(layout?.Fitter, out var mode) && Enum.IsDefined(mode) ? mode : AspectMode.EnvelopeParent;
        fitter.Ratio = sprite.Size.X / sprite.Size.Y;
    }

    /// <summary>Null if the text isn't a height.</summary>
    public static float? FindHeight(string? text, float width, Sprite sprite)
    {
        if (string.IsNullOrEmpty(text) || !float.TryParse(text.Replace("%", ""), CultureInfo.InvariantCulture, out var number))
            return null;
        return text.Contains('%') ? number * width * sprite.Size.Y / sprite.Size.X / 100 : number;
    }

    public static System.Numerics.Vector2 FindPivot(string text, System.Numerics.Vector2 before)
    {
        var parts = text.Split(',', StringSplitOptions.RemoveEmptyEntries);
        return new(Read(0, before.X), Read(1, before.Y));

        float Read(int part, float otherwise) =>
            float.TryParse(parts.ElementAtOrDefault(part), CultureInfo.InvariantCulture, out var number) ? number : otherwise;
    }

    protected override void HandleAfterItemChanged(LampHiveRow? old, LampHiveRow? value)
    {
        base.HandleAfterItemChanged(old, value);
        if (value is null)
            return;
        if (HeaderIconBG is { } ground)
            ground.Color = value.IconColor;
        if (indent is { } space)
            space.PreferredWidth = Indent * value.Depth;
        if (old?.Data != value.Data)
            LoadImageAsync(value).Forget();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        assets.Release(load);
    }

    /// <summary>The row may show another post by the time the picture has loaded.</summary>
    private async Task LoadImageAsync(LampHiveRow row)
    {
        SetDisplayImage(null, null);
        assets.Release(load);
        load = default;
        if (row.Data.Image is not { Length: > 0 } address || DisplayImage is null)
            return;
        var started = load = assets.LoadAsset<Sprite>(address);
        await started.WaitAsync();
        if (!IsDestroyed && Item?.Data == row.Data)
            SetDisplayImage(started.Result, row.Data.ImageLayout);
    }
}

[DefaultListElement(typeof(LampHiveElement))]
public sealed class LampHiveList : ListModelContentProvider<LampHiveRow>;
