using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A coin that pops up over a roof with what was earned in the building.</summary>
public sealed class CampusBigCoin : ObservableComponent
{
    private const float Rise = 1;

    [Authored] private CanvasGroup pill = null!;

    private readonly Vector3[] corners = new Vector3[4];
    private CanvasGroup group = null!;
    private float rest;

    public string Earned { get; private set => SetProperty(ref field, value); } = "";
    public string Experience { get; private set => SetProperty(ref field, value); } = "";
    public bool HasExperience { get; private set => SetProperty(ref field, value); }

    public Vector2 Place => new(Transform.Position.X, Transform.Position.Y);

    /// <summary>Shows these earnings, and starts the animation again if it still runs.</summary>
    public void Show(string earned, long? experience)
    {
        (Earned, Experience, HasExperience) = (earned, $"+{experience}", experience is not null);
        Tween.CancelAll(SceneObject);
        SceneObject.SetActive(true);
        Transform.LocalPosition = Transform.LocalPosition with { Y = rest - Rise };
        Tween.MoveLocalY(Transform, rest, 0.5f).Ease("OutExpo");
        Tween.Alpha(group, 1, 0.5f).Ease("OutExpo").Then(() => Tween.Alpha(group, 0, 0.5f).After(1).Ease("InExpo").Then(() => SceneObject.SetActive(false)));
    }

    /// <summary>Adds the coin's area to what can be read, and hides the coin below buttons and bars.</summary>
    public void AddWritten(List<Rect> written, CampusController campus)
    {
        if (group.Alpha <= 0)
            return;
        ((RectTransform)pill.Transform).GetWorldCorners(corners);
        var area = Rect.FromMinMax(new(corners[0].X, corners[0].Y), new(corners[2].X, corners[2].Y));
        var isFree = campus.IsFree(area);
        pill.Alpha = isFree ? 1 : 0;
        if (isFree)
            written.Add(area);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        group = GetComponent<CanvasGroup>()!;
        (group.Alpha, rest) = (0, Transform.LocalPosition.Y);
    }
}
