using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Determines the rectangle to which proportions refer: the parent unless set otherwise. In templates, it is a nested element, such as
/// <c>&lt;m_LayoutRelativeToReference Option="Transform" Transform="@viewport"/&gt;</c>.
/// </summary>
public sealed record RelativeToReference
{
    public enum Options
    {
        Parent = 0,
        Root = 1,
        Transform = 2,
    }

    [field: Authored]
    public Options Option { get; set; }

    [field: Authored]
    public RectTransform? Transform { get; set; }

    /// <summary>The number of levels to go up from there.</summary>
    [field: Authored]
    public int Ascent { get; set; }

    public RectTransform? GetReferenceTransform(RectTransform self) => Option switch
    {
        Options.Parent => Ascend(self, Math.Max(Ascent, 0) + 1),
        Options.Root => self.TryGetAncestor<Canvas>(out var canvas) ? canvas.Root.Transform as RectTransform : null,
        Options.Transform => Ascend(Transform, Ascent),
        _ => null,
    };

    public Vector2 GetReferenceSize(RectTransform self) => GetReferenceTransform(self) is { } reference ? reference.Size : Vector2.Zero;

    public static RectTransform? Ascend(RectTransform? t, int ascent)
    {
        for (; ascent > 0 && t != null; ascent--)
            t = t.Parent as RectTransform;
        return t == null ? null : t;
    }
}
