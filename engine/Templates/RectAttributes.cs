using System.Numerics;

namespace Nightlore.Engine;

/// <summary>The attributes that place an object: on `rect` itself or on any structural element.</summary>
internal static class RectAttributes
{
    private static readonly Dictionary<string, Vector2> anchors = new()
    {
        ["top-left"] = new(0, 1),
        ["top"] = new(0.5f, 1),
        ["top-right"] = new(1, 1),
        ["left"] = new(0, 0.5f),
        ["center"] = new(0.5f, 0.5f),
        ["right"] = new(1, 0.5f),
        ["bottom-left"] = new(0, 0),
        ["bottom"] = new(0.5f, 0),
        ["bottom-right"] = new(1, 0),
    };

    /// <summary>The names of these attributes, in the order in which they must be applied.</summary>
    public static readonly string[] Names =
        ["fill", "anchor", "anchor-min", "anchor-max", "pivot", "size", "width", "height", "margin", "position", "rotation", "scale"];

    public static void Apply(Transform transform, string name, string text, TemplateValueParser values)
    {
        T Read<T>() => (T)values.Read(typeof(T), text)!;
        if (transform is not RectTransform rect)
        {
            switch (name)
            {
                case "position": transform.LocalPosition = Read<Vector3>(); break;
                case "rotation": transform.LocalEulerAngles = ReadRotation(text, values); break;
                case "scale": transform.LocalScale = Read<Vector3>(); break;
                default: throw new FormatException($"'{name}' needs a rect");
            }
            return;
        }

        switch (name)
        {
            case "fill": Fill(rect, text); break;
            case "anchor": Anchor(rect, text); break;
            case "anchor-min": rect.AnchorMin = Read<Vector2>(); break;
            case "anchor-max": rect.AnchorMax = Read<Vector2>(); break;
            case "pivot": rect.Pivot = anchors.TryGetValue(text, out var pivot) ? pivot : Read<Vector2>(); break;
            case "size": rect.SizeDelta = Read<Vector2>(); break;
            case "width": rect.SizeDelta = rect.SizeDelta with { X = Read<float>() }; break;
            case "height": rect.SizeDelta = rect.SizeDelta with { Y = Read<float>() }; break;
            case "margin": SetMargin(rect, Read<Vector4>()); break;
            case "position": rect.AnchoredPosition = Read<Vector2>(); break;
            case "rotation": rect.LocalEulerAngles = ReadRotation(text, values); break;
            case "scale": rect.LocalScale = Read<Vector3>(); break;
        }
    }

    private static Vector3 ReadRotation(string text, TemplateValueParser values) =>
        text.Trim().Contains(' ') ? (Vector3)values.Read(typeof(Vector3), text)! : new(0, 0, (float)values.Read(typeof(float), text)!);

    private static void Fill(RectTransform rect, string text)
    {
        var (x, y) = text switch
        {
            "parent" => (true, true),
            "width" => (true, false),
            "height" => (false, true),
            _ => throw new FormatException($"fill is 'parent', 'width' or 'height', not '{text}'"),
        };
        rect.AnchorMin = new(x ? 0 : rect.AnchorMin.X, y ? 0 : rect.AnchorMin.Y);
        rect.AnchorMax = new(x ? 1 : rect.AnchorMax.X, y ? 1 : rect.AnchorMax.Y);
        rect.SizeDelta = new(x ? 0 : rect.SizeDelta.X, y ? 0 : rect.SizeDelta.Y);
    }

    /// <summary>Anchors the rect to a corner, a side or the middle of its parent, and puts its pivot at the same place.</summary>
    private static void Anchor(RectTransform rect, string text)
    {
        if (!anchors.TryGetValue(text, out var at))
            throw new FormatException($"'{text}' is no anchor{NearMiss.Hint(text, anchors.Keys)}");
        var stretchesX = rect.AnchorMin.X != rect.AnchorMax.X;
        var stretchesY = rect.AnchorMin.Y != rect.AnchorMax.Y;
        rect.AnchorMin = new(stretchesX ? rect.AnchorMin.X : at.X, stretchesY ? rect.AnchorMin.Y : at.Y);
        rect.AnchorMax = new(stretchesX ? rect.AnchorMax.X : at.X, stretchesY ? rect.AnchorMax.Y : at.Y);
        rect.Pivot = at;
    }

    /// <summary>Sets the margins (left, bottom, right, top). They only count in directions in which the rect stretches.</summary>
    private static void SetMargin(RectTransform rect, Vector4 margin)
    {
        if (rect.AnchorMin.X != rect.AnchorMax.X)
        {
            rect.OffsetMin = rect.OffsetMin with { X = margin.X };
            rect.OffsetMax = rect.OffsetMax with { X = -margin.Z };
        }
        if (rect.AnchorMin.Y != rect.AnchorMax.Y)
        {
            rect.OffsetMin = rect.OffsetMin with { Y = margin.Y };
            rect.OffsetMax = rect.OffsetMax with { Y = -margin.W };
        }
    }
}
